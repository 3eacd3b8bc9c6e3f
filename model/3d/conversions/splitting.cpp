/*
 * Replaces a feature by simpler ones in the same list and keeps the patterns of it in step. A
 * symmetric body without draft gets a sketch on its far side, a drafted one is cloned into two
 * opposite halves, and a sweep is cloned for each further pair of sections. The conditions are
 * tested before the first change. The methods share one `m3dFeatureNamesC` for the list, which is
 * told with `update` when a feature's references have changed.
 */
#include "model/3d/conversions/splitting.h"

#include "model/3d/base/placement.h"
#include "model/3d/features/plane.h"

#include <optional>

namespace {

// Each pattern of the feature is followed by one for each of its new pieces.
void repeatPieces(m3dFeatureNamesC& names, const m3dFeatGenC& feature, const std::vector<mzComStringC>& pieces) {
    for (m3dFeatPatternC& pattern : names.getPatternsOf(feature)) {
        names.dropExpansion(pattern);
        // Moves along with the copies, so pieces A and B give the order pattern, copy for A, copy
        // for B.
        m3dFeatGenC previous = pattern;
        for (const mzComStringC& piece : pieces)
            previous = names.insertAfter(previous, names.copyPattern(pattern, piece));
    }
}

m3dSketchC insertSketchCopy(m3dFeatureNamesC& names, const m3dSketchC& sketch, const m3dFeatBodyC& body) {
    m3dSketchC copy(sketch.cloneNode());
    copy.setName(names.makeFree(sketch.getName() + "_CPY"));
    // A sketch that is no item of the list can't mark a place there, so its copy goes before the
    // body that will use it.
    if (names.isItem(sketch))
        names.insertAfter(sketch, copy.getNode());
    else
        names.insertBefore(body, copy.getNode());
    return copy;
}

void splitIntoHalves(m3dFeatureNamesC& names, m3dFeatBodyC& body, const m3dSketchC& sketch) {
    m3dFeatBodyC other(body.cloneNode());
    other.setUsedSketchName(insertSketchCopy(names, sketch, body).getName());
    other.setName(names.makeFree(body.getName() + "_CPY"));
    // Both halves keep the value: 10 to each side becomes 10 forward and 10 reversed.
    body.setMode(m3dFeatParamFieldC::forward);
    other.setMode(m3dFeatParamFieldC::reversed);
    names.insertAfter(body, other.getNode());
    repeatPieces(names, body, {other.getName()});
    names.replaceInMirrors(body, {body.getName(), other.getName()});
}

// Where an extrusion begins, and where a rotation ends.
std::optional<mMatrixT<4>> farSideOf(m3dFeatBodyC& body, m3dSketchC& sketch, double value) {
    // An extrusion of 10 to each side of z = 0 gets its sketch at z = -10. A rotation is turned by
    // its value about the sketch's centre line, and without such a line there is no answer.
    mMatrixT<4> placement = sketch.getMatrix();
    if (body.isExtrude())
        placement.setTranslation(placement.getTranslation() - placement.getZAxis() * value);
    else if (mVectorT<3> start, end; sketch.getCenterLinePoints3d(start, end))
        placement = makeRotation(start, end - start, value) * placement;
    else
        return {};
    // A centre line of no length gives NaN.
    if (!std::all_of(placement.data(), placement.data() + 16, [](double each) { return std::isfinite(each); }))
        return {};
    return placement;
}

bool startFromFarSide(m3dFeatureNamesC& names, m3dFeatBodyC& body, m3dSketchC sketch) {
    const double value = body.getParam().getValue();
    const std::optional<mMatrixT<4>> placement = farSideOf(body, sketch, value);
    if (!placement) return false;

    // The sketch is moved in place only when it is an item and nothing but this body uses it;
    // otherwise other users would move too. `attach` turns the local handle to the copy, so that
    // the steps below work on either.
    if (!names.isItem(sketch) || names.isUsed(sketch.getName(), body)) {
        sketch.attach(insertSketchCopy(names, sketch, body).getNode());
        body.setUsedSketchName(sketch.getName());
        names.update(body);
    }
    const mzComStringC planeName = names.makeFree(sketch.getName() + "_CPY");
    // Goes before the sketch, which will refer to it by name.
    names.insertBefore(sketch, m3dAbsPlaneC::create(planeName, *placement, false).getNode());
    sketch.setMatrix(*placement);
    sketch.removeChild<m3dSketchOnC>();
    sketch.getSketchOn().setPlaneName(planeName);
    names.update(sketch);

    // Doubled, as the body now covers both sides in one go: from z = -10 forward by 20 to 10, or
    // from +30 degrees reversed by 60 to -30.
    body.getParam().setValue(2 * value);
    body.setMode(body.isExtrude() ? m3dFeatParamFieldC::forward : m3dFeatParamFieldC::reversed);
    // There are no new pieces, but expansions made of the former body have to go.
    repeatPieces(names, body, {});
    return true;
}

} // namespace

bool convertSymmetric(m3dFeatBodyC& body, m3dFeatureNamesC& names) {
    if (body.findChild<m3dFeatParamFieldC>().getMode() != m3dFeatParamFieldC::symmetric ||
        !body.getOwningList().hasKey<m3dPartItemsC>() || !(body.isExtrude() || body.isRotate()))
        return false;
    const m3dSketchC sketch = names.findSketchFor(body, body.getUsedSketchName());
    if (!sketch.isValid()) return false;
    if (body.isRotate() || viewAs<m3dFeatExtrudeC>(body).getDraftAngle() == 0)
        return startFromFarSide(names, body, sketch);
    splitIntoHalves(names, body, sketch);
    return true;
}

bool splitSections(m3dFeatSweepC& sweep, m3dFeatureNamesC& names) {
    const m3dNameListC sections = sweep.findChild<m3dFeatSweepSketchListC>().getAll();
    if (sections.size() < 3 || !names.isItem(sweep)) return false;
    // The sweep itself becomes the first piece. With sections A, B, C, D it keeps A and B, and the
    // loop adds B with C and C with D; neighbours share a section, so the pieces join.
    sweep.getSketchList().setAll({sections[0], sections[1]});
    names.update(sweep);

    std::vector<mzComStringC> pieces;
    m3dFeatGenC previous(sweep.getNode());
    for (int32_t i = 1; i + 1 < sections.count(); ++i) {
        m3dFeatSweepC piece(sweep.cloneNode());
        pieces.push_back(names.makeFree(sweep.getName() + mzComStringC::number(i) + "_CPY"));
        piece.setName(pieces.back());
        piece.getSketchList().setAll({sections[i], sections[i + 1]});
        previous = names.insertAfter(previous, piece.getNode());
    }
    repeatPieces(names, sweep, pieces);
    return true;
}

bool convertSymmetric(m3dFeatBodyC& body) {
    m3dFeatureNamesC names(body.getOwningList());
    return convertSymmetric(body, names);
}

bool splitSections(m3dFeatSweepC& sweep) {
    m3dFeatureNamesC names(sweep.getOwningList());
    return splitSections(sweep, names);
}
