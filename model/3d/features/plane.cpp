/*
 * Stores construction planes as a kind, a frame and, for offset and rotated ones, a record of the
 * plane they came from. The kind decides how the record is read: planeDerivationS picks the offset
 * or the rotated form by it, so that scaling and the handling of references share one path of
 * read, change and store. Moving a plane makes its kind absolute, after which the record is no
 * longer consulted. The frame is set when a plane is created, and setParams leaves it alone.
 */
#include "model/3d/features/plane.h"

#include "model/3d/base/placement.h"
#include "model/core/registry.h"

namespace {

// The initialiser runs both registrations at static initialisation, the second only when the first
// answers true.
const bool planeRegistered = registerClass<m3dPlaneC, m3dGeomOpBaseC>() && registerClass<m3dPlaneC, m3dFeatGenC>();

// The kind is both what create is asked for and what is stored as TYP. Each frame has no
// translation and the determinant 1, so it is right-handed and passes through the origin.
constexpr struct {
    const char* kind;
    const char* name;
    double frame[16];
} basicPlanes[] = {
    {"XY", "Plane XY", {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}},
    {"ZX", "Plane ZX", {1, 0, 0, 0, 0, 0, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1}},
    {"YZ", "Plane YZ", {0, 0, -1, 0, 0, 1, 0, 0, 1, 0, 0, 0, 0, 0, 0, 1}},
};

// The index is the axis number, for reading and for writing: axis 1 is PA_Y. Another order would
// change the meaning of stored planes.
constexpr const char* planeAxisKeys[] = {"PA_X", "PA_Y", "PA_Z"};

// How a plane came from another, whichever of the two kinds it is.
struct planeDerivationS {
    // A plane of another kind, or one whose record cannot be read in full, leaves complete false.
    explicit planeDerivationS(const m3dPlaneC& derived) : plane(derived.getNode()) {
        if (plane.isOffsetPlane())
            complete = viewAs<m3dOffsetPlaneC>(plane).getParams(reversed, amount, reference);
        else if (plane.isRotPlane())
            complete = viewAs<m3dRotPlaneC>(plane).getParams(amount, reference, axis);
    }

    // Call it only when complete is true: whatever is no offset plane is written as a rotated one,
    // its kind included.
    void store() {
        if (plane.isOffsetPlane())
            viewAs<m3dOffsetPlaneC>(plane).setParams(reversed, amount, reference);
        else
            viewAs<m3dRotPlaneC>(plane).setParams(amount, reference, axis);
    }

    m3dPlaneC plane;
    mzComStringC reference;
    double amount = 0;
    int axis = 0;
    bool reversed = false;
    bool complete = false;
};

} // namespace

// The key is tested first, so that an object of another class with a TYP of its own does not
// count.
bool m3dPlaneC::isBasicPlaneObject(const metaObjectVirtualDataBaseC& object) {
    return object.hasKey<m3dPlaneC>() && viewAs<m3dPlaneC>(object).isBasicPlane();
}

bool m3dPlaneC::isOffsetPlaneObject(const metaObjectVirtualDataBaseC& object) {
    return object.hasKey<m3dPlaneC>() && viewAs<m3dPlaneC>(object).isOffsetPlane();
}

int m3dPlaneC::scale(double factor) {
    m3dFeatGenC::scale(factor);
    getMatrixObject().scale(factor);
    // An angle does not change with the scale, but an offset does: with the factor 2, an offset of
    // 5 becomes 10, in step with the frame.
    if (!isOffsetPlane()) return 1;
    if (planeDerivationS derivation(*this); derivation.complete) {
        derivation.amount *= factor;
        derivation.store();
    }
    return 1;
}

int m3dPlaneC::transform(const mMatrixT<4>& matrix) {
    m3dFeatGenC::transform(matrix);
    if (!isValid()) return 0;
    // After a motion the plane no longer lies as its record or its basic kind says, so the kind
    // must change along with the frame.
    setType(keyText<"ABS_PLANE">());
    moveRightHanded(getMatrixObject(), matrix);
    return 1;
}

int m3dPlaneC::getReferencedNames(m3dNameListC& names) {
    if (isOffsetPlane() || isRotPlane()) names.pushBack(planeDerivationS(*this).reference);
    return 1;
}

// Answers with 1 for the plane's own record, if it named the old one, plus what renameInHistory
// returns.
int m3dPlaneC::renameReference(const mzComStringC& oldName, const mzComStringC& newName) {
    planeDerivationS derivation(*this);
    const bool named = derivation.complete && derivation.reference == oldName;
    if (named) {
        derivation.reference = newName;
        derivation.store();
    }
    return named + renameInHistory(oldName, newName);
}

m3dBasicPlaneC m3dBasicPlaneC::create(const mzComStringC& shortName, bool owner) {
    auto plane = metaObjectC::createNew<m3dBasicPlaneC>(owner);
    for (const auto& basic : basicPlanes) {
        if (shortName != basic.kind) continue;
        plane.setName(basic.name);
        plane.setType(shortName);
        plane.setMatrix(mMatrixT<4>(basic.frame));
    }
    return plane;
}

m3dAbsPlaneC m3dAbsPlaneC::create(const mzComStringC& name, const mMatrixT<4>& frame, bool owner) {
    auto plane = metaObjectC::createNew<m3dAbsPlaneC>(owner);
    plane.setName(name);
    plane.setMatrix(frame);
    plane.setType(keyText<"ABS_PLANE">());
    return plane;
}

m3dOffsetPlaneC m3dOffsetPlaneC::create(const mzComStringC& name, const m3dPlaneC& reference, bool reversed,
                                        double offset, bool owner) {
    if (!reference.isPlane()) return {};
    auto plane = metaObjectC::createNew<m3dOffsetPlaneC>(owner);
    plane.setName(name);
    plane.setType(keyText<"OFF_TO_PLANE">());
    mMatrixT<4> frame = viewAs<m3dPlaneC>(reference).getMatrix();
    // The orientation is the reference's, and the origin moves along its normal. From a plane at
    // the origin with the normal (0, 0, 1), an offset of 5 that is reversed leads to (0, 0, -5),
    // while the record keeps 5 and the flag.
    plane.setMatrix(frame.setTranslation(frame.getTranslation() + frame.getZAxis() * (reversed ? -offset : offset)));
    plane.getParam().setValues(reversed, offset, reference.getName());
    return plane;
}

// The frame stays as it is, so a caller who wants the plane to move must set the matrix as well.
void m3dOffsetPlaneC::setParams(bool reversed, double offset, const mzComStringC& reference) {
    setType(keyText<"OFF_TO_PLANE">());
    getParam().setValues(reversed, offset, reference);
}

bool m3dOffsetPlaneParamC::getValues(bool& reversed, double& offset, mzComStringC& reference) const {
    if (getChildCount() != 3) return false;
    reversed = readValue<double>(getChildAt(0)) != 0;
    offset = readValue<double>(getChildAt(1));
    reference = readValue<mzComStringC>(getChildAt(2));
    return true;
}

void m3dOffsetPlaneParamC::setValues(bool reversed, double offset, const mzComStringC& reference) {
    if (!isValid()) return;
    // Three elements are overwritten in place; with another number of them the list is built anew,
    // in the order in which getValues reads it.
    if (getChildCount() == 3) {
        getChildAt(0).setInt(reversed);
        getChildAt(1).setDouble(offset);
        getChildAt(2).setString(reference);
        return;
    }
    clear();
    append(createIntNode(reversed));
    append(createNumberNode(offset));
    append(createStringNode(reference));
}

void m3dRotPlaneC::setParams(double angle, const mzComStringC& reference, int axis) {
    setType(keyText<"ROT_TO_PLANE">());
    getParam().setValues(angle, reference, axis);
}

bool m3dRotPlaneParamC::getValues(double& angle, mzComStringC& reference, int& axis) const {
    if (!getChildAt(0).isNumber()) return false;
    angle = getChildAt(0).getDouble();
    if (!getChildAt(1).isString()) return false;
    reference = getChildAt(1).getString();
    for (int each = 0; each < 3; ++each)
        if (carriesKey(getChildAt(2), planeAxisKeys[each])) {
            axis = each;
            return true;
        }
    return false;
}

void m3dRotPlaneParamC::setValues(double angle, const mzComStringC& reference, int axis) {
    if (!isValid()) return;
    clear();
    append(createNumberNode(angle));
    append(createStringNode(reference));
    // The range test keeps the index inside the table of three keys.
    append(createKeyNode(axis >= 0 && axis < 3 ? planeAxisKeys[axis] : ""));
}
