#include "libs/KoraCore/loader/proxy/typeNames.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

namespace outer::inner {
struct namedS {};
} // namespace outer::inner

TEST(typeNames, loseKeywordsBlanksAndTheLastQualifier) {
    const std::pair<const char*, const char*> cases[] = {
        {"class KoraCadComm::cadApplicationProxyC", "cadApplicationProxyC"},
        {"class mzComPtrT<struct mzIDispatch>", "mzComPtrT<mzIDispatch>"},
        {"a::b::c", "c"},
        {"ns::list<class x::Y>", "ns::list<Y>"},
        {"ns::list<const int>", "list<int>"},
        {"unsigned int", "unsignedint"},
        {"", ""},
    };
    for (const auto& [raw, name] : cases) EXPECT_EQ(normalizeTypeName(raw), name);
}

TEST(typeNames, areTheSameForEveryThreadThatAsks) {
    concurrently(4, [] {
        for (int i = 0; i < 2; ++i) {
            EXPECT_EQ(mzComTypeLookupCache::instance()->lookup(typeid(outer::inner::namedS)), "namedS");
            EXPECT_EQ(mzComTypeLookupCache::instance()->lookup(typeid(mzComPtrT<mzIWeakRef>)), "mzComPtrT<mzIWeakRef>");
        }
    });
}
