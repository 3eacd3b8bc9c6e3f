// A dictionary whose keys and values are views: PAIR(key value) for each entry, in the order of their adding.
// Of several pairs with one key the first counts.
#pragma once

#include "model/core/lists.h"

template<class Key, class Value>
class metaObjDictPairTemplateC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
    static constexpr const char* classKey = "PAIR";

    bool isPair() const { return hasKey<metaObjDictPairTemplateC>(); }
    Key getPairKey() { return child<Key>(); }
    Value getPairValue() { return child<Value>(); }
};

template<class Key, class Value>
class metaObjDictTemplateC : public metaObjKeyContainerTemplateC<metaObjDictPairTemplateC<Key, Value>> {
public:
    using pair = metaObjDictPairTemplateC<Key, Value>;
    using metaObjKeyContainerTemplateC<pair>::metaObjKeyContainerTemplateC;

    int32_t getPairCount() const { return this->getCount(); }
    pair addPair() { return this->add(); }

    // The wanted key is a pattern, so a stored one may hold more. A pair without a key gains an empty one.
    pair findPair(const metaObjectVirtualDataBaseC& wanted) {
        return this->template findChildByKeyIf<pair>([&](pair& each) { return each.getPairKey().compareTree(wanted); });
    }
    // For keys that are one text.
    pair getPair(const mzComStringC& text) {
        Key wanted = metaObjectC::createNew<Key>();
        wanted.setValue(text);
        return findPair(wanted);
    }
};
