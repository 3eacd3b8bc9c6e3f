#include "libs/KoraCore/loader/proxy/proxyObject.h"

#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/loader/calls/exception.h"
#include "libs/KoraCore/loader/engine/engine.h"
#include "libs/KoraCore/loader/proxy/memberMap.h"
#include "libs/KoraCore/loader/proxy/tearOff.h"
#include "libs/KoraCore/loader/values/log.h"

namespace {

constinit logChannelS proxyChannel{.name = "talvero.libs.KoraCore.mzcom.proxyobj"};
const logChannelOwnerS proxyChannelOwner{proxyChannel};

[[gnu::cold]] mzComStringC filledIn(mzComStringC format, const mzComStringC& first, const mzComStringC& second) {
    const mzComStringC head = format.takeToken("%1");
    return head + first + format.replace("%2", second);
}

// Lasts while a call is passed on to another object. Default members that lead round in a ring would do that for ever,
// whatever objects, modules and threads lie on the way: so detours that nest too deeply are taken for a ring.
class detourC {
public:
    detourC() {
        if (++depth_ > deepest) ++rings_;
    }
    detourC(const detourC&) = delete;
    ~detourC() { --depth_; }

    // In this detour, or in one that it has led to.
    bool metRing() const { return rings_ != ringsBefore_; }

private:
    static constexpr uint32_t deepest = 200;
    static inline constinit thread_local uint32_t depth_ = 0, rings_ = 0;

    const uint32_t ringsBefore_ = rings_;
};

} // namespace

class proxyObjectCPrivate : public PPrivateData<proxyObjectC> {
public:
    using PPrivateData::PPrivateData;

    // Not in the constructor, where the object's class is not yet known.
    const memberMapC& members() {
        if (!members_.load(std::memory_order_acquire)) [[unlikely]] {
            lock(getCurrentThreadId());
            if (!sharedMembers_) sharedMembers_ = memberMapC::of(owner.getClassInfo());
            members_ = sharedMembers_.get();
            unlock();
        }
        return *members_.load(std::memory_order_relaxed);
    }

    void lock(uint32_t thread) {
        if (isLockedBy(thread)) {
            ++lockDepth_;
            return;
        }
        // The lock is taken over from a thread that has ended with it: Windows runs no destructors on that way out.
        for (uint32_t holder = 0; !lockOwner_.compare_exchange_strong(holder, thread);) {
            if (!mzThreadIdC(holder).isThreadAlive()) continue;
            sleepMilliseconds(1);
            holder = 0;
        }
        lockDepth_ = 1;
    }
    void unlock() {
        if (--lockDepth_ == 0) lockOwner_.store(0, std::memory_order_release);
    }
    bool isLockedBy(uint32_t thread) const { return lockOwner_.load(std::memory_order_relaxed) == thread; }

    std::atomic<uint64_t> creatorThreadId = getCurrentThreadId();
    bool boundToCreator = true;
    bool freeThreaded = false;
    mzComPtrC outer;

private:
    std::atomic<const memberMapC*> members_{nullptr};
    std::shared_ptr<const memberMapC> sharedMembers_;
    std::atomic<uint32_t> lockOwner_{0};
    uint32_t lockDepth_ = 0;
};

// One call of invokeByName on the thread that runs it.
class proxyCallC {
public:
    proxyCallC(proxyObjectC& object, const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args)
        : object_(object), name_(name), flags_(flags), args_(args), list_(args) {}

    // `lockingThread` is 0 for a call without the call lock.
    mzResult run(uint32_t lockingThread, mzComVariantC& result, mzComPtrT<mzIException>& error) {
        outcomeE outcome = dispatch(lockingThread);
        const bool writtenBack = list_.count() == 0 || list_.finishReferences();
        if (outcome == outcomeE::done && !writtenBack) outcome = outcomeE::notWrittenBack;

        // The result is set last, because it may hold the only reference to the object.
        if (outcome == outcomeE::done) {
            KORA_LOG_TO(proxyChannel, logInfo, "invokebyname ok");
            result = value_.value().handle() ? std::move(value_.value()) : mzComVariantC();
            return mzOk;
        }
        const mzResult status = reportFailure(outcome, error);
        result.clear();
        return status;
    }

private:
    enum class outcomeE {
        done,
        noMember,       // none of that name and kind takes that many arguments
        mismatch,       // none takes the argument at the list's last index
        notWrittenBack, // the member has run, but the variable at the list's last index refuses its value
        failed,         // the member has thrown; the call is added to its error
        failedAsItIs,   // the same, but the caller gets its error alone
    };

    class callLockC {
    public:
        callLockC(proxyObjectCPrivate& object, uint32_t thread) : locked_(thread ? &object : nullptr) {
            if (locked_) locked_->lock(thread);
        }
        callLockC(const callLockC&) = delete;
        ~callLockC() {
            if (locked_) locked_->unlock();
        }

    private:
        proxyObjectCPrivate* const locked_;
    };

    outcomeE dispatch(uint32_t lockingThread) {
        const callLockC lock(*object_.private_, lockingThread);
        try {
            if (callMember(name_, kind(), list_) || callFallback()) return outcomeE::done;
            return list_.lastIndex() == -1 ? outcomeE::noMember : outcomeE::mismatch;
        } catch (const proxyExecuteExceptionC& thrown) {
            KORA_LOG_TO(proxyChannel, logInfo,
                        filledIn("execute exception s=%1,d=%2", thrown.source, thrown.description));
            return failWith(makeException(thrown.source, thrown.description), thrown.code);
        } catch (const proxyExecuteComExceptionC& thrown) {
            return failWith(thrown.error, thrown.code);
        } catch (const mzComPtrT<mzIException>& thrown) {
            return failWith(thrown);
        } catch (...) {
            platform::rethrowThreadExit();
            if (const auto message = platform::caughtComErrorMessage())
                return failWith(makeException("_com_error", "additional info '" + mzComStringC(*message) + "'"));
            KORA_LOG_TO(proxyChannel, logInfo, "unhandled exception");
            return failWith(makeException("", "unhandled exception"));
        }
    }

    outcomeE failWith(const mzComPtrT<mzIException>& error, uint32_t code = 1) {
        memberError_ = error;
        return code == 0 && error ? outcomeE::failedAsItIs : outcomeE::failed;
    }

    // Any overload that takes the arguments as they are wins over one that has to convert them.
    bool callMember(const mzComStringC& name, uint32_t kind, proxyAutoParaListC& list) {
        const std::span<const classMemberS> candidates = object_.private_->members().find(name);
        for (const bool converting : {false, true}) {
            for (const auto& [declaringClass, entry] : candidates) {
                if (!(entry->kind & kind)) continue;
                if (entry->argumentCount != anyArgumentCount && entry->argumentCount != uint32_t(list.count()))
                    continue;
                try {
                    const proxyTypeRefS* signature = nullptr;
                    entry->adapter(declaringClass->cast(&object_), &list, &value_, &signature, converting);
                    return true;
                } catch (const proxyAutoTypeCastExceptionC&) {
                    list.dropReferences();
                }
            }
        }
        return false;
    }

    // No member fits: an object that this one hands out may take the call.
    [[gnu::cold]] bool callFallback() {
        const detourC detour;
        if (detour.metRing()) return false;

        const mzComStringC empty = mzComStringC::adopt(nullptr);
        const mzComStringC& defaultName = name_.isEmpty() ? name_ : empty;
        if (kind() == callPropertySet && list_.count() >= 2) return writeIndexedProperty(defaultName);
        proxyAutoParaListC none;
        if (kind() == callMethod && callMember(name_, callPropertyGet, none) && callValue(defaultName, args_))
            return true;
        // Not after a ring, where a second try at every level would double the work with each.
        return !detour.metRing() && callMember(defaultName, callMethod, none) && callValue(name_, args_);
    }

    // `name(index) = value` writes the default property of what `name(index)` gives.
    bool writeIndexedProperty(const mzComStringC& defaultName) {
        mzComPtrT<mzIException> dropped;
        return object_.invokeByName(name_, callMethod, args_.slice(0, 1), value_.value(), dropped) == mzOk &&
               callValue(defaultName, args_.slice(1, args_.count() - 1));
    }

    // Passes the call on to the object that the last step gave, if it gave one.
    bool callValue(const mzComStringC& name, const mzComVariantArrayC& args) {
        const mzIDispatchC target = value_.value().toIDispatchC();
        value_.value().clear();
        mzComPtrT<mzIException> dropped;
        return target && target.object()->invokeByName(name, kind(), args, value_.value(), dropped) == mzOk;
    }

    [[gnu::cold]] mzResult reportFailure(outcomeE outcome, mzComPtrT<mzIException>& error) const {
        const bool noMember = outcome == outcomeE::noMember;
        if ((flags_ & callQuiet) && (noMember || outcome == outcomeE::mismatch)) return mzNoMember;
        if (outcome == outcomeE::failedAsItIs) {
            error = memberError_;
            return mzFailed;
        }
        const char* prefix = flags_ & callPropertySet ? "set " : flags_ & callPropertyGet ? "get " : "";
        const mzComStringC source = (noMember ? prefix + ("'" + callText()) + "' is not member of object '"
                                              : "'" + callText() + "' on object '") +
                                    object_.className() + "'";
        const mzComStringC description = descriptionOf(outcome);

        error = makeException(source, description);
        if (memberError_) {
            memberError_->appendInnerException(error.get());
            error = memberError_;
        }
        KORA_LOG_TO(proxyChannel, logInfo, filledIn("invokebyname failed: %1, %2", source, description));
        return noMember ? mzNoMember : mzFailed;
    }

    mzComStringC descriptionOf(outcomeE outcome) const {
        if (outcome == outcomeE::failed) return "runtime error";
        const mzComStringC candidates = candidatesText();
        if (outcome == outcomeE::noMember) return candidates.isEmpty() ? "Object call error" : candidates;
        return "type mismatch on parameter " + mzComStringC::number(list_.lastIndex() + 1) + candidates;
    }

    mzComStringC callText() const {
        const auto orElse = [](const mzComStringC& text, const char* instead) {
            return text.isEmpty() ? instead : text;
        };
        const bool secret = object_.getClassInfo().flags & classSecretArguments;
        mzComStringC text = callName();
        for (uint32_t i = 0; i < args_.count(); ++i) {
            const mzComVariantC argument = args_[i];
            text += (i == 0 ? "(" : ",") + orElse(argument.typeName(), "unknown") + "=" +
                    (secret ? "***" : orElse(argument.valueText(), "empty"));
        }
        return args_.count() > 0 ? text + ")" : text;
    }

    mzComStringC candidatesText() const {
        mzComStringC text;
        for (auto* record = &object_.getClassInfo(); record; record = record->bases ? record->bases[0] : nullptr)
            for (const proxyMethodEntry* entry = record->methods; entry->name; ++entry)
                if (name_.compare(entry->name, ignoreCase) == 0)
                    text += (text.isEmpty() ? "\ncandidates are:\n" : "\n") + signatureText(*entry);
        return text;
    }

    mzComStringC signatureText(const proxyMethodEntry& entry) const {
        const proxyTypeRefS* types = nullptr;
        entry.adapter(nullptr, nullptr, nullptr, &types, false);
        const char* verb = entry.kind == callMethod        ? "call "
                           : entry.kind == callPropertyGet ? "get "
                           : entry.kind == callPropertySet ? "set "
                                                           : "";
        mzComStringC text = verb + typeNameOf(types[0]) + " " + callName() + "(";
        for (size_t i = 1; types[i].type; ++i) text += (i == 1 ? "" : ",") + typeNameOf(types[i]);
        return text + ")";
    }

    mzComStringC callName() const { return name_.isEmpty() ? "defcall" : name_; }
    uint32_t kind() const { return flags_ & callKindMask; }

    proxyObjectC& object_;
    const mzComStringC& name_;
    const uint32_t flags_;
    const mzComVariantArrayC& args_;
    proxyAutoParaListC list_;
    proxyAutoTypeCastC value_;
    mzComPtrT<mzIException> memberError_;
};

mzResult proxyObjectC::invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                                    mzComVariantC& result, mzComPtrT<mzIException>& error) {
    const auto described = [&](const char* format) {
        return filledIn(format, name, mzComStringC::number(int32_t(flags)));
    };
    KORA_LOG_TO(proxyChannel, logInfo, described("called invokebyname with name=%1,flags=%2"));

    const uint32_t thread = getCurrentThreadId();
    const bool foreign = private_->boundToCreator && thread != creatorThreadId();
    if (foreign && !hasMember(name, (flags & callKindMask) | memberAnyThread)) {
        KORA_LOG_TO(proxyChannel, logInfo, "object is not thread safe -> starting thread marshalling");
        mzComPtrT<mzISystemMarshallerV5> marshaller;
        if (createInstance(mzISystemMarshaller::iid, mzISystemMarshallerV5::iid, marshaller) != mzOk) return mzFailed;
        if (hasMember(name, (flags & callKindMask) | memberAsync)) flags |= callAsync;
        return marshaller->call(creatorThreadId(), this, name, flags, args, result, error);
    }

    KORA_LOG_TO(proxyChannel, logTrace, described("called invokebyname in correct thread=%1,flags=%2"));
    return proxyCallC(*this, name, flags, args).run(foreign || isFreeThreaded() ? 0 : thread, result, error);
}

proxyObjectC::proxyObjectC() : private_(new proxyObjectCPrivate(*this)) {}
proxyObjectC::proxyObjectC(const mzComPtrC& outer) : proxyObjectC() { setOuterObject(outer); }
proxyObjectC::~proxyObjectC() = default;

mzResult proxyObjectC::queryInterface(const mzIIDS& wanted, mzComPtrC& out) {
    if (answerAs<mzIDispatch>(this, wanted, out)) return mzOk;
    if (!private_->outer && answerAs<mzIUnknown>(this, wanted, out)) return mzOk;
    if (answerWithFrameworkTearOff(*this, wanted, out)) return out ? mzOk : mzFailed;
    return private_->outer ? private_->outer->queryInterface(wanted, out) : mzFailed;
}

uint32_t proxyObjectC::addRef() {
    if (private_->outer) private_->outer->addRef();
    return increment();
}

uint32_t proxyObjectC::release() {
    if (private_->outer) private_->outer->release();
    const uint32_t count = decrement();
    if (count == 0) delete this;
    return count;
}

uint64_t proxyObjectC::getCreatorThreadId() {
    return private_->boundToCreator && !private_->members().hasFreeThreadedMember() ? creatorThreadId() : 0;
}

void* proxyObjectC::castToClass(const mzComStringC& className) {
    return proxyCastToClass(className, getClassInfo(), this);
}

mzResult proxyObjectC::addRemoteConnection(const mzIIDS& channel) {
    KORA_LOG_TO(proxyChannel, logInfo, filledIn("called on %1 for channel %2", className(), iidToString(channel)));
    return mzOk;
}

mzResult proxyObjectC::releaseRemoteConnection(const mzIIDS& channel, mzIComExternalConnectionReleaseStateE) {
    KORA_LOG_TO(proxyChannel, logInfo, filledIn("called on %1 for channel %2", className(), iidToString(channel)));
    return mzOk;
}

const proxyClassDescriptor& proxyObjectC::staticClassInfo() {
    static constexpr proxyMethodEntry members[] = {{}};
    static constexpr proxyClassDescriptor record{
        "proxyObjectC", [](proxyObjectC* object) -> void* { return object; }, nullptr, members, nullptr, 2, nullptr};
    return record;
}

bool proxyObjectC::hasMember(const mzComStringC& name, uint32_t kind) {
    const std::span<const classMemberS> members = private_->members().find(name);
    return std::any_of(members.begin(), members.end(),
                       [&](const classMemberS& member) { return (member.entry->kind & kind) == kind; });
}

void proxyObjectC::setOuterObject(const mzComPtrC& outer) { private_->outer = outer; }
mzIUnknown* proxyObjectC::getDispatchObject() { return private_->outer ? private_->outer.get() : this; }

void proxyObjectC::setFreeThreaded() {
    private_->boundToCreator = false;
    private_->freeThreaded = true;
}

void proxyObjectC::setSerialized() {
    private_->boundToCreator = false;
    private_->freeThreaded = false;
}

bool proxyObjectC::isFreeThreaded() const { return private_->freeThreaded; }
uint64_t proxyObjectC::creatorThreadId() const { return private_->creatorThreadId; }
void proxyObjectC::setCreatorThreadId(uint64_t threadId) { private_->creatorThreadId = threadId; }

void proxyObjectC::lockCalls() {
    if (!isFreeThreaded()) private_->lock(getCurrentThreadId());
}

void proxyObjectC::unlockCalls() {
    if (private_->isLockedBy(getCurrentThreadId())) private_->unlock();
}

void* proxyCastToClass(const mzComStringC& className, const proxyClassDescriptor& record, proxyObjectC* object) {
    if (className == record.name) return record.cast(object);
    for (auto base = record.bases; base && *base; ++base)
        if (void* found = proxyCastToClass(className, **base, object)) return found;
    return nullptr;
}

mzResult mzComVariantC::setObject(proxyObjectC* object) {
    return setObject(object ? object->getDispatchObject() : nullptr);
}

mzIDispatchC::mzIDispatchC(proxyObjectC* object) : object_(queryAs<mzIDispatch>(object)) {}
