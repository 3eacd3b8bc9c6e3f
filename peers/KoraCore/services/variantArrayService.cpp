#include "libs/KoraCore/interfaces/variantServices.h"
#include "libs/platform/export.h"
#include "peers/KoraCore/permanent.h"
#include "peers/KoraCore/services/cells.h"

namespace {

// Outside the list a read gives the empty value, and a write fails and changes nothing.
class variantArrayServiceC final : public permanentObjectT<mzIVariantArrayService> {
    using handle = mzArrayHandle;

    mzResult create(handle* out) override { return issue(out, {}); }
    mzResult duplicate(handle array, handle* out) override { return issue(out, contentOf(array)); }
    mzResult releaseHandle(handle* array) override { return discard(array); }
    mzResult assign(handle array, handle source) override { return store(array, contentOf(source)); }
    mzResult clear(handle array) override { return store(array, {}); }

    mzResult count(handle array, uint32_t* out) override { return answer(out, uint32_t(contentOf(array).size())); }
    mzResult get(handle array, uint32_t index, mzVariantHandle* out) override {
        const auto items = contentOf(array).items();
        return index < items.size() ? issue(out, items[index]) : issue(out, {});
    }
    mzResult slice(handle array, uint32_t start, uint32_t count, handle* out) override {
        return issue(out, sharedList(partOf(contentOf(array).items(), start, count)));
    }

    mzResult set(handle array, uint32_t index, mzVariantHandle value) override {
        if (index >= contentOf(array).size()) return mzFailed;
        const valueS old = std::exchange(array->content.writable()[index], contentOf(value));
        return mzOk;
    }
    mzResult resize(handle array, uint32_t count) override {
        const size_t size = contentOf(array).size();
        return count < size ? splice(array, count, size, {}) : extend(array, sharedList(count - size).items());
    }
    mzResult append(handle array, const mzComVariantC& value) override {
        return extend(array, {&contentOf(value.handle()), 1});
    }
    mzResult insert(handle array, uint32_t index, const mzComVariantC& value) override {
        return index <= contentOf(array).size() ? splice(array, index, 0, {&contentOf(value.handle()), 1}) : mzFailed;
    }
    mzResult removeAt(handle array, uint32_t index) override {
        return index < contentOf(array).size() ? splice(array, index, 1, {}) : mzFailed;
    }
};

} // namespace

KORA_EXPORT void getVariantArrayService(void** slot) { handOutService(permanent<variantArrayServiceC>(), slot); }
