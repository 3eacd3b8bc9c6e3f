#include "model/param/location.h"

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

mMatrixT<4> matrixFromPosition(const tripleT& position) { return mMatrixT<4>().setIdentity().setTranslation(position); }

mMatrixT<4> matrixFromDirection(const tripleT& direction) {
    mMatrixT<4> matrix = matrixFromPosition({});
    mVectorT<3> x = perpendicularOf(direction);
    if (!std::isnormal(x.length())) return matrix;
    x.setLength(1.0);
    return matrix.setXAxis(x).setYAxis(direction.cross(x)).setZAxis(direction);
}

// Only a direction of no length stands for no rotation at all, so it stays for as long as nothing turns it.
tripleT directionOfMatrix(const mMatrixT<4>& matrix, const tripleT& stored) {
    const bool unturned = matrixFromDirection(stored).setTranslation(matrix.getTranslation()).isEqual(matrix, 0.0);
    return unturned ? stored : matrix.getZAxis();
}

double angleYOfMatrix(const mMatrixT<4>& matrix) {
    const mVectorT<3> x = matrix.getXAxis();
    return std::atan2(-x.z(), mVectorT<2>(x).length()) * degreesPerRadian;
}

// Then the turns about Z and X are one, which counts as that about X.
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
    case position: return matrixFromPosition(first);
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

    const int32_t turn = positioned ? 3 : 0;
    if (kind == positionAngles || kind == angles) setTripleAt(values, turn, anglesOfMatrix(matrix));
    if (kind == positionDirection || kind == direction)
        setTripleAt(values, turn, directionOfMatrix(matrix, tripleAt(values, turn)));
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
