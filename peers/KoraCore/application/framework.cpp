// The application framework and its own application object. Starting raises the four signals of a start-up; handing
// the CAD application back raises the last one.
#include "libs/KoraCore/interfaces/application.h"
#include "libs/KoraCore/loader/calls/exception.h"
#include "peers/KoraCore/application/hostComponent.h"
#include "peers/KoraCore/marshaller.h"
#include "peers/KoraCore/permanent.h"

#include <map>
#include <mutex>

namespace {

constexpr uint32_t handBackFlag = 128;
// The order is the one in which start raises them. Together with endSignal these are the only
// names that connectSignal accepts.
constexpr const char* startSignals[] = {"commandLineInitialized()", "guiInitialized()", "scriptingInitialized()",
                                        "applicationInitialized()"};
constexpr const char* endSignal = "applicationTerminated()";

// Each signal occurs once in an application's life, so raising it uses its connections up.
class signalsC {
public:
    // A signal may have several receivers; the multimap keeps those of one signal in the order of
    // their connection.
    void connect(const mzComStringC& signal, const mzIDispatchC& receiver, const mzComStringC& handler) {
        const std::lock_guard guard(lock_);
        connections_.emplace(signal, connectionS{receiver, handler});
    }

    // Takes out one connection at a time and calls its handler after take has released the lock,
    // so a handler may itself connect or raise without a deadlock. One that it connects to the
    // same signal is still called by this loop. The node taken keeps the receiver referenced
    // during the call.
    void raise(const mzComStringC& signal) {
        while (const auto taken = take(signal)) taken.mapped().receiver.invoke(taken.mapped().handler);
    }

    void disconnectAll() {
        connectionTable released; // after the lock: a receiver's end may call back
        const std::lock_guard guard(lock_);
        released.swap(connections_);
    }

private:
    struct connectionS {
        mzIDispatchC receiver;
        mzComStringC handler;
    };
    using connectionTable = std::multimap<mzComStringC, connectionS>;

    connectionTable::node_type take(const mzComStringC& signal) {
        const std::lock_guard guard(lock_);
        return connections_.extract(signal);
    }

    std::mutex lock_;
    connectionTable connections_;
};

// No other process ever connects, so the count is whatever a test has written.
constinit std::atomic<int32_t> externalConnections{0};

class applicationC : public hostComponentT<applicationC> {
public:
    static constexpr namesS names{"applicationC"};
    static const proxyMethodEntry members[];

private:
    void connectSignal(const mzComStringC& signal, const mzComPtrT<mzIDispatch>& receiver,
                       const mzComStringC& handler) {
        const auto isSignal = [&](const char* known) { return signal == known; };
        // A misspelt name fails here at once; otherwise its handler would wait for a signal that
        // is never raised.
        if (!isSignal(endSignal) && std::none_of(std::begin(startSignals), std::end(startSignals), isSignal))
            proxyThrowExecuteException("no signal " + signal, "connectsignal");
        // The connections belong to the process, not to this object, so the framework reaches them
        // whichever applicationC took them.
        permanent<signalsC>().connect(signal, receiver, handler);
    }

    // Returns as soon as there is nothing left to do.
    void loop() { serveCalls(0); }

    int32_t connectionCount() const { return externalConnections; }
    void setConnectionCount(int32_t count) { externalConnections = count; }
};

const proxyMethodEntry applicationC::members[] = {
    method<&applicationC::connectSignal>("connectsignal"),
    method<&applicationC::loop>("ServiceLoop"),
    method<&applicationC::loop>("EventLoop"),
    property<&applicationC::connectionCount>("externalConnectionCount"),
    propertyWrite<&applicationC::setConnectionCount>("externalConnectionCount"),
    {},
};

// Writes the journal line before it looks for a fault, so a call that is made to fail shows as
// well. Any result but mzOk makes the callers return before they do their work.
mzResult asked(const char* operation, const auto&... args) {
    journalCall(operation, mzComVariantArrayC::of(args...));
    return playedFault("framework", std::string_view(operation));
}

class frameworkC final : public permanentObjectT<mzIComAppFramework, mzIComServiceFramework, mzIComAppMessageIface,
                                                 mzIComAppMessageIfaceExt> {
public:
    mzResult info(const mzComStringC& name, const mzComStringC& text, const mzComStringC& productPrefix,
                  const mzComStringC& interfaceFolder, const mzComStringC& configName) override {
        return asked("info", name, text, productPrefix, interfaceFolder, configName);
    }

    // There is one CAD application at a time.
    mzResult setApplication(const mzComPtrT<mzIDispatch>& application, uint32_t flags) override {
        // On a fault no signal is raised and the connections stay.
        if (const mzResult fault = asked("setApplication", application, int32_t(flags))) return fault;
        // Must come before the disconnecting, which would leave the signal without receivers.
        // Flags of 128 or 129 raise it, 0 or 1 do not.
        if (flags & handBackFlag) permanent<signalsC>().raise(endSignal);
        // Happens for a new application too, so that it does not inherit connections. Receivers
        // therefore have to connect after this call and before start.
        permanent<signalsC>().disconnectAll();
        return mzOk;
    }

    mzResult applicationDispatch(mzComPtrT<mzIDispatch>& out) override {
        if (const mzResult fault = asked("applicationDispatch")) return fault;
        // Each caller gets a new object, but all of them share the signals and the connection
        // count.
        out = new applicationC;
        return mzOk;
    }

    mzResult start(uint32_t flags) override {
        if (const mzResult fault = asked("start", int32_t(flags))) return fault;
        // Receivers of one signal are all served before the next signal. A second start reaches
        // only what was connected since.
        for (const char* signal : startSignals) permanent<signalsC>().raise(signal);
        return mzOk;
    }

    mzResult setParentWindow(int64_t window) override {
        // Journalled as text because a 64-bit value such as 5000000000 does not fit the int32_t
        // used for flags.
        return asked("setParentWindow", std::to_string(window).c_str());
    }
    mzResult quit() override { return asked("quit"); }
    mzResult text(const mzComStringC& message) override { return asked("text", message); }

    // Shows the outermost error of the chain.
    mzResult exception(const mzComPtrT<mzIException>& error, const mzComStringC& additionalText) override {
        // Without an error there is nothing to show: the call fails with no journal line and no
        // look for a played fault.
        if (!error) return mzFailed;
        mzComStringC source, description;
        error->getSource(source);
        error->getDescription(description);
        return asked("exception", source + ": " + description + additionalText);
    }
};

// Each request gets the same permanent object. The cast picks one of its several interfaces as the
// pointer to hand out.
const bool added =
    addAppFramework([] { return mzComPtrC(static_cast<mzIComAppFramework*>(&permanent<frameworkC>())); });
// Connections and the count outlive the objects that set them, so a reset has to clear both.
const bool resets = addResetHandler([] {
    permanent<signalsC>().disconnectAll();
    externalConnections = 0;
});

} // namespace
