// Scaling and moving an entity without changing what it shares with others. A location, a feature vector or a listed
// instance is copied and the copy changed; the entity then refers to the first equal of the copy, or to the copy.

#include "model/core/visits.h"
#include "model/param/document.h"
#include "model/param/poolIndex.h"

#include <optional>
#include <variant>

namespace {

template<class Element>
Element detachedCopyOf(const Element& element) {
    return Element(element.cloneNode(), true);
}

// A container whose nodes are taken into an array when first needed, because the tree reaches a position by walking.
template<class Element>
class paramElementsT {
public:
    explicit paramElementsT(m3dParamDocumentC& document) : document_(document) {}

    // Unbound for what this call has appended: a reference that led nowhere must not come to lead there.
    Element at(int32_t position) {
        return std::size_t(position) < nodes().size() ? Element(nodes()[std::size_t(position)]) : Element();
    }
    int32_t count() { return int32_t(nodes().size()) + appended_; }
    // Answers with its position.
    int32_t append(Element& element) {
        const int32_t position = count();
        document_.add(element);
        ++appended_;
        return position;
    }

private:
    std::vector<metaTreePtrT>& nodes() {
        if (!nodes_) {
            nodes_.emplace();
            for (metaTreePtrT node = document_.container<Element>().getFirst(); node; node = node.nextSibling())
                nodes_->push_back(node);
        }
        return *nodes_;
    }

    m3dParamDocumentC& document_;
    std::optional<std::vector<metaTreePtrT>> nodes_;
    int32_t appended_ = 0;
};

// The locations, or the feature vectors.
template<class Element>
class paramPoolT : public paramElementsT<Element> {
public:
    using paramElementsT<Element>::paramElementsT;

    // The position of the first equal of a detached element, which is appended if there is none.
    int32_t share(Element element) {
        for (; indexed_ < this->count(); ++indexed_) {
            Element stored = this->at(indexed_);
            index_.add(m3dParamSignatureS(stored), indexed_);
        }
        m3dParamSignatureS signature(element);
        if (const int32_t equal = index_.find(signature); equal >= 0) return equal;
        index_.add(std::move(signature), indexed_++);
        return this->append(element);
    }

private:
    m3dParamPoolIndexC index_;
    int32_t indexed_ = 0;
};

// Two instances of a definition are equal when they refer to the same location, vector and annotation instances.
using instanceReferencesT = std::tuple<int32_t, int32_t, std::vector<int32_t>>;

instanceReferencesT referencesOf(const m3dParamPlacedInstanceC& instance) {
    return {instance.getLocationRef(), instance.getFeatureVectorRef(),
            instance.positions<m3dParamAnnotationInstanceC>()};
}

// The instances of all features, or of all annotations.
template<class Definition, class Instance>
class paramInstancesT : public paramElementsT<Instance> {
public:
    explicit paramInstancesT(m3dParamDocumentC& document)
        : paramElementsT<Instance>(document), definitions_(document) {}

    // The position of the first equal of a detached instance in its definition's list, which it joins if there is none.
    int32_t share(Instance instance) {
        const int32_t definitionRef = instance.template reference<Definition>();
        Definition definition = definitions_.at(definitionRef);
        const auto [known, isFirstVisit] = byDefinition_.try_emplace(definitionRef);
        if (isFirstVisit) known->second = instancesOf(definition);

        const auto [entry, isNew] = known->second.try_emplace(referencesOf(instance), this->count());
        if (isNew) definition.addInstanceReference(this->append(instance));
        return entry->second;
    }

private:
    using positionsByReferences = std::map<instanceReferencesT, int32_t>;

    positionsByReferences instancesOf(const Definition& definition) {
        positionsByReferences instances;
        for (const int32_t position : definition.template positions<Instance>())
            if (const Instance listed = this->at(position); listed.isValid())
                instances.try_emplace(referencesOf(listed), position);
        return instances;
    }

    paramElementsT<Definition> definitions_;
    std::map<int32_t, positionsByReferences> byDefinition_;
};

// One call's factor or matrix, and what it has learnt of the document so far. None of that outlives the call, since any
// view may change the tree.
class paramChangeC {
public:
    paramChangeC(const m3dParamEntityC& entity, const std::variant<double, mMatrixT<4>>& how)
        : how_(how), document_(entity.getDocument()) {}

    int apply(m3dParamModelC& model) { return applyToListed(model, modelInstances_); }
    int apply(m3dParamFeatureC& feature) { return applyToListed(feature, featureInstances_); }
    int apply(m3dParamAnnotationC& annotation) { return applyToListed(annotation, annotationInstances_); }

    int apply(m3dParamModelInstanceC& instance) {
        replaceListed(instance, featureInstances_);
        changeAnnotationInstances(instance);
        return 1;
    }
    int apply(m3dParamFeatureInstanceC& instance) {
        changeLocation(instance);
        changeFeatureVector(instance);
        changeAnnotationInstances(instance);
        return 1;
    }
    int apply(m3dParamAnnotationInstanceC& instance) {
        changeLocation(instance);
        changeFeatureVector(instance);
        return 1;
    }

    void changeLocation(m3dParamPlacedInstanceC& instance) {
        replaceLocation(instance, [&](m3dParamLocationC& copy) {
            // Not by way of the matrix: the values come out as when the whole document is scaled.
            if (factor())
                copy.scale(*factor());
            else
                copy.transform(matrix());
        });
    }

    void replaceLocation(m3dParamPlacedInstanceC& instance, auto&& change) {
        m3dParamLocationC copy = detachedCopyOf(locations_.at(instance.getLocationRef()));
        if (!copy.isOfKnownKind()) return;
        change(copy);
        instance.setLocationRef(locations_.share(std::move(copy)));
    }

    void changeFeatureVector(m3dParamPlacedInstanceC& instance) {
        const m3dParamFeatureVectorC vector = vectors_.at(instance.getFeatureVectorRef());
        if (vector.isValid()) instance.setFeatureVectorRef(vectors_.share(changedCopyOf(vector)));
    }

    void changeAnnotationInstances(m3dParamEntityC& holder) { replaceListed(holder, annotationInstances_); }

private:
    const double* factor() const { return std::get_if<double>(&how_); }
    const mMatrixT<4>& matrix() const { return std::get<mMatrixT<4>>(how_); }

    m3dParamFeatureVectorC changedCopyOf(const m3dParamFeatureVectorC& vector) {
        if (!invariances_) invariances_ = document_.getInvariancesByType();
        const m3dParamInvariancesS& invariances = (*invariances_)[vector.getType()];
        if (!factor()) return vector.transformed(matrix(), invariances);
        m3dParamFeatureVectorC copy = detachedCopyOf(vector);
        copy.scaleElements(*factor(), invariances);
        return copy;
    }

    // Changes the listed instances themselves.
    template<class Instance>
    int applyToListed(m3dParamEntityC& holder, paramElementsT<Instance>& instances) {
        metaVisitsC visits;
        for (const int32_t position : holder.references<Instance>().getValues())
            if (Instance each = instances.at(position); each.isValid() && visits.enter(each.getNode())) apply(each);
        return 1;
    }

    // Leaves the listed instances as they are, and lists changed ones in their place.
    template<class Definition, class Instance>
    void replaceListed(m3dParamEntityC& holder, paramInstancesT<Definition, Instance>& instances) {
        for (metaTreePtrT entry = holder.references<Instance>().getFirst(); entry; entry = entry.nextSibling()) {
            const Instance listed = instances.at(readValue<int32_t>(entry));
            if (!listed.isValid()) continue;
            Instance copy = detachedCopyOf(listed);
            apply(copy);
            if (referencesOf(copy) != referencesOf(listed)) entry.setInt(instances.share(std::move(copy)));
        }
    }

    std::variant<double, mMatrixT<4>> how_;
    m3dParamDocumentC document_;
    paramElementsT<m3dParamModelInstanceC> modelInstances_{document_};
    paramInstancesT<m3dParamFeatureC, m3dParamFeatureInstanceC> featureInstances_{document_};
    paramInstancesT<m3dParamAnnotationC, m3dParamAnnotationInstanceC> annotationInstances_{document_};
    paramPoolT<m3dParamLocationC> locations_{document_};
    paramPoolT<m3dParamFeatureVectorC> vectors_{document_};
    std::optional<std::map<mzComStringC, m3dParamInvariancesS>> invariances_;
};

} // namespace

int m3dParamModelC::scale(double factor) { return paramChangeC(*this, factor).apply(*this); }
int m3dParamModelC::transform(const mMatrixT<4>& matrix) { return paramChangeC(*this, matrix).apply(*this); }

int m3dParamModelInstanceC::scale(double factor) { return paramChangeC(*this, factor).apply(*this); }
int m3dParamModelInstanceC::transform(const mMatrixT<4>& matrix) { return paramChangeC(*this, matrix).apply(*this); }

int m3dParamFeatureC::scale(double factor) { return paramChangeC(*this, factor).apply(*this); }
int m3dParamFeatureC::transform(const mMatrixT<4>& matrix) { return paramChangeC(*this, matrix).apply(*this); }

int m3dParamFeatureInstanceC::scale(double factor) { return paramChangeC(*this, factor).apply(*this); }
int m3dParamFeatureInstanceC::transform(const mMatrixT<4>& matrix) { return paramChangeC(*this, matrix).apply(*this); }

int m3dParamAnnotationC::scale(double factor) { return paramChangeC(*this, factor).apply(*this); }
int m3dParamAnnotationC::transform(const mMatrixT<4>& matrix) { return paramChangeC(*this, matrix).apply(*this); }

int m3dParamAnnotationInstanceC::scale(double factor) { return paramChangeC(*this, factor).apply(*this); }
int m3dParamAnnotationInstanceC::transform(const mMatrixT<4>& matrix) {
    return paramChangeC(*this, matrix).apply(*this);
}

void m3dParamFeatureInstanceC::scaleAnnotationInstances(double factor) {
    paramChangeC(*this, factor).changeAnnotationInstances(*this);
}
void m3dParamFeatureInstanceC::transformAnnotationInstances(const mMatrixT<4>& matrix) {
    paramChangeC(*this, matrix).changeAnnotationInstances(*this);
}

void m3dParamPlacedInstanceC::scaleLocation(double factor) { paramChangeC(*this, factor).changeLocation(*this); }
void m3dParamPlacedInstanceC::transformLocation(const mMatrixT<4>& matrix) {
    paramChangeC(*this, matrix).changeLocation(*this);
}

void m3dParamPlacedInstanceC::scaleFeatureVector(double factor) {
    paramChangeC(*this, factor).changeFeatureVector(*this);
}
void m3dParamPlacedInstanceC::transformFeatureVector(const mMatrixT<4>& matrix) {
    paramChangeC(*this, matrix).changeFeatureVector(*this);
}

void m3dParamPlacedInstanceC::setLocationMatrix(const mMatrixT<4>& matrix) {
    paramChangeC(*this, matrix).replaceLocation(*this, [&](m3dParamLocationC& copy) { copy.setMatrix(matrix); });
}
