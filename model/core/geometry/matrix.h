// Square matrices of doubles, column by column: row i of column k is element k * N + i. A 4x4 matrix is a placement in
// space with three axes and a translation, a 3x3 one transforms the point (x, y, 1), a 2x2 one turns the plane.
#pragma once

#include "model/core/geometry/vector.h"

#include <numbers>
#include <utility>

template<std::size_t N>
class mMatrixT : public mElementsT<mMatrixT<N>, N * N> {
    // A point, or a column without its bottom row.
    using point = mVectorT<N - 1>;

public:
    using mElementsT<mMatrixT, N * N>::mElementsT;
    constexpr mMatrixT() = default;
    constexpr explicit mMatrixT(const double* values, bool transpose = false) {
        this->assign(values, N * N);
        if (transpose) *this = getTransposed();
    }
    mMatrixT(double x, double y, double z, double degrees) requires(N == 4) { setRotation(x, y, z, degrees); }

    constexpr mMatrixT& setIdentity() {
        *this = {};
        for (std::size_t i = 0; i < N; ++i) setElement(i, i, 1.0);
        return *this;
    }
    constexpr mMatrixT& setElement(std::size_t column, std::size_t row, double value) {
        (*this)[column * N + row] = value;
        return *this;
    }
    constexpr mMatrixT& setValues(const double* values, int count) {
        return this->assign(values, std::size_t(std::max(count, 0)));
    }
    // The last element of the diagonal.
    constexpr double& scaleElement() { return (*this)[N * N - 1]; }
    constexpr double scaleElement() const { return (*this)[N * N - 1]; }

    constexpr point getXAxis() const { return column(0); }
    constexpr point getYAxis() const { return column(1); }
    constexpr point getZAxis() const requires(N == 4) { return column(2); }
    constexpr point getTranslation() const { return column(N - 1); }
    constexpr mMatrixT& setXAxis(const point& axis) { return setColumn(0, axis); }
    constexpr mMatrixT& setYAxis(const point& axis) { return setColumn(1, axis); }
    constexpr mMatrixT& setZAxis(const point& axis) requires(N == 4) { return setColumn(2, axis); }
    constexpr mMatrixT& setTranslation(const point& translation) { return setColumn(N - 1, translation); }
    constexpr mMatrixT& scaleTranslation(double factor) { return setTranslation(getTranslation() * factor); }
    // From the top row down, as far as the vector reaches.
    template<std::size_t Rows>
    constexpr mMatrixT& setColumn(std::size_t index, const mVectorT<Rows>& values) requires(Rows <= N) {
        for (std::size_t row = 0; row < Rows; ++row) setElement(index, row, values[row]);
        return *this;
    }

    // Right-handed about the axis (x, y, z) through the origin.
    mMatrixT& setRotation(double axisX, double axisY, double axisZ, double degrees) requires(N == 4) {
        const point axis = point(axisX, axisY, axisZ).setLength(1.0);
        const double x = axis.x(), y = axis.y(), z = axis.z();
        const double radians = degrees * std::numbers::pi / 180.0, c = std::cos(radians), s = std::sin(radians);
        return setIdentity()
            .setXAxis({x * x + c * (1 - x * x), x * y * (1 - c) + z * s, z * x * (1 - c) - y * s})
            .setYAxis({x * y * (1 - c) - z * s, y * y + c * (1 - y * y), y * z * (1 - c) + x * s})
            .setZAxis({z * x * (1 - c) + y * s, y * z * (1 - c) - x * s, z * z + c * (1 - z * z)});
    }

    // `b` acts first.
    friend constexpr mMatrixT operator*(const mMatrixT& a, const mMatrixT& b) {
        mMatrixT product;
        for (std::size_t k = 0; k < N; ++k) product.setColumn(k, a.times(b.data() + k * N));
        return product;
    }
    // The bottom row takes no part: nothing is divided.
    friend constexpr point operator*(const mMatrixT& matrix, const point& placed) {
        mVectorT<N> homogeneous(placed);
        homogeneous[N - 1] = 1.0;
        return point(matrix.times(homogeneous.data()));
    }
    constexpr point transformDirection(const point& direction) const {
        return mMatrixT(*this).setTranslation({}) * direction;
    }
    constexpr point transformPoint2d(const mVectorT<2>& placed) const requires(N == 4) { return *this * point(placed); }

    constexpr mMatrixT getTransposed() const { return transposedUpTo(N); }
    // Of a rigid placement only: no scale or shear is undone.
    constexpr mMatrixT getInverse() const requires(N == 4) {
        mMatrixT inverse = transposedUpTo(3).setTranslation({});
        return inverse.setTranslation(-(inverse * getTranslation()));
    }
    constexpr bool isLeftHanded() const requires(N == 4) { return getXAxis().cross(getYAxis()).dot(getZAxis()) < 0.0; }

private:
    constexpr point column(std::size_t index) const { return point().assign(this->data() + index * N, N - 1); }

    constexpr mVectorT<N> times(const double* factors) const {
        mVectorT<N> sums;
        for (std::size_t k = 0; k < N; ++k)
            for (std::size_t row = 0; row < N; ++row) sums[row] += (*this)[k * N + row] * factors[k];
        return sums;
    }

    constexpr mMatrixT transposedUpTo(std::size_t size) const {
        mMatrixT result = *this;
        for (std::size_t k = 0; k < size; ++k)
            for (std::size_t row = 0; row < k; ++row) std::swap(result[k * N + row], result[row * N + k]);
        return result;
    }
};
