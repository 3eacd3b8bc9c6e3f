// The members of a class and its bases by name, in any case. A map is built once and shared by the class's objects;
// a look-up costs the same however many members there are, and allocates nothing.
#pragma once

#include "libs/KoraCore/loader/proxy/proxyObject.h"

#include <span>
#include <vector>

struct classMemberS {
    const proxyClassDescriptor* declaringClass;
    const proxyMethodEntry* entry;
};

class memberMapC {
public:
    static std::shared_ptr<const memberMapC> of(const proxyClassDescriptor& record);
    explicit memberMapC(const proxyClassDescriptor& record);

    // In table order, the class's own before those of its bases.
    std::span<const classMemberS> find(const mzComStringC& name) const;
    std::span<const classMemberS> find(std::u16string_view name) const { return slots_[slotOf(name)].members; }
    bool hasFreeThreadedMember() const { return hasFreeThreadedMember_; }

private:
    struct slotS {
        std::u16string name;
        std::vector<classMemberS> members; // empty marks a free slot
    };
    size_t slotOf(std::u16string_view name) const;

    std::vector<slotS> slots_; // open addressing; a power of two, at most half full
    bool hasFreeThreadedMember_ = false;
};
