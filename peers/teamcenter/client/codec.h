// Turns the client's records into messages and back: texts change their encoding on the way, and objects become UIDs.
#pragma once

#include "peers/teamcenter/client/objectStore.h"

#include <array>

namespace Teamcenter::Soa::Client {

template<class T>
concept Record = requires {
    T::fieldNames;
};

// "a, b" as {"a", "b"}
template<std::size_t Count>
constexpr std::array<std::string_view, Count> splitNames(std::string_view list) {
    std::array<std::string_view, Count> names;
    for (std::string_view& name : names) {
        name = list.substr(0, list.find(','));
        list.remove_prefix(std::min(list.size(), name.size() + 2));
    }
    return names;
}

// A text that the other side's encoding cannot hold is refused with a RuntimeException.
class Codec {
public:
    explicit Codec(std::string encoding = {}, const ObjectStore* objects = nullptr)
        : encoding(std::move(encoding)), objects_(objects) {}

    std::string toServer(const std::string& text) const;
    std::string fromServer(const std::string& text) const;

    template<class... Values>
    messageC writeNamed(std::string_view names, const Values&... values) const {
        const auto split = splitNames<sizeof...(Values)>(names);
        messageC::recordS record;
        record.reserve(split.size());
        (record.push_back({std::string(split[record.size()]), write(values)}), ...);
        return record;
    }

    template<class T>
    T read(const messageC& message) const {
        T value{};
        read(message, value);
        return value;
    }

    std::string encoding;

private:
    messageC write(bool flag) const { return flag; }
    messageC write(int32_t number) const { return number; }
    messageC write(double number) const { return number; }
    messageC write(const std::string& text) const { return toServer(text); }
    messageC write(const DateTime& date) const { return date.toString(); }

    template<class T>
    messageC write(const AutoPtr<T>& object) const {
        return object ? object->getUid() : messageC();
    }
    template<Record T>
    messageC write(const T& record) const {
        return std::apply([this](const auto&... fields) { return this->writeNamed(T::fieldNames, fields...); },
                          record.fields());
    }
    template<class T>
    messageC write(const std::vector<T>& values) const {
        messageC::listS list;
        list.reserve(values.size());
        for (const auto& value : values) list.push_back(write(value));
        return list;
    }
    messageC write(const std::set<std::string>& texts) const { return write(std::vector(texts.begin(), texts.end())); }
    template<class T>
    messageC write(const std::map<std::string, T>& values) const {
        messageC::recordS record;
        for (const auto& [name, value] : values) record.push_back({toServer(name), write(value)});
        return record;
    }

    void read(const messageC& message, bool& flag) const { flag = message.flag(); }
    void read(const messageC& message, int32_t& number) const;
    void read(const messageC& message, double& number) const;
    void read(const messageC& message, std::string& text) const { text = fromServer(message.text()); }

    template<class T>
    void read(const messageC& message, AutoPtr<T>& object) const {
        object = std::dynamic_pointer_cast<T>(objects_->find(message.text()));
    }
    template<Record T>
    void read(const messageC& message, T& record) const {
        static constexpr auto names = splitNames<std::tuple_size_v<decltype(record.fields())>>(T::fieldNames);
        auto name = names.begin();
        std::apply([&](auto&... fields) { (this->read(message[*name++], fields), ...); }, record.fields());
    }
    template<class T>
    void read(const messageC& message, std::vector<T>& values) const {
        values.reserve(message.list().size());
        for (const messageC& element : message.list()) read(element, values.emplace_back());
    }
    template<class Key, class T>
    void read(const messageC& message, std::map<Key, T>& values) const {
        for (const auto& [name, value] : message.record()) read(value, values[read<Key>(name)]);
    }

    const ObjectStore* objects_;
};

} // namespace Teamcenter::Soa::Client
