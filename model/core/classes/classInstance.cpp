#include "model/core/classes/classInstance.h"

#include "model/core/visits.h"

#include <algorithm>
#include <set>

namespace {

// Gives `visit` the instance and then its bases, and answers with the one at which that says to stop.
mRCClassInstanceC walkBases(const mRCClassInstanceC& instance, auto visit) {
    return mRCClassInstanceC(walkLinks(instance.getNode(), [&](metaTreePtrT node, auto& next) {
        mRCClassInstanceC part(node);
        const walkE step = visit(part);
        if (step == walkE::descend)
            part.getBaseClasses().forEach([&](const mRCClassInstanceC& base) { next.push_back(base.getNode()); });
        return step == walkE::stop;
    }));
}

// The first property, own or inherited, that passes the test.
mRCClassInstancePropertyC findPropertyIf(const mRCClassInstanceC& instance, const mzComStringC& stopClass,
                                         bool includeStop, caseFlagE caseFlag, auto test) {
    mRCClassInstancePropertyC found;
    walkBases(instance, [&](mRCClassInstanceC& part) {
        const bool isStop = part.getName().compare(stopClass, caseFlag) == 0;
        if (!isStop || includeStop) found = part.getProperties().findChildIf<mRCClassInstancePropertyC>(test);
        return found.isValid() ? walkE::stop : isStop ? walkE::skip : walkE::descend;
    });
    return found;
}

// The tag of the instances of a kind of definition; empty for anything else.
mzComStringC instanceTagOf(const mzComStringC& definitionTag) {
    constexpr std::pair<const char*, const char*> tags[] = {
        {mRCClassDefinitionDoublePropertyC::classKey, mRCClassInstanceDoublePropertyC::classKey},
        {mRCClassDefinitionStringPropertyC::classKey, mRCClassInstanceStringPropertyC::classKey},
        {mRCClassDefinitionClassPropertyC::classKey, mRCClassInstanceClassPropertyC::classKey},
        {mRCClassDefinitionArrayPropertyC::classKey, mRCClassInstanceArrayPropertyC::classKey},
    };
    for (const auto& [ofDefinition, ofInstance] : tags)
        if (definitionTag == ofDefinition) return ofInstance;
    return {};
}

class instantiationC {
public:
    explicit instantiationC(const mRCClassLibraryC& library) : library_(library) {}

    void fillInstance(mRCClassInstanceC instance, mRCClassDefinitionC definition) {
        inWork_.push_back(definition.getNode());
        instance.setName(definition.getName());
        fillList(instance.getProperties(), definition.getProperties());
        definition.getBaseClasses().forEach([&](mRCBaseClassDefinitionEntryC& entry) {
            if (entry.getItemModifier().getValue() != 0) return;
            if (const mRCClassDefinitionC base = usableClass(entry.getName()); base.isValid())
                fillInstance(instance.getBaseClasses().add(), base);
        });
        inWork_.pop_back();
    }

    void fillList(mRCClassInstancePropertyListBaseC properties, const mRCClassDefinitionPropertyListC& definitions) {
        definitions.forEach([&](const mRCClassDefinitionPropertyC& definition) {
            const mzComStringC tag = instanceTagOf(definition.getKey());
            if (tag.isEmpty()) return;
            mRCClassInstancePropertyC property = properties.add(tag);
            property.setName(definition.getName());
            fillProperty(property, definition);
        });
    }

private:
    void fillProperty(const mRCClassInstancePropertyC& property, const mRCClassDefinitionPropertyC& definition) {
        if (mRCClassDefinitionDoublePropertyC::isKind(definition)) {
            const double value = viewAs<mRCClassDefinitionDoublePropertyC>(definition).getDefaultValue();
            viewAs<mRCClassInstanceDoublePropertyC>(property).setValue(value);
        } else if (mRCClassDefinitionStringPropertyC::isKind(definition)) {
            const mzComStringC value = viewAs<mRCClassDefinitionStringPropertyC>(definition).getDefaultValue();
            viewAs<mRCClassInstanceStringPropertyC>(property).setValue(value);
        } else if (mRCClassDefinitionClassPropertyC::isKind(definition)) {
            const auto member = usableClass(viewAs<mRCClassDefinitionClassPropertyC>(definition).getClassName());
            if (member.isValid()) fillInstance(viewAs<mRCClassInstanceClassPropertyC>(property).getInstance(), member);
        } else {
            fillArray(viewAs<mRCClassInstanceArrayPropertyC>(property),
                      viewAs<mRCClassDefinitionArrayPropertyC>(definition));
        }
    }

    void fillArray(mRCClassInstanceArrayPropertyC array, mRCClassDefinitionArrayPropertyC definition) {
        const mzComStringC type = instanceTagOf(definition.getType());
        array.setType(type);
        if (type == classKeyOf<mRCClassInstanceClassPropertyC>()) array.setSubType(definition.getSubType());
        fillList(array.getArrayData(), definition.getArrayData());
    }

    mRCClassDefinitionC usableClass(const mzComStringC& name) const {
        const mRCClassDefinitionC found = mRCClassDefinitionC::findDefinition(library_, name);
        const bool inWork = std::find(inWork_.begin(), inWork_.end(), found.getNode()) != inWork_.end();
        return inWork ? mRCClassDefinitionC() : found;
    }

    const mRCClassLibraryC& library_;
    std::vector<metaTreePtrT> inWork_;
};

} // namespace

mRCClassInstancePropertyC mRCClassInstancePropertiesC::findOrAdd(const mzComStringC& name, const mzComStringC& key) {
    auto property = findChildWith<mRCClassInstancePropertyC, "NAME">(name);
    if (property.isValid() || key.isEmpty()) return property;
    property = add(key);
    property.setName(name);
    return property;
}

mRCClassInstanceC mRCClassInstanceC::findBaseClassInstance(const mzComStringC& className) {
    return walkBases(*this, [&](const mRCClassInstanceC& part) {
        return part.getName() == className ? walkE::stop : walkE::descend;
    });
}

void mRCClassInstanceC::collectProperties(metaBlockArrayT<mRCClassInstancePropertyC>& out,
                                          const mzComStringC& stopClass, bool includeStop) {
    std::set<mzComStringC> names;
    for (const mRCClassInstancePropertyC& property : out) names.insert(property.getName());
    findPropertyIf(*this, stopClass, includeStop, exactCase, [&](const mRCClassInstancePropertyC& property) {
        if (names.insert(property.getName()).second) out.pushBack(property);
        return false;
    });
}

mRCClassInstancePropertyC mRCClassInstanceC::findProperty(const mzComStringC& name, const mzComStringC& stopClass,
                                                          bool includeStop, bool matchCase) {
    const caseFlagE caseFlag = matchCase ? exactCase : ignoreCase;
    return findPropertyIf(*this, stopClass, includeStop, caseFlag, [&](const mRCClassInstancePropertyC& property) {
        return property.getName().compare(name, caseFlag) == 0;
    });
}

bool mRCClassInstanceC::createInstance(const mRCClassLibraryC& library, const mzComStringC& className,
                                       mRCClassInstanceC& out) {
    const mRCClassDefinitionC definition = mRCClassDefinitionC::findDefinition(library, className);
    if (!definition.isValid()) return false;
    mRCClassInstanceC instance = create();
    initFromDefinition(instance, definition, library);
    out = std::move(instance);
    return true;
}

void mRCClassInstanceC::initFromDefinition(mRCClassInstanceC& instance, const mRCClassDefinitionC& definition,
                                           const mRCClassLibraryC& library) {
    instantiationC(library).fillInstance(viewAs<mRCClassInstanceC>(instance), viewAs<mRCClassDefinitionC>(definition));
}

void mRCClassInstanceC::fillProperties(mRCClassInstancePropertyListBaseC& properties,
                                       const mRCClassDefinitionPropertyListC& definitions,
                                       const mRCClassLibraryC& library) {
    instantiationC(library).fillList(viewAs<mRCClassInstancePropertyListBaseC>(properties), definitions);
}
