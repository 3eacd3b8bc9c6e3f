/*
 * Keeps the one lock of all trees and the values that need memory of their own. A node's value is
 * 64 bits, so a text is stored as the bits of its handle and a script value as a pointer to a
 * scriptValueS. setValue calls releaseValue for the old value first: a text is released at once,
 * while a script value joins the list in dropped. The destructor of nodeLockC takes that list over
 * and deletes it after unlocking, so both that list and the values need the lock held.
 */
#include "peers/KoraMetaApi/node.h"

#include "libs/platform/platform.h"
#include "peers/KoraMetaApi/characters.h"

constinit nodePoolC nodePool;

namespace {

struct scriptValueS {
    mzComVariantC value;
    scriptValueS* nextDropped = nullptr;
};

alignas(64) constinit platform::lockC lock;
constinit scriptValueS* dropped = nullptr;

} // namespace

nodeLockC::nodeLockC() { lock.lock(); }

nodeLockC::~nodeLockC() {
    scriptValueS* ending = std::exchange(dropped, nullptr);
    lock.unlock();
    while (ending) delete std::exchange(ending, ending->nextDropped);
}

mzComVariantC nodeC::scriptValue() const {
    return kind() == valueKindE::scriptValue ? valueAs<scriptValueS*>()->value : mzComVariantC();
}

void nodeC::setText(mzStringHandle text) const {
    // A node that holds a text already keeps its handle and only gets new characters.
    if (kind() == valueKindE::text) return void(strings().assign(valueAs<mzStringHandle>(), text));
    mzStringHandle own = nullptr;
    strings().duplicate(text, &own);
    setValue(valueKindE::text, std::bit_cast<uint64_t>(own));
}

void nodeC::setText(std::u16string_view text) const {
    mzStringHandle own = nullptr;
    strings().fromWide(text.data(), int32_t(text.size()), &own);
    setValue(valueKindE::text, std::bit_cast<uint64_t>(own));
}

void nodeC::setScriptValue(const mzComVariantC& value) const {
    // The new object is made before setValue drops the old value, so a failed allocation leaves
    // the node as it was.
    setValue(valueKindE::scriptValue, std::bit_cast<uint64_t>(new scriptValueS{value}));
}

void nodeC::releaseValue() const {
    if (mzStringHandle own = text()) return void(strings().releaseHandle(&own));
    if (kind() == valueKindE::scriptValue)
        valueAs<scriptValueS*>()->nextDropped = std::exchange(dropped, valueAs<scriptValueS*>());
}

void nodeC::copyOwnData(nodeC source) const {
    if (source.kind() == valueKindE::text)
        setText(source.text());
    else if (source.kind() == valueKindE::scriptValue)
        setScriptValue(source.scriptValue());
    else
        setValue(source.kind(), source->value);
    setKey(source.key());
}

bool nodeC::hasSameOwnData(nodeC other) const {
    // Equal keys have equal numbers, as each text is interned once.
    if (key() != other.key() || kind() != other.kind()) return false;
    if (kind() == valueKindE::scriptValue) return scriptValue() == other.scriptValue();
    // The bits, so that a tree with a NaN equals its copy.
    if (kind() == valueKindE::number) return number() == other.number() || slot_->value == other->value;
    // Stays 0 for two nodes without a value, which are equal once their keys are.
    int32_t order = 0;
    if (kind() == valueKindE::text) strings().compare(text(), other.text(), exactCase, &order);
    return order == 0;
}
