#include "model/param/featureVector.h"

#include "model/param/document.h"

namespace {

template<class List>
typename List::value_type elementOrDefault(const List& list, std::size_t index) {
    return index < list.size() ? list[index] : typename List::value_type();
}

template<class List>
bool listBeginsWith(const List& list, const List& wanted, auto isSame) {
    for (std::size_t i = 0; i < wanted.size(); ++i)
        if (!isSame(elementOrDefault(list, i), wanted[i])) return false;
    return true;
}

void scaleVectors(const auto& list, double factor, const std::vector<m3dParamInvarianceS>& invariances) {
    std::size_t index = 0;
    list.forEach([&](auto& vector) {
        if (!elementOrDefault(invariances, index++).scale) vector.scale(factor);
    });
}

template<std::size_t N>
mVectorT<N> movedElement(const mVectorT<N>& element, const mMatrixT<4>& matrix, m3dParamInvarianceS invariant) {
    mVectorT<3> moved(element);
    if (!invariant.rotation) moved = matrix.transformDirection(moved);
    if (!invariant.translation) moved = moved + matrix.getTranslation();
    return mVectorT<N>(moved);
}

} // namespace

bool m3dParamElementsS::beginWith(const m3dParamElementsS& wanted) const {
    const auto sameVector = [](const auto& a, const auto& b) { return a.isEqual(b, m3dParamTolerance); };
    return listBeginsWith(longs, wanted.longs, std::equal_to()) &&
           listBeginsWith(doubles, wanted.doubles, isSameParamNumber) &&
           listBeginsWith(strings, wanted.strings, std::equal_to()) &&
           listBeginsWith(vectors2d, wanted.vectors2d, sameVector) &&
           listBeginsWith(vectors3d, wanted.vectors3d, sameVector);
}

m3dParamFeatureVectorDescC m3dParamFeatureVectorC::getDesc() const {
    return getDocument().findFeatureVectorDesc(getType());
}

m3dParamElementsS m3dParamFeatureVectorC::getElements() const {
    return {findChild<m3dParamFeatureVectorLongElementsC>().getValues(),
            findChild<m3dParamFeatureVectorDoubleElementsC>().getValues(),
            findChild<m3dParamFeatureVectorStringElementsC>().getAll(),
            findChild<m3dParamFeatureVectorVector2dElementsC>().getPoints(),
            findChild<m3dParamFeatureVectorVector3dElementsC>().getPoints()};
}

int m3dParamFeatureVectorC::scale(double factor) {
    scaleElements(factor, getDesc().getInvariances());
    return 1;
}

void m3dParamFeatureVectorC::scaleElements(double factor, const m3dParamInvariancesS& invariances) {
    metaTreePtrT number = findChild<m3dParamFeatureVectorDoubleElementsC>().getFirst();
    for (std::size_t i = 0; number; ++i, number = number.nextSibling())
        if (!elementOrDefault(invariances.doubles, i).scale) writeValue<double>(number, number.getDouble() * factor);
    scaleVectors(findChild<m3dParamFeatureVectorVector2dElementsC>(), factor, invariances.vectors2d);
    scaleVectors(findChild<m3dParamFeatureVectorVector3dElementsC>(), factor, invariances.vectors3d);
}

m3dParamFeatureVectorC m3dParamFeatureVectorC::transformed(const mMatrixT<4>& matrix,
                                                           const m3dParamInvariancesS& invariances) const {
    const m3dParamElementsS elements = getElements();
    m3dParamFeatureVectorC result = createNew();
    result.setType(getType());
    for (const int32_t value : elements.longs) result.addLongElement(value);
    for (const double value : elements.doubles) result.addDoubleElement(value);
    for (const mzComStringC& value : elements.strings) result.addStringElement(value);
    for (std::size_t i = 0; i < elements.vectors2d.size(); ++i)
        result.addVector2dElement(
            movedElement(elements.vectors2d[i], matrix, elementOrDefault(invariances.vectors2d, i)));
    for (std::size_t i = 0; i < elements.vectors3d.size(); ++i)
        result.addVector3dElement(
            movedElement(elements.vectors3d[i], matrix, elementOrDefault(invariances.vectors3d, i)));
    return result;
}
