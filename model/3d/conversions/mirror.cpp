/*
 * Replaces a mirror feature by reflected copies of the bodies that it names, with the sketches and
 * planes they rest on. The sources are collected and checked first, so a refusal comes before any
 * insertion. What is made then goes directly before the mirror feature, in the order plane,
 * sketch, body, so that an image stands behind those it refers to. The mirror feature marks that
 * spot and is therefore unlinked last.
 */
#include "model/3d/conversions/mirror.h"

#include "model/3d/features/body.h"
#include "model/3d/features/featureNames.h"
#include "model/3d/features/plane.h"
#include "model/3d/features/sketch.h"

#include <map>

namespace {

// The sketch is left unbound when the name leads to no body, which makes the whole conversion
// refuse.
struct mirrorSourceS {
    m3dFeatBodyC body;
    m3dSketchC sketch;
};

struct mirrorImagesS {
    // Moved as its own class has it.
    metaTreePtrT reflected(metaTreePtrT copy) const {
        m3dGeomOpBaseC(copy).transform(reflection);
        return copy;
    }

    // Answers with its name, which all images of the source share. Another bearer of it would take references from
    // them, or lose its own.
    mzComStringC add(m3dFeatGenC image, const m3dFeatGenC& source) {
        // Asking for a name also reserves it: the insertion fails just for names that are already
        // there.
        const auto take = [&](const mzComStringC& name) { return !taken.insert(name).second; };
        // A second image of the same source takes the known name, yet its own node is still
        // inserted.
        const auto [known, isNew] = imageNames.try_emplace({image.getKey(), source.getNode().reference()});
        if (isNew) known->second = firstFreeName(source.getName() + suffix, take);
        image.setName(known->second);
        names.insertBefore(mirror, image.getNode());
        return known->second;
    }

    // Whatever kind of plane the source is, its image is an absolute one made from the matrix, so
    // nothing of the source's definition has to be reflected.
    mzComStringC addPlane(m3dPlaneC source) {
        return add(m3dFeatGenC(reflected(m3dAbsPlaneC::create({}, source.getMatrix(), false).getNode())), source);
    }

    mzComStringC addSketch(const m3dSketchC& source) {
        m3dSketchC image(reflected(source.cloneNode()));
        if (image.getSketchOn().hasPlaneParam()) {
            // Read first, because the name goes with the child that is removed next.
            const mzComStringC plane = image.getSketchOn().getPlaneName();
            image.removeChild<m3dSketchOnC>();
            image.getSketchOn().setPlaneName(addPlane(viewAs<m3dPlaneC>(names.findFor(source, plane))));
        }
        return add(image, source);
    }

    // For an outer feature that the image of the body's history names. Faces stay with the solid that they are on.
    mzComStringC imageOf(const m3dFeatBodyC& body, const mzComStringC& name) {
        const m3dFeatGenC feature = names.findFor(body, name);
        const bool isPlane = feature.hasKey<m3dPlaneC>();
        if (!isPlane && !feature.hasKey<m3dSketchC>()) return name;
        const auto known = imageNames.find({feature.getKey(), feature.getNode().reference()});
        if (known != imageNames.end()) return known->second;
        return isPlane ? addPlane(viewAs<m3dPlaneC>(feature)) : addSketch(viewAs<m3dSketchC>(feature));
    }

    void addBody(const mirrorSourceS& source) {
        const mzComStringC sketch = addSketch(source.sketch);
        m3dFeatBodyC image(reflected(source.body.cloneNode()));
        image.setUsedSketchName(sketch);
        m3dFeatureNamesC(image.findChild<m3dFeatAlternateHistoryC>())
            .forEachOuterReference([&](m3dFeatGenC& user, const mzComStringC& name) {
                // `imageOf` may insert further planes and sketches here; they come before the
                // body, which is added after this loop.
                user.renameReference(name, name == source.sketch.getName() ? sketch : imageOf(source.body, name));
            });
        add(image, source.body);
    }

    m3dFeatureNamesC& names;
    const m3dFeatGenC& mirror;
    mMatrixT<4> reflection;
    mzComStringC suffix;
    // Of the names with the suffix. No other can be that of an image.
    std::set<mzComStringC> taken{};
    // By the image's tag and its source.
    std::map<std::pair<mzComStringC, metaNodeRef>, mzComStringC> imageNames{};
};

} // namespace

mMatrixT<4> mirrorTransform(const mVectorT<3>& point, const mVectorT<3>& normal) {
    // Takes away twice the part along the normal. With normal (0, 0, 1) and point (0, 0, 5) the z
    // axis becomes (0, 0, -1) and the translation (0, 0, 10), so z = 7 goes to 3 and z = 5 stays.
    const auto reflected = [&](const mVectorT<3>& axis) { return axis - normal * (2 * normal.dot(axis)); };
    return mMatrixT<4>()
        .setIdentity()
        .setXAxis(reflected({1, 0, 0}))
        .setYAxis(reflected({0, 1, 0}))
        .setZAxis(reflected({0, 0, 1}))
        .setTranslation(normal * (2 * normal.dot(point)));
}

int convertMirrorFeature(m3dFeatGenC& mirror) {
    const m3dFeatureBaseCollectionC list = mirror.getOwningList();
    m3dFeatureNamesC names(list);
    auto plane = viewAs<m3dPlaneC>(names.findBaseFor(mirror, getMirrorPlaneName(mirror)));
    if (!plane.isPlane()) return 0;

    std::vector<mirrorSourceS> sources;
    getMirrorBaseFeats(mirror).forEach([&](const m3dFeatMirrorBaseFeatC& base) {
        const auto body = viewAs<m3dFeatBodyC>(names.findBaseFor(mirror, base.getName()));
        sources.push_back({body, body.isBody() ? names.findSketchFor(body, body.getUsedSketchName()) : m3dSketchC()});
    });
    for (const mirrorSourceS& source : sources)
        if (!source.sketch.isValid()) return 0;

    const mMatrixT<4> placement = plane.getMatrix();
    mirrorImagesS images{names, mirror, mirrorTransform(placement.getTranslation(), placement.getZAxis()),
                         "_MIOP" + mzComStringC::number(list.getChildCount())};
    // Used as a walk over the features: the answer false keeps the search going to the end.
    list.findStoredIf([&](const m3dFeatGenC& each) {
        if (const mzComStringC name = each.getName(); name.contains(images.suffix)) images.taken.insert(name);
        return false;
    });
    for (const mirrorSourceS& source : sources) images.addBody(source);
    return mirror.unlink();
}
