// Vectors and matrices in tests: how they are compared, and shown when that fails.
#pragma once

#include "model/core/geometry/matrix.h"

#include <gmock/gmock.h>

#include <vector>

// GoogleTest calls this when an assertion fails; the coordinates 1 and 2 are shown as (1, 2).
template<std::size_t N>
void PrintTo(const mVectorT<N>& vector, std::ostream* out) {
    for (std::size_t i = 0; i < N; ++i) *out << (i ? ", " : "(") << vector[i];
    *out << ')';
}

// The values come out as one flat list of N * N numbers, in the order in which they lie in memory.
template<std::size_t N>
void PrintTo(const mMatrixT<N>& matrix, std::ostream* out) {
    *out << testing::PrintToString(std::vector<double>(matrix.data(), matrix.data() + N * N));
}

// The default type serves calls that give both points as braced lists, from which no type can be
// deduced.
template<class Value = mVectorT<2>>
testing::AssertionResult isAt(const Value& found, const Value& wanted, double tolerance = 1e-9) {
    if (found.isEqual(wanted, tolerance)) return testing::AssertionSuccess();
    return testing::AssertionFailure() << testing::PrintToString(found) << " for " << testing::PrintToString(wanted);
}

// The result converts to bool only explicitly, and its failure text is dropped here.
MATCHER_P(isCloseTo, wanted, "") { return bool(isAt(arg, wanted)); }
// For `Pointwise`.
MATCHER(areClose, "") { return bool(isAt(std::get<0>(arg), std::get<1>(arg))); }

inline mMatrixT<4> shiftBy(const mVectorT<3>& way) { return mMatrixT<4>().setIdentity().setTranslation(way); }
