// What is attached to a model under an identifier: PATTACH(PMODELREF IDENT PATTACHIREFS), PATTACHI(PATTACHREF).
#pragma once

#include "model/param/entity.h"

// The identifier is kept here once and its instances read it from here, so a change of it shows in
// each of them.
class m3dParamAttachmentC : public m3dParamDefinitionT<m3dParamAttachmentInstanceC> {
public:
    using m3dParamDefinitionT::m3dParamDefinitionT;
    static constexpr const char* classKey = "PATTACH";

    mzComStringC getIdent(bool* found = nullptr) const { return getString<"IDENT">(found); }
    int32_t getModelRef(bool* found = nullptr) const { return reference<m3dParamModelC>(found); }
    template<class E = m3dParamModelC>
    E getModel() const {
        return referenced<E>();
    }
};

// Holds a reference to its definition and no identifier of its own.
class m3dParamAttachmentInstanceC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PATTACHI";

    int32_t getAttachmentRef(bool* found = nullptr) const { return reference<m3dParamAttachmentC>(found); }
    m3dParamAttachmentC getAttachment() const { return referenced<m3dParamAttachmentC>(); }
    // Gives no found flag; to tell a missing identifier from an empty one, ask
    // getAttachment().getIdent with the flag.
    mzComStringC getIdent() const { return getAttachment().getIdent(); }
    // An instance does not know its holders; they are found by what they list, and there may be
    // several.
    template<class E = m3dParamModelInstanceC>
    metaBlockArrayT<E> getModelInstances() const {
        return listedBy<E, m3dParamAttachmentInstanceC>();
    }
};
