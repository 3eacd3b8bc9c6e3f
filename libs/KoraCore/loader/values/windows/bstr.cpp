/*
 * Carries text between mzComStringC and the automation type _bstr_t; the string allocated for the
 * way out belongs to the returned object, which frees it.
 */
#include "libs/KoraCore/loader/values/text.h"
#include "libs/platform/automation.h"

mzComStringC::mzComStringC(const _bstr_t& text)
    : mzComStringC(reinterpret_cast<const char16_t*>(static_cast<const wchar_t*>(text))) {}

_bstr_t mzComStringC::toBstr() const {
    const std::u16string text = secondWideForm();
    return {SysAllocStringLen(reinterpret_cast<const wchar_t*>(text.data()), UINT(text.size())), /* copy */ false};
}
