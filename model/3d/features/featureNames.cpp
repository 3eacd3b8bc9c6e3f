#include "model/3d/features/featureNames.h"

#include "model/3d/base/descent.h"
#include "model/3d/features/mirrorFeature.h"

namespace {

bool isPatternOn(const m3dFeatPatternC& feature, const mzComStringC& base) {
    return feature.isPattern() && feature.getBaseName() == base;
}

bool isInExpansion(m3dFeatGenC feature, metaTreePtrT item) {
    while (feature.getNode() != item) {
        feature.attach(feature.getOwningList().getParent());
        if (feature.hasKey<m3dFeatPatternC>()) return true;
    }
    return false;
}

} // namespace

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

m3dFeatureNamesC::mentionsC::rangeS m3dFeatureNamesC::mentionsC::of(const mzComStringC& name) const {
    const std::u16string text = name.toStdWString();
    return {lower_bound({text, 0}), upper_bound({text, SIZE_MAX})};
}

m3dFeatureNamesC::m3dFeatureNamesC(const m3dFeatureBaseCollectionC& list) : list_(list.getNode()) { read(); }

void m3dFeatureNamesC::read() {
    bearers_.clear();
    users_.clear();
    items_.clear();
    lacksExpansions_ = false;
    list_.forEach([&](const m3dFeatGenC& item) { learn(item.getNode(), items_.size()); });
}

void m3dFeatureNamesC::learn(metaTreePtrT item, std::size_t rank) {
    items_[item].rank = rank;
    std::multiset<std::u16string> localNames;
    learn(m3dFeatGenC(item), item, localNames);
}

void m3dFeatureNamesC::learn(m3dFeatGenC feature, metaTreePtrT item, std::multiset<std::u16string>& localNames) {
    const m3dDescentC descent;
    if (descent.isTooDeep()) return;
    itemS& record = items_[item];
    const mentionS mention{feature.getNode(), item};
    if (const std::u16string name = feature.getName().toStdWString(); !name.empty())
        record.names.push_back(bearers_.insert({{name, record.rank}, mention}));
    for (const mzComStringC& used : namesUsedBy(feature))
        if (const std::u16string name = used.toStdWString(); !name.empty() && !localNames.contains(name))
            record.references.push_back(users_.insert({{name, record.rank}, mention}));

    const auto history = feature.findChild<m3dFeatAlternateHistoryC>();
    if (!history.isValid()) {
        lacksExpansions_ |= feature.hasKey<m3dFeatPatternC>();
        return;
    }
    std::vector<std::multiset<std::u16string>::iterator> held;
    history.forEach([&](const m3dFeatGenC& each) { held.push_back(localNames.insert(each.getName().toStdWString())); });
    history.forEach([&](const m3dFeatGenC& each) { learn(each, item, localNames); });
    for (const auto name : held) localNames.erase(name);
}

std::size_t m3dFeatureNamesC::forget(metaTreePtrT item) {
    const itemS record = std::move(items_.extract(item).mapped());
    for (const auto name : record.names) bearers_.erase(name);
    for (const auto reference : record.references) users_.erase(reference);
    return record.rank;
}

m3dFeatGenC m3dFeatureNamesC::firstBearer(const mzComStringC& name) const {
    const auto bearers = bearers_.of(name);
    return bearers.empty() ? m3dFeatGenC() : m3dFeatGenC(bearers.first->second.feature);
}

m3dFeatGenC m3dFeatureNamesC::firstBase(const mzComStringC& name) const {
    for (const auto& [key, bearer] : bearers_.of(name))
        if (!isInExpansion(m3dFeatGenC(bearer.feature), bearer.item)) return m3dFeatGenC(bearer.feature);
    return firstBearer(name);
}

m3dFeatGenC m3dFeatureNamesC::find(const mzComStringC& name) {
    if (lacksExpansions_ && !name.isEmpty() && bearers_.of(name).empty()) {
        list_.findByName(name);
        read();
    }
    return firstBearer(name);
}

m3dFeatGenC m3dFeatureNamesC::findItem(const mzComStringC& name) const {
    for (const auto& [key, bearer] : bearers_.of(name))
        if (bearer.feature == bearer.item) return m3dFeatGenC(bearer.item);
    return {};
}

bool m3dFeatureNamesC::isUsed(const mzComStringC& name, const m3dFeatGenC& except) const {
    for (const auto& [key, user] : users_.of(name))
        if (user.feature != except.getNode()) return true;
    return false;
}

std::vector<m3dFeatureNamesC::mentionS> m3dFeatureNamesC::usersOf(const m3dFeatGenC& feature) const {
    const mzComStringC name = feature.getName();
    const bool isFirst = firstBearer(name).getNode() == feature.getNode();
    const bool isBase = firstBase(name).getNode() == feature.getNode();
    std::vector<mentionS> users;
    if (!isFirst && !isBase) return users;
    for (const auto& [key, user] : users_.of(name))
        if ((m3dFeatPatternC::isPatternNode(user.feature) ? isBase : isFirst) &&
            (users.empty() || users.back().feature != user.feature))
            users.push_back(user);
    return users;
}

std::vector<m3dFeatPatternC> m3dFeatureNamesC::getPatternsOf(const m3dFeatGenC& feature) const {
    std::vector<m3dFeatPatternC> patterns;
    for (const mentionS& user : usersOf(feature))
        if (const m3dFeatPatternC pattern(user.feature);
            user.feature == user.item && isPatternOn(pattern, feature.getName()))
            patterns.push_back(pattern);
    return patterns;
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
    const std::size_t rank = items_.at(place).rank;
    learn(list_.insertNode(before ? place : none, before ? none : place, node), rank);
    return m3dFeatGenC(node);
}

void m3dFeatureNamesC::remove(const m3dFeatGenC& item) {
    if (!isItem(item)) return;
    forget(item.getNode());
    item.getNode().destroy();
}

void m3dFeatureNamesC::update(const m3dFeatGenC& item) {
    if (isItem(item)) learn(item.getNode(), forget(item.getNode()));
}

void m3dFeatureNamesC::redirect(const m3dFeatGenC& feature, const mzComStringC& successor) {
    const mzComStringC name = feature.getName();
    for (const mentionS& user : usersOf(feature)) {
        if (m3dFeatPatternC pattern(user.feature); isPatternOn(pattern, name)) pattern.dropExpansion();
        m3dFeatGenC(user.feature).renameReference(name, successor);
        update(m3dFeatGenC(user.item));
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
        if (bases.isValid()) update(m3dFeatGenC(user.item));
    }
}

void m3dFeatureNamesC::dropExpansion(m3dFeatPatternC& pattern) {
    pattern.dropExpansion();
    update(pattern);
}

metaTreePtrT m3dFeatureNamesC::copyPattern(const m3dFeatPatternC& pattern, const mzComStringC& base) {
    m3dFeatPatternC copy(pattern.cloneNode());
    copy.dropExpansion();
    copy.setName(makeFree(pattern.getName() + "_CPY"));
    copy.getPatternBaseFeat().setName(base);
    return copy.getNode();
}
