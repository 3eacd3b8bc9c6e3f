// A script's dictionary in which every key is optional, read field by field into a record of the client. An absent key
// gives the field's empty value; a value of the wrong kind fails the operation and names the key.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/prx_TcClassProxyBase.h"
#include "ifaces/teamcenter/libs/api/scriptInput.h"

class scriptRecordC {
public:
    scriptRecordC(scriptDictionaryC dictionary, const operationC& operation)
        : dictionary_(std::move(dictionary)), operation_(operation) {}

    const scriptDictionaryC& dictionary() const { return dictionary_; }

    std::string text(const char* key) const { return textIn(value(key), key); }
    bool flag(const char* key) const;
    bool keyword(const char* key) const { return keywordFlag(dictionary_, key); }
    double number(const char* key) const { return numberIn(value(key), key); }
    Teamcenter::Soa::Common::DateTime date(const char* key) const;

    // Also empty for a proxy that holds no object or one of another class: the server decides what that means.
    template<class Model = ModelObject>
    AutoPtr<Model> object(const char* key) const {
        if (!dictionaryExists(dictionary_, key)) return {};
        const objectProxyC proxy = requireProxy(dictionaryItem(dictionary_, key), operation_, key);
        return std::dynamic_pointer_cast<Model>(proxy->getModelObjectAutoPtr());
    }

    std::vector<std::string> texts(const char* key) const;
    std::vector<double> numbers(const char* key) const;
    // Both from a dictionary; an attribute may have several values.
    std::vector<Teamcenter::Services::NameValue> pairs(const char* key) const;
    std::vector<Teamcenter::Services::NameValues> attributes(const char* key) const;

    // What `convert` makes of each dictionary of a list.
    auto records(const char* key, auto convert, auto&... more) const {
        std::vector<decltype(convert(*this, more...))> converted;
        for (const scriptDictionaryC& element : requireDictionaries(value(key), operation_, key))
            converted.push_back(convert(scriptRecordC(element, operation_), more...));
        return converted;
    }

private:
    mzComVariantC value(const char* key) const { return dictionaryValue(dictionary_, key); }
    std::string textIn(const mzComVariantC& value, const char* key) const;
    double numberIn(const mzComVariantC& value, const char* key) const;

    scriptDictionaryC dictionary_;
    const operationC& operation_;
};
