/*
 * Checks how strings and errors cross the COM boundary: text turns into a BSTR and back, and a
 * _com_error thrown by a member arrives at the caller as a failed outcome with a composed message.
 * The thrown error is a field of the test object, so one object serves a whole table of errors.
 */
#include "tests/libs/KoraCore/loader/fixtures.h"

// Last, for its macros.
#include "libs/platform/automation.h"

namespace {

struct comFailureS : proxyClassT<comFailureS> {
    static constexpr namesS names{"comFailureS"};
    static const proxyMethodEntry members[];

    void fail() { throw error; }

    _com_error error{E_FAIL};
};

const proxyMethodEntry comFailureS::members[] = {method<&comFailureS::fail>("fail"), {}};

// A null argument leaves that part unset. QueryInterface adds the reference that the caller
// receives, so Release gives up only the creator's own.
IErrorInfo* errorInformation(const wchar_t* description, const wchar_t* source) {
    ICreateErrorInfo* created = nullptr;
    IErrorInfo* information = nullptr;
    CreateErrorInfo(&created);
    if (description) created->SetDescription(const_cast<wchar_t*>(description));
    if (source) created->SetSource(const_cast<wchar_t*>(source));
    created->QueryInterface(&information);
    created->Release();
    return information;
}

using automation = standInTestC;

} // namespace

TEST_F(automation, aTextBecomesABstrAndComesBack) {
    EXPECT_STREQ(mzComStringC(u"größe Ж").toBstr(), L"größe Ж");
    EXPECT_EQ(mzComStringC(_bstr_t(L"größe Ж")), u"größe Ж");
    EXPECT_EQ(mzComStringC::fromBstr(_bstr_t()), "");
    EXPECT_STREQ(mzComStringC().toBstr(), L"");

    // A BSTR carries its length, so all three characters arrive; fromBstr stops at the NUL and
    // yields "a".
    const _bstr_t withNul = mzComStringC(u"a\0b", 3).toBstr();
    EXPECT_EQ(withNul.length(), 3u);
    EXPECT_EQ(mzComStringC::fromBstr(withNul), "a");
}

TEST_F(automation, aComErrorOfAMemberReachesTheCaller) {
    const auto object = make<comFailureS>();
    const std::string message = mzComStringC(object->error.ErrorMessage()).toStdString();
    const std::pair<IErrorInfo*, const char*> cases[] = {
        {nullptr, ""},
        {errorInformation(L"jammed", L"printer"), "-jammedprinter"},
        {errorInformation(nullptr, L"printer"), "-printer"},
        {errorInformation(nullptr, nullptr), "-"},
    };
    for (const auto& [information, added] : cases) {
        // By default _com_error takes over the reference without adding one, so nothing here
        // releases the information.
        object->error = _com_error(E_FAIL, information);
        const outcomeS outcome = call(object, "fail");
        EXPECT_EQ(outcome.status, mzFailed);
        EXPECT_EQ(outcome.error,
                  "|_com_error|additional info '" + message + added + "'|'fail' on object 'comFailureS'|runtime error");
    }
}
