#include "libs/KoraCadSystem/expansion.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/startEnv.h"
#include "libs/KoraCadSystem/systemVariables.h"

namespace {

// A replacement can put a new reference together, and so go on for ever.
constexpr int mostPasses = 100;
// Passes multiply where such values refer to each other. Beyond this many for one reference, names count as unknown.
constexpr int mostLookups = 10000;

struct sourceS {
    uint32_t flag;
    bool (*lookup)(std::u16string_view name, mzSysStringC& out);
};

constexpr sourceS sources[] = {
    {fromProgramValues, programVariableLookup},      {fromStartEnv, startEnvVariableLookup},
    {fromSystemEnvironment, systemVariableLookup},   {fromUserPathKeys, installPathLookupUser},
    {fromMachinePathKeys, installPathLookupMachine}, {fromOsValues, osVariableLookup},
};

bool askSources(uint32_t flags, std::u16string_view name, mzSysStringC& out) {
    for (const sourceS& source : sources) {
        if ((flags & source.flag) && source.lookup(name, out)) return true;
    }
    return false;
}

// A name whose value is being expanded, and the one in whose value it was met. Names are compared as they are spelled.
struct openLookupS {
    std::u16string_view name;
    const openLookupS* outer;
    int& lookupsLeft; // Shared with the outer ones.
};

bool isOpen(const openLookupS* lookup, std::u16string_view name) {
    while (lookup && lookup->name != name) lookup = lookup->outer;
    return lookup != nullptr;
}

bool lookupVariable(uint32_t flags, const openLookupS& lookup, mzSysStringC& out);

// Where the first reference could begin.
std::size_t endOfPlainText(std::u16string_view text, std::size_t position) {
    while (position < text.size() && text[position] != u'$' && text[position] != u'%') ++position;
    return position;
}

// `within` is the look-up whose value `text` is, if any.
mzSysStringC expandOnce(std::u16string_view text, uint32_t flags, const openLookupS* within) {
    mzSysStringC result = text;
    mzSysStringC value;
    std::size_t plainLength = 0;
    for (const referenceS& reference : parseReferences(text)) {
        int ownLookups = mostLookups;
        // A variable's reference to itself disappears, so that PATH=$PATH;x has a meaning.
        if (within && within->name == reference.name)
            value.clear();
        else if (!lookupVariable(flags, {reference.name, within, within ? within->lookupsLeft : ownLookups}, value))
            continue;
        // The first place that reads like the reference, which need not be where it was found.
        plainLength = endOfPlainText(result, plainLength);
        const std::size_t place = result.find(reference.text, plainLength);
        if (place != result.npos) result.replace(place, reference.text.size(), value);
    }
    return result;
}

bool lookupVariable(uint32_t flags, const openLookupS& lookup, mzSysStringC& out) {
    if (lookup.lookupsLeft == 0 || isOpen(lookup.outer, lookup.name) || !askSources(flags, lookup.name, out))
        return false;
    --lookup.lookupsLeft;
    for (int pass = 0; pass < mostPasses && endOfPlainText(out, 0) < out.size(); ++pass) {
        mzSysStringC expanded = expandOnce(out, flags, &lookup);
        if (expanded == out) break;
        out = std::move(expanded);
    }
    return true;
}

bool isNameCharacter(char16_t c) {
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || (c >= u'0' && c <= u'9') || c == u'_';
}

std::size_t endOfName(std::u16string_view text, std::size_t position) {
    while (position < text.size() && isNameCharacter(text[position])) ++position;
    return position;
}

} // namespace

std::vector<referenceS> parseReferences(std::u16string_view text) {
    std::vector<referenceS> references;
    // No reference begins at the last character.
    for (std::size_t position = 0; position + 1 < text.size();) {
        const std::size_t start = position++;
        const auto record = [&](std::size_t nameStart, std::size_t nameEnd, std::size_t end) {
            references.push_back({text.substr(start, end - start), text.substr(nameStart, nameEnd - nameStart)});
            position = end;
        };

        if (text[start] == u'%') {
            if (const std::size_t end = text.find(u'%', position); end != text.npos) record(position, end, end + 1);
        } else if (text[start] == u'$' && (text[position] == u'(' || text[position] == u'{')) {
            const char16_t closing = text[position] == u'(' ? u')' : u'}';
            const std::size_t end = endOfName(text, position + 1);
            if (end < text.size() && text[end] == closing) record(position + 1, end, end + 1);
        } else if (text[start] == u'$') {
            const std::size_t end = endOfName(text, position);
            record(position, end, end);
        }
    }
    return references;
}

mzSysStringC expandReferences(std::u16string_view text, uint32_t flags) { return expandOnce(text, flags, nullptr); }

mzSysStringC expandLocked(const mzSysStringC& text, uint32_t flags) {
    const mzMutexLockGuardC guard(environmentLock);
    return expandReferences(text, flags);
}
