// The bases of all 3D objects. Whatever has geometry is scaled and transformed through `m3dGeomOpBaseC`, on a view of
// any class: the one that is registered for the node's tag answers, with 1, and where there is none the answer is 0.
#pragma once

#include "model/core/geometry/matrix.h"
#include "model/core/view.h"

class m3dBaseObjC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class m3dGeomOpBaseC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;

    virtual int scale(double factor);
    virtual int transform(const mMatrixT<4>& matrix);

    // The children with the tag, or with the empty one all, each as its own class has it.
    void scaleChildren(double factor, const mzComStringC& tag = {});
    void transformChildren(const mMatrixT<4>& matrix, const mzComStringC& tag = {});
};

// One of the core's lists as a 3D object.
template<class List>
class m3dGeomOpItemsT : public List, public m3dGeomOpBaseC {
public:
    using List::List;
};

// A 3D object that has no geometry but that of its children: all, or those with the tag.
template<class Base, keyS Tag = "">
class m3dGeomOpParentT : public Base {
public:
    using Base::Base;

    int scale(double factor) override {
        this->scaleChildren(factor, keyText<Tag>());
        return 1;
    }
    int transform(const mMatrixT<4>& matrix) override {
        this->transformChildren(matrix, keyText<Tag>());
        return 1;
    }
};

template<class List, keyS Tag = "">
using m3dGeomOpListT = m3dGeomOpParentT<m3dGeomOpItemsT<List>, Tag>;
