// A placement, stored as a list of 16 numbers, column by column. A list of any other shape reads as the identity.
#pragma once

#include "model/core/geometry/matrix.h"
#include "model/core/lists.h"

class metaObjMatrix4x4C : public metaObjListValContainerT<double> {
public:
    using metaObjListValContainerT::metaObjListValContainerT;

    mMatrixT<4> toMatrix4x4(bool* found = nullptr) const {
        mMatrixT<4> matrix;
        const bool wellFormed = readValues(matrix.data(), 16);
        if (found) *found = wellFormed;
        return wellFormed ? matrix : matrix.setIdentity();
    }
    void set(const mMatrixT<4>& matrix) { setValues(matrix.data(), 16); }
    // Only the translation is a length.
    void scale(double factor) { set(toMatrix4x4().scaleTranslation(factor)); }
};

class mObjMatrix4x4C : public metaObjMatrix4x4C {
public:
    using metaObjMatrix4x4C::metaObjMatrix4x4C;
    static constexpr const char* classKey = "MAT";
};
