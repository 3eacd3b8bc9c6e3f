#include "model/docmeta/classification.h"

namespace {

mDocClassifyIdInfoC firstIdInfoIf(metaBlockArrayT<mDocClassifyIdInfoC> infos, auto test) {
    for (mDocClassifyIdInfoC& info : infos)
        if (test(info)) return info;
    return {};
}

void takeRecordsOf(mDocClassifyListC& kept, const metaObjectVirtualDataBaseC& source) {
    if (source.hasKey<mDocClassifyListC>())
        kept.copyFrom(source.getNode());
    else
        kept.removeAllChildren();
}

} // namespace

bool mDocClassifyIdInfoC::isOfClass(const mzComStringC& classId) {
    return getClassId() == classId || getParentList().indexOf(classId) >= 0;
}

mDocClassifyVarInfoC mDocClassifyIdInfoC::getVar(const mzComStringC& field, const mzComStringC& text) {
    auto pattern = createNew<mDocClassifyVarInfoC>();
    pattern.setField<mzComStringC>(field, text);
    return mDocClassifyVarInfoC(getVarList().findEqualChild(pattern.getNode()));
}

mzComStringC mDocClassifyIdInfoC::getVarValue(const mzComStringC& field, const mzComStringC& text,
                                              const mzComStringC& fallback) {
    const mDocClassifyVarInfoC variable = getVar(field, text);
    return variable.isValid() ? variable.getValue() : fallback;
}

metaBlockArrayT<mDocClassifyIdInfoC> mDocClassifyInfoC::getIdInfosOfClass(const mzComStringC& classId) {
    metaBlockArrayT<mDocClassifyIdInfoC> infos;
    getIdList().forEach([&](mDocClassifyIdInfoC& info) {
        if (info.isOfClass(classId)) infos.pushBack(info);
    });
    return infos;
}

mDocClassifyIdInfoC mDocClassifyInfoC::getIdInfoOfClass(const mzComStringC& classId, int32_t index) {
    const auto infos = getIdInfosOfClass(classId);
    return index >= 0 && index < infos.count() ? infos[std::size_t(index)] : mDocClassifyIdInfoC();
}

metaBlockArrayT<mDocClassifyIdInfoC>
mDocClassifyInfoC::getIdInfosWithVar(const mzComStringC& classId, const mzComStringC& field, const mzComStringC& text) {
    metaBlockArrayT<mDocClassifyIdInfoC> infos;
    for (mDocClassifyIdInfoC& info : getIdInfosOfClass(classId))
        if (info.getVar(field, text).isValid()) infos.pushBack(info);
    return infos;
}

mDocClassifyIdInfoC mDocClassifyInfoC::findIdInfoWithVar(const mzComStringC& classId, const mzComStringC& field,
                                                         const mzComStringC& text) {
    return firstIdInfoIf(getIdInfosOfClass(classId),
                         [&](mDocClassifyIdInfoC& info) { return info.getVar(field, text).isValid(); });
}

mDocClassifyIdInfoC mDocClassifyInfoC::findIdInfoWithVarValue(const mzComStringC& classId, const mzComStringC& field,
                                                              const mzComStringC& text, const mzComStringC& value) {
    return firstIdInfoIf(getIdInfosOfClass(classId),
                         [&](mDocClassifyIdInfoC& info) { return info.getVar(field, text).getValue() == value; });
}

void setClassificationInfo(metaObjectVirtualDataBaseC& owner, const mzComStringC& text) {
    owner.setString<"CLASSIFICATIONINFO">(text);
    if (auto kept = owner.findChild<mDocClassifyListC>(); kept.isValid())
        takeRecordsOf(kept, metaObjectC::readFromString(text));
}

mDocClassifyListC getClassifyList(metaObjectVirtualDataBaseC& owner) {
    if (auto kept = owner.findChild<mDocClassifyListC>(); kept.isValid()) return kept;
    auto list = owner.createChild<mDocClassifyListC>();
    takeRecordsOf(list, metaObjectC::readFromString(getClassificationInfo(owner)));
    return list;
}

void setClassifyList(metaObjectVirtualDataBaseC& owner, const mDocClassifyListC& list) {
    owner.setString<"CLASSIFICATIONINFO">(list.toString());
    auto kept = owner.findChild<mDocClassifyListC>();
    takeRecordsOf(kept, list);
}
