// Lists of option pages, which keep what the user has set while the pages come in new versions. Every child is a page,
// whatever its tag. A page without an identifier is neither added nor merged, and gives and takes no values.
#pragma once

#include "model/dlliface/optionPage.h"

class mDllIfaceOptionPageListBaseC : public metaObjListObjectCommonBaseTemplateC<mDllIfaceOptionPageC> {
public:
    using metaObjListObjectCommonBaseTemplateC::metaObjListObjectCommonBaseTemplateC;

    // The first with the identifier, in any letter case.
    mDllIfaceOptionPageC findPage(const mzComStringC& id) const;
    bool hasPage(const mzComStringC& id) const { return findPage(id).isValid(); }
    bool removePage(const mzComStringC& id) { return findPage(id).unlink(); }
    // The caption is for a new one only.
    mDllIfaceOptionPageC getOrCreatePage(const mzComStringC& id, const mzComStringC& caption);

    // Adds a copy; false when the list has such a page.
    bool addPage(const mDllIfaceOptionPageC& page);
    // Adds a copy, or has the stored page merge it in.
    bool mergePage(const mDllIfaceOptionPageC& page);
    // From the stored page into the given one, and the other way; false when none is stored.
    bool loadValues(const mDllIfaceOptionPageC& page) const;
    bool storeValues(const mDllIfaceOptionPageC& page);

    // The same for each page of another list, whatever becomes of the single page.
    bool addPages(const mDllIfaceOptionPageListBaseC& pages);
    bool mergePages(const mDllIfaceOptionPageListBaseC& pages);
    bool loadAllValues(const mDllIfaceOptionPageListBaseC& pages) const;

    void assign(const mDllIfaceOptionPageListBaseC& other) { copyFrom(other.getNode(), true); }

private:
    mDllIfaceOptionPageC storedVersionOf(const mDllIfaceOptionPageC& page) const;
};

class mDllIfaceLocalOptionPagesC : public mDllIfaceOptionPageListBaseC {
public:
    using mDllIfaceOptionPageListBaseC::mDllIfaceOptionPageListBaseC;
    static constexpr const char* classKey = "TRANSFEROPTPAGES";
};
