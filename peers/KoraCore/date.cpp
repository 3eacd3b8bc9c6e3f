// The date object that scripts hand to the Teamcenter interface, as far as that reads one: a script sets its ISO text,
// which is taken as it is. The class name is the stand-in's own.
#include "peers/KoraCore/components.h"

namespace {

class dateC : public componentT<dateC> {
public:
    static constexpr namesS names{"dateC", "korahost.date"};
    static const proxyMethodEntry members[];

private:
    mzComStringC isoText() const { return isoText_; }
    void setIsoText(const mzComStringC& text) { isoText_ = text; }

    mzComStringC format(mzComStringC pattern) const {
        const mzComStringC layout = "yyyy-MM-ddThh:mm:ss";
        for (const mzComStringC part : {"yyyy", "MM", "dd", "hh", "mm", "ss"})
            pattern.replace(part, isoText_.mid(uint32_t(layout.find(part)), part.length()));
        return pattern;
    }

    mzComStringC isoText_;
};

const proxyMethodEntry dateC::members[] = {
    property<&dateC::isoText>("AsIsoString"),
    propertyWrite<&dateC::setIsoText>("AsIsoString"),
    method<&dateC::format>("format"),
    {},
};

const bool dateAdded = addComponent<dateC>();

} // namespace
