// A member places a document in an assembly; its members are the MEMBER children of the assembly's own node. A path
// names a member at any depth by positions that count from 1, outermost first: "2@5" is the fifth member of the
// assembly that the second holds. A connection reference, "name@path", names a connection point of that member's part.
#pragma once

#include "model/3d/documents/connections.h"
#include "model/3d/documents/container.h"

class m3dMembersC;

class m3dMemberC : public m3dDocumentContainerC {
public:
    using m3dDocumentContainerC::m3dDocumentContainerC;
    static constexpr const char* classKey = "MEMBER";

    bool isValid() const { return hasKey<m3dMemberC>(); }
    m3dMembersC getOwnerMembers() const;
    m3dAsmC getOwnerAssembly() const;
    // Of its part; unbound when it holds none.
    m3dConnPointC findConnPoint(const mzComStringC& name) const;
    // The product of the placements from the assembly down to this member. False when it is not embedded in that one.
    bool getMatrixInAssembly(const m3dAsmC& assembly, mMatrixT<4>& matrix) const;
};

// A view on the assembly's node, so its `transform` is that of the whole assembly.
class m3dMembersC : public m3dGeomOpItemsT<metaObjKeyContainerTemplateC<m3dMemberC>> {
public:
    using m3dGeomOpItemsT::m3dGeomOpItemsT;

    int32_t count() const { return getCount(); }
    // -1 when it is none of them.
    int32_t indexOf(const m3dMemberC& member) const { return indexOfByKey(classKeyOf<m3dMemberC>(), member.getNode()); }
    m3dAsmC getAssembly() const;

    int scale(double factor) override;
    int transformPlacements(const mMatrixT<4>& matrix);
};

// Following a path uses up its rest; the text stays.
class m3dMemberPathC {
public:
    m3dMemberPathC() = default;
    explicit m3dMemberPathC(const mzComStringC& text) : text_(text), rest_(text) {}

    mzComStringC getText() const { return text_; }
    mzComStringC getRest() const { return rest_; }
    int32_t restLength() const { return int32_t(rest_.length()); }
    int32_t popFirstIndex() { return rest_.takeToken(keyText<"@">()).toInt(); }
    int32_t popLastIndex();
    void reset() { rest_ = text_; }
    bool operator==(const m3dMemberPathC& other) const { return text_ == other.text_; }

private:
    mzComStringC text_;
    mzComStringC rest_;
};

// The name ends at the first "@". Without one, both name and path are empty.
mzComStringC splitReferenceName(const mzComStringC& reference);
m3dMemberPathC splitReferencePath(const mzComStringC& reference);
mzComStringC replaceReferenceName(const mzComStringC& reference, const mzComStringC& name);
// What has an "@" in it would be taken for the start of the path.
inline bool isReferenceName(const mzComStringC& name) { return !name.contains(keyText<"@">()); }
