// The text form of settings: "[section]" and "key=value" lines in UTF-8, and comment lines that begin with ; or #.
// Names match exactly and the last of two equal entries counts. A text that a plain line cannot hold is written as
// u"..." with \uXXXX for the characters in the way; nowhere else does a quote or a backslash mean anything.
#pragma once

#include "libs/KoraCore/loader/values/text.h"

#include <optional>
#include <vector>

struct settingS {
    mzComStringC section, key, value;
};

// Every line that `set` does not touch is saved byte for byte as it was loaded.
class settingsFileC {
public:
    // A missing file is an empty one. Nothing when the file is there but cannot be read or is no 8-bit text.
    static std::optional<settingsFileC> load(const mzComStringC& path);
    // Writes a new file and renames it over the old one, which a failure therefore leaves as it was.
    bool save(const mzComStringC& path) const;

    std::optional<mzComStringC> find(const mzComStringC& section, const mzComStringC& key) const;
    // In the order of the file.
    std::vector<settingS> entries() const;
    void set(const settingS& setting);

private:
    struct lineS {
        enum kindE { other, header, entry };

        std::string bytes; // with the line's end
        kindE kind = other;
        settingS setting;
    };

    static lineS parse(std::string_view bytes, const mzComStringC& section);
    // The number of lines up to the last that is this entry or, without a key, anything of this section; 0 for none.
    size_t endOf(const mzComStringC& section, const mzComStringC* key) const;
    void insert(size_t index, const std::string& text, const mzComStringC& section);

    std::string byteOrderMark_;
    const char* lineEnd_ = "\n";
    std::vector<lineS> lines_;
};

// One of the host's own files in %TALVERO_SETUP%. A script's call fails when it cannot be read.
settingsFileC loadSetupFile(const char16_t* name);
// The parts of a value between its semicolons.
std::vector<mzComStringC> splitList(mzComStringC value);
