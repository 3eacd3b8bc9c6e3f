#include "model/core/customStorage.h"

#include "model/core/registry.h"

#include <algorithm>

namespace {

using storageC = metaObjectCustomStorageC;

constinit std::atomic<uint32_t> writePasses{0};
constinit std::atomic<uint32_t> readPasses{0};

template<class Result>
Result dispatch(storageC& view, Result (storageC::*hook)(uint32_t, metaTreePtrT), uint32_t pass, metaTreePtrT root) {
    if (const metaObjectInterfaceBindingT<storageC> storage{view}) return (storage.operator->()->*hook)(pass, root);
    return {};
}

class passC {
public:
    explicit passC(bool single) : single_(single) {}

    // False, and the pass does not count, when it would meet no storage.
    bool begin(metaTreePtrT root, std::atomic<uint32_t>& counter) {
        const auto stopAtStorage = [&](metaTreePtrT node, std::size_t) {
            return isStorage_.match(node) ? walkE::stop : walkE::descend;
        };
        if (!walkTree(root, single_, stopAtStorage)) return false;
        number_ = ++counter;
        return true;
    }

    void visit(metaTreePtrT root, int32_t (storageC::*hook)(uint32_t, metaTreePtrT)) {
        const auto leave = [&](metaTreePtrT node) {
            if (isStorage_.match(node)) (storageC(node).*hook)(number_, root);
        };
        walkTree(
            root, single_, [](metaTreePtrT, std::size_t) { return walkE::descend; }, leave);
    }

    metaNodeChainC copy(metaTreePtrT root) {
        // The copies made so far on each level from the top to the current node, and the parents that wait for them.
        std::vector<metaNodeChainC> levels(1);
        std::vector<metaTreePtrT> parents;
        const auto enter = [&](metaTreePtrT node, std::size_t) {
            const metaTreePtrT replacement =
                isStorage_.match(node) ? storageC(node).writeReplace(number_, root) : metaTreePtrT();
            const metaTreePtrT made = replacement ? replacement : node.copyNodeShallow();
            levels.back().add(made);
            levels.emplace_back();
            parents.push_back(made);
            return replacement ? walkE::skip : walkE::descend;
        };
        const auto leave = [&](metaTreePtrT) {
            levels.back().appendTo(parents.back());
            levels.pop_back();
            parents.pop_back();
        };
        walkTree(root, single_, enter, leave);
        return std::move(levels.front());
    }

private:
    metaNodeCompareStorageC isStorage_;
    bool single_;
    uint32_t number_ = 0;
};

} // namespace

int32_t storageC::readResolve(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::readResolve, pass, root);
}

metaTreePtrT storageC::writeReplace(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::writeReplace, pass, root);
}

int32_t storageC::writePrepare(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::writePrepare, pass, root);
}

int32_t storageC::writeFinish(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::writeFinish, pass, root);
}

int32_t storageC::readPrepare(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::readPrepare, pass, root);
}

int32_t storageC::readFinish(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::readFinish, pass, root);
}

metaNodeCompareStorageC::metaNodeCompareStorageC() : tags_(getInterfaceKeys(interfaceIndex<storageC>())) {}

bool metaNodeCompareStorageC::match(metaTreePtrT node) {
    if (!node.hasKey()) return false;
    node.readKey(seen_);
    return std::find(tags_.begin(), tags_.end(), seen_) != tags_.end();
}

metaTreePtrT beforeWritePass(metaTreePtrT node, bool single) {
    passC pass(single);
    if (!pass.begin(node, writePasses)) return {};
    pass.visit(node, &storageC::writePrepare);
    metaNodeChainC copy = pass.copy(node);
    pass.visit(copy.first(), &storageC::writeFinish);
    return copy.release();
}

void afterReadPass(metaTreePtrT node, bool single) {
    passC pass(single);
    if (!pass.begin(node, readPasses)) return;
    for (const auto hook : {&storageC::readPrepare, &storageC::readResolve, &storageC::readFinish})
        pass.visit(node, hook);
}
