#include "ifaces/teamcenter/libs/api/tcText.h"

#include "ifaces/teamcenter/libs/api/settings.h"
#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCore/loader/proxy/proxyArguments.h"
#include "libs/KoraCore/loader/values/log.h"

namespace {

constinit mzRecursiveMutexC sharedTextLock;

// Never destroyed: a script may release its last object after the module's statics are gone.
template<class Text>
Text& shared() {
    static Text& text = *new Text;
    return text;
}

// Eight bits wide, as every conversion wants it.
std::string& encodingName() { return shared<std::string>(); }
mzComStringC& lastErrorText() { return shared<mzComStringC>(); }

std::string currentEncoding() {
    const mzMutexLockGuardC guard(sharedTextLock);
    return encodingName();
}

// The text is not quoted: it may be a password. Operations that answer false leave the reason to the last error text.
[[noreturn]] void refuseText(const char* done, const char* source) {
    const mzComStringC reason =
        messageOf("A text cannot be ", done, " in the Teamcenter encoding <", getTcStringEncoding(), "> !");
    setTcLastErrorText(reason);
    proxyThrowExecuteException(reason, source);
}

} // namespace

mzComStringC getTcStringEncoding() { return currentEncoding().c_str(); }

void setTcStringEncoding(const mzComStringC& name) {
    KORA_LOG(logTrace, "Setting encoding to: " + name);
    const mzMutexLockGuardC guard(sharedTextLock);
    encodingName() = name.toLocalStdString();
}

mzComStringC resolveEncodingAlias(const mzComStringC& name) {
    for (mzComStringC aliases = readDllSetting("encoding_aliases", ""); !aliases.isEmpty();) {
        mzComStringC entry = aliases.takeToken(";");
        if (entry.takeToken(",").compare(name, ignoreCase) != 0) continue;
        if (mzComStringC local = entry.takeToken(","); !local.isEmpty()) return local;
    }
    return name;
}

std::string comToTcString(const mzComStringC& text) {
    bool ok = false;
    std::string bytes = text.toEncodedStdString(currentEncoding().c_str(), &ok);
    // What follows a NUL would never come back.
    if (!ok || bytes.find('\0') != bytes.npos) refuseText("written", "comToTcString");
    return bytes;
}

mzComStringC tcToComString(const std::string& bytes) {
    bool ok = false;
    mzComStringC text = mzComStringC::fromEncoding(currentEncoding().c_str(), bytes.c_str(), -1, &ok);
    if (!ok) refuseText("read", "tcToComString");
    return text;
}

mzComStringC textOf(const mzComVariantC& value) {
    mzComStringC text = mzComStringC::adopt(nullptr);
    if (value.toString(text) != mzOk) value.defaultValue().toString(text);
    return text;
}

mzComStringC messagePiece(const std::string& bytes) {
    bool ok = false;
    mzComStringC text = mzComStringC::fromEncoding(currentEncoding().c_str(), bytes.c_str(), -1, &ok);
    if (ok) return text;
    std::u16string latin;
    for (const char byte : bytes) latin += uint8_t(byte);
    return mzComStringC(latin);
}

mzComStringC maskText(const mzComStringC& text) { return mzComStringC(std::u16string(text.length(), u'*')); }

mzComStringC getTcLastErrorText() {
    const mzMutexLockGuardC guard(sharedTextLock);
    return lastErrorText();
}

mzComStringC setTcLastErrorText(const mzComStringC& text) {
    const mzMutexLockGuardC guard(sharedTextLock);
    return std::exchange(lastErrorText(), text);
}
