/*
 * Carries conversion, scaling and the merging of lines from a drawing down to its figures. Merging
 * has two stages: the marked lines of all figures are gathered into one array, then each line in
 * turn searches the rest of it for lines to absorb. Array and nodes are updated together, since
 * the searches read only the array.
 */
#include "model/2d/drawings/drawing.h"

#include "model/core/registry.h"
#include "model/core/visits.h"

namespace {

const bool drawingRegistered = registerClass<m2dDrawingC, m2dDocumentC>();

// A line's end points, read once; without a node when it has been absorbed.
struct mergedLineS {
    mVectorT<2> start, end;
    metaTreePtrT node;
};

void collectMergedLines(const m2dFigurItemsC& items, std::vector<mergedLineS>& lines) {
    constexpr int32_t mergingShapeType = 2;
    bool merging = false;
    items.forEachChild<m2dShapeAttrC>([&](const m2dShapeAttrC& item) {
        if (m2dShapeAttrC::isShapeAttr(item)) {
            // Type 2 opens a run only when none is open, and any attribute closes an open one:
            // types 2, 2, 2 give open, closed, open. A run never reaches into the next figure, as
            // the flag starts anew with each call.
            merging = item.getShapeType() == mergingShapeType && !merging;
        } else if (merging && m2dLineC::isLine(item)) {
            auto line = viewAs<m2dLineC>(item);
            lines.push_back({line.getStartPoint(), line.getEndPoint(), line.getNode()});
        }
    });
}

// Nearly all of the time goes into this search, which stands apart so that its numbers stay in registers.
[[gnu::noinline]] std::size_t findCollinear(const std::vector<mergedLineS>& lines, std::size_t from, mVectorT<2> origin,
                                            mVectorT<2> along) {
    // Since along has length 1, the dot product with across is the distance from the line: (5, 3)
    // is 3 away from the x axis.
    const mVectorT<2> across = along.perpendicular();
    const auto isInLine = [&](const mVectorT<2>& point) {
        return std::abs((point - origin).dot(across)) < negligibleLength;
    };
    const auto isCollinear = [&](const mergedLineS& line) { return isInLine(line.end) && isInLine(line.start); };
    return std::size_t(std::find_if(lines.data() + from, lines.data() + lines.size(), isCollinear) - lines.data());
}

void absorbLaterLines(std::vector<mergedLineS>& lines, std::size_t at) {
    mergedLineS& line = lines[at];
    // A line too long to be measured would have the zero vector for a direction, along which everything lies.
    if (!line.node || !std::isnormal((line.end - line.start).length())) return;
    const mVectorT<2> along = (line.end - line.start).setLength(1);
    const auto positionOf = [&](const mVectorT<2>& point) { return (point - line.start).dot(along); };

    // The search only goes forward: of the stretches 0 to 1, 2 to 3 and 1 to 2, the first skips
    // the second and absorbs the third.
    while ((at = findCollinear(lines, at + 1, line.start, along)) < lines.size()) {
        mergedLineS& other = lines[at];
        // The braces choose the overload that returns values; the one taking two references would
        // leave from and to bound to dead temporaries.
        const auto [from, to] = std::minmax({positionOf(other.start), positionOf(other.end)});
        const double length = positionOf(line.end);
        if (!other.node || from > length || to < 0) continue;

        // The end must be set before the start moves, because length is measured from the old
        // start. With 0 to 10 absorbing -2 to 4, the end stays at 10 and the start goes to -2; in
        // reverse order the end would land at 8.
        line.end = line.start + along * std::max(to, length);
        line.start = line.start + along * std::min(from, 0.0);
        m2dLineC(line.node).setEndPoints(line.start, line.end);
        other.node.destroy();
    }
}

} // namespace

bool m2dDrawingItemsC::getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) const {
    return getBoxOfChildren<m2dFigureC>(*this, min, max);
}

void m2dDrawingItemsC::scale(double factor) {
    forEachChild<m2dFigureC>([&](m2dFigureC& figure) { figure.scale(factor); });
}

int32_t m2dDrawingC::toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags) {
    int32_t made = 0;
    walkLinks(getNode(), [&](metaTreePtrT drawing, auto& nested) {
        m2dDrawingC(drawing).getItems().forEachChild<m2dDocumentC>([&](m2dDocumentC& item) {
            // Nested drawings are left to the walk, while any other item converts itself and adds
            // to the count.
            if (item.hasKey<m2dDrawingC>())
                nested.push_back(item.getNode());
            else
                made += item.toLinesAndArcs(mode, tags);
        });
        return false;
    });
    return made;
}

metaNodeListC m2dDrawingC::getDocumentNodes() {
    metaNodeListC nodes{getNode()};
    getItems().forEach([&](m2dFigureC& figure) { nodes.appendAll(figure.getDocumentNodes()); });
    return nodes;
}

void m2dDrawingC::scale(double factor) {
    if (!keepsGeometry(factor)) return;
    getItems().scale(factor);
    getExplodedDims().scale(factor);
    getDims().scale(factor);
}

void m2dDrawingC::mergeCollinearLines() {
    std::vector<mergedLineS> lines;
    // Gathering ends before the first node is destroyed, so no list loses items while it is being
    // read.
    getItems().forEach([&](m2dFigureC& figure) { collectMergedLines(figure.getItems(), lines); });
    for (std::size_t i = 0; i < lines.size(); ++i) absorbLaterLines(lines, i);
}
