#include "model/core/classes/classDefinition.h"

#include <algorithm>

mRCClassDefinitionC mRCClassDefinitionC::findDefinition(const mRCClassLibraryC& library, const mzComStringC& name) {
    return library.findChildIf<mRCClassDefinitionC>(
        [&](const mRCClassDefinitionC& each) { return each.isDefinition() && each.getName() == name; });
}

bool mRCClassDefinitionC::isDerivedFrom(const mRCClassLibraryC& library, const mzComStringC& baseName,
                                        const mRCClassDefinitionC& definition) {
    // Each class is taken up once, so a cycle ends and a base that is shared costs no more.
    std::vector<metaTreePtrT> reached{definition.getNode()};
    bool derived = false;
    for (std::size_t i = 0; i < reached.size() && !derived; ++i) {
        mRCClassDefinitionC(reached[i]).getBaseClasses().forEach([&](const mRCBaseClassDefinitionEntryC& entry) {
            const mzComStringC name = entry.getName();
            const metaTreePtrT base = findDefinition(library, name).getNode();
            if (!base) return;
            derived = derived || name == baseName;
            if (std::find(reached.begin(), reached.end(), base) == reached.end()) reached.push_back(base);
        });
    }
    return derived;
}
