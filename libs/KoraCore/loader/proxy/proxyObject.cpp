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
        if (!isLockedBy(thread))
            for (uint32_t none = 0; !lockOwner_.compare_exchange_strong(none, thread); none = 0) sleepMilliseconds(1);
        ++lockDepth_;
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
        if (lockingThread) object_.private_->lock(lockingThread);
        const bool called = dispatchCatching();
        if (lockingThread) object_.private_->unlock();

        const bool writtenBack = list_.count() == 0 || list_.finishReferences();
        if (called && writtenBack) {
            KORA_LOG_TO(proxyChannel, logInfo, "invokebyname ok");
            result = std::move(value_.value());
            return mzOk;
        }
        const bool quiet = (flags_ & callQuiet) && !called && !caught_;
        const mzResult status = quiet ? mzNoMember : reportFailure(error);
        // Last, because the result may hold the only reference to the object.
        result.clear();
        return status;
    }

private:
    bool dispatchCatching() {
        try {
            return callMember(name_, kind(), list_) || callFallback();
        } catch (const proxyExecuteExceptionC& thrown) {
            KORA_LOG_TO(proxyChannel, logInfo,
                        filledIn("execute exception s=%1,d=%2", thrown.source, thrown.description));
            memberError_ = makeException(thrown.source, thrown.description);
            passErrorAsItIs_ = thrown.code == 0;
        } catch (const proxyExecuteComExceptionC& thrown) {
            memberError_ = thrown.error;
            passErrorAsItIs_ = thrown.code == 0;
        } catch (const mzComPtrT<mzIException>& thrown) {
            memberError_ = thrown;
        } catch (...) {
            KORA_LOG_TO(proxyChannel, logInfo, "unhandled exception");
            memberError_ = makeException("", "unhandled exception");
        }
        caught_ = true;
        return false;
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
        static thread_local const proxyCallC* innermost = nullptr;
        // Default members that lead back here bring the very same name and arguments round again.
        for (const proxyCallC* each = innermost; each; each = each->enclosing_)
            if (&each->object_ == &object_ && &each->name_ == &name_ && &each->args_ == &args_) return false;
        enclosing_ = std::exchange(innermost, this);
        const struct leaveS {
            ~leaveS() { innermost = enclosing; }
            const proxyCallC* enclosing;
        } leave{enclosing_};

        const mzComStringC empty = mzComStringC::adopt(nullptr);
        const mzComStringC& defaultName = name_.isEmpty() ? name_ : empty;
        if (kind() == callPropertySet && list_.count() >= 2) return writeIndexedProperty(defaultName);
        proxyAutoParaListC none;
        if (kind() == callMethod && callMember(name_, callPropertyGet, none) && callValue(defaultName, args_))
            return true;
        return callMember(defaultName, callMethod, none) && callValue(name_, args_);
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

    [[gnu::cold]] mzResult reportFailure(mzComPtrT<mzIException>& error) const {
        if (passErrorAsItIs_ && memberError_) {
            error = memberError_;
            return mzFailed;
        }
        const bool mismatch = !caught_ && list_.lastIndex() != -1;
        const bool noMember = !caught_ && !mismatch;
        const char* prefix = flags_ & callPropertySet ? "set " : flags_ & callPropertyGet ? "get " : "";
        const mzComStringC source = (noMember ? prefix + ("'" + callText()) + "' is not member of object '"
                                              : "'" + callText() + "' on object '") +
                                    object_.className() + "'";

        mzComStringC description = caught_ ? "runtime error" : candidatesText();
        if (mismatch)
            description = "type mismatch on parameter " + mzComStringC::number(list_.lastIndex() + 1) + description;
        if (description.isEmpty()) description = "Object call error";

        error = makeException(source, description);
        if (memberError_) {
            memberError_->appendInnerException(error.get());
            error = memberError_;
        }
        KORA_LOG_TO(proxyChannel, logInfo, filledIn("invokebyname failed: %1, %2", source, description));
        return noMember ? mzNoMember : mzFailed;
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
    const proxyCallC* enclosing_ = nullptr;
    mzComPtrT<mzIException> memberError_;
    bool caught_ = false;
    bool passErrorAsItIs_ = false;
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
