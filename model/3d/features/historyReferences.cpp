/*
 * Walks a history depth first and reports the names that neither the user's own list nor a history
 * around it bears. Each level keeps a set of its names and a link to the level around it, which
 * the lookup climbs.
 */
#include "model/3d/features/historyReferences.h"

#include "model/3d/base/descent.h"
#include "model/3d/features/pattern.h"

#include <unordered_set>

namespace {

struct historyScopeS {
    bool bears(const std::u16string& name) const { return names.contains(name) || (around && around->bears(name)); }

    const historyScopeS* around;
    int depth = around ? around->depth + 1 : 1;
    std::unordered_set<std::u16string> names{};
};

void visitHistory(const m3dFeatAlternateHistoryC& history, const historyScopeS* around, auto&& visit) {
    historyScopeS scope{around};
    // The outermost history has depth 1. What lies below the limit is left out, which bounds the
    // recursion.
    if (scope.depth > m3dDescentC::deepest) return;
    // All names are gathered first, since a feature may name one that comes later.
    history.forEach([&](const m3dFeatGenC& each) { scope.names.insert(each.getName().toStdWString()); });
    history.forEach([&](m3dFeatGenC& each) {
        visitHistory(each.findChild<m3dFeatAlternateHistoryC>(), &scope, visit);
        m3dNameListC names;
        // A pattern would look for its base, and expand.
        if (!each.hasKey<m3dFeatPatternC>()) each.getReferencedNames(names);
        for (const mzComStringC& name : names)
            if (!name.isEmpty() && !scope.bears(name.toStdWString())) visit(each, name);
    });
}

} // namespace

void forEachOuterReference(const m3dFeatAlternateHistoryC& history,
                           const std::function<void(m3dFeatGenC& user, const mzComStringC& name)>& visit) {
    visitHistory(history, nullptr, visit);
}
