// "tvxtools.helpfu": the product's helper functions, of which the module needs the MD5 digest of a text.
#include "libs/KoraCore/loader/proxy/callAdapter.h"
#include "peers/KoraCore/components.h"

#include <array>
#include <bit>
#include <cmath>

namespace {

// As RFC 1321 has it.
std::array<uint8_t, 16> md5(std::string message) {
    static const auto sines = [] {
        std::array<uint32_t, 64> table{};
        for (size_t i = 0; i < table.size(); ++i) table[i] = uint32_t(std::abs(std::sin(double(i + 1))) * 0x1p32);
        return table;
    }();
    constexpr int shifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

    const uint64_t bits = uint64_t{message.size()} * 8;
    message += '\x80';
    message.append((120 - message.size() % 64) % 64, '\0');
    for (int i = 0; i < 8; ++i) message += char(bits >> 8 * i);

    std::array<uint32_t, 4> state{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    for (size_t block = 0; block < message.size(); block += 64) {
        uint32_t words[16]{};
        for (size_t i = 0; i < 64; ++i) words[i / 4] |= uint32_t(uint8_t(message[block + i])) << 8 * (i % 4);
        auto [a, b, c, d] = state;
        for (size_t i = 0; i < 64; ++i) {
            const uint32_t mixed[] = {(b & c) | (~b & d), (d & b) | (~d & c), b ^ c ^ d, c ^ (b | ~d)};
            const size_t word[] = {i, 5 * i + 1, 3 * i + 5, 7 * i}, round = i / 16;
            const uint32_t sum = a + mixed[round] + sines[i] + words[word[round] % 16];
            a = std::exchange(d, std::exchange(c, b));
            b += std::rotl(sum, shifts[round][i % 4]);
        }
        state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
    }

    std::array<uint8_t, 16> digest{};
    for (size_t i = 0; i < digest.size(); ++i) digest[i] = uint8_t(state[i / 4] >> 8 * (i % 4));
    return digest;
}

class helperFunctionsC : public componentT<helperFunctionsC> {
public:
    static constexpr namesS names{"helperFunctionsC", "tvxtools.helpfu"};
    static const proxyMethodEntry members[];

private:
    // The digest of the text's UTF-8 as one number: its last digits, with the alphabet's characters for digits.
    mzComStringC md5Calculate(const mzComStringC& text, const mzComStringC& alphabet, int32_t length) const {
        const std::u16string digits = alphabet.toStdWString();
        if (digits.empty()) return {};
        std::array<uint8_t, 16> number = md5(text.toStdStringC());
        std::u16string result(size_t(std::clamp(length, 0, 128)), 0);
        for (auto place = result.rbegin(); place != result.rend(); ++place) {
            size_t remainder = 0;
            for (uint8_t& byte : number) {
                remainder = remainder << 8 | byte;
                byte = uint8_t(remainder / digits.size());
                remainder %= digits.size();
            }
            *place = digits[remainder];
        }
        return mzComStringC(result);
    }
};

const proxyMethodEntry helperFunctionsC::members[] = {
    method<&helperFunctionsC::md5Calculate>("MD5Calculate"),
    {},
};

const bool added = addComponent<helperFunctionsC>();

} // namespace
