#include "peers/KoraMetaApi/keys.h"

#include "peers/KoraMetaApi/characters.h"

#include <vector>

constinit decltype(keyHandles) keyHandles;

namespace {

struct keysS {
    // Where the text's key is, or where it belongs.
    keyId& slotOf(std::u16string_view text) {
        uint64_t hash = 0;
        for (const char16_t code : text) hash = (hash + code + 1) * 0x9E3779B97F4A7C15;
        for (std::size_t probe = hash >> 32;; ++probe) {
            keyId& slot = slots[probe & (slots.size() - 1)];
            if (!slot || std::equal(text.begin(), text.end(), texts[slot - 1].begin(), texts[slot - 1].end(), same))
                return slot;
        }
    }

    keyId add(std::u16string_view text) {
        // What may fail comes first, so that texts and handles stay in step.
        std::u16string own(text);
        if (2 * texts.size() >= slots.size()) {
            slots = std::vector<keyId>(2 * slots.size());
            for (keyId key = 1; key <= texts.size(); ++key) slotOf(texts[key - 1]) = key;
        }
        texts.reserve(slots.size() / 2);
        const uint32_t index = keyHandles.grow();
        texts.push_back(std::move(own));
        strings().fromWide(text.data(), int32_t(text.size()), &keyHandles[index]);
        return slotOf(text) = index + 1;
    }

    // Keeps the comparison a loop: for a tag that is quicker than a call of memcmp.
    static constexpr std::equal_to<> same{};

    std::vector<std::u16string> texts;
    std::vector<keyId> slots = std::vector<keyId>(1024); // open addressing, at most half full
};

keysS& keys() {
    static keysS* const all = new keysS;
    return *all;
}

} // namespace

keyId internKey(std::u16string_view text) {
    const keyId known = keys().slotOf(text);
    return known ? known : keys().add(text);
}

keyId internKey(const mzComStringC& text) {
    keyId key = 0;
    withCharacters(text.handle(), [&](std::u16string_view characters) { key = internKey(characters); });
    return key;
}

std::u16string_view keyText(keyId key) { return keys().texts[key - 1]; }
