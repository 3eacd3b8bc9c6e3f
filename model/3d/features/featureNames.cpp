#include "model/3d/features/featureNames.h"

#include "model/3d/base/descent.h"
#include "model/3d/features/mirrorFeature.h"
#include "model/3d/features/patternExpansion.h"

namespace {

// All that the feature itself names, as it is stored: more than `getReferencedNames` tells, and without its search for
// a pattern's base.
m3dNameListC namesUsedBy(m3dFeatGenC& feature) {
    const bool isPattern = feature.hasKey<m3dFeatPatternC>();
    if (isPattern || feature.hasKey<m3dSketchC>()) {
        const metaObjectC sketch(isPattern ? feature.findChild(classKeyOf<m3dFeatPatternSketchC>())
                                           : feature.getNode());
        const auto support = sketch.findChild<m3dSketchOnC>();
        return {feature.findChild<m3dFeatPatternBaseFeatC>().getName(), support.getPlaneName(),
                support.findChild<m3dSketchOnFaceParamC>().getName()};
    }
    m3dNameListC names;
    feature.getReferencedNames(names);
    // A mirror feature has no class that could tell.
    names.pushBack(getMirrorPlaneName(feature));
    feature.findChild<m3dFeatMirrorBaseFeatsC>().forEach(
        [&](const m3dFeatMirrorBaseFeatC& base) { names.pushBack(base.getName()); });
    return names;
}

bool isPatternOn(const m3dFeatPatternC& feature, const mzComStringC& base) {
    return feature.isPattern() && feature.getBaseName() == base;
}

// Whether a pattern of the list, or below it, has made the feature.
bool isCopy(metaTreePtrT feature, metaTreePtrT list) {
    while (feature.getParent() != list) {
        feature = feature.getParent().getParent();
        if (m3dFeatPatternC::isPatternNode(feature)) return true;
    }
    return false;
}

// What lies in an expansion is named after the pattern or after its base. If patterns without a base expanded all
// others in search of it, they would nest as deep as there are such patterns.
std::vector<mzComStringC> namesThatCopiesAddTo(const mzComStringC& name) {
    std::vector<mzComStringC> sources;
    const std::u16string text = name.toStdWString();
    for (std::size_t end = text.find_first_of(u"_ "); end != text.npos; end = text.find_first_of(u"_ ", end + 1))
        sources.push_back(name.left(uint32_t(end)));
    return sources;
}

} // namespace

m3dFeatureNamesC::m3dFeatureNamesC(const m3dFeatureBaseCollectionC& list)
    : list_(list.getNode()), outermost_(list.getNode()) {
    for (int level = 1; level < m3dDescentC::deepest; ++level) {
        const metaTreePtrT around = outermost_.getParent().getParent();
        if (!around || !carriesKey(outermost_, classKeyOf<m3dFeatAlternateHistoryC>())) break;
        outermost_ = around;
    }
}

metaTreePtrT m3dFeatureNamesC::listAround(metaTreePtrT list) const {
    return list == outermost_ ? metaTreePtrT() : list.getParent().getParent();
}

metaTreePtrT m3dFeatureNamesC::topAbove(metaTreePtrT feature) const {
    while (feature && !tops_.contains(feature)) feature = feature.getParent().getParent();
    return feature;
}

void m3dFeatureNamesC::read() {
    isRead_ = true;
    for (metaTreePtrT top = outermost_.firstChild(); top; top = top.nextSibling()) learn(top, double(tops_.size()));
}

void m3dFeatureNamesC::learn(metaTreePtrT top, double place) {
    auto& entries = (tops_[top] = {place, {}}).entries;
    const auto enter = [&](tableC& table, const mzComStringC& name, metaTreePtrT list, metaTreePtrT feature) {
        const std::tuple key(idOf(name), list.reference(), place, ++lastNumber_);
        entries.emplace_back(&table, table.emplace(key, mentionS{feature, top}).first);
    };

    std::vector<metaTreePtrT> features{top};
    m3dFeatGenC(top).findChild<m3dFeatAlternateHistoryC>().findStoredIf([&](const m3dFeatGenC& each) {
        features.push_back(each.getNode());
        return false;
    });
    for (const metaTreePtrT feature : features) {
        const m3dFeatPatternC pattern(feature);
        const auto renamed = newNames_.find(feature);
        const mzComStringC name = renamed == newNames_.end() ? pattern.getName() : renamed->second;
        for (metaTreePtrT list = feature.getParent(); list && !name.isEmpty(); list = listAround(list))
            enter(bearers_, name, list, feature);
        if (!pattern.lacksExpansion()) continue;
        enter(unexpanded_, name, outermost_, feature);
        enter(unexpanded_, pattern.getBaseName(), outermost_, feature);
    }
    for (const metaTreePtrT feature : features) {
        m3dFeatGenC user(feature);
        for (const mzComStringC& name : namesUsedBy(user))
            if (!name.isEmpty()) enter(users_, name, scopeOf(name, feature), feature);
    }
}

void m3dFeatureNamesC::relearn(metaTreePtrT top) {
    const auto known = tops_.extract(top);
    if (known.empty()) return;
    for (const auto& [table, entry] : known.mapped().entries) table->erase(entry);
    if (top.getParent() == outermost_) learn(top, known.mapped().place);
}

m3dFeatureNamesC::mentionsS m3dFeatureNamesC::mentionsOf(const mzComStringC& name, metaTreePtrT list, tableC& table) {
    if (!isRead_) read();
    const std::size_t id = idOf(name);
    return {table.lower_bound({id, list.reference(), -INFINITY, 0}),
            table.lower_bound({id, list.reference(), INFINITY, 0})};
}

metaTreePtrT m3dFeatureNamesC::findOrBuild(const mzComStringC& name, bool forPattern) {
    if (name.isEmpty()) return {};
    if (const metaTreePtrT found = findStored(name, forPattern)) return found;
    expandHoldersOf(name);
    return findStored(name, forPattern);
}

metaTreePtrT m3dFeatureNamesC::findStored(const mzComStringC& name, bool forPattern) {
    if (!isSearchEnough()) return findStoredIn(list_, name, forPattern);
    metaTreePtrT copy;
    const m3dFeatGenC found = m3dFeatureBaseCollectionC(list_).findStoredIf([&](const m3dFeatGenC& each) {
        if (each.getName() != name) return false;
        if (!forPattern || !isCopy(each.getNode(), list_)) return true;
        if (!copy) copy = each.getNode();
        return false;
    });
    return found.isValid() ? found.getNode() : copy;
}

metaTreePtrT m3dFeatureNamesC::findStoredIn(metaTreePtrT list, const mzComStringC& name, bool forPattern) {
    const auto bearers = mentionsOf(name, list, bearers_);
    if (forPattern)
        for (const auto& [key, bearer] : bearers)
            if (!isCopy(bearer.feature, list)) return bearer.feature;
    return bearers.empty() ? metaTreePtrT() : bearers.first->second.feature;
}

void m3dFeatureNamesC::expandHoldersOf(const mzComStringC& name) {
    const std::vector<mzComStringC> sources = namesThatCopiesAddTo(name);
    const auto isSource = [&](const mzComStringC& each) { return std::ranges::count(sources, each) != 0; };
    std::vector<m3dFeatPatternC> holders;
    if (isRead_) {
        for (const mzComStringC& source : sources)
            for (const auto& [key, pattern] : mentionsOf(source, outermost_, unexpanded_))
                holders.emplace_back(pattern.feature);
    } else if (!sources.empty()) {
        m3dFeatureBaseCollectionC(list_).findStoredIf([&](const m3dFeatGenC& each) {
            if (const m3dFeatPatternC pattern(each.getNode());
                pattern.lacksExpansion() && (isSource(pattern.getName()) || isSource(pattern.getBaseName())))
                holders.push_back(pattern);
            return false;
        });
    }
    for (const m3dFeatPatternC& holder : holders) expand(holder);
}

metaTreePtrT m3dFeatureNamesC::findItemOf(metaTreePtrT list, const mzComStringC& name) {
    if (isSearchEnough()) return metaObjectC(list).findChildWith<m3dFeatGenC, "NAME">(name).getNode();
    for (const auto& [key, bearer] : mentionsOf(name, list, bearers_))
        if (bearer.feature.getParent() == list) return bearer.feature;
    return {};
}

metaTreePtrT m3dFeatureNamesC::scopeOf(const mzComStringC& name, metaTreePtrT user) {
    metaTreePtrT list = user.getParent();
    while (list != outermost_ && !findItemOf(list, name)) list = listAround(list);
    return list;
}

bool m3dFeatureNamesC::isUsed(const mzComStringC& name, const m3dFeatGenC& except) {
    for (metaTreePtrT list = list_; list; list = listAround(list))
        for (const auto& [key, user] : mentionsOf(name, list, users_))
            if (user.feature != except.getNode()) return true;
    return false;
}

std::vector<m3dFeatureNamesC::mentionS> m3dFeatureNamesC::usersOf(const m3dFeatGenC& feature) {
    const mzComStringC name = feature.getName();
    std::vector<mentionS> users;
    for (metaTreePtrT list = feature.getParent(); list; list = listAround(list))
        for (const auto& [key, user] : mentionsOf(name, list, users_))
            if ((users.empty() || users.back().feature != user.feature) &&
                resolve(name, user.feature) == feature.getNode())
                users.push_back(user);
    return users;
}

std::vector<m3dFeatPatternC> m3dFeatureNamesC::getPatternsOf(const m3dFeatGenC& feature) {
    std::vector<m3dFeatPatternC> patterns;
    for (const mentionS& user : usersOf(feature))
        if (const m3dFeatPatternC pattern(user.feature); isItem(pattern) && isPatternOn(pattern, feature.getName()))
            patterns.push_back(pattern);
    return patterns;
}

void m3dFeatureNamesC::forEachOuterReference(
    const std::function<void(m3dFeatGenC& user, const mzComStringC& name)>& visit) {
    std::vector<std::pair<m3dFeatGenC, mzComStringC>> references;
    m3dFeatureBaseCollectionC(list_).findStoredIf([&](m3dFeatGenC& each) {
        m3dNameListC names;
        // A pattern would look for its base, and expand.
        if (!each.hasKey<m3dFeatPatternC>()) each.getReferencedNames(names);
        for (const mzComStringC& name : names)
            if (!name.isEmpty() && !findItemOf(scopeOf(name, each.getNode()), name))
                references.emplace_back(each, name);
        return false;
    });
    for (auto& [user, name] : references) visit(user, name);
}

mzComStringC m3dFeatureNamesC::makeFree(const mzComStringC& name) {
    if (!isTaken(name)) return name;
    // Many bodies on one sketch all ask for the same name.
    int32_t& number = numbersTried_.try_emplace(name.toStdWString(), 2).first->second;
    while (isTaken(name + mzComStringC::number(number))) ++number;
    return name + mzComStringC::number(number);
}

m3dFeatGenC m3dFeatureNamesC::insert(const m3dFeatGenC& neighbour, bool before, metaTreePtrT node) {
    const metaTreePtrT place = neighbour.getNode(), none;
    m3dFeatureBaseCollectionC(list_).insertNode(before ? place : none, before ? none : place, node);
    if (list_ != outermost_) {
        update(neighbour);
    } else if (isRead_) {
        const double beside = tops_.at(place).place;
        const auto other = tops_.find(before ? node.previousSibling() : node.nextSibling());
        learn(node, other == tops_.end() ? beside + (before ? -1 : 1) : (beside + other->second.place) / 2);
    }
    return m3dFeatGenC(node);
}

std::vector<m3dFeatGenC> m3dFeatureNamesC::moveHistoryOut(const m3dFeatGenC& item) {
    std::vector<m3dFeatGenC> features;
    item.findChild<m3dFeatAlternateHistoryC>().forEach(
        [&](const m3dFeatGenC& each) { features.push_back(insertBefore(item, each.getNode())); });
    update(item);
    return features;
}

void m3dFeatureNamesC::remove(const m3dFeatGenC& item) {
    if (!isItem(item)) return;
    const metaTreePtrT top = topAbove(item.getNode());
    item.getNode().destroy();
    relearn(top);
}

void m3dFeatureNamesC::redirect(const m3dFeatGenC& feature, const mzComStringC& successor) {
    const mzComStringC name = feature.getName();
    for (const mentionS& user : usersOf(feature)) {
        if (m3dFeatPatternC pattern(user.feature); isPatternOn(pattern, name)) pattern.dropExpansion();
        m3dFeatGenC(user.feature).renameReference(name, successor);
        relearn(user.top);
    }
}

void m3dFeatureNamesC::replaceInMirrors(const m3dFeatGenC& feature, const m3dNameListC& successors) {
    for (const mentionS& user : usersOf(feature)) {
        auto bases = m3dFeatGenC(user.feature).findChild<m3dFeatMirrorBaseFeatsC>();
        bases.forEach([&](const m3dFeatMirrorBaseFeatC& base) {
            if (base.getName() != feature.getName()) return;
            for (const mzComStringC& name : successors)
                m3dFeatMirrorBaseFeatC(bases.insertNode(base.getNode(), {}, base.getNode(), true)).setName(name);
            base.getNode().destroy();
        });
        if (bases.isValid()) relearn(user.top);
    }
}

void m3dFeatureNamesC::expand(const m3dFeatPatternC& pattern) {
    const m3dDescentC descent;
    if (descent.isTooDeep() || !pattern.lacksExpansion()) return;
    if (pattern.getParent() == list_) {
        built_.push_back(pattern.getNode());
        expandPattern(m3dFeatPatternC(pattern.getNode()), *this);
        return update(pattern);
    }
    m3dFeatureNamesC names(pattern.getOwningList());
    names.expand(pattern);
    for (const metaTreePtrT built : names.built_) {
        built_.push_back(built);
        update(m3dFeatGenC(built));
    }
}

void m3dFeatureNamesC::dropExpansion(m3dFeatPatternC& pattern) {
    pattern.dropExpansion();
    update(pattern);
}

void m3dFeatureNamesC::dropNewExpansions(std::size_t kept, metaTreePtrT inUse) {
    for (std::size_t i = built_.size(); i-- > kept;) {
        m3dFeatPatternC pattern(built_[i]);
        if (isWithin(inUse, pattern.getNode())) continue;
        dropExpansion(pattern);
        built_.erase(built_.begin() + std::ptrdiff_t(i));
    }
}

metaTreePtrT m3dFeatureNamesC::copyPattern(const m3dFeatPatternC& pattern, const mzComStringC& base) {
    m3dFeatPatternC copy(pattern.cloneNode());
    copy.dropExpansion();
    copy.setName(makeFree(pattern.getName() + "_CPY"));
    copy.getPatternBaseFeat().setName(base);
    return copy.getNode();
}
