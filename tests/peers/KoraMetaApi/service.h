// The meta-tree service as a client finds it, and a fixture that makes trees from their text and deletes them again.
#pragma once

#include "libs/KoraCore/loader/engine/startupLoader.h"
#include "libs/KoraMetaApi/metaTreeApi.h"
#include "tests/standIn.h"

inline IMetaTreeApi& service() {
    static IMetaTreeApi* const found = [] {
        void* getter = nullptr;
        void* object = nullptr;
        if (lookupModuleExport(IMetaTreeApi::moduleName, IMetaTreeApi::getter, &getter))
            reinterpret_cast<void (*)(void**)>(getter)(&object);
        return static_cast<IMetaTreeApi*>(object);
    }();
    return *found;
}

// What an operation writes through its last argument, which starts as something that no answer is.
template<class... Parameters>
auto ask(mzResult (IMetaTreeApi::*operation)(Parameters...), const auto&... args) {
    using last = std::tuple_element_t<sizeof...(args), std::tuple<Parameters...>>;
    if constexpr (std::is_pointer_v<last>) {
        std::remove_pointer_t<last> answer = 777;
        EXPECT_EQ((service().*operation)(args..., &answer), mzOk);
        return answer;
    } else {
        std::remove_reference_t<last> answer = "unanswered";
        EXPECT_EQ((service().*operation)(args..., answer), mzOk);
        return answer;
    }
}

using api = IMetaTreeApi;

class metaTreeTestC : public testing::Test {
protected:
    ~metaTreeTestC() override {
        for (const metaNodeRef node : made_) service().deleteTree(node);
    }

    metaNodeRef kept(metaNodeRef list) {
        for (metaNodeRef node = list; node; node = ask(&api::nextSibling, node)) made_.push_back(node);
        return list;
    }
    metaNodeRef parse(const mzComStringC& text) { return kept(ask(&api::parseTree, text)); }

    static std::string textOf(metaNodeRef list) { return ask(&api::treeText, list, 0, 0).toStdStringC(); }
    static metaNodeRef child(metaNodeRef node, uint32_t index = 0) {
        return ask(&api::nthOfList, ask(&api::firstChild, node), index);
    }

private:
    std::vector<metaNodeRef> made_;
};
