// A mate joins connection points of two parts in an assembly; its key tells its kind. Its two ends are connection
// references that start at that assembly: MATES(TRANSZ(MEMBER('name@path' 'name@path') VALUE ...) ...).
#pragma once

#include "model/3d/documents/member.h"

class m3dMatesC;

// A missing end reads as the empty text. What answers with a flag is false for a list of another key.
class m3dMateMembersC : public m3dBaseObjC, public metaObjListStrContainerC {
public:
    using m3dBaseObjC::m3dBaseObjC;
    static constexpr const char* classKey = "MEMBER";

    bool isValid() const { return hasKey<m3dMateMembersC>(); }
    int getEntries(mzComStringC& first, mzComStringC& second) const;
    int setEntries(const mzComStringC& first, const mzComStringC& second);
    bool getConnPointNames(mzComStringC& first, mzComStringC& second) const;
    // The paths stay. False, with nothing changed, for a name that no reference can hold.
    bool setConnPointNames(const mzComStringC& first, const mzComStringC& second);
    bool getPaths(m3dMemberPathC& first, m3dMemberPathC& second) const;
};

class m3dMateC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    enum orientationE : int { unresolved, opposed, aligned };

    m3dMatesC getOwnerMates() const;
    m3dMateMembersC getMateMembers() { return child<m3dMateMembersC>(); }
    bool getMemberPaths(m3dMemberPathC& first, m3dMemberPathC& second) {
        return getMateMembers().getPaths(first, second);
    }
    bool getMembers(m3dMemberC& first, m3dMemberC& second);
    // True when both members hold a part; a point that its part doesn't have is unbound.
    bool getConnPoints(m3dConnPointC& first, m3dConnPointC& second);
    // False, with nothing changed, unless both ends can be named.
    bool setMembers(const m3dMemberC& first, const char* firstName, const m3dMemberC& second, const char* secondName);
    // Of the two points' z axes in the assembly: opposed when they enclose more than a right angle.
    int getOrientation();
};

// A translation along the z axes of the two points.
class m3dMateTransZC : public m3dMateC {
public:
    using m3dMateC::m3dMateC;
    static constexpr const char* classKey = "TRANSZ";

    bool hasValue() const { return hasChild<"VALUE">(); }
    double getValue(bool* found = nullptr) const { return getNumber<"VALUE">(found); }
    void setValue(double length) { setNumber<"VALUE">(length); }
    bool hasFreeValue() const { return hasChild<"FREEVAL">(); }
    double getFreeValue(bool* found = nullptr) const { return getNumber<"FREEVAL">(found); }
    void setFreeValue(double length) { setNumber<"FREEVAL">(length); }
    bool hasMinValue() const { return hasChild<"MINVAL">(); }
    double getMinValue(bool* found = nullptr) const { return getNumber<"MINVAL">(found); }
    void setMinValue(double length) { setNumber<"MINVAL">(length); }
    bool hasMaxValue() const { return hasChild<"MAXVAL">(); }
    double getMaxValue(bool* found = nullptr) const { return getNumber<"MAXVAL">(found); }
    void setMaxValue(double length) { setNumber<"MAXVAL">(length); }

    // The free value only where there is no value.
    int scale(double factor) override;
};

using m3dMateListC = metaBlockArrayT<m3dMateC>;

// Every child is a mate. Groups come in the order of their first mates.
class m3dMatesC : public m3dGeomOpListT<metaObjListObjectCommonBaseTemplateC<m3dMateC>> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "MATES";

    m3dAsmC getAssembly() const;
    m3dMateListC findByFirstPath(const m3dMemberPathC& path) const;
    m3dMateListC findBySecondPath(const m3dMemberPathC& path) const;
    // Those that join the same points of the same members, in the same direction.
    metaBlockArrayT<m3dMateListC> groupByConnection() const;
    metaBlockArrayT<m3dMateListC> groupBySecondPath() const;
};
