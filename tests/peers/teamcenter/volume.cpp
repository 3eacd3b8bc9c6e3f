#include "peers/teamcenter/server/volume.h"

#include "peers/teamcenter/client/fccProxy.h"

#include <gtest/gtest.h>
#include <sstream>

namespace {

using Teamcenter::Soa::Client::FccProxy;

// Breaks off where its bytes end.
struct breakingBufferS : std::stringbuf {
    using std::stringbuf::stringbuf;
    int_type underflow() override { throw std::runtime_error("lost"); }
};

TEST(volume, aTransferThatBreaksOffLeavesTheOlderFileAndNothingElse) {
    Teamcenter::volumeC volume;
    const std::string name = volume.store("a week's work");
    const std::filesystem::path path = volume.pathOf(name);

    breakingBufferS buffer(std::string(100'000, 'x'));
    std::istream breaking(&buffer);
    EXPECT_EQ(Teamcenter::writeFile(breaking, path), FccProxy::CannotRead);
    EXPECT_EQ(volume.read(name), "a week's work");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(path.parent_path()), {}), 1);

    std::istringstream whole("new");
    EXPECT_EQ(Teamcenter::writeFile(whole, path), 0);
    EXPECT_EQ(volume.read(name), "new");
}

} // namespace
