// The walk along the property "view" of a revision, which refers to the revisions or the items that it is made of.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"

namespace {

using revisionProxyC = mzComPtrT<prx_TcItemRevision>;

// Which revision stands for an item.
class revisionRuleC {
public:
    revisionRuleC(const mzComStringC& text, const operationC& operation) {
        const auto is = [&](const char* keyword) { return text.compare(keyword, ignoreCase) == 0; };
        const mzComStringC specificPrefix = "rev_specific_";
        if (is("rev_parent")) {
            kind_ = parent;
        } else if (is("rev_first")) {
            kind_ = first;
        } else if (is("rev_latest")) {
            kind_ = latest;
        } else if (text.startsWith(specificPrefix, ignoreCase)) {
            kind_ = specific;
            revisionId_ = text.mid(specificPrefix.length());
        } else if (!text.isEmpty()) {
            operation.failAsLastError(R"(Unsupported value for parameter "subPartRevisonRule" : <)", text,
                                      R"(>. Supported values are: {"rev_parent", "rev_latest", "rev_specific_X"} !)");
        }
    }

    revisionProxyC revisionOf(const mzComPtrT<prx_TcItem>& item, const revisionProxyC& walked,
                              const operationC& operation) const {
        if (kind_ == none)
            operation.failAsLastError(R"(Item referenced in "view" but no valid <subPartRevisonRule> provided !)");
        const revisionProxyC revision = pick(item, walked);
        if (revision && revision->isValid()) return revision;
        operation.failAsLastError("Failed to retrieve the Teamcenter ItemRevision <",
                                  walked->getProperty("item_revision_id"), "> from the Item <",
                                  item->getProperty("item_id"), "> !");
    }

private:
    revisionProxyC pick(const mzComPtrT<prx_TcItem>& item, const revisionProxyC& walked) const {
        if (kind_ == parent) return item->getRevision(walked->getProperty("item_revision_id"));
        if (kind_ == specific) return item->getRevision(revisionId_);
        const scriptValuesC revisions = elementsOf(item->getRevisions());
        if (revisions.empty()) return {};
        return variantToProxyPtr<prx_TcItemRevision>(kind_ == first ? revisions.front() : revisions.back());
    }

    enum kindE { none, parent, first, latest, specific } kind_ = none;
    mzComStringC revisionId_;
};

constexpr const char* callText = "getRelatedItemRevisionsFromView(rootItemRev, recursive, subPartRevisonRule)";

struct viewWalkS {
    // Depth first. A revision that is met again, in a cycle or as a shared part, has nothing to add.
    void collectBelow(const revisionProxyC& walked, const operationC& operation) {
        const modelObjectC object = walked->getItemRevisionAutoPtr();
        const modelObjectsC view = datamanagement.getPropertyByObj(object, "view")->getModelObjectArrayValue();
        if (recursive) walkedUids.insert(object->getUid());
        for (const modelObjectC& referenced : view) {
            const revisionProxyC revision = revisionFor(referenced, walked, operation);
            if (walkedUids.contains(revision->getModelObjectAutoPtr()->getUid())) continue;
            if (itemIds.insert(revision->getProperty("item_id")).second) firstOfEachItem << revision;
            if (recursive) collectBelow(revision, tracedOperationC(datamanagementProxyC::names.name, callText));
        }
    }

    revisionProxyC revisionFor(const modelObjectC& referenced, const revisionProxyC& walked,
                               const operationC& operation) const {
        const auto is = [&](const char* type) {
            return referenced && prx_TcClassProxyBase::isOfTypeInternal(referenced, type, true);
        };
        if (is("ItemRevision")) return makeProxy<prx_TcItemRevision>(referenced, datamanagement.api());
        if (is("Item"))
            return rule.revisionOf(makeProxy<prx_TcItem>(referenced, datamanagement.api()), walked, operation);

        const mzComStringC ending =
            messageOf(" <", walked->getProperty("item_id"), "/", walked->getProperty("item_revision_id"),
                      R"(> references objects of unsupported type in it's "view" !)");
        setTcLastErrorText("ItemRevision" + ending);
        operation.error("Item", ending);
        operation.raise("ItemRevision", ending);
    }

    datamanagementProxyC& datamanagement;
    revisionRuleC rule;
    bool recursive;
    std::set<std::string> walkedUids{};
    std::set<mzComStringC> itemIds{};
    mzComVariantArrayC firstOfEachItem{};
};

} // namespace

mzComVariantArrayC datamanagementProxyC::getRelatedItemRevisionsFromView(const revisionProxyC& rootItemRev,
                                                                         int32_t recursive,
                                                                         const mzComStringC& subPartRevisonRule) {
    const auto operation = enter(callText);
    viewWalkS walk{*this, revisionRuleC(subPartRevisonRule, operation), recursive == 1};
    walk.collectBelow(rootItemRev, operation);
    return walk.firstOfEachItem;
}
