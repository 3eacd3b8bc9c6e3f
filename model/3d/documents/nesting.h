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

// `start` is a document, which then comes first, or a list of tool documents. What the visits hold already is neither
// listed nor passed through.
metaNodeListC reachDocuments(metaTreePtrT start, uint32_t links, metaVisitsC& visits);
void forEachPart(metaTreePtrT start, uint32_t links, const std::function<void(m3dPartC&)>& action);
void scaleDocuments(metaTreePtrT start, double factor);
void scaleDocuments(metaTreePtrT start, double factor, metaVisitsC& visits);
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
