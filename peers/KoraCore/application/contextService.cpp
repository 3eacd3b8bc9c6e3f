// "iface.contextservice". Nothing in this host depends on a context, so a context only shows in the journal.
#include "peers/KoraCore/application/hostComponent.h"

namespace {

struct contextS : hostComponentT<contextS> {
    static constexpr namesS names{"contextS"};
    static const proxyMethodEntry members[];
};

const proxyMethodEntry contextS::members[] = {
    method<&contextS::noted<mzComStringC, mzComVariantC>>("AddVariable"),
    method<&contextS::noted<>>("activate"),
    method<&contextS::noted<>>("Deactivate"),
    {},
};

struct contextServiceS : hostComponentT<contextServiceS> {
    static constexpr namesS names{"contextServiceS"};
    static const proxyMethodEntry members[];
};

const proxyMethodEntry contextServiceS::members[] = {
    method<&contextServiceS::newObject<contextS>>("CreateContext"),
    {},
};

const bool added = addHostService<contextServiceS>("iface.contextservice");

} // namespace
