#include "model/param/location.h"

#include "model/3d/base/placement.h"

namespace {

constexpr double degreesPerRadian = 57.29577951308232;

// The numbers of every kind are one or two such triples.
using tripleT = mVectorT<3>;

tripleT tripleAt(const m3dParamLocationValuesC& values, int32_t first) {
    tripleT triple;
    metaTreePtrT number = values.getChildAt(first);
    for (std::size_t i = 0; i < 3; ++i, number = number.nextSibling()) triple[i] = readValue<double>(number);
    return triple;
}

// Fills a short list with zeros. A number that could not be computed leaves the stored one.
void setTripleAt(m3dParamLocationValuesC& values, int32_t first, const tripleT& triple) {
    for (int32_t count = values.getChildCount(); count < first + 3; ++count) values.append(0.0);
    metaTreePtrT number = values.getChildAt(first);
    for (std::size_t i = 0; i < 3; ++i, number = number.nextSibling())
        if (std::isfinite(triple[i])) number.setDouble(triple[i]);
}

mMatrixT<4> rotationFromAngles(const tripleT& zyx) {
    mMatrixT<4> z, y, x;
    return setRotationXYZ(z, 0, 0, zyx[0]) * setRotationXYZ(y, 0, zyx[1], 0) * setRotationXYZ(x, zyx[2], 0, 0);
}

// Not yet of length 1, and of none for a direction that has none.
mVectorT<3> perpendicularOf(const tripleT& d) {
    if (std::abs(d.x()) >= m3dParamTolerance) return {d.y(), -d.x(), 0};
    if (std::abs(d.y()) < m3dParamTolerance) return {0, -d.z(), 0};
    return {0, d.z(), -d.y()};
}

mMatrixT<4> matrixFromDirection(const tripleT& direction) {
    mMatrixT<4> matrix = makePlacement({});
    mVectorT<3> x = perpendicularOf(direction);
    if (!std::isnormal(x.length())) return matrix;
    x.setLength(1.0);
    return matrix.setXAxis(x).setYAxis(direction.cross(x)).setZAxis(direction);
}

// A direction of no length is no rotation, whereas (0, 0, 1) is a quarter turn about Z. So the stored one stays for as
// long as the matrix differs from its own by rounding only.
tripleT directionOfMatrix(const mMatrixT<4>& matrix, const tripleT& stored) {
    const mMatrixT<4> unturned = matrixFromDirection(stored).setTranslation(matrix.getTranslation());
    return unturned.isEqual(matrix, m3dParamTolerance) ? stored : matrix.getZAxis();
}

double angleYOfMatrix(const mMatrixT<4>& matrix) {
    const mVectorT<3> x = matrix.getXAxis();
    return std::atan2(-x.z(), mVectorT<2>(x).length()) * degreesPerRadian;
}

// At a quarter turn about Y the axes Z and X coincide, and the whole turn about them counts as that about X.
bool isAtPole(double angleY) { return std::abs(std::abs(angleY) - 90.0) < m3dParamTolerance; }

double angleZOfMatrix(const mMatrixT<4>& matrix) {
    const mVectorT<3> x = matrix.getXAxis();
    return isAtPole(angleYOfMatrix(matrix)) ? 0.0 : std::atan2(x.y(), x.x()) * degreesPerRadian;
}

double angleXOfMatrix(const mMatrixT<4>& matrix) {
    const mVectorT<3> y = matrix.getYAxis();
    const double angleY = angleYOfMatrix(matrix);
    if (isAtPole(angleY)) return std::atan2(y.x(), y.y()) * std::copysign(degreesPerRadian, angleY);
    return std::atan2(y.z(), matrix.getZAxis().z()) * degreesPerRadian;
}

tripleT anglesOfMatrix(const mMatrixT<4>& matrix) {
    return {angleZOfMatrix(matrix), angleYOfMatrix(matrix), angleXOfMatrix(matrix)};
}

// A tiny negative angle rounds to the full turn, which is 0.
double withinOneTurn(double angle) { return angle < 0 ? std::fmod(angle + 360.0, 360.0) : angle; }

} // namespace

mMatrixT<4>& setRotationXYZ(mMatrixT<4>& matrix, double rx, double ry, double rz) {
    const double p = rx * std::numbers::pi / 180.0, cp = std::cos(p), sp = std::sin(p);
    const double q = ry * std::numbers::pi / 180.0, cq = std::cos(q), sq = std::sin(q);
    const double r = rz * std::numbers::pi / 180.0, cr = std::cos(r), sr = std::sin(r);
    return matrix.setIdentity()
        .setXAxis({cq * cr, cp * sr + sp * sq * cr, sp * sr - cp * sq * cr})
        .setYAxis({-cq * sr, cp * cr - sp * sq * sr, sp * cr + cp * sq * sr})
        .setZAxis({sq, -sp * cq, cp * cq});
}

double m3dParamLocationC::getAngleZ() { return withinOneTurn(angleZOfMatrix(getMatrix())); }
double m3dParamLocationC::getAngleY() { return withinOneTurn(angleYOfMatrix(getMatrix())); }
double m3dParamLocationC::getAngleX() { return withinOneTurn(angleXOfMatrix(getMatrix())); }

mMatrixT<4> m3dParamLocationC::getMatrix() {
    const int32_t kind = getType();
    const m3dParamLocationValuesC values = getValues();
    const tripleT first = tripleAt(values, 0);
    switch (kind) {
    case positionAngles: return rotationFromAngles(tripleAt(values, 3)).setTranslation(first);
    case positionDirection: return matrixFromDirection(tripleAt(values, 3)).setTranslation(first);
    case position: return makePlacement(first);
    case direction: return matrixFromDirection(first);
    case angles: return rotationFromAngles(first);
    default: return {};
    }
}

void m3dParamLocationC::setMatrix(const mMatrixT<4>& matrix) {
    const int32_t kind = getType();
    m3dParamLocationValuesC values = getValues();
    const bool positioned = hasPosition();
    if (positioned) setTripleAt(values, 0, matrix.getTranslation());

    const int32_t rotationAt = positioned ? 3 : 0;
    if (kind == positionAngles || kind == angles) setTripleAt(values, rotationAt, anglesOfMatrix(matrix));
    if (kind == positionDirection || kind == direction)
        setTripleAt(values, rotationAt, directionOfMatrix(matrix, tripleAt(values, rotationAt)));
}

int m3dParamLocationC::scale(double factor) {
    if (!hasPosition()) return 1;
    metaTreePtrT number = getValues().getFirst();
    for (int i = 0; i < 3; ++i, number = number.nextSibling()) writeValue<double>(number, number.getDouble() * factor);
    return 1;
}

int m3dParamLocationC::transform(const mMatrixT<4>& matrix) {
    setMatrix(matrix * getMatrix());
    return 1;
}
