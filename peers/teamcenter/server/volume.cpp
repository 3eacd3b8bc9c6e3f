#include "peers/teamcenter/server/volume.h"

#include "peers/KoraCore/systemPath.h"
#include "peers/teamcenter/client/fccProxy.h"

#include <fstream>
#include <random>
#include <utility>

namespace Teamcenter {

namespace fs = std::filesystem;
using Soa::Client::FccProxy;

namespace {

std::string randomName() { return "teamcenter-" + std::to_string(std::random_device()()); }

} // namespace

fs::path volumeC::pathOf(const std::string& name) {
    while (folder_.empty()) {
        const fs::path folder = systemPath(platform::temporaryFolder()) / randomName();
        if (fs::create_directory(folder)) folder_ = folder;
    }
    return folder_ / name;
}

std::string volumeC::store(const std::string& bytes) {
    std::string name = newName();
    if (!(std::ofstream(pathOf(name), std::ios::binary) << bytes << std::flush))
        throw std::runtime_error("The volume cannot be written.");
    return name;
}

std::string volumeC::duplicate(const std::string& name) {
    std::string copy = newName();
    if (copyFile(pathOf(name), pathOf(copy)) != 0) throw std::runtime_error("The volume cannot be written.");
    return copy;
}

std::string volumeC::read(const std::string& name) { return platform::readFile(pathOf(name).u16string()).value_or(""); }

void volumeC::remove(const std::string& name) {
    std::error_code ignored;
    fs::remove(pathOf(name), ignored);
}

void volumeC::clear() {
    std::error_code ignored;
    if (!folder_.empty()) fs::remove_all(std::exchange(folder_, {}), ignored);
}

int copyFile(const fs::path& from, const fs::path& to) {
    std::error_code ignored;
    std::ifstream source;
    if (fs::is_regular_file(from, ignored)) source.open(from, std::ios::binary);
    return source.is_open() ? writeFile(source, to) : FccProxy::CannotRead;
}

int writeFile(std::istream& source, const fs::path& to) {
    std::error_code error;
    const fs::file_status old = fs::status(to, error);
    if (fs::exists(old) && !(fs::is_regular_file(old) && std::ofstream(to, std::ios::app)))
        return FccProxy::CannotWrite;

    const fs::path partial = to.parent_path() / (randomName() + ".part");
    std::ofstream target(partial, std::ios::binary);
    if (fs::exists(old)) fs::permissions(partial, old.permissions(), error);
    char block[32768];
    while (source && target) target.write(block, source.read(block, sizeof block).gcount());
    target.close();
    if (target && !source.bad()) {
        fs::rename(partial, to, error);
        if (!error) return 0;
    }
    fs::remove(partial, error);
    return source.bad() ? FccProxy::CannotRead : FccProxy::CannotWrite;
}

} // namespace Teamcenter
