// What all elements of a parametric document share. Each lies in the document's container of its kind and refers to
// others by their position there: ELEMENT(...REF(3) ...REFS(0 7 2)). Positions hold because containers only grow.
// A reference that leads nowhere gives an unbound view. "document.h" brings in all the classes.
#pragma once

#include "model/3d/base/geomOp.h"
#include "model/core/lists.h"

#include <algorithm>
#include <cmath>

inline constexpr double m3dParamTolerance = 1e-8;
// NaN equals no number, not even itself.
inline bool isSameParamNumber(double a, double b) { return std::abs(a - b) <= m3dParamTolerance; }

class m3dParamDocumentC;

// The tags of a kind's container, of a reference to one element and of a list of them; empty where there is none.
template<keyS Container, keyS Reference, keyS References>
struct m3dParamTagsT {
    static constexpr const char* container = Container.text;
    static constexpr const char* references = References.text;
    static const mzComStringC& reference() { return keyText<Reference>(); }
};

template<class Element>
struct m3dParamKindT;

// clang-format off
#define KIND(Element, ...) class Element; template<> struct m3dParamKindT<Element> : m3dParamTagsT<__VA_ARGS__> {}
KIND(m3dParamModelC,                       "PMODELS",       "PMODELREF",         "");
KIND(m3dParamModelInstanceC,               "PMODELIS",      "",                  "PMODELIREFS");
KIND(m3dParamAttributeC,                   "PATTRS",        "PATTRIBUTEREF",     "PATTRREFS");
KIND(m3dParamAttributeInstanceC,           "PATTRIS",       "",                  "PATTRIREFS");
KIND(m3dParamFeatureC,                     "PFEATS",        "PFEATUREREF",       "PFEATREFS");
KIND(m3dParamFeatureInstanceC,             "PFEATIS",       "",                  "PFEATIREFS");
KIND(m3dParamLocationC,                    "PLOCS",         "PLOCATIONREF",      "");
KIND(m3dParamFeatureVectorC,               "PFEATVECS",     "PFEATUREVECTORREF", "");
KIND(m3dParamFeatureVectorDescC,           "PFEATVECDESCS", "",                  "");
KIND(m3dParamClassificationC,              "PCLASSES",      "PCLASSREF",         "");
KIND(m3dParamClassificationEntryC,         "PCLASSENTRIES", "PCLASSENTRYREF",    "PCLASSENTRYREFS");
KIND(m3dParamClassificationEntryInstanceC, "PCLASSENTRYIS", "",                  "PCLASSENTRYIREFS");
KIND(m3dParamClassificationValueC,         "PCLASSVALUES",  "PCLASSVALUEREF",    "PCLASSVALUEREFS");
KIND(m3dParamClassificationValueInstanceC, "PCLASSVALUEIS", "",                  "PCLASSVALUEIREFS");
KIND(m3dParamAnnotationC,                  "PANNOS",        "PANNOREF",          "PANNOREFS");
KIND(m3dParamAnnotationInstanceC,          "PANNOIS",       "",                  "PANNOIREFS");
KIND(m3dParamRuntimeClassC,                "PRCCS",         "PRCCREF",           "");
KIND(m3dParamRuntimeClassPropertyC,        "PRCCPS",        "",                  "PRCCPREFS");
KIND(m3dParamAttachmentC,                  "PATTACHS",      "PATTACHREF",        "PATTACHREFS");
KIND(m3dParamAttachmentInstanceC,          "PATTACHIS",     "",                  "PATTACHIREFS");
#undef KIND
// clang-format on

// Every child counts, whatever its tag: a "PPART" is a model too.
template<class Element>
class m3dParamContainerT : public metaObjListObjectCommonBaseTemplateC<Element> {
public:
    using metaObjListObjectCommonBaseTemplateC<Element>::metaObjListObjectCommonBaseTemplateC;
    static constexpr const char* classKey = m3dParamKindT<Element>::container;

    // The first of the elements at these positions that passes the test.
    Element findAmong(const std::vector<int32_t>& positions, auto&& test) const {
        for (const int32_t position : positions)
            if (Element each = this->getAt(position); test(each)) return each;
        return Element();
    }
};

template<class Element>
class m3dParamReferencesT : public metaObjListValContainerT<int32_t> {
public:
    using metaObjListValContainerT::metaObjListValContainerT;
    static constexpr const char* classKey = m3dParamKindT<Element>::references;
};

using m3dParamModelInstanceReferencesC = m3dParamReferencesT<m3dParamModelInstanceC>;
using m3dParamAttributeReferencesC = m3dParamReferencesT<m3dParamAttributeC>;
using m3dParamAttributeInstanceReferencesC = m3dParamReferencesT<m3dParamAttributeInstanceC>;
using m3dParamFeatureReferencesC = m3dParamReferencesT<m3dParamFeatureC>;
using m3dParamFeatureInstanceReferencesC = m3dParamReferencesT<m3dParamFeatureInstanceC>;
using m3dParamClassificationEntryReferencesC = m3dParamReferencesT<m3dParamClassificationEntryC>;
using m3dParamClassificationEntryInstanceReferencesC = m3dParamReferencesT<m3dParamClassificationEntryInstanceC>;
using m3dParamClassificationValueReferencesC = m3dParamReferencesT<m3dParamClassificationValueC>;
using m3dParamClassificationValueInstanceReferencesC = m3dParamReferencesT<m3dParamClassificationValueInstanceC>;
using m3dParamAnnotationReferencesC = m3dParamReferencesT<m3dParamAnnotationC>;
using m3dParamAnnotationInstanceReferencesC = m3dParamReferencesT<m3dParamAnnotationInstanceC>;
using m3dParamRuntimeClassPropertyReferencesC = m3dParamReferencesT<m3dParamRuntimeClassPropertyC>;
using m3dParamAttachmentReferencesC = m3dParamReferencesT<m3dParamAttachmentC>;
using m3dParamAttachmentInstanceReferencesC = m3dParamReferencesT<m3dParamAttachmentInstanceC>;

// The entities refer to each other in circles. A member that answers with a class not yet defined is therefore a
// template whose default is that class: call it like any other.
class m3dParamEntityC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    // By the node's tag. They answer 1 also where there is nothing to change.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;

    // The nearest above; unbound for an entity that lies in none.
    m3dParamDocumentC getDocument() const;
    template<class E>
    m3dParamContainerT<E> container() const {
        return m3dParamContainerT<E>(documentChild(classKeyOf<m3dParamContainerT<E>>()));
    }

    // The reference to one E. A missing one reads as 0, and so leads to the first.

    template<class E>
    int32_t reference(bool* found = nullptr) const {
        return getField<int32_t>(m3dParamKindT<E>::reference(), found);
    }
    template<class E>
    void setReference(int32_t position) {
        setPosition(m3dParamKindT<E>::reference(), position);
    }
    template<class E>
    E referenced() const {
        return E(container<E>().getChildAt(reference<E>()));
    }

    // The list of references to E. All but `positions` create it.

    template<class E>
    m3dParamReferencesT<E> references() {
        return child<m3dParamReferencesT<E>>();
    }
    template<class E>
    std::vector<int32_t> positions() const {
        return findChild<m3dParamReferencesT<E>>().getValues();
    }
    template<class E>
    int32_t count() {
        return references<E>().getChildCount();
    }
    template<class E>
    E at(int32_t index) {
        const metaTreePtrT entry = references<E>().getChildAt(index);
        return entry ? E(container<E>().getChildAt(readValue<int32_t>(entry))) : E();
    }
    template<class E>
    int addReference(int32_t position) {
        references<E>().append(position);
        return 1;
    }
    template<class E>
    E findListed(auto&& test) {
        return container<E>().findAmong(references<E>().getValues(), test);
    }
    template<class E, keyS Field>
    E findListedWith(const mzComStringC& text) {
        return findListed<E>([&](const E& each) { return each.template getString<Field>() == text; });
    }

protected:
    // Reverse lookups for this entity, which is an E, in the order of the holders' container.

    // A holder comes once for each entry of its list that leads here.
    template<class Holder, class E>
    metaBlockArrayT<Holder> listedBy() const {
        return holders<Holder, E>([](const Holder& holder, int32_t own) {
            const std::vector<int32_t> listed = holder.template positions<E>();
            return std::count(listed.begin(), listed.end(), own);
        });
    }
    template<class Holder, class E>
    metaBlockArrayT<Holder> referencedBy() const {
        return holders<Holder, E>(
            [](const Holder& holder, int32_t own) { return std::ptrdiff_t(holder.template reference<E>() == own); });
    }
    // The holders whose search by this test ends at this entity.
    template<class Holder, class E>
    metaBlockArrayT<Holder> foundBy(auto&& test) const {
        const m3dParamContainerT<E> elements = container<E>();
        return holders<Holder, E>([&](const Holder& holder, int32_t) {
            return std::ptrdiff_t(elements.findAmong(holder.template positions<E>(), test).getNode() == getNode());
        });
    }

private:
    metaTreePtrT documentChild(const mzComStringC& key) const;
    void setPosition(const mzComStringC& key, int32_t position);

    template<class Holder, class E>
    metaBlockArrayT<Holder> holders(auto&& timesHeld) const {
        metaBlockArrayT<Holder> result;
        const int32_t own = container<E>().indexOf(getNode());
        if (own < 0) return result;
        container<Holder>().forEach([&](const Holder& holder) {
            for (std::ptrdiff_t times = timesHeld(holder, own); times > 0; --times) result.pushBack(holder);
        });
        return result;
    }
};

// An entity that lists its instances. Each of them refers back to it; whoever adds one sees to both.
template<class Instance>
class m3dParamDefinitionT : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;

    m3dParamReferencesT<Instance> getInstanceReferences() { return references<Instance>(); }
    int32_t getInstanceCount() { return count<Instance>(); }
    Instance getInstance(int32_t index) { return at<Instance>(index); }
    int addInstanceReference(int32_t position) { return addReference<Instance>(position); }
};
