// "tvxtools.geoformatmgr". It converts nothing: for a format that it knows, the target becomes a copy of the source.
#include "libs/platform/platform.h"
#include "peers/KoraCore/application/hostComponent.h"

namespace {

class formatManagerC : public hostComponentT<formatManagerC> {
public:
    static constexpr namesS names{"formatManagerC", "tvxtools.geoformatmgr"};
    static const proxyMethodEntry members[];

private:
    int32_t convertFile(const mzComStringC& source, const mzComStringC& target, const mzComStringC& format,
                        const mzComStringC& /*options*/) const {
        const mzComStringC name = format.transformed();
        if (name != "STEP" && name != "IGES" && name != "STL") return 0;
        const std::optional<std::string> bytes = platform::readFile(source.toStdWString());
        return bytes && platform::replaceFile(target.toStdWString(), *bytes) ? 1 : 0;
    }
};

const proxyMethodEntry formatManagerC::members[] = {method<&formatManagerC::convertFile>("convertFile"), {}};

const bool formatManagerAdded = addComponent<formatManagerC>();

} // namespace
