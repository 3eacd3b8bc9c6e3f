// Parts and assemblies hold each other, as members and as tool documents, and references let them share one document or
// even form a cycle. What changes documents therefore first finds them all, and then changes each on its own, once.
#pragma once

#include "model/3d/documents/document.h"
#include "model/core/documents.h"
#include "model/core/visits.h"

#include <functional>

class m3dMemberC;
class m3dPartC;

enum m3dLinksE : uint32_t {
    noLinks = 0,
    embeddedMembers = 1,
    referencedMembers = 2,
    allMembers = embeddedMembers | referencedMembers,
    toolDocuments = 4,
    allLinks = allMembers | toolDocuments
};

// Each once. `start` is a document, which then comes first, or a list of tool documents.
metaNodeListC reachDocuments(metaTreePtrT start, uint32_t links);
void forEachPart(metaTreePtrT start, uint32_t links, const std::function<void(m3dPartC&)>& action);

// One change of geometry, in which no document has its turn twice. One that begins while another lasts on the thread
// is part of that one: lists pass `scale` and `transform` on by tag, also to a document that lies astray in them.
class m3dChangeC {
public:
    m3dChangeC() {
        if (!running_) running_ = &taken_;
    }
    m3dChangeC(const m3dChangeC&) = delete;
    m3dChangeC& operator=(const m3dChangeC&) = delete;
    ~m3dChangeC() {
        if (running_ == &taken_) running_ = nullptr;
    }

    // As `reachDocuments`, but what has been taken or spared before is neither listed nor passed through.
    metaNodeListC take(metaTreePtrT start, uint32_t links);
    void spare(metaTreePtrT document) { running_->enter(document); }

private:
    static inline constinit thread_local metaVisitsC* running_ = nullptr;
    metaVisitsC taken_;
};

void scaleDocuments(metaTreePtrT start, double factor);
void transformDocuments(metaTreePtrT start, const mMatrixT<4>& matrix);

// For what only reads: from the top down, and below a shared assembly once for each way to it. A member that leads to
// no document, or to one that it lies in, is passed over. The assembly's own members have the depth 0.
void forEachMemberBelow(metaTreePtrT assembly,
                        const std::function<void(m3dMemberC&, m3dDocumentC&, std::size_t depth)>& action);

// What a part and an assembly do alike.
class m3dNestingDocumentC : public m3dDocumentC {
public:
    using m3dDocumentC::m3dDocumentC;

    metaBlockArrayT<mzComStringC> getDocumentNamePrefixes() { return getAttributes().getDocumentNamePrefix().getAll(); }

    // Its own geometry, without the documents that it holds.
    virtual void scaleContent(double factor, bool withGeomRepresentations) = 0;
    virtual void transformContent(const mMatrixT<4>& matrix) = 0;

    int transform(const mMatrixT<4>& matrix) override {
        transformDocuments(getNode(), matrix);
        return 1;
    }
    metaNodeListC getPartNodes() const override;
    metaNodeListC getDocumentNodes() const override;
    void setUnitBase(double unitBase, bool recursive) override;
    void explodeFeaturePatterns(bool recursive) override;
    void convertBodyFeatures(bool recursive) override;
    void convertSweepFeatures(bool recursive) override;
    void explodeDraftedExtrusions(bool recursive) override;

protected:
    // The records that both may have: connection points, annotations and the box.
    void scaleRecords(double factor, bool withGeomRepresentations);
    void transformRecords(const mMatrixT<4>& matrix);
};
