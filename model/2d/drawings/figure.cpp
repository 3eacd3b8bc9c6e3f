/*
 * Converts a figure's shapes to lines and arcs and scales everything the figure holds. A
 * conversion is built in a separate list first, and the figure is touched only once its items are
 * known to have yielded something. The hatch boundaries are then replaced before the items, and
 * the returned count covers the items alone.
 */
#include "model/2d/drawings/figure.h"

#include "model/2d/shapes/ellipses.h"
#include "model/core/registry.h"

namespace {

const bool figureRegistered = registerClass<m2dFigureC, m2dDocumentC>();

// A small ellipse would lose its shape if its tolerance weren't smaller still.
double toleranceOf(const mBaseShape2dC& shape) {
    constexpr double tolerance = 1e-5;
    if (!shape.hasKey<mBaseEllipse2dC>() && !shape.hasKey<mBaseEllipseArc2dC>()) return tolerance;
    const auto ellipse = viewAs<mBaseEllipseCore2dC>(shape);
    // The larger radius decides: radii of 0.02 and 0.01 give 2e-6, while from 0.1 upwards the
    // fixed 1e-5 holds.
    return std::min(tolerance, 1e-4 * std::max(std::abs(ellipse.getRadius1()), std::abs(ellipse.getRadius2())));
}

// The conversion of a list of shapes, which is kept apart until it is known to be wanted.
template<class List>
class convertedListT {
public:
    convertedListT(const List& source, int32_t mode, const metaBlockArrayT<mzComStringC>& tags)
        : made_(source.toLinesAndArcs(mode, tags, step, toleranceOf, &list_)) {}

    int32_t made() const { return made_; }
    void replaceListOf(metaObjectVirtualDataBaseC& owner) {
        owner.removeChild<List>();
        // Ownership passes to the tree only if the append succeeds; otherwise this object keeps
        // its list.
        if (owner.appendChild(list_.getNode())) list_.setOwner(false);
    }

private:
    static constexpr double step = 0.01;

    // Has to be declared before made_, whose initializer fills this list: members are initialized
    // in order of declaration.
    List list_ = metaObjectC::createNew<List>();
    int32_t made_;
};

} // namespace

int32_t m2dFigureC::toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags) {
    convertedListT items(getItems(), mode, tags);
    if (items.made() == 0) return 0;

    findChild<m2dHatchesC>().forEach([&](m2dHatchC& hatch) {
        hatch.getLoops().forEach([&](m2dHatchLoopC& loop) {
            convertedListT(loop.getGeometry(), mode, tags).replaceListOf(loop);
            loop.removeChild<m2dHatchLoopRefListC>();
        });
    });
    items.replaceListOf(*this);
    return items.made();
}

void m2dFigureC::scale(double factor) {
    if (!keepsGeometry(factor)) return;
    getExplodedDims().scale(factor);
    getDims().scale(factor);
    getItems().scale(factor);
    getConnections().scale(factor);
    getInsertPoint().scale(factor);
    if (hasHatches()) getHatches().scale(factor);
}
