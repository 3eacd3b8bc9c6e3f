// An assembly: members, each of which places a part or another assembly, and mates between them.
// ASSEMBLY(MEMBER ... MATES ASMATTR ASMPREFS, and what every 3D document may have)
#pragma once

#include "model/3d/documents/mates.h"
#include "model/3d/documents/nesting.h"

class m3dAsmAttrC : public m3dDocAttrC {
public:
    using m3dDocAttrC::m3dDocAttrC;
    static constexpr const char* classKey = "ASMATTR";
};

class m3dAsmDocPrefsC : public m3dDocPrefsC {
public:
    using m3dDocPrefsC::m3dDocPrefsC;
    static constexpr const char* classKey = "ASMPREFS";
};

class m3dAsmC : public m3dNestingDocumentC {
public:
    using m3dNestingDocumentC::m3dNestingDocumentC;
    static constexpr const char* classKey = "ASSEMBLY";

    bool isValid() const { return hasKey<m3dAsmC>(); }
    m3dMembersC getMembers() const { return viewAs<m3dMembersC>(*this); }
    m3dMatesC getMates() { return child<m3dMatesC>(); }
    m3dAsmAttrC getAssemblyAttributes() { return child<m3dAsmAttrC>(); }
    m3dAsmDocPrefsC getAssemblyPreferences() { return child<m3dAsmDocPrefsC>(); }
    // The outermost that embeds this one through members, or this one.
    m3dAsmC getRootAssembly() const;

    // Paths start at this assembly. One is built only for a member that is embedded in it; on failure it is empty.

    bool buildMemberPath(m3dMemberPathC& path, const m3dMemberC& member) const;
    m3dMemberPathC getMemberPath(const m3dMemberC& member) const;
    // Also through references. `placement` gets the product of the placements on the way.
    m3dMemberC findMemberByPath(m3dMemberPathC& path, mMatrixT<4>* placement = nullptr) const;
    // Empty unless the member's part has that point, and a reference can name it.
    mzComStringC buildConnPointReference(const m3dMemberC& member, const mzComStringC& name) const;
    m3dMemberC findMemberByReference(const mzComStringC& reference) const;
    m3dConnPointC findConnPointByReference(const mzComStringC& reference) const;

    // At any depth; answers how many. Mates keep their members, and an end whose member has gone gets the empty path.
    // A document that lay in such a member and is still referred to moves into a holder that refers to it.
    int removeNegativeMembers();

    void scaleContent(double factor, bool withGeomRepresentations) override;
    // This is all of `transform`: the members' documents follow their placements.
    void transformContent(const mMatrixT<4>& matrix) override;

    // Like `transform`, it leaves the geometry representations alone.
    int scale(double factor) override;
    // Those of its parts, in this assembly's coordinates.
    void collectCosmeticSketches(const mMatrixT<4>& view, metaObjKeyContainerC& target) override;
    void collectCylinders(const mMatrixT<4>& view, m3dCylinderListC& cylinders, uint32_t unfiltered) override;
    m3dDocAttrC getAttributes() override { return getAssemblyAttributes(); }
    m3dDocPrefsC getPreferences() override { return getAssemblyPreferences(); }
};
