/*
 * Turns the half cross-section of a hole into a string of segment kinds and looks that string up
 * in a table of known forms. makeProfilePoint measures a sketch point against the axis,
 * classifyProfileSegments makes a segment of each pair of neighbouring points, and
 * recogniseHoleProfile finds the form and has recordSegment store each measure by its role.
 * Measures are stored from the profile's lower end, so a hole entered from above is only marked as
 * inverted; turning it round is left to reverse.
 */
#include "model/3d/recognition/holeProfile.h"

#include <numbers>
#include <string>

namespace {

enum holeEntryE { lowerEnd, upperEnd };

// One character for each segment, from the lower end. A kind is its number: 0 step out, 1 step in, 2 cylinder,
// 3 narrowing and 4 widening cone. The roles are H for the hole itself, V for its conical bottom, B and S for the
// counterbore and the countersink at the lower end, and b and s for those at the upper end.
struct holeFormS {
    // Both strings of a row must be equally long, since a segment's index also picks its role. A
    // '-' marks a step, which stores nothing.
    std::string_view kinds, roles;
    holeEntryE entry;
};

// For example, "02123" with "-B-HV" is a step out from the axis, the counterbore, a step in, the
// hole, and a cone that narrows to its tip. The whole string must match.
constexpr holeFormS holeForms[] = {
    {"021", "-H-", lowerEnd},
    {"023", "-HV", lowerEnd},
    {"421", "VH-", upperEnd},
    {"031", "-H-", lowerEnd},
    {"041", "-H-", upperEnd},
    {"0321", "-SH-", lowerEnd},
    {"0323", "-SHV", lowerEnd},
    {"0241", "-Hs-", upperEnd},
    {"4241", "VHs-", upperEnd},
    {"0231", "-BH-", lowerEnd},
    {"0421", "-Hb-", upperEnd},
    {"0331", "-SH-", lowerEnd},
    {"0441", "-Hs-", upperEnd},
    {"02321", "-BSH-", lowerEnd},
    {"02323", "-BSHV", lowerEnd},
    {"02121", "-B-H-", lowerEnd},
    {"02123", "-B-HV", lowerEnd},
    {"02421", "-Hsb-", upperEnd},
    {"02021", "-H-b-", upperEnd},
    {"42421", "VHsb-", upperEnd},
    {"42021", "VH-b-", upperEnd},
    {"03241", "-SHs-", lowerEnd},
    {"02331", "-BSH-", lowerEnd},
    {"04421", "-Hsb-", upperEnd},
    {"02131", "-B-H-", lowerEnd},
    {"04021", "-H-b-", upperEnd},
    {"023241", "-BSHs-", lowerEnd},
    {"021241", "-B-Hs-", lowerEnd},
    {"032421", "-SHsb-", upperEnd},
    {"032021", "-SH-b-", upperEnd},
    {"021323", "-B-SHV", lowerEnd},
    {"021321", "-B-SH-", lowerEnd},
    {"424021", "VHs-b-", upperEnd},
    {"024021", "-Hs-b-", upperEnd},
    {"021331", "-B-SH-", lowerEnd},
    {"044021", "-Hs-b-", upperEnd},
    {"0232421", "-BSHsb-", lowerEnd},
    {"0212421", "-B-Hsb-", lowerEnd},
    {"0232021", "-BSH-b-", upperEnd},
    {"0212021", "-B-H-b-", lowerEnd},
    {"0213241", "-B-SHs-", lowerEnd},
    {"0324021", "-SHs-b-", upperEnd},
    {"02132421", "-B-SHsb-", lowerEnd},
    {"02132021", "-B-SH-b-", lowerEnd},
    {"02124021", "-B-Hs-b-", upperEnd},
    {"02324021", "-BSHs-b-", upperEnd},
    {"021324021", "-B-SHs-b-", lowerEnd},
};

// The step is tested first, so a short sloping piece is never taken for a cone. Two coinciding
// points give a step in.
m3dSegmentKindE kindOfSegment(double along, double outwards) {
    if (along < holeTolerance) return outwards > 0 ? SEGMENT_STEP_OUT : SEGMENT_STEP_IN;
    if (std::abs(outwards) < holeTolerance) return SEGMENT_CYLINDER;
    return outwards < 0 ? SEGMENT_CONE_NARROWING : SEGMENT_CONE_WIDENING;
}

// Adds to the depth, which is why the record must start at 0: a counterbore of 3, a hole of 10 and
// a sink of 2 make 15.
void recordSegment(m3dHoleDescriptionS& hole, char role, const m3dProfileSegmentS& segment) {
    switch (role) {
    case 'H':
        hole.radius = segment.radius;
        hole.conic = segment.kind != SEGMENT_CYLINDER;
        if (hole.conic) hole.coneAngle = segment.angle;
        break;
    case 'V':
        hole.hasSink = true;
        hole.sinkAngle = segment.angle;
        break;
    case 'B':
        hole.hasCounterbore = true;
        hole.counterboreDepth = segment.length;
        hole.counterboreRadius = segment.radius;
        break;
    case 'b':
        hole.hasEndCounterbore = true;
        hole.endCounterboreDepth = segment.length;
        hole.endCounterboreRadius = segment.radius;
        break;
    case 'S':
        hole.hasCountersink = true;
        hole.countersinkDepth = segment.length;
        hole.countersinkAngle = segment.angle;
        break;
    case 's':
        hole.hasEndCountersink = true;
        hole.endCountersinkDepth = segment.length;
        hole.endCountersinkAngle = segment.angle;
        break;
    default: return;
    }
    hole.depth += segment.length;
}

} // namespace

// The start moves before the direction flips, or it would run away from the hole. With a unit
// direction of +z and a depth of 10, a start at z = 0 goes to z = 10 and the direction becomes -z.
// The flag `inverted` is not touched.
void m3dHoleDescriptionS::reverse() {
    startPoint = startPoint + direction * depth;
    direction = -direction;
    orientation = -orientation;
    std::swap(hasCounterbore, hasEndCounterbore);
    std::swap(counterboreDepth, endCounterboreDepth);
    std::swap(counterboreRadius, endCounterboreRadius);
    std::swap(hasCountersink, hasEndCountersink);
    std::swap(countersinkDepth, endCountersinkDepth);
    std::swap(countersinkAngle, endCountersinkAngle);
}

// The direction may have any length but 0. From the origin along (0, 2), the point (3, 4) has its
// foot at (0, 4), axial 4 and radial 3. `side` grows with the direction's length, so only its sign
// is meaningful.
m3dProfilePointS makeProfilePoint(const mVectorT<2>& point, const mVectorT<2>& origin, const mVectorT<2>& direction) {
    const mVectorT<2> foot = origin + direction * ((point - origin).dot(direction) / direction.dot(direction));
    return {point, foot, (foot - origin).dot(direction) / direction.length(), (point - foot).length(),
            (foot - point).dot(direction.perpendicular())};
}

// Ten points give nine segments, as many as the longest form has. After -1 for a profile that
// turns back, the list still holds the segments before that place.
int classifyProfileSegments(const std::vector<m3dProfilePointS>& profile, std::vector<m3dProfileSegmentS>& segments) {
    segments.clear();
    if (profile.size() > maxProfilePoints) return -1;
    for (std::size_t i = 1; i < profile.size(); ++i) {
        const m3dProfilePointS &from = profile[i - 1], &to = profile[i];
        const double along = to.axial - from.axial, outwards = to.radial - from.radial;
        if (along < -holeTolerance) return -1;
        // atan2 gives the slope against the axis, half the cone's angle, so the factor to degrees
        // is doubled: 1 outwards over 1 along is 45 degrees, stored as 90.
        segments.push_back({kindOfSegment(along, outwards), along, maxOf(from.radial, to.radial),
                            std::abs(std::atan2(outwards, along)) * 360 / std::numbers::pi});
    }
    return int(segments.size());
}

bool recogniseHoleProfile(m3dHoleDescriptionS& hole, const std::vector<m3dProfileSegmentS>& segments) {
    std::string kinds;
    // Relies on the numbering of m3dSegmentKindE: the digits in the table are its values.
    for (const m3dProfileSegmentS& segment : segments) kinds += char('0' + segment.kind);
    for (const holeFormS& form : holeForms) {
        if (form.kinds != kinds) continue;
        hole.inverted = form.entry == upperEnd;
        for (std::size_t i = 0; i < segments.size(); ++i) recordSegment(hole, form.roles[i], segments[i]);
        return true;
    }
    return false;
}
