// Scaling and moving a parametric model of n instances and of twice as many, each with four feature instances.

#include "bench/scaling.h"
#include "model/param/document.h"

namespace {

// Builds a catalogue document and times one operation on it, at two sizes. `makeCatalogue` adds
// the instances and lets `addOwnFeatureInstance` give each its own location, vector and feature
// instance; `change` then runs the chosen operation on a fresh document per round. Links are plain
// positions, so the order of adding decides what they refer to.
constexpr int32_t featureCount = 4;

// The places form a grid, as the sizes of a catalogue do.
void addOwnFeatureInstance(m3dParamDocumentC& document, int32_t feature, int32_t position, int32_t size) {
    auto location = metaObjectC::createNew<m3dParamLocationC>();
    location.setInt<"TYPE">(m3dParamLocationC::positionAngles);
    // Three coordinates and three angles. Distinct sizes get distinct places: size 1 lies at (1,
    // 0, 0), size 1057 at (1, 1, 1) and size 39'999 at (31, 1, 39).
    for (const int32_t value : {size % 32, size / 32 % 32, size / 1024, 90, 0, 0}) location.appendValue(value);
    document.addLocation(location);

    auto vector = m3dParamFeatureVectorC::createNew();
    vector.setType("hole");
    vector.addLongElement(1);
    // The order of the doubles matters: the description made in `makeCatalogue` calls number 0 the
    // width and number 1 the tip.
    vector.addDoubleElement(size);
    vector.addDoubleElement(118);
    vector.addStringElement("fine");
    vector.addVector3dElement({0, 0, 1});
    document.addFeatureVector(vector);

    auto instance = metaObjectC::createNew<m3dParamFeatureInstanceC>();
    instance.setReference<m3dParamFeatureC>(feature);
    // One number serves for both references, which holds only while each call adds one location
    // and one vector and `position` counts the calls from 0.
    instance.setLocationRef(position);
    instance.setFeatureVectorRef(position);
    document.addFeatureInstance(instance);
    document.getFeatureAt(uint32_t(feature)).addInstanceReference(position);
}

m3dParamDocumentC makeCatalogue(int32_t instanceCount, bool allEqual) {
    auto document = metaObjectC::createNew<m3dParamDocumentC>();
    auto desc = document.getFeatureVectorDescsContainer().add<m3dParamFeatureVectorDescC>();
    desc.setString<"TYPE">("hole");
    desc.addDoubleElementDesc("width", 0);
    desc.addDoubleElementDesc("tip", 1);
    for (int32_t i = 0; i < featureCount; ++i) document.getFeaturesContainer().add<m3dParamFeatureC>();

    auto model = document.getModelsContainer().add<m3dParamPartC>();
    // `position` runs on across the instances: feature 2 of instance 1 gets 1 * 4 + 2 = 6.
    for (int32_t i = 0, position = 0; i < instanceCount; ++i) {
        auto instance = document.getModelInstancesContainer().add<m3dParamPartInstanceC>();
        model.addModelInstanceReference(i);
        for (int32_t feature = 0; feature < featureCount; ++feature, ++position) {
            // With `allEqual` the values coincide, yet each feature instance still refers to
            // entries by its own position.
            addOwnFeatureInstance(document, feature, position, allEqual ? 1 : position);
            instance.addFeatureInstanceReference(position);
        }
    }
    return document;
}

void change(benchmark::State& state, void (*operation)(m3dParamDocumentC&), bool allEqual = false) {
    onNewData(
        state, [&] { return makeCatalogue(int32_t(state.range()), allEqual); }, operation);
}

void scaleModel(m3dParamDocumentC& document) { document.getRootModel().scale(25.4); }
void transformModel(m3dParamDocumentC& document) {
    document.getRootModel().transform(mMatrixT<4>(1, 2, 3, 30).setTranslation({5, 6, 7}));
}
void scaleDocument(m3dParamDocumentC& document) { document.scale(25.4); }
void scaleOneInstance(m3dParamDocumentC& document) { document.getModelInstanceAt(1).scale(25.4); }
// One pass over one pool, to hold the call on one instance against.
void searchLocationInVain(m3dParamDocumentC& document) { benchmark::DoNotOptimize(document.findLocation(0, {})); }

// The rounds are fixed at two because making a document is not timed: left to itself, the library
// would add rounds until the timed part is long enough. 5'000 and 10'000 instances mean 20'000 and
// 40'000 feature instances, and linear work takes about twice as long on the second.
BENCHMARK_CAPTURE(change, scaleModel, scaleModel)->Apply(twoSizes<5'000>)->Iterations(2);
BENCHMARK_CAPTURE(change, scaleModelOfEqualInstances, scaleModel, true)->Apply(twoSizes<5'000>)->Iterations(2);
BENCHMARK_CAPTURE(change, transformModel, transformModel)->Apply(twoSizes<5'000>)->Iterations(2);
BENCHMARK_CAPTURE(change, scaleDocument, scaleDocument)->Apply(twoSizes<5'000>)->Iterations(2);
// The instance is the same at both sizes, so any growth comes from the rest of the document.
BENCHMARK_CAPTURE(change, scaleOneInstance, scaleOneInstance)->Apply(twoSizes<5'000>)->Iterations(2);
BENCHMARK_CAPTURE(change, searchLocationInVain, searchLocationInVain)->Apply(twoSizes<5'000>)->Iterations(2);

} // namespace
