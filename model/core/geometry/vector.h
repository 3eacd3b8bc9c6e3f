// Points and directions of two, three and four doubles, and the plane geometry that all shapes share.
// They are plain values: nothing here touches the tree, fails or allocates.
#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstddef>

// Points that are nearer to each other, or to a line or a plane, coincide: in whatever unit their document has.
inline constexpr double negligibleLength = 1e-8;
// Between two directions: above it they are the same, and within `perpendicularCosine` of 0 at right angles.
inline constexpr double parallelCosine = 0.99999999, perpendicularCosine = 1e-8;

// Unlike std::min and std::max they settle equal values and NaNs this way round.
constexpr double maxOf(double a, double b) { return a > b ? a : b; }
constexpr double minOf(double a, double b) { return a > b ? b : a; }

// What vectors and matrices have in common: their doubles, all 0 at first.
template<class Self, std::size_t Count>
class mElementsT {
public:
    constexpr mElementsT() = default;
    constexpr explicit mElementsT(double fill) { std::fill_n(elements_, Count, fill); }
    // The flag asks for zeros; they are there without it too, as the compiler drops those that are overwritten.
    constexpr explicit mElementsT(std::same_as<bool> auto) {}

    constexpr double* data() { return elements_; }
    constexpr const double* data() const { return elements_; }
    constexpr double& operator[](std::size_t index) { return elements_[index]; }
    constexpr double operator[](std::size_t index) const { return elements_[index]; }

    // Elements past `count` stay; values past the last element are left out.
    constexpr Self& assign(const double* values, std::size_t count) {
        for (std::size_t i = 0; i < std::min(count, Count); ++i) elements_[i] = values[i];
        return self();
    }

    bool isEqual(const Self& other, double tolerance) const {
        return std::equal(elements_, elements_ + Count, other.data(),
                          [&](double a, double b) { return std::abs(a - b) <= tolerance; });
    }

protected:
    constexpr Self& self() { return static_cast<Self&>(*this); }

private:
    double elements_[Count]{};
};

template<std::size_t N>
class mVectorT : public mElementsT<mVectorT<N>, N> {
public:
    using mElementsT<mVectorT, N>::mElementsT;
    constexpr mVectorT() = default;
    constexpr mVectorT(double x, double y) requires(N == 2) { set({x, y}); }
    constexpr mVectorT(double x, double y, double z) requires(N == 3) { set({x, y, z}); }
    constexpr mVectorT(double x, double y, double z, double w) requires(N == 4) { set({x, y, z, w}); }
    // The leading components of a longer vector, or a shorter one filled up with zeros.
    template<std::size_t Other>
    constexpr explicit mVectorT(const mVectorT<Other>& other) {
        this->assign(other.data(), Other);
    }

    constexpr double& x() { return (*this)[0]; }
    constexpr double& y() { return (*this)[1]; }
    constexpr double& z() requires(N > 2) { return (*this)[2]; }
    constexpr double x() const { return (*this)[0]; }
    constexpr double y() const { return (*this)[1]; }
    constexpr double z() const requires(N > 2) { return (*this)[2]; }

    friend constexpr mVectorT operator+(mVectorT a, const mVectorT& b) {
        for (std::size_t i = 0; i < N; ++i) a[i] += b[i];
        return a;
    }
    friend constexpr mVectorT operator-(mVectorT a, const mVectorT& b) {
        for (std::size_t i = 0; i < N; ++i) a[i] -= b[i];
        return a;
    }
    friend constexpr mVectorT operator/(mVectorT a, double divisor) {
        for (std::size_t i = 0; i < N; ++i) a[i] /= divisor;
        return a;
    }
    friend constexpr mVectorT operator*(mVectorT a, double factor) { return a *= factor; }
    constexpr mVectorT operator-() const { return *this * -1.0; }
    constexpr mVectorT& operator*=(double factor) {
        for (std::size_t i = 0; i < N; ++i) (*this)[i] *= factor;
        return *this;
    }

    constexpr double dot(const mVectorT& other) const {
        double sum = x() * other.x();
        for (std::size_t i = 1; i < N; ++i) sum += (*this)[i] * other[i];
        return sum;
    }
    constexpr mVectorT cross(const mVectorT& b) const requires(N == 3) {
        return {y() * b.z() - z() * b.y(), z() * b.x() - x() * b.z(), x() * b.y() - y() * b.x()};
    }
    // Turned by +90 degrees.
    constexpr mVectorT perpendicular() const requires(N == 2) { return {-y(), x()}; }

    double length() const { return std::sqrt(dot(*this)); }
    // The zero vector turns into NaNs, with which every comparison is false: callers rely on that.
    mVectorT& setLength(double wanted) { return *this *= wanted / length(); }
    // Also for opposite directions; never for the zero vector. It is stricter than `parallelCosine`.
    bool isParallel(const mVectorT& other) const {
        return std::abs(1.0 - std::abs(dot(other) / (length() * other.length()))) <= 1e-10;
    }

private:
    constexpr void set(const double (&components)[N]) { this->assign(components, N); }
};

template<std::size_t N>
constexpr double dot(const mVectorT<N>& a, const mVectorT<N>& b) {
    return a.dot(b);
}

// Counter-clockwise from `a` to `b`: at least 0 and below 360.
double angleDeg2d(const mVectorT<2>& a, const mVectorT<2>& b);
// The lines have no ends. False, with `point` untouched, when they are parallel.
bool intersectLines2d(const mVectorT<2>& a0, const mVectorT<2>& a1, const mVectorT<2>& b0, const mVectorT<2>& b1,
                      mVectorT<2>& point);
// False, with `center` untouched, for points on one line.
bool circleCenter3Points(const mVectorT<2>& p1, const mVectorT<2>& p2, const mVectorT<2>& p3, mVectorT<2>& center);
// Whether `q` lies on the circle through the three points.
bool isOnCircle3Points(const mVectorT<2>& p0, const mVectorT<2>& p1, const mVectorT<2>& p2, const mVectorT<2>& q,
                       double tolerance);
