/*
 * Moves and scales dimensions in place, the list handing each call to its children. A dimension
 * changes its point, its reference points and its exploded shapes together, so that the drawn
 * shapes keep matching the coordinates behind them.
 */
#include "model/2d/drawings/dimensions.h"

#include "model/core/registry.h"

bool m2dDimBaseC::transform(const mMatrixT<3>& matrix) {
    if (metaObjectInterfaceBindingT<m2dDimBaseC> kind{*this}) kind->transform(matrix);
    getPoint().transform(matrix);
    getRefs().forEach([&](m2dDimRefC& reference) { reference.getPoint().transform(matrix); });
    getExplodedDims().transform(matrix);
    return true;
}

bool m2dDimBaseC::scale(double factor) {
    if (metaObjectInterfaceBindingT<m2dDimBaseC> kind{*this}) kind->scale(factor);
    // Sizes follow the factor but not a matrix, for transform here leaves them alone: an arrow
    // size of 2.5 becomes 5 at factor 2.
    if (hasArrowSize()) setArrowSize(getArrowSize() * factor);
    if (hasFontSize()) setFontSize(getFontSize() * factor);
    if (hasPoint()) getPoint().scale(factor);
    getRefs().forEach([&](m2dDimRefC& reference) {
        reference.getPoint().scale(factor);
        if (reference.hasRadius()) reference.setRadius(reference.getRadius() * factor);
    });
    getExplodedDims().scale(factor);
    return true;
}

bool m2dDimsC::transform(const mMatrixT<3>& matrix) {
    forEach([&](m2dDimBaseC& dimension) { dimension.transform(matrix); });
    return true;
}

bool m2dDimsC::scale(double factor) {
    forEach([&](m2dDimBaseC& dimension) { dimension.scale(factor); });
    return true;
}
