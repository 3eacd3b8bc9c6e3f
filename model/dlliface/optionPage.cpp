/*
 * Lists the contents of option pages, merges one page into another and carries values across. A
 * merge appends the groups, types and items that the page lacks and leaves its own in place,
 * whereas taking values touches items that are there already and adds none. Both match elements by
 * identifier in any letter case.
 */
#include "model/dlliface/optionPage.h"

namespace {

metaBlockArrayT<mzComStringC> distinctTextsOf(const mDllIfaceOptItemListC& items, auto textOf) {
    metaBlockArrayT<mzComStringC> texts;
    items.forEach([&](const mDllIfaceOptItemC& item) {
        // Keeps the order of first appearance: items in the groups B, A, B give B, A.
        if (const mzComStringC text = textOf(item); texts.indexOf(text) < 0) texts.pushBack(text);
    });
    return texts;
}

// The page gains a copy of each element that it lacks; `reconcile(own, incoming)` meets the others.
template<class List>
void mergeOptList(mDllIfaceOptionPageC& page, const List& source, auto reconcile) {
    // Each element is checked against the page as it stands by then. Of two new source elements
    // with one identifier the first is copied, and the second meets that copy in `reconcile`.
    source.forEach([&](const auto& incoming) {
        List list = page.child<List>();
        if (auto own = list.find(incoming.getId()); own.isValid())
            reconcile(own, incoming);
        else
            list.appendChild(incoming.getNode(), true);
    });
}

} // namespace

mDllIfaceOptDepInfoC mDllIfaceOptDepInfoListC::getOrCreateDepInfo(const mzComStringC& id) {
    // The match is exact, so "Mode" and "mode" get an entry each.
    mDllIfaceOptDepInfoC entry = findDepInfo(id);
    if (entry.isValid()) return entry;
    entry = add<mDllIfaceOptDepInfoC>();
    entry.setId(id);
    return entry;
}

bool mDllIfaceOptionPageC::isStringOptItem(const mzComStringC& id) {
    const mDllIfaceOptItemC item = findOptItem(id);
    // A built-in name wins over a page type of the same name. Otherwise the page's type decides by
    // its own TYP: an item of type "colour" is a string if OPTTYPE "colour" has the TYP "str", but
    // not if that names another type of the page.
    return item.isKnownType() ? item.isStringType() : findOptType(item.getType()).isStringType();
}

metaBlockArrayT<mzComStringC> mDllIfaceOptionPageC::getGroupNames() {
    return distinctTextsOf(getOptItems(), [](const mDllIfaceOptItemC& item) { return item.getGroup(); });
}

metaBlockArrayT<mzComStringC> mDllIfaceOptionPageC::getOptItemIds() {
    return distinctTextsOf(getOptItems(), [](const mDllIfaceOptItemC& item) { return item.getId(); });
}

metaBlockArrayT<mzComStringC> mDllIfaceOptionPageC::getOptItemIdsOfGroup(const mzComStringC& group) {
    metaBlockArrayT<mzComStringC> ids;
    // Nothing is filtered here, so two items of the group with the same identifier give it twice,
    // unlike in getOptItemIds.
    for (const mDllIfaceOptItemC& item : getOptItemsOfGroup(group)) ids.pushBack(item.getId());
    return ids;
}

metaBlockArrayT<mDllIfaceOptItemC> mDllIfaceOptionPageC::getOptItemsOfGroup(const mzComStringC& group) {
    metaBlockArrayT<mDllIfaceOptItemC> items;
    getOptItems().forEach([&](const mDllIfaceOptItemC& item) {
        if (item.getGroup() == group) items.pushBack(item);
    });
    return items;
}

void mDllIfaceOptionPageC::mergeFrom(const mDllIfaceOptionPageC& source) {
    // Of two items with one identifier the second would act on the first.
    if (source.getNode() == getNode()) return;
    // The list getters aren't const, so the source needs a second view on the same node.
    auto from = viewAs<mDllIfaceOptionPageC>(source);
    const auto keepOwn = [](auto&, const auto&) {};
    mergeOptList(*this, from.getOptGroups(), keepOwn);
    // Types come along because a copied item may name one of them in its TYP. Where both pages
    // define a type, the item then follows this page's definition.
    mergeOptList(*this, from.getOptTypes(), keepOwn);
    mergeOptList(*this, from.getOptItems(), [](auto& own, const auto& incoming) { own.dropValueUnlike(incoming); });
}

mDllIfaceOptionPageC mDllIfaceOptionPageC::merged(const mDllIfaceOptionPageC& other) const {
    mDllIfaceOptionPageC copy(cloneNode(), true);
    copy.mergeFrom(other);
    return copy;
}

void mDllIfaceOptionPageC::takeValuesFrom(const mDllIfaceOptionPageC& source) {
    if (source.getNode() == getNode()) return;
    viewAs<mDllIfaceOptionPageC>(source).getOptItems().forEach([&](const mDllIfaceOptItemC& incoming) {
        mDllIfaceOptItemC own = findOptItem(incoming.getId());
        // An item that was "int" in one version and is "dbl" in the other keeps what it has here.
        // With equal types the source's default is taken over too, not just the value.
        if (own.getType() == incoming.getType()) own.copyValueFrom(incoming);
    });
}
