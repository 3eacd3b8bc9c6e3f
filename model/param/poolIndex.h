// Finds among many locations or feature vectors the first that equals a given one. Equality within a tolerance cannot
// be hashed, so their numbers are ordered by a weighted sum, and only those whose sum is near are compared.
#pragma once

#include "model/param/featureVector.h"
#include "model/param/location.h"

#include <map>

// What decides whether two of them are equal.
struct m3dParamSignatureS {
    explicit m3dParamSignatureS(m3dParamLocationC& location);
    explicit m3dParamSignatureS(const m3dParamFeatureVectorC& vector);

    // These must be the same, and settle how many numbers there are.
    std::pair<std::vector<int32_t>, std::vector<mzComStringC>> exact;
    // These may differ by the tolerance. One that is not finite equals nothing.
    std::vector<double> numbers;
};

class m3dParamPoolIndexC {
public:
    // In rising order of the positions.
    void add(m3dParamSignatureS signature, int32_t position);
    // The lowest position, or -1.
    int32_t find(const m3dParamSignatureS& signature) const;

private:
    // Of entries with the very same numbers only the first is kept, so that no search has to pass the others.
    using positionsBySum = std::map<std::pair<double, std::vector<double>>, int32_t>;

    std::map<decltype(m3dParamSignatureS::exact), positionsBySum> groups_;
};
