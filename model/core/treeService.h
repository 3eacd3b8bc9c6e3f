// The way to the meta-tree service. Its module is loaded by the first operation on a tree and kept for good; without
// it the failure is reported once, and from then on every operation answers "no node".
#pragma once

#include "libs/KoraMetaApi/metaTreeApi.h"

#include <atomic>

inline constinit std::atomic<IMetaTreeApi*> loadedMetaTreeApi{nullptr};
[[gnu::cold]] IMetaTreeApi* loadMetaTreeApi();

// Null when there is no service.
inline IMetaTreeApi* getMetaTreeApi() {
    IMetaTreeApi* api = loadedMetaTreeApi.load(std::memory_order_acquire);
    return api ? api : loadMetaTreeApi();
}

// False when the operation was refused.
template<auto Operation>
bool callMetaTree(auto&&... args) {
    IMetaTreeApi* api = getMetaTreeApi();
    return api && (api->*Operation)(args...) == mzOk;
}

// What the operation writes through its last argument.
template<auto Operation, class Answer>
Answer askMetaTree(const auto&... args) {
    Answer answer{};
    callMetaTree<Operation>(args..., &answer);
    return answer;
}
