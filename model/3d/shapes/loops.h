// The lists in which sketches keep their shapes. A LOOP is one closed profile: each shape starts where the one before
// it ends, and the first where the last ends.
#pragma once

#include "model/3d/shapes/shapes.h"

// Every child counts as a shape, whatever its tag.
class m3dShapesC : public mBaseShapes2dC, public m3dBaseObjC {
public:
    using mBaseShapes2dC::mBaseShapes2dC;

    int32_t getShapeCount() const { return count(); }
    m3dShapeBaseC getShapeAt(int32_t index) const { return m3dShapeBaseC(getNodeAt(index)); }
    // The node itself, or a copy; always a copy when the shape's view owns the node and would delete it.
    void addShape(const m3dShapeBaseC& shape, bool deepCopy = false) {
        append(shape.getNode(), deepCopy || shape.isOwner());
    }
    void removeAllShapes() { clear(); }

    // The first follows the last.
    m3dShapeBaseC getNextShape(const m3dShapeBaseC& shape) const;
    m3dShapeBaseC getPreviousShape(const m3dShapeBaseC& shape) const;

    // A line takes in the one before it when the two are parallel, and lines of no length go. One shape always stays.
    void mergeCollinearLines();
    // A list of nothing but one circle gets its upper and its lower half instead, counter-clockwise.
    int splitCircle();
};

class m3dLoopC : public m3dShapesC {
public:
    using m3dShapesC::m3dShapesC;
    static constexpr const char* classKey = "LOOP";
};

// The shapes of a sketch that belong to no loop.
class m3dSketchShapeCollectionC : public m3dShapesC {
public:
    using m3dShapesC::m3dShapesC;
    static constexpr const char* classKey = "SKETCHSHAPECOL";
};

// Those of a cosmetic sketch.
class m3dCosShapesC : public m3dShapesC {
public:
    using m3dShapesC::m3dShapesC;
    static constexpr const char* classKey = "COSSHAPES";
};

// A view on the sketch's own node.
class m3dLoopsC : public metaObjKeyContainerTemplateC<m3dLoopC>, public m3dBaseObjC {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;

    int32_t getTotalShapeCount() const;
    void scale(double factor);
    void transform(const mMatrixT<3>& matrix);
    int splitCircles();
};
