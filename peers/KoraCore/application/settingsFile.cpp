#include "peers/KoraCore/application/settingsFile.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/expansion.h"
#include "libs/KoraCore/loader/proxy/proxyArguments.h"
#include "libs/platform/platform.h"
#include "peers/KoraCore/faults.h"
#include "peers/KoraCore/systemPath.h"

#include <charconv>
#include <cstdio>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

constexpr std::string_view blanks = " \t\r\n";
constexpr std::string_view utf8Mark = "\xEF\xBB\xBF";
// What a name cannot hold unescaped, because it would end the name or turn its line into another kind.
constexpr std::u16string_view reservedInNames = u"=[];#";

std::string_view trimmed(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

// With its end, which is a line feed, a carriage return or both.
std::string_view firstLine(std::string_view text) {
    const size_t end = std::min(text.find_first_of("\r\n"), text.size());
    return text.substr(0, end + (text.substr(end).starts_with("\r\n") ? 2 : 1));
}

// An editor may have saved the file in the local code page.
std::u16string decoded(std::string_view bytes) {
    std::u16string text = platform::fromUtf8(bytes);
    return platform::toUtf8(text) == bytes ? text : platform::fromLocal(bytes);
}

bool isEscaped(std::string_view field) { return field.size() >= 3 && field.starts_with("u\"") && field.back() == '"'; }

mzComStringC readField(std::string_view field) {
    field = trimmed(field);
    if (!isEscaped(field)) return mzComStringC(decoded(field));
    field = field.substr(2, field.size() - 3);
    std::u16string text;
    for (size_t at = 0; (at = field.find("\\u")) != field.npos && at + 6 <= field.size();) {
        uint16_t code = 0;
        const char* const digits = field.data() + at + 2;
        const bool valid = std::from_chars(digits, digits + 4, code, 16).ptr == digits + 4;
        text += valid ? decoded(field.substr(0, at)) + char16_t(code) : decoded(field.substr(0, at + 2));
        field.remove_prefix(at + (valid ? 6 : 2));
    }
    return mzComStringC(text + decoded(field));
}

std::string writeField(const mzComStringC& field, std::u16string_view reserved = {}) {
    const std::u16string text = field.toStdWString();
    const auto inTheWay = [&](char16_t code) { return code < u' ' || reserved.find(code) != reserved.npos; };
    std::string bytes = platform::toUtf8(text);
    if (std::none_of(text.begin(), text.end(), inTheWay) && readField(bytes) == field) return bytes;

    std::u16string escaped;
    for (const char16_t code : text) {
        const bool surrogate = (code & 0xF800) == 0xD800; // alone, it has no UTF-8
        char escape[7];
        std::snprintf(escape, sizeof escape, "\\u%04X", unsigned(code));
        escaped += inTheWay(code) || surrogate || code == u'\\' ? platform::fromUtf8(escape) : std::u16string(1, code);
    }
    return "u\"" + platform::toUtf8(escaped) + '"';
}

} // namespace

std::optional<settingsFileC> settingsFileC::load(const mzComStringC& path) {
    const std::optional<std::string> bytes = platform::readFile(path.toStdWString());
    if (std::error_code error;
        !bytes && fs::status(systemPath(path.toStdWString()), error).type() == fs::file_type::not_found)
        return settingsFileC();
    if (!bytes || bytes->find('\0') != bytes->npos) return std::nullopt;

    settingsFileC file;
    if (bytes->starts_with(utf8Mark)) file.byteOrderMark_ = utf8Mark;
    if (bytes->find("\r\n") != bytes->npos) file.lineEnd_ = "\r\n";
    for (std::string_view rest = std::string_view(*bytes).substr(file.byteOrderMark_.size()); !rest.empty();) {
        const std::string_view line = firstLine(rest);
        file.lines_.push_back(parse(line, file.lines_.empty() ? mzComStringC() : file.lines_.back().setting.section));
        rest.remove_prefix(line.size());
    }
    return file;
}

bool settingsFileC::save(const mzComStringC& path) const {
    std::string bytes = byteOrderMark_;
    for (const lineS& line : lines_) bytes += line.bytes;
    return !playedFault("write settings") && platform::replaceFile(path.toStdWString(), bytes);
}

std::optional<mzComStringC> settingsFileC::find(const mzComStringC& section, const mzComStringC& key) const {
    const size_t end = endOf(section, &key);
    return end ? std::optional(lines_[end - 1].setting.value) : std::nullopt;
}

std::vector<settingS> settingsFileC::entries() const {
    std::vector<settingS> all;
    for (const lineS& line : lines_)
        if (line.kind == lineS::entry) all.push_back(line.setting);
    return all;
}

void settingsFileC::set(const settingS& setting) {
    if (const size_t end = endOf(setting.section, &setting.key)) {
        lineS& line = lines_[end - 1];
        const size_t valueStart = line.bytes.find_first_not_of(" \t", line.bytes.find('=') + 1);
        line = parse(line.bytes.substr(0, valueStart) + writeField(setting.value) + lineEnd_, setting.section);
        return;
    }
    if (!endOf(setting.section, nullptr))
        insert(lines_.size(), '[' + writeField(setting.section, reservedInNames) + ']', setting.section);
    insert(endOf(setting.section, nullptr), writeField(setting.key, reservedInNames) + '=' + writeField(setting.value),
           setting.section);
}

settingsFileC::lineS settingsFileC::parse(std::string_view bytes, const mzComStringC& section) {
    const std::string_view text = trimmed(bytes);
    if (const size_t close = text.find(']'); text.starts_with('[') && close != text.npos)
        return {std::string(bytes), lineS::header, {readField(text.substr(1, close - 1)), {}, {}}};
    const size_t equals = text.find('=');
    if (equals == text.npos || text.starts_with(';') || text.starts_with('#'))
        return {std::string(bytes), lineS::other, {section, {}, {}}};
    return {std::string(bytes),
            lineS::entry,
            {section, readField(text.substr(0, equals)), readField(text.substr(equals + 1))}};
}

size_t settingsFileC::endOf(const mzComStringC& section, const mzComStringC* key) const {
    const auto last = std::find_if(lines_.rbegin(), lines_.rend(), [&](const lineS& line) {
        return (key ? line.kind == lineS::entry && line.setting.key == *key : line.kind != lineS::other) &&
               line.setting.section == section;
    });
    return size_t(lines_.rend() - last);
}

void settingsFileC::insert(size_t index, const std::string& text, const mzComStringC& section) {
    if (index > 0 && lines_[index - 1].bytes.find_first_of("\r\n") == std::string::npos)
        lines_[index - 1].bytes += lineEnd_;
    lines_.insert(lines_.begin() + ptrdiff_t(index), parse(text + lineEnd_, section));
}

settingsFileC loadSetupFile(const char16_t* name) {
    const mzComStringC path = mzComStringC(expandLocked(u"%TALVERO_SETUP%/", fromEverySource)) + name;
    std::optional<settingsFileC> file = settingsFileC::load(path);
    if (!file) proxyThrowExecuteException("cannot read " + path, "setup");
    return std::move(*file);
}

std::vector<mzComStringC> splitList(mzComStringC value) {
    std::vector<mzComStringC> parts;
    while (!value.isEmpty()) parts.push_back(value.takeToken(";"));
    return parts;
}
