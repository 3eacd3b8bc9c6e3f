#include "model/param/featureVectorDesc.h"

namespace {

template<class Desc, keyS Key>
std::vector<m3dParamInvarianceS> invariancesOf(const m3dParamElementDescsT<Desc, Key>& descs) {
    std::vector<m3dParamInvarianceS> invariances;
    descs.forEach([&](const Desc& each) {
        const auto desc = viewAs<m3dParamVectorElementDescC>(each);
        invariances.push_back(
            {desc.isScaleInvariant() != 0, desc.isTranslationInvariant() != 0, desc.isRotationInvariant() != 0});
    });
    return invariances;
}

} // namespace

m3dParamInvariancesS m3dParamFeatureVectorDescC::getInvariances() const {
    return {invariancesOf(findChild<m3dParamFeatureVectorDoubleElementDescsC>()),
            invariancesOf(findChild<m3dParamFeatureVectorVector2dElementDescsC>()),
            invariancesOf(findChild<m3dParamFeatureVectorVector3dElementDescsC>())};
}
