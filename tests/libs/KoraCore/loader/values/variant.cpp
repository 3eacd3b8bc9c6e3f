#include "libs/KoraCore/loader/engine/refCounted.h"
#include "tests/standIn.h"

#include <cmath>
#include <functional>

namespace {

using value = mzComVariantC;
using list = mzComVariantArrayC;

struct probeS : mzComDispatchBaseC {
    explicit probeS(std::function<void()> atEnd = [] {}) : atEnd(std::move(atEnd)) {}
    ~probeS() override { atEnd(); }
    mzResult invokeByName(const mzComStringC&, uint32_t, const list&, value&, mzComPtrT<mzIException>&) override {
        return mzNoMember;
    }

    std::function<void()> atEnd;
};

value objectValue(std::function<void()> atEnd = [] {}) {
    return static_cast<mzComBaseC*>(new probeS(std::move(atEnd)));
}
value nullObject() { return static_cast<mzIUnknown*>(nullptr); }
std::string shown(const value& held) { return held.valueText().toStdString(); }

// What the read gives as text; "-" when it fails and leaves its output alone.
template<class T>
std::string readBy(mzResult (value::*read)(T&) const, const value& source, const std::type_identity_t<T>& before) {
    T out = before;
    if ((source.*read)(out) == mzOk) return shown(out);
    return value(out) == value(before) ? "-" : "changed";
}

TEST(variant, strictReadsTakeOnlyTheirKind) {
    const std::pair<value, const char*> cases[] = {
        {{}, "-|-|-|-|-"},
        {true, "true|-|-|-|-"},
        {2, "-|2|2|-|-"},
        {2.0, "-|-|2|-|-"},
        {"2", "-|-|-|2|-"},
        {list::of(2), "-|-|-|-|[2]"},
        {objectValue(), "-|-|-|-|-"},
    };
    for (const auto& [held, expected] : cases) {
        EXPECT_EQ(readBy(&value::getBool, held, false) + '|' + readBy(&value::getInt, held, 9) + '|' +
                      readBy(&value::getDouble, held, 9) + '|' + readBy(&value::getString, held, "9") + '|' +
                      readBy(&value::getArray, held, list::of(9)),
                  expected);
    }
}

TEST(variant, convertingReads) {
    const std::pair<value, const char*> cases[] = {
        {{}, "false|0|0||[]"},
        {true, "true|1|1|true|-"},
        {0, "false|0|0|0|-"},
        {100000, "true|100000|100000|100000|-"},
        {-2.75, "true|-2|-2.75|-2.75|-"},
        {0.1 + 0.2, "true|0|0.30000000000000004|0.30000000000000004|-"},
        {2147483647.5, "true|2147483647|2147483647.5|2147483647.5|-"},
        {2147483648.0, "true|-|2147483648|2147483648|-"},
        {-2147483649.0, "true|-|-2147483649|-2147483649|-"},
        {std::nan(""), "-|-|nan|nan|-"},
        {"42", "true|42|42|42|-"},
        {"0.0", "false|0|0|0.0|-"},
        {"False", "false|-|-|False|-"},
        {"TRUE", "true|-|-|TRUE|-"},
        {"x", "-|-|-|x|-"},
        {list::of(1), "-|-|-|-|[1]"},
        {objectValue(), "-|-|-|-|-"},
    };
    for (const auto& [held, expected] : cases) {
        EXPECT_EQ(readBy(&value::toBool, held, true) + '|' + readBy(&value::toInt, held, 9) + '|' +
                      readBy(&value::toDouble, held, 9) + '|' + readBy(&value::toString, held, "9") + '|' +
                      readBy(&value::toArray, held, list::of(9)),
                  expected);
    }
}

TEST(variant, readsFillATextOrListWithoutAHandle) {
    auto text = mzComStringC::adopt(nullptr);
    auto items = list::adopt(nullptr);
    value("a").getString(text);
    value(list::of(1)).getArray(items);
    EXPECT_EQ(text, "a");
    EXPECT_EQ(shown(items), "[1]");
}

TEST(variant, knowsItsKind) {
    const std::pair<value, const char*> cases[] = {
        {{}, "empty"},   {false, "bool"},   {short{1}, "int"},         {1.f, "double"},
        {u"", "string"}, {list(), "array"}, {objectValue(), "object"},
    };
    for (const auto& [held, name] : cases) {
        const mzComStringC kind = name;
        EXPECT_EQ(held.typeName(), kind);
        EXPECT_EQ(held.isEmpty(), kind == "empty") << name;
        EXPECT_EQ(held.isInt(), kind == "int") << name;
        EXPECT_EQ(held.isArray(), kind == "array") << name;
        EXPECT_EQ(held.isObject(), kind == "object") << name;
        EXPECT_EQ(held.isDispatch(), kind == "object") << name;
    }
}

TEST(variant, equalsByContent) {
    const value distinct[] = {
        {},           false,         true,         0, 1, 1.5, "", "1", "a", "A", list::of(), list::of(1), list::of(2),
        nullObject(), objectValue(), objectValue()};
    for (const value& a : distinct)
        for (const value& b : distinct) EXPECT_EQ(value(a) == b, &a == &b) << shown(a) << " and " << shown(b);
    EXPECT_EQ(value(list::of(2, "a")), value(list::of(2.0, "a")));
}

TEST(variant, withoutAHandleFailsEveryReadUntilItIsSet) {
    value moved = 1;
    const value taker = std::move(moved);
    ASSERT_EQ(moved.handle(), nullptr); // NOLINT(bugprone-use-after-move)
    EXPECT_TRUE(moved.isEmpty());
    EXPECT_EQ(readBy(&value::toInt, moved, 9), "-");
    EXPECT_EQ(readBy(&value::toArray, moved, {}), "-");
    EXPECT_FALSE(moved == moved);
    EXPECT_EQ(moved.typeName(), "");
    EXPECT_EQ(value(moved), value());
    EXPECT_EQ(moved.setString("a"), mzOk);
    EXPECT_EQ(moved, value("a"));
}

TEST(variant, settersChangeOnlyThisValue) {
    value changed = "a";
    const value copy = changed, &same = changed;
    EXPECT_EQ(changed = same, copy);
    list seen;
    for (const auto set : {+[](value& v) { v.setBool(true); }, +[](value& v) { v.setInt(1); },
                           +[](value& v) { v.setDouble(0.5); }, +[](value& v) { v.setArray(list::of(v)); },
                           +[](value& v) { v.setString("b"); }, +[](value& v) { v.clear(); }}) {
        set(changed);
        seen << changed;
    }
    EXPECT_EQ(shown(seen), "[true, 1, 0.5, [0.5], b, ]");
    EXPECT_EQ(copy, value("a"));
}

TEST(variant, copiesShareTheObjectAndTheLastReleasesIt) {
    bool ended = false;
    value first = objectValue([&] { ended = true; });
    value second = first;
    first.clear();
    EXPECT_FALSE(ended);
    second = 1;
    EXPECT_TRUE(ended);
}

TEST(variant, holdsTheInterfaceItIsGivenOrTheControllingObject) {
    const value outer = objectValue();
    mzComPtrT<mzIDispatch> dispatch;
    mzComPtrT<mzIUnknown> held, controlling;
    ASSERT_EQ(outer.getDispatch(dispatch), mzOk);
    value(dispatch).getObject(held);
    EXPECT_EQ(held.get(), dispatch.get());
    EXPECT_EQ(value(dispatch), outer);

    probeS inner;
    outer.getObject(controlling);
    inner.setOuter(controlling.get());
    value(static_cast<mzComBaseC*>(&inner)).getObject(held);
    EXPECT_EQ(held.get(), controlling.get());
}

TEST(variant, aFailedInterfaceReadEmptiesItsOutput) {
    for (const value& held : {value(1), nullObject(), value(new mzComBaseC)}) {
        mzComPtrT<mzIDispatch> dispatch = new probeS;
        EXPECT_EQ(held.toDispatch(dispatch), mzFailed);
        EXPECT_FALSE(dispatch);
    }
    EXPECT_FALSE(nullObject().isEmpty());
    EXPECT_FALSE(nullObject().isObject());
}

TEST(variant, anObjectThatEndsMayUseTheValueThatHeldIt) {
    value holder;
    holder = objectValue([&] {
        EXPECT_EQ(holder, value(1));
        holder.setString("from the object");
    });
    holder.setInt(1);
    EXPECT_EQ(holder, value("from the object"));
}

TEST(variantArray, noChangeReachesACopy) {
    const std::pair<void (*)(list&), const char*> changes[] = {
        {[](list& l) { l << 4 << "5"; }, "[1, 2, 3, 4, 5]"},
        {[](list& l) { l[1] = "x"; }, "[1, x, 3]"},
        {[](list& l) { l[0] = l[2]; }, "[3, 2, 3]"},
        {[](list& l) { l.insert(1, 9); }, "[1, 9, 2, 3]"},
        {[](list& l) { l.insert(3, 9); }, "[1, 2, 3, 9]"},
        {[](list& l) { l.removeAt(0); }, "[2, 3]"},
        {[](list& l) { l.resize(1); }, "[1]"},
        {[](list& l) { l.resize(5); }, "[1, 2, 3, , ]"},
        {[](list& l) { l.clear(); }, "[]"},
        {[](list& l) { l = l.slice(1, 9); }, "[2, 3]"},
        {[](list& l) { l.append(l); }, "[1, 2, 3, [1, 2, 3]]"},
        {[](list& l) { l[0] = l; }, "[[1, 2, 3], 2, 3]"},
    };
    for (const auto& [change, expected] : changes) {
        list alone = list::of(1, 2, 3), shared = list::of(1, 2, 3);
        const list copy = shared;
        change(alone);
        change(shared);
        EXPECT_EQ(shown(alone), expected);
        EXPECT_EQ(shown(shared), expected);
        EXPECT_EQ(shown(copy), "[1, 2, 3]") << expected;
    }
}

TEST(variantArray, outsideTheListReadsAreEmptyAndWritesAreIgnored) {
    list items = list::of(1);
    EXPECT_EQ(items[1], value());
    EXPECT_EQ(items[1] = 2, value());
    EXPECT_EQ(items.insert(2, 2), mzFailed);
    items.removeAt(1);
    EXPECT_EQ(shown(items), "[1]");
    EXPECT_EQ(items.slice(2, 1).count(), 0u);
}

TEST(variantArray, anElementReferenceWritesOnlyByAssignment) {
    list items = list::of(1);
    mzComVariantArrayItemC item = items.at(0);
    item.setInt(2);
    EXPECT_EQ(items[0], value(1));
    items[0] = 3;
    EXPECT_EQ(item, value(2));
    EXPECT_EQ(item = value::adopt(nullptr), value(3));
    EXPECT_EQ(item = 4, value(4));
    EXPECT_EQ(items[0], value(4));
}

TEST(variantArray, withoutAHandleIsEmptyAndLosesNoChange) {
    const list none = list::adopt(nullptr);
    EXPECT_EQ(none.count(), 0u);
    EXPECT_NE(list(none).handle(), nullptr);
    EXPECT_EQ((list::of(1) = none).count(), 0u);
    EXPECT_EQ((list::adopt(nullptr) << 1).count(), 1u);
    list resized = list::adopt(nullptr);
    resized.resize(2);
    EXPECT_EQ(resized.count(), 2u);
}

TEST(variantArray, isMadeInAHandleOfTheCaller) {
    mzArrayHandle handle = nullptr;
    EXPECT_EQ(list::init(handle), mzOk);
    EXPECT_NE(handle, nullptr);
    EXPECT_EQ(list::adopt(handle).operation10(nullptr), mzFailed);
}

TEST(variantArray, anObjectThatEndsMayUseTheListThatHeldIt) {
    for (const auto drop : {+[](list& l) { l.removeAt(0); }, +[](list& l) { l.resize(0); }, +[](list& l) { l.clear(); },
                            +[](list& l) { l[0] = 1; }}) {
        list items;
        items << objectValue([&] { items.resize(100); });
        drop(items);
        EXPECT_EQ(items.count(), 100u);
    }
}

} // namespace
