#include "peers/teamcenter/client/common.h"

#include "peers/teamcenter/client/exceptions.h"

#include <chrono>
#include <cstdio>

namespace Teamcenter::Soa::Common {
namespace {

// Takes what matches `pattern` off the text, a '9' standing for a digit, and adds its runs of digits to `numbers`.
bool take(std::string_view& text, std::string_view pattern, int* numbers = nullptr) {
    const auto fits = [](char wanted, char c) { return wanted == '9' ? c >= '0' && c <= '9' : c == wanted; };
    if (text.size() < pattern.size() || !std::equal(pattern.begin(), pattern.end(), text.begin(), fits)) return false;
    for (std::size_t i = 0; numbers && i < pattern.size(); ++i) {
        if (pattern[i] == '9') *numbers = *numbers * 10 + (text[i] - '0');
        if (pattern[i] != '9' && i > 0) ++numbers;
    }
    text.remove_prefix(pattern.size());
    return true;
}

} // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    const auto within = [](int number, int lowest, int highest) { return number >= lowest && number <= highest; };
    const auto date = std::chrono::year(year) / month / day;
    if (!within(year, 1, 9999) || !within(month, 1, 12) || !within(day, 1, 31) || !date.ok() || !within(hour, 0, 23) ||
        !within(minute, 0, 59) || !within(second, 0, 59))
        throw Client::RuntimeException("There is no such date and time.");
    time_ =
        int64_t(std::chrono::sys_days(date).time_since_epoch().count()) * 86400 + hour * 3600 + minute * 60 + second;
}

DateTime::DateTime(const std::string& text) {
    std::string_view rest = text;
    int date[3]{}, time[3]{}, ahead[2]{}, behind[2]{};
    const bool hasDate = take(rest, "9999-99-99", date);
    if (take(rest, "T99:99:99", time) || take(rest, " 99:99:99", time)) {
        for (bool fraction = take(rest, ".9"); fraction;) fraction = take(rest, "9");
        if (!take(rest, "Z") && !take(rest, "+99:99", ahead)) take(rest, "-99:99", behind);
    }
    if (!hasDate || !rest.empty() || ahead[0] + behind[0] > 23 || ahead[1] + behind[1] > 59)
        throw Client::RuntimeException("'" + text + "' is no ISO date.");
    time_ = DateTime(date[0], date[1], date[2], time[0], time[1], time[2]).toTime() - (ahead[0] - behind[0]) * 3600 -
            (ahead[1] - behind[1]) * 60;
}

std::string DateTime::toString() const {
    if (!time_) return {};
    const std::chrono::sys_seconds moment{std::chrono::seconds(*time_)};
    const auto midnight = std::chrono::floor<std::chrono::days>(moment);
    const std::chrono::year_month_day date(midnight);
    const auto second = int((moment - midnight).count());
    char text[64];
    std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02dZ", int(date.year()), unsigned(date.month()),
                  unsigned(date.day()), second / 3600, second / 60 % 60, second % 60);
    return text;
}

DateTime DateTime::now() {
    DateTime moment;
    moment.time_ = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
    return moment;
}

} // namespace Teamcenter::Soa::Common
