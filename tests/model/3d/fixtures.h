// What the tests of the 3D model share: an empty part to build in, and ways to compare geometry.
#pragma once

#include "tests/model/3d/builders.h"
#include "tests/model/core/matchers.h"
#include "tests/model/core/shapes.h"

class partTestC : public standInTestC {
protected:
    metaObjectC part = metaObjectC::createNew("PART");
    m3dPartItemsC items = part.child<m3dPartItemsC>();
};

// About no axis of the part, and away from its origin.
inline mMatrixT<4> obliquePlacement() { return makeRotation({3, -4, 5}, {1, 2, 3}, 50); }

inline void PrintTo(const m3dCylinderInfoS& cylinder, std::ostream* out) {
    *out << testing::PrintToString(cylinder.start) << " to " << testing::PrintToString(cylinder.end) << ", diameter "
         << cylinder.diameter;
}

// Between spaces.
inline std::string joined(const m3dNameListC& names) {
    std::string text;
    for (const mzComStringC& name : names) text += ' ' + name.toStdString();
    return text.erase(0, 1);
}

inline std::string namesOf(const m3dFeatureBaseCollectionC& list) {
    m3dNameListC names;
    list.forEach([&](const m3dFeatGenC& item) { names.pushBack(item.getName()); });
    return joined(names);
}

using cylinderVectorC = std::vector<m3dCylinderInfoS>;

// Of a list or of one feature.
inline cylinderVectorC cylindersOf(auto&& source) {
    m3dCylinderListC cylinders;
    source.collectCylinders(cylinders);
    return {cylinders.begin(), cylinders.end()};
}

// Scaled first, then moved.
inline cylinderVectorC imagesOf(cylinderVectorC cylinders, const mMatrixT<4>& matrix, double factor = 1) {
    for (m3dCylinderInfoS& each : cylinders) {
        each.start = matrix * (each.start * factor);
        each.end = matrix * (each.end * factor);
        each.diameter *= factor;
    }
    return cylinders;
}

// Their order and the sense of their axes aside.
inline testing::AssertionResult sameCylinders(const cylinderVectorC& found, const cylinderVectorC& expected) {
    const auto same = [](const m3dCylinderInfoS& a, const m3dCylinderInfoS& b) {
        const auto runs = [&](const mVectorT<3>& from, const mVectorT<3>& to) {
            return a.start.isEqual(from, 1e-7) && a.end.isEqual(to, 1e-7);
        };
        return std::abs(a.diameter - b.diameter) <= 1e-7 && (runs(b.start, b.end) || runs(b.end, b.start));
    };
    if (std::is_permutation(found.begin(), found.end(), expected.begin(), expected.end(), same))
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << testing::PrintToString(found) << "\ninstead of\n"
                                       << testing::PrintToString(expected);
}
