/*
 * Decides whether a body and its sketch make a drilled hole, and fills the caller's description.
 * An extrusion has to push one whole circle to one side without draft. A rotation has to turn a
 * profile of straight lines through a full circle: its edges are read, the two corners on the axis
 * found, and the others put in order along the wall before the segments are judged. The
 * description is filled on the way, so it counts only when the answer is true.
 */
#include "model/3d/recognition/holeBody.h"

namespace {

struct profileLineS {
    // Either end will do, because the lines of a loop need not all run the same way.
    bool endsAt(const mVectorT<2>& point) const {
        return start.isEqual(point, holeTolerance) || end.isEqual(point, holeTolerance);
    }

    mVectorT<2> start, end;
};

using profileLinesC = std::vector<profileLineS>;

// One for each straight edge. None unless the sketch is one loop of lines that are few enough for a hole.
profileLinesC edgesOfProfile(const m3dSketchBaseC& sketch) {
    if (sketch.getLoopCount() != 1) return {};
    // Works on a copy of its own, since merging the lines would otherwise change the sketch.
    m3dLoopC loop(sketch.getLoop(0).cloneNode(), true);
    // One arc or circle among the shapes makes the counts differ and rules the profile out.
    if (loop.countChildrenByKey(classKeyOf<m3dLineC>()) != loop.count()) return {};
    loop.mergeCollinearLines();
    profileLinesC lines;
    loop.forEachChild<m3dLineC>([&](m3dLineC& line) { lines.push_back({line.getStartPoint(), line.getEndPoint()}); });
    // Too many lines give an empty list, which `findEndsOnAxis` then refuses because it finds no
    // corners.
    return lines.size() <= maxProfilePoints ? lines : profileLinesC();
}

// The two corners on the axis, the lower first. False unless all others lie between them, and on one side.
bool findEndsOnAxis(const profileLinesC& lines, const mVectorT<2>& origin, const mVectorT<2>& direction,
                    profileLineS& ends) {
    std::vector<m3dProfilePointS> corners, onAxis;
    for (const profileLineS& line : lines) {
        for (const mVectorT<2>& point : {line.start, line.end}) {
            // Neighbouring lines share a corner, so an equal point is dropped before the new one
            // is added. The 8 ends of a rectangle's 4 lines leave 4 corners.
            std::erase_if(corners,
                          [&](const m3dProfilePointS& each) { return each.point.isEqual(point, holeTolerance); });
            corners.push_back(makeProfilePoint(point, origin, direction));
        }
    }
    std::copy_if(corners.begin(), corners.end(), std::back_inserter(onAxis),
                 [](const m3dProfilePointS& each) { return each.radial < holeTolerance; });
    // With one corner the profile only touches the axis, and with three or more it is not clear
    // where the wall begins and ends.
    if (onAxis.size() != 2) return false;
    if (onAxis[1].axial < onAxis[0].axial) std::swap(onAxis[0], onAxis[1]);

    bool left = false, right = false;
    for (const m3dProfilePointS& corner : corners) {
        // Put as a negated range so that NaN fails too. With ends at 0 and 10, a corner at 12 is
        // refused.
        if (!(corner.axial >= onAxis[0].axial - holeTolerance && corner.axial <= onAxis[1].axial + holeTolerance))
            return false;
        left |= corner.side < -holeTolerance;
        right |= corner.side > holeTolerance;
    }
    // Filled before the last test, so `ends` counts only when the answer is true.
    ends = {onAxis[0].point, onAxis[1].point};
    return !(left && right);
}

// Along the wall, from one end on the axis to the other. False unless that and the line on the axis are all the lines.
bool orderProfilePoints(profileLinesC lines, const profileLineS& ends, const mVectorT<2>& direction,
                        std::vector<m3dProfilePointS>& profile) {
    // The line on the axis closes the profile but is no part of the wall. Without it the rest is
    // an open path between the two ends.
    const auto onAxis = std::find_if(lines.begin(), lines.end(), [&](const profileLineS& line) {
        return line.endsAt(ends.start) && line.endsAt(ends.end);
    });
    if (onAxis == lines.end()) return false;
    lines.erase(onAxis);

    mVectorT<2> point = ends.start;
    profile.push_back(makeProfilePoint(point, ends.start, direction));
    // Each line is used up as it is passed, so the walk cannot turn back and must end. For a
    // rectangle with the axis from (0,0) to (0,10), three lines give the points (0,0), (4,0),
    // (4,10), (0,10). A gap ends it with false.
    while (!lines.empty()) {
        const auto next =
            std::find_if(lines.rbegin(), lines.rend(), [&](const profileLineS& line) { return line.endsAt(point); });
        if (next == lines.rend()) return false;
        point = next->start.isEqual(point, holeTolerance) ? next->end : next->start;
        profile.push_back(makeProfilePoint(point, ends.start, direction));
        // `base()` of a reverse iterator points one past its element, so one step back is needed
        // to erase the line that was found.
        lines.erase(std::prev(next.base()));
    }
    return point.isEqual(ends.end, holeTolerance);
}

// One NaN or infinite value makes the whole sum so, and a single test covers them all.
bool isFiniteHole(const m3dHoleDescriptionS& hole) {
    return std::isfinite(hole.depth + hole.radius + hole.startPoint.length() + hole.direction.length() +
                         hole.orientation.length());
}

} // namespace

bool recogniseHoleBody(m3dHoleDescriptionS& hole, m3dSketchC& sketch, m3dFeatBodyC& body) {
    // A drilling's thread is read from the first entry only, so a body with several is left as it
    // is.
    if (body.getThreadAnnotationSet().count() > 1) return false;
    if (auto rotation = viewAs<m3dFeatRotateC>(body); body.isRotate())
        return recogniseRotatedHole(hole, rotation, sketch);
    auto extrusion = viewAs<m3dFeatExtrudeC>(body);
    return body.isExtrude() && recogniseExtrudedHole(hole, extrusion, sketch);
}

bool recogniseExtrudedHole(m3dHoleDescriptionS& hole, m3dFeatExtrudeC& extrusion, m3dSketchBaseC& sketch) {
    hole.reset();
    const int mode = extrusion.getMode();
    // Draft would make the wall a cone, and a symmetric extrusion does not start at the plane of
    // the sketch, where `startPoint` is put.
    if (extrusion.getDraftAngle() != 0 || mode == m3dFeatParamFieldC::symmetric || sketch.getLoopCount() != 1)
        return false;
    mBaseCircle2dC circle = wholeCircleOf(sketch.getLoop(0));
    hole.radius = circle.getRadius();
    // Put this way round so that NaN is refused together with zero and negative radii.
    if (!(hole.radius > 0)) return false;

    const mMatrixT<4> placement = sketch.getMatrix();
    hole.startPoint = placement.transformPoint2d(circle.getCenter());
    hole.direction = mode == m3dFeatParamFieldC::reversed ? -placement.getZAxis() : placement.getZAxis();
    hole.orientation = placement.getXAxis();
    hole.depth = extrusion.getDepthNode().getValue();
    return isFiniteHole(hole);
}

bool recogniseRotatedHole(m3dHoleDescriptionS& hole, m3dFeatRotateC& rotation, m3dSketchBaseC& sketch) {
    hole.reset();
    mVectorT<2> from, to;
    if (rotation.getAngleNode().getValue() != 360.0 || !sketch.getCenterLinePoints(from, to)) return false;

    // Brought to length 1 so that positions along the axis are true lengths.
    const mVectorT<2> direction = (to - from).setLength(1.0);
    const profileLinesC lines = edgesOfProfile(sketch);
    profileLineS ends;
    std::vector<m3dProfilePointS> profile;
    std::vector<m3dProfileSegmentS> segments;
    // The order matters: each step works on what the one before delivered, and the first to fail
    // ends the chain.
    if (!findEndsOnAxis(lines, from, direction, ends) || !orderProfilePoints(lines, ends, direction, profile) ||
        classifyProfileSegments(profile, segments) < 0 || !recogniseHoleProfile(hole, segments))
        return false;

    const mMatrixT<4> placement = sketch.getMatrix();
    hole.startPoint = placement.transformPoint2d(ends.start);
    // Taken as the difference of two placed points, so the shift in the placement cancels out and
    // only its turning remains.
    hole.direction = (placement.transformPoint2d(to) - placement.transformPoint2d(from)).setLength(1.0);
    // The axis lies in the plane of the sketch, so the plane's normal is square to it.
    hole.orientation = placement.getZAxis().setLength(1.0);
    // Turned only once the start point, direction and orientation have been filled in.
    if (hole.inverted) hole.reverse();
    return isFiniteHole(hole);
}
