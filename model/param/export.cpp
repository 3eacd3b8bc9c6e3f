// The records that the rest of the model knows, made of parametric entities. They refer to nothing in the document.

#include "model/param/model.h"

namespace {

template<class Item>
void exportProperty(mRCClassInstanceC& record, const m3dParamRuntimeClassPropertyC& property, const auto& value) {
    Item item = record.getProperties().add<Item>();
    item.setName(property.getName());
    item.template setString<"EXPR">(property.getExpression());
    item.setValue(value);
}

mDocClassifyInfoC recordOfSystem(mDocClassifyListC& list, const mzComStringC& name) {
    mDocClassifyInfoC record = list.findByName(name);
    if (record.isValid()) return record;
    record = list.add();
    record.setName(name);
    return record;
}

void exportVariable(mDocClassifyVarListC& variables, const m3dParamClassificationValueInstanceC& value) {
    mDocClassifyVarInfoC variable = variables.add();
    variable.setVarId(value.getValueId());
    variable.setVarName(value.getValueName());
    variable.setValue(value.getValue());
    variable.setUnit(value.getUnit());
}

void exportClass(mDocClassifyListC& list, m3dParamClassificationEntryInstanceC instance) {
    const m3dParamClassificationEntryC entry = instance.getEntry();
    mDocClassifyIdInfoC record = recordOfSystem(list, entry.getClassification().getName()).getIdList().add();
    record.setClassId(entry.getClassId());
    record.setInstId(instance.getInstanceId());
    mDocClassifyVarListC variables = record.getVarList();
    for (int32_t i = 0, count = instance.getValueInstanceCount(); i < count; ++i)
        exportVariable(variables, instance.getValueInstanceAt(i));
}

} // namespace

mRCClassInstanceC m3dParamAnnotationC::getRuntimeClassInstance() const {
    auto runtimeClass = referenced<m3dParamRuntimeClassC>();
    mRCClassInstanceC record = mRCClassInstanceC::create(false);
    record.setName(runtimeClass.getName());
    for (int32_t i = 0, properties = runtimeClass.getPropertyCount(); i < properties; ++i) {
        const m3dParamRuntimeClassPropertyC property = runtimeClass.getPropertyAt(i);
        if (property.getType() == "S")
            exportProperty<mRCClassInstanceStringPropertyC>(record, property, property.getValue());
        else
            exportProperty<mRCClassInstanceDoublePropertyC>(record, property, property.getValue().toDouble());
    }
    return record;
}

mDocClassifyListC m3dParamModelInstanceC::getClassifyList() {
    auto list = metaObjectC::createNew<mDocClassifyListC>(false);
    for (int32_t i = 0, classes = getClassificationEntryInstanceCount(); i < classes; ++i)
        exportClass(list, getClassificationEntryInstanceAt(i));
    return list;
}
