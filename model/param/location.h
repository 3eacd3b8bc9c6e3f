// A placement, stored as its kind and up to six numbers: PLOC(TYPE(0) PLOCVALS(x y z a b c)). Missing numbers read
// as 0. The angles are degrees about the axes Z, Y and X, of which X acts first; a direction is the Z axis.
#pragma once

#include "model/core/geometry/matrix.h"
#include "model/param/entity.h"

// Rx(rx) * Ry(ry) * Rz(rz), in degrees.
mMatrixT<4>& setRotationXYZ(mMatrixT<4>& matrix, double rx, double ry, double rz);

using m3dParamLocationValuesC = metaObjTaggedT<metaObjListValContainerT<double>, "PLOCVALS">;

class m3dParamLocationC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PLOC";

    enum kindE : int32_t { positionAngles, positionDirection, position, direction, angles };

    int32_t getType(bool* found = nullptr) { return child<metaObjIntC, "TYPE">().getValue(found); }
    bool isPositionAngles() { return getType() == positionAngles; }
    bool isPositionDirection() { return getType() == positionDirection; }
    bool isPosition() { return getType() == position; }
    bool isDirection() { return getType() == direction; }
    bool isAngles() { return getType() == angles; }
    bool isOfKnownKind() { return isValid() && getType() >= positionAngles && getType() <= angles; }

    m3dParamLocationValuesC getValues() { return child<m3dParamLocationValuesC>(); }
    int32_t getValueCount() { return getValues().getChildCount(); }
    double getValue(int32_t index) { return readValue<double>(getValues().getChildAt(index)); }
    bool appendValue(double value) {
        getValues().append(value);
        return true;
    }

    double getX() { return hasPosition() ? getValue(0) : 0.0; }
    double getY() { return hasPosition() ? getValue(1) : 0.0; }
    double getZ() { return hasPosition() ? getValue(2) : 0.0; }
    // Of the matrix: at least 0 and below 360.
    double getAngleZ();
    double getAngleY();
    double getAngleX();

    // All zeros for an unknown kind. A direction of no length is no rotation.
    mMatrixT<4> getMatrix();
    // Keeps only what the kind can hold.
    void setMatrix(const mMatrixT<4>& matrix);

    // In place, and so for all who refer to it.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;

    template<class E = m3dParamFeatureInstanceC>
    metaBlockArrayT<E> getFeatureInstances() const {
        return referencedBy<E, m3dParamLocationC>();
    }

private:
    bool hasPosition() { return getType() >= positionAngles && getType() <= position; }
};
