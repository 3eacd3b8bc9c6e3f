// What travels between the Teamcenter client and its server: a tree of plain values. Texts are UTF-8, an object is its
// UID and a date its ISO text. Reading never fails: what is absent or of another kind reads as empty, 0 or false.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Teamcenter {

class messageC {
public:
    struct fieldS;
    using listS = std::vector<messageC>;
    using recordS = std::vector<fieldS>;

    messageC();
    messageC(bool flag);
    messageC(int32_t number);
    messageC(int64_t number);
    messageC(double number);
    messageC(const char* text);
    messageC(const void*) = delete;
    messageC(std::string text);
    messageC(listS list);
    messageC(recordS record);
    messageC(std::initializer_list<fieldS> record);

    template<class Kind>
    bool is() const {
        return std::holds_alternative<Kind>(value);
    }
    bool isNothing() const { return is<std::monostate>(); }

    bool flag() const;
    int64_t integer(int64_t absent = 0) const;
    const std::string& text() const;
    const listS& list() const;
    const recordS& record() const;
    const messageC& operator[](std::string_view name) const;

    // These turn a value of another kind into an empty list or record first.
    void append(messageC element);
    messageC& field(std::string_view name);

    std::variant<std::monostate, bool, int64_t, double, std::string, listS, recordS> value;
};

struct messageC::fieldS {
    std::string name;
    messageC value;
};

// The one export of the module in the client library folder, which holds the process's one server.
// A request is {operation, arguments, connection} or {command, argument}. An answer is {failure, text}, the failure
// being a kind of fault, or {output, serviceData, objects}.
using serveFunction = void(const messageC& request, messageC& answer) noexcept;

} // namespace Teamcenter
