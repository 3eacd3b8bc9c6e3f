/*
 * Moves, scales and converts the surface of a single body, and finds the normals of its patches. A
 * transform runs through points, normals, box and threads with the same matrix, so that they keep
 * describing one shape; scaling is such a transform too. Patches hold only positions in the lists
 * of points and normals, so they need no change as long as the order of those lists stays.
 */
#include "model/mesh/part.h"

#include "model/core/registry.h"

namespace {

const bool meshPartRegistered = registerClass<mMeshPartC, mMeshDocC>();

// Of the angle between two edges. Below it, rounding alone says where their cross product points.
constexpr double smallestSine = 1e-10;

// No direction comes from a length that is zero, subnormal, infinite or not a number, as dividing
// by it would give useless components.
std::optional<mVectorT<3>> directionOf(mVectorT<3> vector) {
    return std::isnormal(vector.length()) ? std::optional(vector.setLength(1.0)) : std::nullopt;
}

// Gives every child the image of its point, where it has one. A mesh has millions, so the numbers of a sound point are
// found once for reading and writing, without a view.
void mapMeshPoints(const metaObjListPoint3dContainerC& list, auto imageOf) {
    for (metaTreePtrT point = list.getNode().firstChild(); point; point = point.nextSibling()) {
        const metaTreePtrT x = point.firstChild(), y = x.nextSibling(), z = y.nextSibling();
        // Exactly three numbers make a point sound. Others are written through the point's view
        // instead of number by number.
        const bool sound = x.isNumber() && y.isNumber() && z.isNumber() && !z.nextSibling();
        const std::optional<mVectorT<3>> image =
            imageOf(sound ? mVectorT<3>(x.getDouble(), y.getDouble(), z.getDouble()) : mVectorT<3>());
        // No image means that the stored numbers stay.
        if (!image) continue;
        if (sound) {
            x.setDouble(image->x());
            y.setDouble(image->y());
            z.setDouble(image->z());
        } else {
            metaObjPoint3dC(point).set(*image);
        }
    }
}

} // namespace

mMeshPatchesC mMeshPatchC::getPatches() const { return mMeshPatchesC(getParent()); }
mMeshPartC mMeshPatchesC::getPart() const { return mMeshPartC(getParent()); }

mVectorT<3> mMeshPatchC::getNormal() {
    // The way up leads over the parents, so the patch must sit in the tree of a part.
    mMeshPartC part = getPatches().getPart();
    const mMeshPartPointsC points = part.getPoints();
    return getNormal(points, part.getNormals());
}

mVectorT<3> mMeshPatchC::getNormal(const metaObjListPoint3dContainerC& points,
                                   const metaObjListPoint3dContainerC& normals) {
    const mMeshPointNumbersC corners = getPointNumbers();
    // The stored normal of the first corner decides the side and is also the fallback.
    const mVectorT<3> stored = normals.getAt(getNormalNumbers().getAt(0)).getVector();
    const auto corner = [&](int32_t index) { return points.getAt(corners.getAt(index)).getVector(); };

    const mVectorT<3> first = corner(0), a = corner(1) - first, b = corner(2) - first, across = a.cross(b);
    const auto normal = directionOf(across);
    // The length of the cross product is the sine times both edge lengths, so the test does not
    // depend on the size of the triangle. Edges (1, 0, 0) and (1, 1e-11, 0) give 1e-11, below
    // 1e-10, and the stored normal is returned.
    if (!normal || across.length() <= smallestSine * a.length() * b.length()) return stored;
    // If the corners give (0, 0, 1) but the stored normal is (0, 0, -1), their product is -1 and
    // the result is turned to (0, 0, -1).
    return normal->dot(stored) < 0 ? -*normal : *normal;
}

void mMeshPartThreadC::transform(const mMatrixT<4>& matrix) {
    getStartPoint().transform(matrix);
    getEndPoint().transform(matrix);
    // One axis stands for all, which fits matrices that scale evenly. A pure turn keeps the
    // diameter; scaling by 2 takes 3 to 6.
    setDiameter(getDiameter() * matrix.getXAxis().length());
}

void mMeshPartThreadsC::transform(const mMatrixT<4>& matrix) {
    forEach([&](mMeshPartThreadC& thread) { thread.transform(matrix); });
}

// The flag has no use here, because a part holds no further documents.
void mMeshPartC::setUnitBase(double unitBase, bool) { convertToUnit(*this, unitBase); }

void mMeshPartC::transform(const mMatrixT<4>& matrix) {
    mapMeshPoints(getPoints(), [&](const mVectorT<3>& point) { return matrix * point; });
    // Scaling by 2 makes (0, 0, 1) into (0, 0, 2), and directionOf brings it back to length 1.
    mapMeshPoints(getNormals(),
                  [&](const mVectorT<3>& normal) { return directionOf(matrix.transformDirection(normal)); });
    // The stored box follows the matrix and is not measured anew from the points.
    getSize().transform(matrix);
    if (hasChild<mMeshPartThreadsC>()) transformThreads(matrix);
}
