// The hatched areas of a figure. A loop has its own copy of its boundary, and references to the shapes that bound it.
// Numbering and scaling take every child of a list for an item, whatever its tag; of the pattern only the lines count.
// M2DHATCHES(M2DHATCH(M2DHATCHLINES(LINE ...)
//     M2DHATCHLOOPS(M2DHATCHLOOP(M2DHATCHLOOPGEOM M2DHATCHLOOPSHREFS) ...)) ...)
#pragma once

#include "model/2d/drawings/items.h"
#include "model/core/storage/reference.h"

// A shape of the figure that bounds a hatch.
class m2dHatchShapeC : public m2dShapeBaseC {
public:
    using m2dShapeBaseC::m2dShapeBaseC;

    void setHatchIndex(int32_t index) { setInt<"HATCHIDX">(index); }
};

class m2dHatchLoopRefListEntryC : public m2dBaseObjC, public metaObjectRefC {
public:
    using m2dBaseObjC::m2dBaseObjC;

    m2dShapeBaseC getTargetShape() const { return m2dShapeBaseC(getTargetNode()); }
};

class m2dHatchLoopRefListC : public m2dBaseObjC, public metaObjKeyContainerTemplateC<m2dHatchLoopRefListEntryC> {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "M2DHATCHLOOPSHREFS";

    void setHatchIndex(int32_t index) {
        forEachChild<m2dHatchLoopRefListEntryC>([&](const m2dHatchLoopRefListEntryC& entry) {
            viewAs<m2dHatchShapeC>(entry.getTargetShape()).setHatchIndex(index);
        });
    }
};

class m2dHatchLoopShapeListC : public mBaseShapes2dC {
public:
    using mBaseShapes2dC::mBaseShapes2dC;
    static constexpr const char* classKey = "M2DHATCHLOOPGEOM";
};

class m2dHatchLoopC : public m2dBaseObjC {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "M2DHATCHLOOP";

    m2dHatchLoopShapeListC getGeometry() { return child<m2dHatchLoopShapeListC>(); }
    m2dHatchLoopRefListC getShapeRefs() { return child<m2dHatchLoopRefListC>(); }

    void setHatchIndex(int32_t index) { getShapeRefs().setHatchIndex(index); }
    // The shapes that it refers to are the figure's to scale.
    void scale(double factor) { getGeometry().scale(factor); }
};

class m2dHatchLoopsC : public m2dBaseObjC, public metaObjKeyContainerTemplateC<m2dHatchLoopC> {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "M2DHATCHLOOPS";

    void setHatchIndex(int32_t index) {
        forEachChild<m2dHatchLoopC>([&](m2dHatchLoopC& loop) { loop.setHatchIndex(index); });
    }
    void scale(double factor) {
        forEachChild<m2dHatchLoopC>([&](m2dHatchLoopC& loop) { loop.scale(factor); });
    }
};

class m2dHatchLinesC : public m2dBaseObjC, public metaObjKeyContainerTemplateC<m2dLineC> {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "M2DHATCHLINES";

    void scale(double factor) {
        forEach([&](m2dLineC& line) { line.scale(factor); });
    }
};

class m2dHatchC : public m2dBaseObjC {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "M2DHATCH";

    m2dHatchLinesC getLines() { return child<m2dHatchLinesC>(); }
    m2dHatchLoopsC getLoops() { return child<m2dHatchLoopsC>(); }

    void setHatchIndex(int32_t index) { getLoops().setHatchIndex(index); }
    void scale(double factor) {
        getLines().scale(factor);
        getLoops().scale(factor);
    }
};

class m2dHatchesC : public m2dBaseObjC, public metaObjKeyContainerTemplateC<m2dHatchC> {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "M2DHATCHES";

    // Marks every bounding shape with the position of its last hatch, and counts the hatches.
    int32_t setHatchIndices() {
        int32_t index = 0;
        forEachChild<m2dHatchC>([&](m2dHatchC& hatch) { hatch.setHatchIndex(index++); });
        return index;
    }
    void scale(double factor) {
        forEachChild<m2dHatchC>([&](m2dHatchC& hatch) { hatch.scale(factor); });
    }
};
