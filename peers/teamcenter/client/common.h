// The values that all services of the Teamcenter client share: counted pointers, dates and the property policy.
// Every text of the client is a byte string in the encoding of its connection.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <tuple>
#include <vector>

// Lists the members of a record that travel to and from the server, which knows them by these names.
#define TC_FIELDS(...)                                                                                                 \
    static constexpr const char* fieldNames = #__VA_ARGS__;                                                            \
    auto fields() { return std::tie(__VA_ARGS__); }                                                                    \
    auto fields() const { return std::tie(__VA_ARGS__); }

namespace Teamcenter::Soa::Common {

// std::dynamic_pointer_cast is its dynamic cast.
template<class T>
using AutoPtr = std::shared_ptr<T>;

// A moment in UTC, to the second, in the years 1 to 9999. What is no such moment is refused with a RuntimeException.
class DateTime {
public:
    // No date: its text is empty and its time 0.
    DateTime() = default;
    // "2024-02-29", with or without "T13:05:00" or " 13:05:00", a fraction, and "Z" or "+01:00".
    explicit DateTime(const std::string& text);
    DateTime(int year, int month, int day, int hour, int minute, int second);

    // "2024-02-29T13:05:00Z"
    std::string toString() const;
    // Seconds since 1970.
    int64_t toTime() const { return time_.value_or(0); }

    static DateTime now();

private:
    std::optional<int64_t> time_;
};

struct PolicyType {
    PolicyType(std::string name, std::set<std::string> properties)
        : name(std::move(name)), properties(std::move(properties)) {}

    std::string name;
    std::set<std::string> properties;
    TC_FIELDS(name, properties)
};

// The properties that come loaded with every object of a type or of its subtypes.
struct ObjectPropertyPolicy {
    void setModifier(const std::string& name, bool value) { modifiers[name] = value; }
    void addType(PolicyType type) { types.push_back(std::move(type)); }

    std::map<std::string, bool> modifiers{};
    std::vector<PolicyType> types{};
    TC_FIELDS(modifiers, types)
};

} // namespace Teamcenter::Soa::Common
