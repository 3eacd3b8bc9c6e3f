// The characters of one of the engine's texts, fetched without an allocation of their own.
#pragma once

#include "libs/KoraCore/interfaces/stringService.h"
#include "libs/KoraCore/loader/engine/services.h"

#include <new>
#include <string>

inline mzIStringService& strings() { return *engineService<mzIStringService>(); }

// Calls `use` once with all characters, which last for that call. They are copied only when they come in pieces.
template<class Use>
void withCharacters(mzStringHandle text, Use use) {
    struct receiverS final : mzIWCharReceiver {
        explicit receiverS(Use& use) : use(use) {}
        mzResult queryInterface(const mzIIDS&, mzComPtrC&) override { return mzFailed; }
        uint32_t addRef() override { return 1; }
        uint32_t release() override { return 1; }
        // No exception may pass through the engine.
        mzResult receive(const char16_t* data, uint32_t count) override try {
            used = count == length;
            used ? use(std::u16string_view(data, count)) : void(pieces.append(data, count));
            return mzOk;
        } catch (const std::bad_alloc&) {
            return mzFailed;
        }

        Use& use;
        uint32_t length = 0;
        bool used = false;
        std::u16string pieces;
    } receiver(use);
    strings().length(text, &receiver.length);
    if (receiver.length > 0 && strings().toWide(text, &receiver) != mzOk) throw std::bad_alloc();
    if (!receiver.used) use(std::u16string_view(receiver.pieces));
}
