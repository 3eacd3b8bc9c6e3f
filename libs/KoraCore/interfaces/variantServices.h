// The engine's services behind mzComVariantC and mzComVariantArrayC. A `get` reads a value as it is held, a `to`
// converts it; both leave their output alone when they fail.
#pragma once

#include "libs/KoraCore/interfaces/handles.h"
#include "libs/KoraCore/interfaces/objects.h"

struct mzIVariantService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIVariantService");
    static constexpr const char* getter = "getVariantService";

    virtual mzResult create(mzVariantHandle* out) = 0;
    virtual mzResult duplicate(mzVariantHandle variant, mzVariantHandle* out) = 0;
    virtual mzResult createBool(bool value, mzVariantHandle* out) = 0;
    virtual mzResult unused4() { return mzFailed; }
    virtual mzResult createArray(const mzComVariantArrayC& value, mzVariantHandle* out) = 0;
    virtual mzResult createDouble(double value, mzVariantHandle* out) = 0;
    virtual mzResult unused7() { return mzFailed; }
    virtual mzResult createInt(int32_t value, mzVariantHandle* out) = 0;
    virtual mzResult createObject(mzIUnknown* value, mzVariantHandle* out) = 0;
    virtual mzResult createString(const mzComStringC& value, mzVariantHandle* out) = 0;
    virtual mzResult unused11() { return mzFailed; }
    virtual mzResult unused12() { return mzFailed; }
    virtual mzResult setBool(mzVariantHandle variant, bool value) = 0;
    virtual mzResult unused14() { return mzFailed; }
    virtual mzResult assign(mzVariantHandle variant, mzVariantHandle source) = 0;
    virtual mzResult setArray(mzVariantHandle variant, const mzComVariantArrayC& value) = 0;
    virtual mzResult setDouble(mzVariantHandle variant, double value) = 0;
    virtual mzResult setInt(mzVariantHandle variant, int32_t value) = 0;
    virtual mzResult setString(mzVariantHandle variant, const mzComStringC& value) = 0;
    virtual mzResult setObject(mzVariantHandle variant, mzIUnknown* value) = 0;
    virtual mzResult unused21() { return mzFailed; }
    virtual mzResult unused22() { return mzFailed; }
    virtual mzResult releaseHandle(mzVariantHandle* variant) = 0;
    virtual mzResult clear(mzVariantHandle variant) = 0;
    virtual mzResult getBool(mzVariantHandle variant, bool* out) = 0;
    virtual mzResult getInt(mzVariantHandle variant, int32_t* out) = 0;
    virtual mzResult getDouble(mzVariantHandle variant, double* out) = 0;
    virtual mzResult getString(mzVariantHandle variant, mzComStringC& out) = 0;
    virtual mzResult getArray(mzVariantHandle variant, mzComVariantArrayC& out) = 0;
    virtual mzResult unused30() { return mzFailed; }
    virtual mzResult unused31() { return mzFailed; }
    virtual mzResult unused32() { return mzFailed; }
    virtual mzResult toObject(mzVariantHandle variant, mzComPtrT<mzIUnknown>& out) = 0;
    virtual mzResult toBool(mzVariantHandle variant, bool* out) = 0;
    virtual mzResult toInt(mzVariantHandle variant, int32_t* out) = 0;
    virtual mzResult toDouble(mzVariantHandle variant, double* out) = 0;
    virtual mzResult toString(mzVariantHandle variant, mzComStringC& out) = 0;
    virtual mzResult toArray(mzVariantHandle variant, mzComVariantArrayC& out) = 0;
    virtual mzResult unused39() { return mzFailed; }
    virtual mzResult unused40() { return mzFailed; }
    virtual mzResult unused41() { return mzFailed; }
    virtual mzResult getObject(mzVariantHandle variant, mzComPtrT<mzIUnknown>& out) = 0;
    virtual mzResult isInt(mzVariantHandle variant, uint32_t* out) = 0;
    virtual mzResult unused44() { return mzFailed; }
    virtual mzResult unused45() { return mzFailed; }
    virtual mzResult unused46() { return mzFailed; }
    virtual mzResult unused47() { return mzFailed; }
    virtual mzResult isArray(mzVariantHandle variant, uint32_t* out) = 0;
    virtual mzResult hasValue(mzVariantHandle variant, uint32_t* out) = 0;
    virtual mzResult unused50() { return mzFailed; }
    virtual mzResult equals(mzVariantHandle variant, mzVariantHandle other, uint8_t flag, uint32_t* out) = 0;
    virtual mzResult unused52() { return mzFailed; }
    virtual mzResult unused53() { return mzFailed; }
    virtual mzResult unused54() { return mzFailed; }
    virtual mzResult typeName(mzVariantHandle variant, mzComStringC& out) = 0;
    virtual mzResult valueText(mzVariantHandle variant, mzComStringC& out) = 0;
    virtual mzResult unused57() { return mzFailed; }
    virtual mzResult unused58() { return mzFailed; }
    virtual mzResult unused59() { return mzFailed; }
    virtual mzResult unused60() { return mzFailed; }
    virtual mzResult unused61() { return mzFailed; }
    virtual mzResult unused62() { return mzFailed; }
    virtual mzResult unused63() { return mzFailed; }
    virtual mzResult unused64() { return mzFailed; }
    virtual mzResult unused65() { return mzFailed; }
    virtual mzResult unused66() { return mzFailed; }
    virtual mzResult unused67() { return mzFailed; }
    virtual mzResult unused68() { return mzFailed; }
    virtual mzResult unused69() { return mzFailed; }
    virtual mzResult unused70() { return mzFailed; }
    virtual mzResult unused71() { return mzFailed; }
    virtual mzResult unused72() { return mzFailed; }
    virtual mzResult unused73() { return mzFailed; }
};

struct mzIVariantArrayService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIVariantArrayService");
    static constexpr const char* getter = "getVariantArrayService";

    virtual mzResult create(mzArrayHandle* out) = 0;
    virtual mzResult duplicate(mzArrayHandle array, mzArrayHandle* out) = 0;
    virtual mzResult releaseHandle(mzArrayHandle* array) = 0;
    virtual mzResult assign(mzArrayHandle array, mzArrayHandle source) = 0;
    virtual mzResult resize(mzArrayHandle array, uint32_t count) = 0;
    virtual mzResult get(mzArrayHandle array, uint32_t index, mzVariantHandle* out) = 0;
    virtual mzResult set(mzArrayHandle array, uint32_t index, mzVariantHandle value) = 0;
    virtual mzResult count(mzArrayHandle array, uint32_t* out) = 0;
    virtual mzResult append(mzArrayHandle array, const mzComVariantC& value) = 0;
    virtual mzResult operation10(mzArrayHandle, void*) { return mzFailed; }
    virtual mzResult unused11() { return mzFailed; }
    virtual mzResult unused12() { return mzFailed; }
    virtual mzResult unused13() { return mzFailed; }
    virtual mzResult slice(mzArrayHandle array, uint32_t start, uint32_t count, mzArrayHandle* out) = 0;
    virtual mzResult clear(mzArrayHandle array) = 0;
    virtual mzResult insert(mzArrayHandle array, uint32_t index, const mzComVariantC& value) = 0;
    virtual mzResult removeAt(mzArrayHandle array, uint32_t index) = 0;
};
