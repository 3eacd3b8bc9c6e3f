/*
 * Keeps option pages by identifier and moves values between a stored page and another version of
 * it. Merging and both value transfers first look up the stored version; without one, a merge adds
 * a copy and a transfer answers false. The methods for whole lists repeat the step for each page
 * and ignore its single result.
 */
#include "model/dlliface/pageList.h"

mDllIfaceOptionPageC mDllIfaceOptionPageListBaseC::findPage(const mzComStringC& id) const {
    return findChildIf<mDllIfaceOptionPageC>([&](const mDllIfaceOptionPageC& each) { return each.goesBy(id); });
}

mDllIfaceOptionPageC mDllIfaceOptionPageListBaseC::storedVersionOf(const mDllIfaceOptionPageC& page) const {
    // Without this check a page that has no identifier could match a stored page that has none
    // either.
    return page.hasId() ? findPage(page.getId()) : mDllIfaceOptionPageC();
}

mDllIfaceOptionPageC mDllIfaceOptionPageListBaseC::getOrCreatePage(const mzComStringC& id,
                                                                   const mzComStringC& caption) {
    mDllIfaceOptionPageC page = findPage(id);
    if (page.isValid()) return page;
    page = add<mDllIfaceOptionPageC>();
    page.setId(id);
    page.setDescription(caption);
    return page;
}

bool mDllIfaceOptionPageListBaseC::addPage(const mDllIfaceOptionPageC& page) {
    if (!page.hasId() || hasPage(page.getId())) return false;
    mDllIfaceOptionPageC added = add(page.getId());
    added.copyFrom(page.getNode());
    return added.isValid();
}

bool mDllIfaceOptionPageListBaseC::mergePage(const mDllIfaceOptionPageC& page) {
    mDllIfaceOptionPageC stored = storedVersionOf(page);
    // This is also the way of a page without an identifier, which addPage then refuses, so the
    // answer is false.
    if (!stored.isValid()) return addPage(page);
    stored.mergeFrom(page);
    return true;
}

bool mDllIfaceOptionPageListBaseC::loadValues(const mDllIfaceOptionPageC& page) const {
    const mDllIfaceOptionPageC stored = storedVersionOf(page);
    // The given page is the one that changes, though it is passed as const: the new view writes to
    // the same node.
    if (stored.isValid()) viewAs<mDllIfaceOptionPageC>(page).takeValuesFrom(stored);
    return stored.isValid();
}

bool mDllIfaceOptionPageListBaseC::storeValues(const mDllIfaceOptionPageC& page) {
    mDllIfaceOptionPageC stored = storedVersionOf(page);
    if (stored.isValid()) stored.takeValuesFrom(page);
    return stored.isValid();
}

bool mDllIfaceOptionPageListBaseC::addPages(const mDllIfaceOptionPageListBaseC& pages) {
    // Of two pages in `pages` with one identifier only the first gets in, as addPage finds it
    // already stored when the second comes.
    pages.forEach([&](const mDllIfaceOptionPageC& each) { addPage(each); });
    // Tells whether there was a list to read from, not whether a page was added.
    return pages.isValid();
}

bool mDllIfaceOptionPageListBaseC::mergePages(const mDllIfaceOptionPageListBaseC& pages) {
    pages.forEach([&](const mDllIfaceOptionPageC& each) { mergePage(each); });
    // True even if `pages` is no valid list, where addPages and loadAllValues answer false.
    return true;
}

bool mDllIfaceOptionPageListBaseC::loadAllValues(const mDllIfaceOptionPageListBaseC& pages) const {
    pages.forEach([&](const mDllIfaceOptionPageC& each) { loadValues(each); });
    return pages.isValid();
}
