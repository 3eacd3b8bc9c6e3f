#include "peers/teamcenter/client/common.h"

#include "peers/teamcenter/client/exceptions.h"

#include <gtest/gtest.h>

namespace {

using Teamcenter::Soa::Client::RuntimeException;
using Teamcenter::Soa::Common::DateTime;

TEST(dateTime, readsAndWritesIsoText) {
    const struct {
        const char *given, *written;
        int64_t time;
    } cases[] = {
        {"1970-01-01", "1970-01-01T00:00:00Z", 0},
        {"1969-12-31 23:59:59", "1969-12-31T23:59:59Z", -1},
        {"2040-02-29T13:05:00.250Z", "2040-02-29T13:05:00Z", 2214133500},
        {"2000-01-01T00:30:00+01:00", "1999-12-31T23:30:00Z", 946683000},
        {"2000-01-01T00:30:00-02:30", "2000-01-01T03:00:00Z", 946695600},
    };
    for (const auto& [given, written, time] : cases) {
        EXPECT_EQ(DateTime(given).toString(), written);
        EXPECT_EQ(DateTime(given).toTime(), time) << given;
    }
    EXPECT_EQ(DateTime(2040, 2, 29, 13, 5, 0).toTime(), 2214133500);
    EXPECT_EQ(DateTime().toString(), "");
}

TEST(dateTime, refusesWhatIsNoMoment) {
    for (const char* text : {"", "today", "2023-02-29", "2024-13-01", "0000-01-01", "2024-1-1", "2024-01-01T24:00:00",
                             "2024-01-01T10:00", "2024-01-01T10:00:00.", "2024-01-01T10:00:00+25:00", "T10:00:00"})
        EXPECT_THROW(DateTime{text}, RuntimeException) << text;
    EXPECT_THROW(DateTime(2024, 257, 1, 0, 0, 0), RuntimeException);
    EXPECT_THROW(DateTime(2024, 1, 1, 0, 0, -1), RuntimeException);
}

} // namespace
