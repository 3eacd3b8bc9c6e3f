// A box whose edges run along the axes, as a plain value.
#pragma once

#include "model/core/geometry/matrix.h"

template<std::size_t N>
struct mBoxT {
    mVectorT<N> low, high;

    constexpr void enclose(const mVectorT<N>& point) {
        for (std::size_t i = 0; i < N; ++i) {
            low[i] = minOf(low[i], point[i]);
            high[i] = maxOf(point[i], high[i]);
        }
    }
    constexpr void enclose(const mBoxT& other) {
        enclose(other.low);
        enclose(other.high);
    }

    // The box around the images of all its corners: those of two would not enclose a turned one.
    constexpr mBoxT transformed(const mMatrixT<N + 1>& matrix) const {
        mBoxT image{matrix * low, matrix * low};
        for (unsigned choice = 1; choice < 1u << N; ++choice) {
            mVectorT<N> corner;
            for (std::size_t i = 0; i < N; ++i) corner[i] = choice >> i & 1 ? high[i] : low[i];
            image.enclose(matrix * corner);
        }
        return image;
    }
};
