// What a drilled hole measures, and how that is read off its profile: the half cross-section from one point on its axis
// along the wall to the other. Nothing here touches a tree.
#pragma once

#include "model/core/geometry/vector.h"

#include <vector>

// Within this, two points of a profile are one.
inline constexpr double holeTolerance = 1e-6;
inline constexpr std::size_t maxProfilePoints = 10;

// In the part's coordinates. Angles are those of the whole cone, in degrees; what the hole lacks measures 0.
struct m3dHoleDescriptionS {
    void reset() { *this = {}; }
    // Starts at the other end. The sink and the taper stay as they are.
    void reverse();

    mVectorT<3> startPoint, direction, orientation;
    // The depth includes all that follows. The radius of a tapered hole is its largest.
    double depth = 0, radius = 0;
    // It is entered at the upper end of its profile.
    bool inverted = false;

    bool conic = false;
    double coneAngle = 0;
    // A conical bottom.
    bool hasSink = false;
    double sinkAngle = 0;

    bool hasCounterbore = false, hasEndCounterbore = false;
    double counterboreDepth = 0, endCounterboreDepth = 0;
    double counterboreRadius = 0, endCounterboreRadius = 0;
    bool hasCountersink = false, hasEndCountersink = false;
    double countersinkDepth = 0, endCountersinkDepth = 0;
    double countersinkAngle = 0, endCountersinkAngle = 0;
};

// A point of a sketch as seen from an axis. The sign of `side` tells on which side of that it lies.
struct m3dProfilePointS {
    mVectorT<2> point, foot;
    double axial = 0, radial = 0, side = 0;
};

m3dProfilePointS makeProfilePoint(const mVectorT<2>& point, const mVectorT<2>& origin, const mVectorT<2>& direction);

enum m3dSegmentKindE : int {
    SEGMENT_STEP_OUT,
    SEGMENT_STEP_IN,
    SEGMENT_CYLINDER,
    SEGMENT_CONE_NARROWING,
    SEGMENT_CONE_WIDENING
};

// Its length along the axis, its largest radius, and the angle of its cone.
struct m3dProfileSegmentS {
    m3dSegmentKindE kind;
    double length, radius, angle;
};

// Answers with the number of segments; with -1 for a profile that has too many points or turns back along its axis.
int classifyProfileSegments(const std::vector<m3dProfilePointS>& profile, std::vector<m3dProfileSegmentS>& segments);
// Goes by the kinds alone. It writes the measures into a record that was reset, with the start at the profile's lower
// end even when the hole is inverted.
bool recogniseHoleProfile(m3dHoleDescriptionS& hole, const std::vector<m3dProfileSegmentS>& segments);
