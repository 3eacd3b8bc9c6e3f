/*
 * Keeps track of which features bear and use which names, so that renaming, exploding and
 * expanding need not search the tree for each reference. The tables are filled at the first
 * question that needs them, and sorted by name, list and place in the order of construction.
 * Features in a history off the way to the object's own list are accounted to the item above them.
 * After a change to the tree the item concerned has to be learned again, or answers would rest on
 * old names and nodes. Expansions are recorded as they are built, so that they can be dropped
 * again.
 */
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
    // Two steps up lead from a feature through its list to the feature that owns it. The feature
    // has to lie in the list or below it, or the loop would miss its end.
    while (feature.getParent() != list) {
        feature = feature.getParent().getParent();
        if (m3dFeatPatternC::isPatternNode(feature)) return true;
    }
    return false;
}

// What stands before the number in the name of a copy, of its sketch or its plane; nothing for any other name.
std::u16string stemOfCopy(const mzComStringC& name) {
    const std::u16string text = name.toStdWString();
    // "Hole_12" gives "Hole_" and "P1 Plane 3" gives "P1 Plane ", while "Hole12" and "Hole_" give
    // nothing. For digits alone npos + 1 is 0, and the stem is empty.
    const std::u16string stem = text.substr(0, text.find_last_not_of(u"0123456789") + 1);
    const bool fits = stem.size() < text.size() && (stem.ends_with(u'_') || stem.ends_with(u" Plane "));
    return fits ? stem : std::u16string();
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

// Null when the feature is not on the way down to list_. Lists on that way have their features as
// items of their own; any other history is learned together with its owner.
metaTreePtrT m3dFeatureNamesC::listOnTheWay(metaTreePtrT feature) const {
    metaTreePtrT list = list_;
    while (list && list.getParent() != feature) list = listAround(list);
    return list;
}

metaTreePtrT m3dFeatureNamesC::itemAbove(metaTreePtrT feature) const {
    while (feature && !itemsByFeature_.contains(feature)) feature = feature.getParent().getParent();
    return feature;
}

// An item is entered before those of its inner list, as in a lookup by name.
void m3dFeatureNamesC::read(metaTreePtrT list) {
    for (metaTreePtrT item = list.firstChild(); item; item = item.nextSibling()) {
        enter(items_.end(), item);
        if (const metaTreePtrT inner = listOnTheWay(item)) read(inner);
    }
}

void m3dFeatureNamesC::enter(itemsC::iterator next, metaTreePtrT feature) {
    const auto item = items_.insert(next, {feature});
    itemsByFeature_[feature] = item;

    // Halfway between its neighbours. Where they are too close for that, it is spread with the next one, two, four ...
    // items, and the more it takes along, the more room it leaves, so that the next time is far off.
    double place = item == items_.begin() ? 0 : std::prev(item)->place, count = 1;
    // Between places 3 and 4 the step for one item is (4 - 3) / 2, which puts it at 3.5. At the
    // end the step is 1.
    const auto distance = [&] { return next == items_.end() ? 1 : (next->place - place) / (count + 1); };
    while (next != items_.end() && distance() < 1e-6 * count * count)
        for (double more = count; more > 0 && next != items_.end(); --more, ++count) ++next;
    const double step = distance();
    // Places may shift, but no item overtakes another, so the tables that are sorted by place stay
    // in order.
    for (auto each = item; each != next; ++each) each->place = place += step;

    // Last, because the mentions are sorted by the item's place, which has to be set by then.
    learn(*item);
}

void m3dFeatureNamesC::learn(itemS& item) {
    const auto add = [&](tableC& table, const mzComStringC& name, metaTreePtrT list, metaTreePtrT feature) {
        // The iterators are kept so that relearn can erase exactly these entries.
        item.mentions.emplace_back(&table,
                                   table.insert({idOf(name), list.reference(), &item, ++lastNumber_, feature}).first);
    };

    std::vector<metaTreePtrT> features{item.feature};
    if (!listOnTheWay(item.feature))
        m3dFeatGenC(item.feature).findChild<m3dFeatAlternateHistoryC>().findStoredIf([&](const m3dFeatGenC& each) {
            features.push_back(each.getNode());
            return false;
        });
    for (const metaTreePtrT feature : features) {
        const m3dFeatPatternC pattern(feature);
        // A name in newNames_ counts instead of the stored one, so lookups answer as if the
        // feature had it already.
        const auto renamed = newNames_.find(feature);
        const mzComStringC name = renamed == newNames_.end() ? pattern.getName() : renamed->second;
        const bool lacksExpansion = pattern.lacksExpansion();
        // A bearer is entered for its own list and for each one around it, because a search from
        // outside comes down to it as well.
        for (metaTreePtrT list = feature.getParent(); list; list = listAround(list)) {
            if (!name.isEmpty()) add(bearers_, name, list, feature);
            if (!lacksExpansion) continue;
            // The name of a copy can start with the pattern's name or its base's, so
            // expandHoldersOf finds the pattern by a prefix. The lengths tell it which prefixes to
            // try.
            for (const mzComStringC& source : {name, pattern.getBaseName()}) {
                add(unexpanded_, source, list, feature);
                lengths_.insert(source.length());
            }
        }
    }
    // Only now, as findStored may need the bearers that were entered above.
    const metaTreePtrT around = item.feature.getParent();
    for (const metaTreePtrT feature : features) {
        m3dFeatGenC user(feature);
        for (const mzComStringC& name : namesUsedBy(user)) {
            if (name.isEmpty()) continue;
            // A reference that a history inside the item answers is filed under the innermost such
            // list. Any other goes under outermost_, whichever list answers it, so changes to
            // other items don't make the entry wrong; usersOf resolves it when asked.
            metaTreePtrT list = feature.getParent();
            while (list != around && !findStored(name, list)) list = listAround(list);
            add(users_, name, list == around ? outermost_ : list, feature);
        }
    }
}

void m3dFeatureNamesC::relearn(metaTreePtrT feature) {
    const auto known = itemsByFeature_.find(itemAbove(feature));
    if (known == itemsByFeature_.end()) return;
    const auto item = known->second;
    // These go before the item that they point to, and the exchange leaves the vector empty for
    // learn.
    for (const auto& [table, mention] : std::exchange(item->mentions, {})) table->erase(mention);
    if (item->feature.getParent()) return learn(*item);
    // A feature without a parent has left the tree, and is forgotten.
    items_.erase(item);
    itemsByFeature_.erase(known);
}

m3dFeatureNamesC::mentionsS m3dFeatureNamesC::mentionsOf(const mzComStringC& name, metaTreePtrT list, tableC& table) {
    // Two items at infinite places enclose all real ones, so the bounds below span all mentions of
    // the name in the list.
    static const itemS before{{}, -INFINITY}, after{{}, INFINITY};
    // Set before the reading starts: learn calls findStored, which can come back here and would
    // start a second reading.
    if (!std::exchange(isRead_, true)) read(outermost_);
    const std::size_t id = idOf(name);
    return {table.lower_bound({id, list.reference(), &before}), table.lower_bound({id, list.reference(), &after})};
}

// With copiesLast, a copy that a pattern has made is the answer only when no other feature bears
// the name.
metaTreePtrT m3dFeatureNamesC::findStored(const mzComStringC& name, metaTreePtrT list, bool copiesLast) {
    if (name.isEmpty()) return {};
    metaTreePtrT copy;
    const auto isFound = [&](metaTreePtrT bearer) {
        if (!copiesLast || !isCopy(bearer, list)) return true;
        if (!copy) copy = bearer;
        return false;
    };
    if (mayStillSearch()) {
        const m3dFeatGenC found = m3dFeatureBaseCollectionC(list).findStoredIf(
            [&](const m3dFeatGenC& each) { return each.getName() == name && isFound(each.getNode()); });
        return found.isValid() ? found.getNode() : copy;
    }
    for (const mentionS& bearer : mentionsOf(name, list, bearers_))
        if (isFound(bearer.feature)) return bearer.feature;
    return copy;
}

metaTreePtrT m3dFeatureNamesC::findItemOf(metaTreePtrT list, const mzComStringC& name) {
    if (name.isEmpty()) return {};
    if (mayStillSearch()) return metaObjectC(list).findChildWith<m3dFeatGenC, "NAME">(name).getNode();
    for (const mentionS& bearer : mentionsOf(name, list, bearers_))
        if (bearer.feature.getParent() == list) return bearer.feature;
    return {};
}

// Judges by the name alone, without building anything. For the base Hole the stem Hole_ fits; for
// a pattern P1 so does P1_SKETCH_, and P1_CUT_ if the base has a CUT in its history.
bool m3dFeatureNamesC::canMake(const m3dFeatPatternC& pattern, const std::u16string& stem) {
    if (stem == pattern.getBaseName().toStdWString() + u'_') return true;
    const std::u16string own = pattern.getName().toStdWString();
    if (!stem.starts_with(own)) return false;
    const std::u16string kind = stem.substr(own.size());
    for (const char16_t* each : {u"_SKETCH_", u"_PLANE_", u"_SWEEP_", u"_DRILLING_", u" Plane "})
        if (kind == each) return true;
    // A lone underscore has no name in it, and would make the size wrap round in the subtraction
    // below.
    if (kind.size() < 2 || !kind.starts_with(u'_')) return false;
    // A drilling's sketch and cut have their old names there. The drilling may be a copy that is still to be made.
    const m3dFeatGenC base(findStored(pattern.getBaseName(), pattern.getParent(), true));
    const mzComStringC oldName(kind.substr(1, kind.size() - 2));
    return !base.isValid() ||
           base.findChild<m3dFeatAlternateHistoryC>().findChildWith<m3dFeatGenC, "NAME">(oldName).isValid();
}

// True when there were patterns to expand, so that a lookup which missed the name is worth
// repeating.
bool m3dFeatureNamesC::expandHoldersOf(const mzComStringC& name, metaTreePtrT list) {
    const std::u16string stem = stemOfCopy(name);
    if (stem.empty()) return false;
    std::vector<m3dFeatPatternC> holders;
    const auto consider = [&](const m3dFeatPatternC& pattern) {
        if (pattern.lacksExpansion() && canMake(pattern, stem)) holders.push_back(pattern);
    };
    if (isRead_)
        for (auto length = lengths_.begin(); length != lengths_.end() && *length < stem.size(); ++length)
            for (const mentionS& pattern : mentionsOf(name.left(*length), list, unexpanded_))
                consider(m3dFeatPatternC(pattern.feature));
    else
        m3dFeatureBaseCollectionC(list).findStoredIf([&](const m3dFeatGenC& each) {
            consider(m3dFeatPatternC(each.getNode()));
            return false;
        });
    // Collected first, because expanding changes the tables that are searched above. A pattern
    // that was found twice is built once, as expand asks again whether it lacks its expansion.
    for (const m3dFeatPatternC& holder : holders) expand(holder);
    return !holders.empty();
}

m3dSketchC m3dFeatureNamesC::findSketchFor(const m3dFeatGenC& user, const mzComStringC& name) {
    const auto found = viewAs<m3dSketchC>(findFor(user, name));
    return found.isSketch() ? found : m3dSketchC();
}

// A reference that is answered inside an item's own history doesn't count. Names are compared
// without resolving them, so the user of a namesake does.
bool m3dFeatureNamesC::isUsed(const mzComStringC& name, const m3dFeatGenC& except) {
    return std::ranges::any_of(mentionsOf(name, outermost_, users_),
                               [&](const mentionS& user) { return user.feature != except.getNode(); });
}

std::vector<metaTreePtrT> m3dFeatureNamesC::usersOf(const m3dFeatGenC& feature) {
    const mzComStringC name = feature.getName();
    const metaTreePtrT node = feature.getNode(), own = node.getParent();
    std::vector<metaTreePtrT> users;
    // An earlier namesake takes all references.
    if (findStored(name, own) != node && findStored(name, own, true) != node) return users;
    // The entries are only candidates: a user may mean a nearer namesake, and resolve decides.
    // Repeated entries of one user in a row count once.
    for (metaTreePtrT list = own; list; list = listAround(list))
        for (const mentionS& user : mentionsOf(name, list, users_))
            if ((users.empty() || users.back() != user.feature) && resolve(name, user.feature) == node)
                users.push_back(user.feature);
    return users;
}

std::vector<m3dFeatPatternC> m3dFeatureNamesC::getPatternsOf(const m3dFeatGenC& feature) {
    std::vector<m3dFeatPatternC> patterns;
    // A pattern that merely has its sketch on the feature is a user too, but doesn't repeat it.
    for (const metaTreePtrT user : usersOf(feature))
        if (const m3dFeatPatternC pattern(user); isItem(pattern) && isPatternOn(pattern, feature.getName()))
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
            if (!name.isEmpty() && !resolve(name, each.getNode())) references.emplace_back(each, name);
        return false;
    });
    // Visited only after the search is over, so a visitor may change the features.
    for (auto& [user, name] : references) visit(user, name);
}

mzComStringC m3dFeatureNamesC::makeFree(const mzComStringC& name) {
    if (!isTaken(name)) return name;
    // Many bodies on one sketch all ask for the same name.
    int32_t& number = numbersTried_.try_emplace(name.toStdWString(), 2).first->second;
    while (isTaken(name + mzComStringC::number(number))) ++number;
    // The number given is remembered, not the next one: with X taken the answer is X2 until that
    // is taken too, and then X3.
    return name + mzComStringC::number(number);
}

m3dFeatGenC m3dFeatureNamesC::insert(const m3dFeatGenC& neighbour, bool before, metaTreePtrT node) {
    const metaTreePtrT place = neighbour.getNode(), none;
    m3dFeatureBaseCollectionC(list_).insertNode(before ? place : none, before ? none : place, node);
    // Before the tables are read there is nothing to keep up. Afterwards the neighbour has to be a
    // known item, or the lookup throws.
    if (isRead_) enter(std::next(itemsByFeature_.at(place), before ? 0 : 1), node);
    return m3dFeatGenC(node);
}

std::vector<m3dFeatGenC> m3dFeatureNamesC::moveHistoryOut(const m3dFeatGenC& item) {
    std::vector<m3dFeatGenC> features;
    item.findChild<m3dFeatAlternateHistoryC>().forEach(
        [&](const m3dFeatGenC& each) { features.push_back(insertBefore(item, each.getNode())); });
    // Until this, the item's entry still counts the moved features as its own.
    update(item);
    // From within the history a pattern can't have found what it repeats outside.
    for (const m3dFeatGenC& each : features)
        if (m3dFeatPatternC pattern(each.getNode());
            pattern.isPattern() && !pattern.findChild<m3dFeatAlternateHistoryC>().getFirst())
            dropExpansion(pattern);
    return features;
}

// Features directly in the history are listed in any case, as they move to the outer list. A
// deeper one is listed only when it shares the name of an item that has users, or when a user of
// its own would miss it.
std::vector<m3dFeatGenC> m3dFeatureNamesC::getAllToRename(const m3dFeatGenC& item) {
    std::vector<m3dFeatGenC> features;
    const auto history = item.findChild<m3dFeatAlternateHistoryC>();
    history.findStoredIf([&](const m3dFeatGenC& each) {
        const auto wouldMiss = [&](metaTreePtrT user) {
            return resolve(each.getName(), user, history.getNode()) != each.getNode();
        };
        if (each.getParent() == history.getNode() || (each.getName() == item.getName() && !usersOf(item).empty()) ||
            std::ranges::any_of(usersOf(each), wouldMiss))
            features.push_back(each);
        return false;
    });
    return features;
}

void m3dFeatureNamesC::remove(const m3dFeatGenC& item) {
    if (!isItem(item)) return;
    item.getNode().destroy();
    update(item);
}

void m3dFeatureNamesC::redirect(const m3dFeatGenC& feature, const mzComStringC& successor) {
    const mzComStringC name = feature.getName();
    for (const metaTreePtrT user : usersOf(feature)) {
        // The copies were made from the old base, so they go before the reference changes.
        if (m3dFeatPatternC pattern(user); isPatternOn(pattern, name)) pattern.dropExpansion();
        m3dFeatGenC(user).renameReference(name, successor);
        relearn(user);
    }
}

void m3dFeatureNamesC::replaceInMirrors(const m3dFeatGenC& feature, const m3dNameListC& successors) {
    for (const metaTreePtrT user : usersOf(feature)) {
        auto bases = m3dFeatGenC(user).findChild<m3dFeatMirrorBaseFeatsC>();
        bases.forEach([&](const m3dFeatMirrorBaseFeatC& base) {
            if (base.getName() != feature.getName()) return;
            // Copies of the entry go in front of it before it is destroyed: A, X, B with X1 and X2
            // for X becomes A, X1, X2, B. Without successors the entry just goes.
            for (const mzComStringC& name : successors)
                m3dFeatMirrorBaseFeatC(bases.insertNode(base.getNode(), {}, base.getNode(), true)).setName(name);
            base.getNode().destroy();
        });
        if (bases.isValid()) relearn(user);
    }
}

void m3dFeatureNamesC::expand(const m3dFeatPatternC& pattern) {
    const m3dDescentC descent;
    if (descent.isTooDeep() || !pattern.lacksExpansion()) return;
    // Recorded before the building, so that patterns expanded in its course come behind it and are
    // dropped before it.
    built_.push_back(pattern.getNode());
    expandPattern(m3dFeatPatternC(pattern.getNode()), *this);
    update(pattern);
}

void m3dFeatureNamesC::dropExpansion(m3dFeatPatternC& pattern) {
    pattern.dropExpansion();
    update(pattern);
}

void m3dFeatureNamesC::dropNewExpansions(std::size_t kept, metaTreePtrT inUse) {
    // With five built and three kept, entries 4 and 3 go, in that order, so an erase shifts none
    // still to be visited. An expansion that holds inUse stays, and stays recorded.
    for (std::size_t i = built_.size(); i-- > kept;) {
        m3dFeatPatternC pattern(built_[i]);
        if (isWithin(inUse, pattern.getNode())) continue;
        dropExpansion(pattern);
        built_.erase(built_.begin() + std::ptrdiff_t(i));
    }
}

metaTreePtrT m3dFeatureNamesC::copyPattern(const m3dFeatPatternC& pattern, const mzComStringC& base) {
    m3dFeatPatternC copy(pattern.cloneNode());
    // The cloned expansion holds copies of the old base, not of the new one.
    copy.dropExpansion();
    copy.setName(makeFree(pattern.getName() + "_CPY"));
    copy.getPatternBaseFeat().setName(base);
    return copy.getNode();
}
