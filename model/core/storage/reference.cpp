#include "model/core/storage/reference.h"

#include "libs/KoraCadSystem/singleton.h"
#include "model/core/registry.h"

#include <unordered_map>

namespace {

const bool registered = registerClass<metaObjectRefC, metaObjectCustomStorageC>();

using identityNumber = uint64_t;
// In pre-order from the root of a pass, which is 1.
using positionNumber = uint32_t;

template<class Number>
Number stored(const metaObjectRefC& reference) {
    uint8_t bytes[sizeof(Number)]{};
    reference.findChild<mRefTargetPtrC>().readBinaryFromText(bytes, sizeof bytes);
    Number number = 0;
    for (std::size_t i = 0; i < sizeof bytes; ++i) number |= Number(bytes[i]) << 8 * i;
    return number;
}

template<class Number>
void store(metaObjectRefC& reference, Number number) {
    uint8_t bytes[sizeof number];
    for (std::size_t i = 0; i < sizeof bytes; ++i) bytes[i] = uint8_t(number >> 8 * i);
    reference.child<mRefTargetPtrC>().writeBinaryAsText(bytes, sizeof bytes);
}

// Whether storing a number leaves as many nodes as there are: the target pointer and three fields with their values.
bool hasStoredShape(const metaObjectRefC& reference) {
    int count = 0;
    const auto counted = [&](metaTreePtrT, std::size_t) {
        ++count;
        return walkE::descend;
    };
    walkTree(reference.findChild<mRefTargetPtrC>().getNode(), true, counted);
    return count == 7;
}

// Turns the identities that the references of one pass hold into positions, or the reverse, in one walk for them all.
template<class From, class To>
class translationT {
public:
    void request(uint32_t pass, metaTreePtrT root, From wanted) {
        if (pass != pass_ || root != root_) *this = {};
        pass_ = pass;
        root_ = root;
        if (wanted != 0) answers_.emplace(wanted, 0);
    }

    To answer(From wanted) {
        if (!std::exchange(numbered_, true) && !answers_.empty()) number();
        const auto found = answers_.find(wanted);
        return found != answers_.end() ? found->second : 0;
    }

private:
    // Ends with the last answer, or writing the items of a list one by one would walk the rest of it each time.
    void number() {
        positionNumber position = 0;
        std::size_t missing = answers_.size();
        walkTree(root_, false, [&](metaTreePtrT node, std::size_t) {
            const std::tuple both{++position, node.getIdentity()};
            const auto found = answers_.find(std::get<From>(both));
            if (found == answers_.end()) return walkE::descend;
            found->second = std::get<To>(both);
            return --missing > 0 ? walkE::descend : walkE::stop;
        });
    }

    uint32_t pass_ = 0;
    metaTreePtrT root_;
    std::unordered_map<From, To> answers_;
    bool numbered_ = false;
};

// The nodes that searches have passed, in whichever tree. An identity stays with its node, so no change outdates them.
class notedNodesC {
public:
    void note(identityNumber identity, metaTreePtrT node) { nodes_.try_emplace(identity, node); }
    metaTreePtrT find(identityNumber identity) const {
        const auto found = nodes_.find(identity);
        return found != nodes_.end() ? found->second : metaTreePtrT();
    }
    // Only when their number has doubled, which spreads the cost over the notes taken since.
    void dropDeleted() {
        if (nodes_.size() <= 2 * living_) return;
        std::erase_if(nodes_, [](const auto& entry) { return entry.second.getIdentity() == 0; });
        living_ = nodes_.size();
    }

private:
    std::unordered_map<identityNumber, metaTreePtrT> nodes_;
    std::size_t living_ = 0;
};

struct threadStateS {
    translationT<identityNumber, positionNumber> writing;
    translationT<positionNumber, identityNumber> reading;
    notedNodesC noted;
};

struct referenceStatesS : singletonT<referenceStatesS, 0>, mzThreadLocalStorageMgrT<threadStateS> {
    static constexpr const char* typeName = "struct referenceStatesS";
};

threadStateS& threadState() { return referenceStatesS::instance()->value(); }

// Outwards from the reference, since most targets are near.
metaTreePtrT search(metaTreePtrT from, identityNumber wanted, int64_t lowest, int64_t highest, notedNodesC* noted) {
    if (wanted == 0 || highest < 0) return {};
    metaTreePtrT searched;
    for (int64_t level = 0; from && level >= lowest; --level, searched = std::exchange(from, from.getParent())) {
        const auto enter = [&](metaTreePtrT node, std::size_t depth) {
            const identityNumber identity = node.getIdentity();
            if (noted) noted->note(identity, node);
            if (identity == wanted) return walkE::stop;
            return node == searched || level + int64_t(depth) >= highest ? walkE::skip : walkE::descend;
        };
        if (const metaTreePtrT found = walkTree(from, false, enter)) return found;
    }
    return {};
}

constexpr int32_t searchedLevels = 1000;

// No node when it is more than that many levels up.
metaTreePtrT nearTop(metaTreePtrT node) {
    for (int32_t level = 0; level <= searchedLevels; ++level) {
        const metaTreePtrT parent = node.getParent();
        if (!parent) return node;
        node = parent;
    }
    return {};
}

// Whether a search would surely come to the target. It takes in the top nodes that follow its own.
bool isInReach(metaTreePtrT from, metaTreePtrT target) {
    const metaTreePtrT wanted = nearTop(target);
    metaTreePtrT top = nearTop(from);
    while (top && top != wanted) top = top.nextSibling();
    return top.isValid();
}

} // namespace

void metaObjectRefC::storeTargetPointer(metaTreePtrT target) { store(*this, target.getIdentity()); }

metaTreePtrT metaObjectRefC::getTargetNode(uint32_t) const {
    notedNodesC& noted = threadState().noted;
    const auto wanted = stored<identityNumber>(*this);
    if (const metaTreePtrT known = noted.find(wanted)) {
        if (known.getIdentity() == 0) return {};
        if (isInReach(getNode(), known)) return known;
    }
    noted.dropDeleted();
    return search(getNode(), wanted, -searchedLevels, searchedLevels, &noted);
}

metaTreePtrT metaObjectRefC::getTargetNodeInRange(int32_t lowest, int32_t highest) const {
    return search(getNode(), stored<identityNumber>(*this), -std::abs(int64_t{lowest}), highest, nullptr);
}

int32_t metaObjectRefC::writePrepare(uint32_t pass, metaTreePtrT root) {
    const auto target = stored<identityNumber>(*this);
    // Nodes that only the written copy had would shift the positions of all behind them.
    if (!hasStoredShape(*this)) store(*this, target);
    threadState().writing.request(pass, root, target);
    return 1;
}

metaTreePtrT metaObjectRefC::writeReplace(uint32_t, metaTreePtrT) {
    metaNodeChainC copy(cloneNode());
    metaObjectRefC written(copy.first());
    store(written, threadState().writing.answer(stored<identityNumber>(*this)));
    return copy.release();
}

int32_t metaObjectRefC::readPrepare(uint32_t pass, metaTreePtrT root) {
    threadState().reading.request(pass, root, stored<positionNumber>(*this));
    return 1;
}

int32_t metaObjectRefC::readResolve(uint32_t, metaTreePtrT) {
    store(*this, threadState().reading.answer(stored<positionNumber>(*this)));
    return 1;
}
