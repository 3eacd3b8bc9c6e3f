/*
 * Converts bytes to a text of six bits a character and back, and moves them between a node's
 * fields, buffers, strings and files. Both directions run through regroupBits, with the two widths
 * swapped. The reading methods decode "DATA" but consult "SIZE" as well, since the two can
 * disagree.
 */
#include "model/core/storage/binaryData.h"

#include "libs/platform/platform.h"
#include "model/core/storage/digest.h"

#include <array>

namespace {

constexpr std::u16string_view glbCodeChars = u"0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ,;";

// Any other character counts as 0.
constexpr auto codeValues = [] {
    std::array<uint8_t, 128> values{};
    for (std::size_t value = 0; value < glbCodeChars.size(); ++value) values[glbCodeChars[value]] = uint8_t(value);
    return values;
}();

// Their text must fit the engine's signed length.
constexpr std::size_t mostBytes = INT32_MAX / 4 * 3;

// Cuts the bits of the input's units, the most significant first, into units of another width. Smaller units are
// filled up with zeros; of larger ones an incomplete last one is dropped.
template<class Output, unsigned From, unsigned To>
Output regroupBits(const auto& input, auto valueOf, auto unitOf) {
    // Rounds up towards smaller units and down towards larger ones: 4 bytes give (32 + 5) / 6 = 6
    // characters, and these give 36 / 8 = 4 bytes again.
    Output output((input.size() * From + (To < From ? To - 1 : 0)) / To, 0);
    auto next = input.begin();
    unsigned bits = 0, held = 0;
    for (auto& unit : output) {
        // At most 13 bits are pending, so older ones may run off the top of `bits`. The byte 0xFF,
        // filled up with four zeros, is cut into 63 and 48, written ";M".
        for (; held < To; held += From) bits = bits << From | (next != input.end() ? valueOf(*next++) : 0);
        held -= To;
        unit = unitOf(bits >> held & ((1u << To) - 1));
    }
    return output;
}

mzComStringC encode(std::string_view bytes) {
    const auto valueOf = [](char byte) { return uint8_t(byte); };
    const auto characterOf = [](unsigned value) { return glbCodeChars[value]; };
    return mzComStringC(regroupBits<std::u16string, 8, 6>(bytes, valueOf, characterOf));
}

std::string decode(const mzComStringC& text) {
    // Without the bound a unit of 128 or more would index past the table.
    const auto valueOf = [](char16_t code) { return code < codeValues.size() ? codeValues[code] : 0; };
    const auto byteOf = [](unsigned value) { return char(value); };
    return regroupBits<std::string, 6, 8>(text.toStdWString(), valueOf, byteOf);
}

} // namespace

void metaObjBinDataC::writeBinaryAsText(const void* bytes, uint32_t count, uint32_t code) {
    // This check and the encoding come before the removal, so when either throws, the old children
    // remain.
    if (count > mostBytes) throw std::bad_alloc();
    const mzComStringC text = encode({static_cast<const char*>(bytes), count});
    removeAllChildren();
    setInt<"CODE">(int32_t(code));
    setInt<"SIZE">(int32_t(count));
    if (count > 0) setString<"DATA">(text);
}

int32_t metaObjBinDataC::readBinaryFromText(void* buffer, uint32_t capacity) const {
    const int32_t size = getSize();
    if (size < 1 || uint32_t(size) > capacity) return -1;
    const std::string bytes = decode(getString<"DATA">());
    // The decoded length decides, not "SIZE": 12 characters make 9 bytes, which a capacity of 8
    // refuses even if "SIZE" is 4.
    return bytes.size() > capacity ? -1 : int32_t(bytes.copy(static_cast<char*>(buffer), capacity));
}

int32_t metaObjBinDataC::readAsStdString(std::string& out) const {
    // "SIZE" may come from a file, so it is no measure for a buffer.
    out = decode(getString<"DATA">());
    // Only a surplus is discarded: with a "SIZE" of 8, 9 bytes give 0 but 7 give 7. Hence saveFile
    // compares the count again.
    if (std::ssize(out) > getSize()) out.clear();
    return int32_t(out.size());
}

int32_t metaObjBinDataC::readAsString(mzComStringC& out) const {
    std::string bytes;
    const int32_t count = readAsStdString(bytes);
    out = mzComStringC(bytes.data(), count);
    return count;
}

bool metaObjBinDataC::loadFile(const mzComStringC& path) {
    const std::optional<std::string> bytes = isValid() ? platform::readFile(path.toStdWString()) : std::nullopt;
    // Tested here so that too large a file answers false instead of making writeBinaryAsText
    // throw.
    if (!bytes || bytes->size() > mostBytes) return false;
    writeBinaryAsText(bytes->data(), uint32_t(bytes->size()));
    return true;
}

bool metaObjBinDataC::saveFile(const mzComStringC& path) const {
    std::string bytes;
    const int32_t count = readAsStdString(bytes);
    return count > 0 && count == getSize() && platform::replaceFile(path.toStdWString(), bytes);
}

mzComStringC metaObjBinDataC::getMD5(uint32_t) const { return textDigest(getString<"DATA">(), 16); }
