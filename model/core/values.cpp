/*
 * Narrows doubles for integer fields: -2.9 gives -2, 1e10 gives 2147483647.
 */
#include "model/core/values.h"

#include <algorithm>
#include <cmath>

int32_t toInteger(double number) {
    // NaN would pass through the clamp, and its cast is undefined.
    return std::isnan(number) ? 0 : int32_t(std::clamp<double>(number, INT32_MIN, INT32_MAX));
}
