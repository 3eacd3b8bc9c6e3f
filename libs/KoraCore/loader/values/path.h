// The name of a file or folder, held by the engine's path service. Nothing here reports an error: what cannot be
// found out or done answers false.
#pragma once

#include "libs/KoraCore/interfaces/unknown.h"
#include "libs/KoraCore/loader/values/text.h"

struct mzIPathService;
mzIPathService* pathService();

class mzComPathC {
public:
    mzComPathC() : mzComPathC(mzComStringC()) {}
    explicit mzComPathC(const mzComStringC& text);
    mzComPathC(const mzComPathC& other);
    ~mzComPathC();
    mzComPathC& operator=(const mzComPathC& other);

    bool exists() const;
    bool isFile() const;
    bool isDirectory() const;
    mzComStringC toString() const;
    // The path of `name` inside this one.
    mzComPathC join(const mzComStringC& name) const;

    bool remove() const;
    bool copyTo(const mzComStringC& destination) const;

    // These two replace the path: by the folder for temporary files, and by a new name in it. No file is created.
    void tempDirectory();
    void tempFileName(const mzComStringC& prefix, const mzComStringC& suffix);

    // What these mean is the engine's affair; they go by the numbers of their slots.
    mzResult operation2();
    bool test6() const;
    bool test7() const;
    bool test14() const;
    mzComStringC text10() const;
    mzComStringC text16() const;
    mzComStringC text17() const;
    mzComPathC path15() const;
    mzComPathC path18() const;

private:
    explicit mzComPathC(mzPathHandle issued) : handle_(issued) {}

    mzPathHandle handle_ = nullptr;
};

// The prefix and 16 hexadecimal digits that nobody can foresee.
mzComStringC randomFileName(const mzComStringC& prefix);
