// A thread on a part: its measures, its axis, and the ends of its own diameter and of that of the feature under it.
// ANNOTATIONTHREAD(ANNOTATIONTHREADSPEC(ANNOTATIONCYLTHREADSPEC or ANNOTATIONCONTHREADSPEC))
#pragma once

#include "model/3d/annotations/annotation.h"

using m3dAnnotationThreadAxisDirectionC = metaObjTaggedT<metaObjPoint3dC, "ANNOTHAXISDIR">;
using m3dAnnotationThreadAxisStartPointC = metaObjTaggedT<metaObjPoint3dC, "ANNOTHAXISPNT">;
using m3dAnnotationThreadDiameterStartPointC = metaObjTaggedT<metaObjPoint3dC, "ANNOTHDIASTARTPNT">;
using m3dAnnotationThreadDiameterEndPointC = metaObjTaggedT<metaObjPoint3dC, "ANNOTHDIAENDPNT">;
using m3dAnnotationThreadFeatureDiameterStartPointC = metaObjTaggedT<metaObjPoint3dC, "ANNOFTDIASTARTPNT">;
using m3dAnnotationThreadFeatureDiameterEndPointC = metaObjTaggedT<metaObjPoint3dC, "ANNOFTDIAENDPNT">;

// What cylinder and conic threads have in common, which is all their data. Each diameter is held
// twice, as a number and as a pair of end points, and the setters do not keep the two in step.
// `scale` changes both: a diameter of 8 with its ends 8 apart becomes 16 and 16 at factor 2.
class m3dAnnotationThreadSpecificationC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    double getThreadDiameter(bool* found = nullptr) const { return getNumber<"THDIA">(found); }
    double getThreadLength(bool* found = nullptr) const { return getNumber<"THLEN">(found); }
    // A length, not a count of turns: `scale` multiplies it, so 1.5 becomes 3 at factor 2.
    double getThreadPitch(bool* found = nullptr) const { return getNumber<"THPITCH">(found); }
    double getFeatureDiameter(bool* found = nullptr) const { return getNumber<"THFEATDIA">(found); }
    // Sets the number alone. Whoever changes the diameter from 8 to 10 must also set its two end
    // points 10 apart.
    void setThreadDiameter(double length) { setNumber<"THDIA">(length); }
    void setThreadLength(double length) { setNumber<"THLEN">(length); }
    void setThreadPitch(double length) { setNumber<"THPITCH">(length); }
    void setFeatureDiameter(double length) { setNumber<"THFEATDIA">(length); }

    // Not const, like the five point getters after it: `child` creates a missing node, so even
    // reading may change the tree. The vector is returned as stored, without being normalised
    // here.
    mVectorT<3> getAxisDirection() { return child<m3dAnnotationThreadAxisDirectionC>().getVector(); }
    mVectorT<3> getAxisStartPoint() { return child<m3dAnnotationThreadAxisStartPointC>().getVector(); }
    mVectorT<3> getDiameterStartPoint() { return child<m3dAnnotationThreadDiameterStartPointC>().getVector(); }
    mVectorT<3> getDiameterEndPoint() { return child<m3dAnnotationThreadDiameterEndPointC>().getVector(); }
    // The ends of the feature's diameter are separate nodes from those of the thread's, so moving
    // one pair leaves the other behind; `transform` maps both.
    mVectorT<3> getFeatureDiameterStartPoint() {
        return child<m3dAnnotationThreadFeatureDiameterStartPointC>().getVector();
    }
    mVectorT<3> getFeatureDiameterEndPoint() {
        return child<m3dAnnotationThreadFeatureDiameterEndPointC>().getVector();
    }
    // Stores the vector as it is given; a caller who needs unit length has to normalise it first.
    void setAxisDirection(const mVectorT<3>& value) { child<m3dAnnotationThreadAxisDirectionC>().set(value); }
    void setAxisStartPoint(const mVectorT<3>& value) { child<m3dAnnotationThreadAxisStartPointC>().set(value); }
    void setDiameterStartPoint(const mVectorT<3>& value) { child<m3dAnnotationThreadDiameterStartPointC>().set(value); }
    void setDiameterEndPoint(const mVectorT<3>& value) { child<m3dAnnotationThreadDiameterEndPointC>().set(value); }
    void setFeatureDiameterStartPoint(const mVectorT<3>& value) {
        child<m3dAnnotationThreadFeatureDiameterStartPointC>().set(value);
    }
    void setFeatureDiameterEndPoint(const mVectorT<3>& value) {
        child<m3dAnnotationThreadFeatureDiameterEndPointC>().set(value);
    }

    // Multiplies the four measures and the five points, and leaves the axis direction alone
    // because it has no size to scale.
    int scale(double factor) override;
    // Turns the axis direction and maps the five points, but leaves the measures. A change of size
    // therefore has to come through `scale`.
    int transform(const mMatrixT<4>& matrix) override;
};

// It differs from the conic class by its tag alone; both inherit their scaling and transforming.
class m3dAnnotationCylinderThreadSpecificationC : public m3dAnnotationThreadSpecificationC {
public:
    using m3dAnnotationThreadSpecificationC::m3dAnnotationThreadSpecificationC;
    static constexpr const char* classKey = "ANNOTATIONCYLTHREADSPEC";
};

class m3dAnnotationConicThreadSpecificationC : public m3dAnnotationThreadSpecificationC {
public:
    using m3dAnnotationThreadSpecificationC::m3dAnnotationThreadSpecificationC;
    static constexpr const char* classKey = "ANNOTATIONCONTHREADSPEC";
};

// The node between the annotation and its specification. It has no geometry of its own and hands
// both operations to its first child; further children are not touched.
class m3dAnnotationThreadSpecificationContainerC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
    static constexpr const char* classKey = "ANNOTATIONTHREADSPEC";

    // The first child, whatever its tag.
    m3dAnnotationThreadSpecificationC getSpecification() const {
        // Viewed as the common class, which has the getters for either kind; only the node's tag
        // still tells a cylinder from a cone.
        return m3dAnnotationThreadSpecificationC(getChildAt(0));
    }

    // This runs the common class's version without a lookup by tag, so an override in the cylinder
    // or conic class would not be reached from here.
    int scale(double factor) override { return getSpecification().scale(factor); }
    int transform(const mMatrixT<4>& matrix) override { return getSpecification().transform(matrix); }
};

class m3dAnnotationThreadC : public m3dAnnotationC {
public:
    using m3dAnnotationC::m3dAnnotationC;
    static constexpr const char* classKey = "ANNOTATIONTHREAD";

    // Creates the container when it is missing, but not the specification inside it.
    m3dAnnotationThreadSpecificationContainerC getSpecificationContainer() {
        return child<m3dAnnotationThreadSpecificationContainerC>();
    }
    m3dAnnotationThreadSpecificationC getSpecification() { return getSpecificationContainer().getSpecification(); }

    // Goes straight to the specification, past the container's own version, with the same effect.
    // The text in FACD is left as it is.
    int scale(double factor) override { return getSpecification().scale(factor); }
    int transform(const mMatrixT<4>& matrix) override { return getSpecification().transform(matrix); }
};
