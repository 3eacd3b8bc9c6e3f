#include "model/param/poolIndex.h"

#include <limits>

namespace {

// No whole multiples of the weights cancel out, so the points of a grid get different sums. Together the weights stay
// below 1: the sum of finite numbers is finite, and changes by less than the most that one of them does.
double weightedSumOf(const std::vector<double>& numbers) {
    double sum = 0;
    for (std::size_t i = 0; i < numbers.size(); ++i)
        sum += numbers[i] / ((double(i) + std::numbers::pi) * double(numbers.size()));
    return sum;
}

// How far the sum of equal numbers can lie from that of these, with the rounding of both.
double reachOf(const std::vector<double>& numbers) {
    double largest = 0;
    for (const double number : numbers) largest = std::max(largest, std::abs(number));
    return m3dParamTolerance + 2 * std::numeric_limits<double>::epsilon() * double(numbers.size()) * largest;
}

bool areWithinTolerance(const std::vector<double>& a, const std::vector<double>& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), isSameParamNumber);
}

} // namespace

m3dParamSignatureS::m3dParamSignatureS(m3dParamLocationC& location) {
    const mMatrixT<4> matrix = location.getMatrix();
    exact.first = {location.getType()};
    numbers.assign(matrix.data(), matrix.data() + 16);
}

m3dParamSignatureS::m3dParamSignatureS(const m3dParamFeatureVectorC& vector) {
    m3dParamElementsS elements = vector.getElements();
    auto& [integers, texts] = exact;
    integers = {int32_t(elements.doubles.size()), elements.vectors2d.count(), elements.vectors3d.count()};
    integers.insert(integers.end(), elements.longs.begin(), elements.longs.end());
    texts.push_back(vector.getType());
    for (mzComStringC& text : elements.strings) texts.push_back(std::move(text));

    numbers = std::move(elements.doubles);
    for (const mVectorT<2>& each : elements.vectors2d) numbers.insert(numbers.end(), {each.x(), each.y()});
    for (const mVectorT<3>& each : elements.vectors3d) numbers.insert(numbers.end(), {each.x(), each.y(), each.z()});
}

void m3dParamPoolIndexC::add(m3dParamSignatureS signature, int32_t position) {
    const double sum = weightedSumOf(signature.numbers);
    if (!std::isfinite(sum)) return;
    groups_[std::move(signature.exact)].try_emplace({sum, std::move(signature.numbers)}, position);
}

int32_t m3dParamPoolIndexC::find(const m3dParamSignatureS& signature) const {
    const auto group = groups_.find(signature.exact);
    const double sum = weightedSumOf(signature.numbers), reach = reachOf(signature.numbers);
    if (group == groups_.end() || !std::isfinite(sum)) return -1;

    int32_t lowest = -1;
    for (auto entry = group->second.lower_bound({sum - reach, {}}); entry != group->second.end(); ++entry) {
        const auto& [key, position] = *entry;
        if (key.first > sum + reach) break;
        if ((lowest < 0 || position < lowest) && areWithinTolerance(key.second, signature.numbers)) lowest = position;
    }
    return lowest;
}
