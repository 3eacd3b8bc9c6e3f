#include "peers/teamcenter/message.h"

namespace Teamcenter {
namespace {

template<class Kind>
const Kind& read(const messageC& message) {
    // Never destroyed: a session may be closed while the process ends.
    static const Kind& absent = *new Kind();
    const Kind* held = std::get_if<Kind>(&message.value);
    return held ? *held : absent;
}

template<class Kind>
Kind& write(messageC& message) {
    if (!message.is<Kind>()) message.value = Kind();
    return std::get<Kind>(message.value);
}

} // namespace

messageC::messageC() = default;
messageC::messageC(bool flag) : value(flag) {}
messageC::messageC(int32_t number) : value(int64_t(number)) {}
messageC::messageC(int64_t number) : value(number) {}
messageC::messageC(double number) : value(number) {}
messageC::messageC(const char* text) : value(std::string(text)) {}
messageC::messageC(std::string text) : value(std::move(text)) {}
messageC::messageC(listS list) : value(std::move(list)) {}
messageC::messageC(recordS record) : value(std::move(record)) {}
messageC::messageC(std::initializer_list<fieldS> record) : value(recordS(record)) {}

bool messageC::flag() const { return read<bool>(*this); }
int64_t messageC::integer(int64_t absent) const { return is<int64_t>() ? std::get<int64_t>(value) : absent; }
const std::string& messageC::text() const { return read<std::string>(*this); }
const messageC::listS& messageC::list() const { return read<listS>(*this); }
const messageC::recordS& messageC::record() const { return read<recordS>(*this); }

const messageC& messageC::operator[](std::string_view name) const {
    static const messageC& absent = *new messageC;
    for (const fieldS& field : record()) {
        if (field.name == name) return field.value;
    }
    return absent;
}

void messageC::append(messageC element) { write<listS>(*this).push_back(std::move(element)); }

messageC& messageC::field(std::string_view name) {
    recordS& fields = write<recordS>(*this);
    for (fieldS& field : fields) {
        if (field.name == name) return field.value;
    }
    return fields.emplace_back(fieldS{std::string(name), {}}).value;
}

} // namespace Teamcenter
