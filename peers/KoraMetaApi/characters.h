// The characters of one of the engine's texts, fetched without an allocation of their own.
#pragma once

#include "libs/KoraCore/interfaces/stringService.h"
#include "libs/KoraCore/loader/services.h"

#include <new>
#include <string_view>

inline mzIStringService& strings() { return *engineService<mzIStringService>(); }

// Calls `take` with each piece of the text. The engine lets no exception through, so a lack of memory goes round it.
template<class Take>
void forEachPiece(mzStringHandle text, Take take) {
    struct receiverS final : mzIWCharReceiver {
        explicit receiverS(Take& take) : take(take) {}
        mzResult queryInterface(const mzIIDS&, mzComPtrC&) override { return mzFailed; }
        uint32_t addRef() override { return 1; }
        uint32_t release() override { return 1; }
        mzResult receive(const char16_t* data, uint32_t count) override try {
            take(std::u16string_view(data, count));
            return mzOk;
        } catch (const std::bad_alloc&) {
            return mzFailed;
        }

        Take& take;
    } receiver(take);
    if (strings().toWide(text, &receiver) != mzOk) throw std::bad_alloc();
}
