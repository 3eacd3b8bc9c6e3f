/*
 * Joins shapes that touch at their ends into chains, then strings the chains into one closed
 * outline with added lines. The first chain starts the outline, and the chain nearest to its open
 * end is attached next until none is left. The order is kept in deques at first; the tree gets it
 * only when the nodes are appended again at the end.
 */
#include "model/3d/shapes/chaining.h"

#include <deque>

namespace {

struct chainLinkS {
    // A curve that can't be reversed still joins the same two points.
    chainLinkS reverse() const {
        // Turns the shape in the tree, not just this link, so the result must replace the link
        // that it came from.
        mBaseShape2dC(node).reverse();
        return {node, end, start};
    }

    metaTreePtrT node;
    mVectorT<2> start, end;
};

using shapeChainC = std::deque<chainLinkS>;

// Only the chain's two open ends are tried. A link that starts where the chain starts is turned
// round to go in front: before (0,0)-(1,0), the link (0,0)-(0,1) becomes (0,1)-(0,0).
bool extendChain(shapeChainC& chain, const chainLinkS& link) {
    if (chain.front().start.isEqual(link.start, negligibleLength))
        chain.push_front(link.reverse());
    else if (chain.front().start.isEqual(link.end, negligibleLength))
        chain.push_front(link);
    else if (chain.back().end.isEqual(link.start, negligibleLength))
        chain.push_back(link);
    else if (chain.back().end.isEqual(link.end, negligibleLength))
        chain.push_back(link.reverse());
    else
        return false;
    return true;
}

// Each shape joins the first chain that it touches, so two chains may touch each other.
std::deque<shapeChainC> buildChains(const m3dShapesC& shapes) {
    std::deque<shapeChainC> chains;
    shapes.forEach([&](mBaseShape2dC& shape) {
        chainLinkS link{shape.getNode(), {}, {}};
        if (!shape.getEndPoints(link.start, link.end) || !std::isfinite((link.end - link.start).length())) return;
        for (shapeChainC& chain : chains)
            if (extendChain(chain, link)) return;
        chains.push_back({link});
    });
    return chains;
}

void bridgeTo(const mVectorT<2>& target, shapeChainC& chain, m3dShapesC& shapes) {
    const mVectorT<2> from = chain.back().end;
    chain.push_back({shapes.append(m3dLineC::create(from, target, false).getNode()), from, target});
}

// In the sense in which it starts near the point.
shapeChainC takeNearestChain(std::deque<shapeChainC>& chains, const mVectorT<2>& point) {
    // There must be at least one chain, as the result is taken from this iterator.
    auto nearest = chains.begin();
    double least = HUGE_VAL;
    bool backwards = false;
    for (auto each = chains.begin(); each != chains.end(); ++each) {
        const double toStart = (each->front().start - point).length(), toEnd = (each->back().end - point).length();
        // On a tie the chain keeps its sense, which spares turning its shapes.
        const bool byEnd = toStart - toEnd >= negligibleLength;
        if (const double distance = byEnd ? toEnd : toStart; distance < least) {
            nearest = each;
            least = distance;
            backwards = byEnd;
        }
    }
    shapeChainC taken = std::move(*nearest);
    chains.erase(nearest);
    // Both the order and each link must turn: A-B, B-C becomes C-B, B-A.
    if (backwards) {
        std::reverse(taken.begin(), taken.end());
        for (chainLinkS& link : taken) link = link.reverse();
    }
    return taken;
}

} // namespace

int chainShapes(m3dShapesC& shapes) {
    if (shapes.count() < 2) return 1;
    std::deque<shapeChainC> chains = buildChains(shapes);
    if (chains.empty()) return 1;

    shapeChainC outline = std::move(chains.front());
    chains.pop_front();
    while (!chains.empty()) {
        const shapeChainC next = takeNearestChain(chains, outline.back().end);
        bridgeTo(next.front().start, outline, shapes);
        outline.insert(outline.end(), next.begin(), next.end());
    }
    // An outline of a single shape is not closed.
    if (outline.size() > 1) bridgeTo(outline.front().start, outline, shapes);
    // A node that is appended again moves to the end, so the shapes finish in the outline's order.
    for (const chainLinkS& link : outline) shapes.append(link.node);
    return 1;
}
