#include "model/3d/conversions/mirror.h"

#include "model/3d/features/body.h"
#include "model/3d/features/featureList.h"
#include "model/3d/features/plane.h"
#include "model/3d/features/sketch.h"

#include <unordered_map>

namespace {

struct mirrorSourceS {
    m3dFeatBodyC body;
    m3dSketchC sketch;
};

struct mirrorImagesS {
    // Images of one sketch share a name. Any other bearer of it would give the body another shape.
    mzComStringC nameForImageOf(const m3dSketchC& sketch) {
        const auto isTaken = [&](const mzComStringC& name) { return list.findStoredByName(name).isValid(); };
        const auto [known, isNew] = sketchNames.try_emplace(sketch.getNode());
        if (isNew) known->second = firstFreeName(sketch.getName() + suffix, isTaken);
        return known->second;
    }

    // Moved as its own class has it.
    template<class View>
    View append(metaTreePtrT node, const mzComStringC& name) {
        View image(list.appendChild(node));
        m3dGeomOpBaseC(node).transform(reflection);
        image.setName(name);
        return image;
    }

    void appendAllOf(mirrorSourceS& source) {
        m3dSketchC sketch(source.sketch.cloneNode());
        if (sketch.getSketchOn().hasPlaneParam()) {
            auto plane = viewAs<m3dPlaneC>(list.findByName(sketch.getSketchOn().getPlaneName()));
            const metaTreePtrT copy = m3dAbsPlaneC::create({}, plane.getMatrix(), false).getNode();
            sketch.removeChild<m3dSketchOnC>();
            sketch.getSketchOn().setPlaneName(append<m3dPlaneC>(copy, plane.getName() + suffix).getName());
        }
        append<m3dSketchC>(sketch.getNode(), nameForImageOf(source.sketch));
        append<m3dFeatBodyC>(source.body.cloneNode(), source.body.getName() + suffix)
            .setUsedSketchName(sketch.getName());
    }

    m3dFeatureBaseCollectionC list;
    mMatrixT<4> reflection;
    mzComStringC suffix;
    std::unordered_map<metaTreePtrT, mzComStringC> sketchNames{};
};

} // namespace

mMatrixT<4> mirrorTransform(const mVectorT<3>& point, const mVectorT<3>& normal) {
    const auto reflected = [&](const mVectorT<3>& axis) { return axis - normal * (2 * normal.dot(axis)); };
    return mMatrixT<4>()
        .setIdentity()
        .setXAxis(reflected({1, 0, 0}))
        .setYAxis(reflected({0, 1, 0}))
        .setZAxis(reflected({0, 0, 1}))
        .setTranslation(normal * (2 * normal.dot(point)));
}

int convertMirrorFeature(m3dFeatGenC& mirror) {
    m3dFeatureBaseCollectionC list = mirror.getOwningList();
    auto plane = viewAs<m3dPlaneC>(list.findByName(getMirrorPlaneName(mirror)));
    if (!plane.isPlane()) return 0;

    std::vector<mirrorSourceS> sources;
    getMirrorBaseFeats(mirror).forEach([&](const m3dFeatMirrorBaseFeatC& base) {
        auto body = viewAs<m3dFeatBodyC>(list.findByName(base.getName()));
        sources.push_back({body, body.isBody() ? body.getSketch() : m3dSketchC()});
    });
    for (const mirrorSourceS& source : sources)
        if (!source.sketch.isSketch()) return 0;

    const mMatrixT<4> placement = plane.getMatrix();
    mirrorImagesS images{list, mirrorTransform(placement.getTranslation(), placement.getZAxis()),
                         "_MIOP" + mzComStringC::number(list.count())};
    for (mirrorSourceS& source : sources) images.appendAllOf(source);
    return mirror.unlink();
}
