#include "libs/KoraCore/loader/engine/refCounted.h"

mzResult mzComBaseC::queryInterface(const mzIIDS& wanted, mzComPtrC& out) {
    if (answerAs(getControllingUnknown(), wanted, out)) return mzOk;
    mzIUnknown* outer = outer_;
    return outer ? outer->queryInterface(wanted, out) : mzFailed;
}

uint32_t mzComBaseC::addRef() {
    mzIUnknown* outer = outer_;
    return outer ? outer->addRef() : increment();
}

uint32_t mzComBaseC::releaseReference(bool keepAlive) {
    if (mzIUnknown* outer = outer_) return outer->release();
    const uint32_t count = decrement(keepAlive);
    if (count == 0 && !keepAlive) {
        onFinalRelease();
        delete this;
    }
    return count;
}

bool mzComBaseC::setOuter(mzIUnknown* outer) {
    mzIUnknown* none = nullptr;
    return outer_.compare_exchange_strong(none, outer);
}

mzIUnknown* mzComBaseC::getControllingUnknown() {
    mzIUnknown* outer = outer_;
    return outer ? outer : this;
}
