/*
 * Reads classifications, filters a figure's items by them, and moves or scales texts and
 * connection points. The filter splits its text into words first, then destroys each item that
 * fails the test, whatever its tag.
 */
#include "model/2d/drawings/items.h"

#include "model/core/registry.h"

namespace {

const bool text2dRegistered = registerClass<m2dTextC, mBaseShape2dC>();

std::vector<mzComStringC> wordsOfFilter(const mzComStringC& filter) {
    std::vector<mzComStringC> words;
    const mzComStringC closed = filter + ",";
    // The added comma closes the last word, so "AB,C" gives "AB" and "C". A comma found right at
    // start means an empty word and ends the loop: "A,,B" gives only "A".
    for (int32_t start = 0, comma = 0; (comma = closed.find(",", uint32_t(start))) > start; start = comma + 1)
        words.push_back(closed.mid(uint32_t(start), uint32_t(comma - start)));
    return words;
}

} // namespace

mzComStringC m2dShapeBaseC::getClassification() const {
    // An attribute stores its classification directly, while other items carry it as an extended
    // attribute.
    if (m2dShapeAttrC::isShapeAttr(*this)) return viewAs<m2dShapeAttrC>(*this).getClassification();
    return findExtAttr(findChild<mExtAttrListC>(), keyText<"TVX_CLASSIFICATION">()).getValueText();
}

bool m2dTextC::transform(const mMatrixT<3>& matrix) {
    getPoint().transform(matrix);
    return true;
}

bool m2dTextC::scale(double factor) {
    setTextBH(getTextBH() * factor);
    setHeight(getHeight() * factor);
    mObjPoint2dC point = getPoint();
    point.set(point.getVector() * factor);
    return true;
}

void m2dFigurItemsC::filterByClassification(const mzComStringC& filter) {
    const std::vector<mzComStringC> words = wordsOfFilter(filter);
    forEachChild<m2dShapeBaseC>([&](const m2dShapeBaseC& item) {
        const mzComStringC classification = item.getClassification();
        // This is a substring test, so the word "WALL" also keeps an item classified "OUTERWALL".
        const auto occurs = [&](const mzComStringC& word) { return classification.contains(word); };
        const bool kept = words.empty() ? classification.isEmpty() : std::any_of(words.begin(), words.end(), occurs);
        if (!kept) item.getNode().destroy();
    });
}

bool m2dConnPointC::scale(double factor) {
    // The direction is left out because it holds no position or size; transform has to turn it
    // along with the point.
    getPoint3d().scale(factor);
    return true;
}

bool m2dConnPointC::transform(const mMatrixT<4>& matrix) {
    getPoint3d().transform(matrix);
    getDirection().transform(matrix);
    return true;
}

bool m2dConnectionsC::scale(double factor) {
    forEach([&](m2dConnPointC& point) { point.scale(factor); });
    return true;
}

bool m2dConnectionsC::transform(const mMatrixT<4>& matrix) {
    forEach([&](m2dConnPointC& point) { point.transform(matrix); });
    return true;
}
