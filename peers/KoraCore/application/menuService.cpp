// "iface.menuservice": the product's menu from menu.cfg and translated texts from translations.cfg, both in the setup
// folder. The two files say how they are laid out.
#include "libs/KoraCore/loader/values/keyText.h"
#include "peers/KoraCore/application/hostComponent.h"
#include "peers/KoraCore/application/settingsFile.h"

#include <memory>

namespace {

using menuFile = std::shared_ptr<const settingsFileC>;

// One section of the menu's file, whose keys are the values of members.
class menuSectionC : public hostComponentC {
public:
    menuSectionC(menuFile file, const mzComStringC& section) : file_(std::move(file)), section_(section) {}

protected:
    mzComStringC value(const mzComStringC& section, const mzComStringC& key) const {
        if (!file_) proxyThrowExecuteException("the menu is not open", className());
        return file_->find(section, key).value_or(mzComStringC());
    }
    template<keyS Key>
    mzComStringC text() const {
        return value(section_, keyText<Key>());
    }

    menuFile file_;
    mzComStringC section_;
};

class menuItemC : public proxyClassT<menuItemC, menuSectionC> {
public:
    static constexpr namesS names{"menuItemC"};
    static const proxyMethodEntry members[];

    using proxyClassT::proxyClassT;

private:
    template<keyS Key>
    static constexpr proxyMethodEntry textProperty() {
        return property<&menuItemC::text<Key>>(Key.text);
    }

    bool isSeparator() const { return text<"Separator">() == "1"; }
    int32_t key() const { return section_.toInt(); }
};

const proxyMethodEntry menuItemC::members[] = {
    textProperty<"DisplayText">(),
    textProperty<"DisplayShortText">(),
    textProperty<"HelpText">(),
    textProperty<"SmallIcon">(),
    textProperty<"LargeIcon">(),
    textProperty<"ExtraLargeIcon">(),
    textProperty<"Parent">(),
    textProperty<"Callback">(),
    property<&menuItemC::isSeparator>("Separator"),
    property<&menuItemC::key>("Key"),
    {},
};

// Counts from 0.
class menuListC : public hostComponentT<menuListC> {
public:
    static constexpr namesS names{"menuListC"};
    static const proxyMethodEntry members[];

    menuListC(menuFile file, std::vector<mzComStringC> keys) : file_(std::move(file)), keys_(std::move(keys)) {}

private:
    int32_t count() const { return int32_t(keys_.size()); }

    mzIDispatchC item(int32_t index) const {
        if (index < 0 || index >= count()) proxyThrowExecuteException("index out of range", "Item");
        return new menuItemC(file_, keys_[size_t(index)]);
    }

    menuFile file_;
    std::vector<mzComStringC> keys_;
};

const proxyMethodEntry menuListC::members[] = {
    method<&menuListC::count>("Count"), method<&menuListC::item>("Item"), {}};

class menuC : public proxyClassT<menuC, menuSectionC> {
public:
    static constexpr namesS names{"menuC"};
    static const proxyMethodEntry members[];

    menuC() : proxyClassT(nullptr, "menu") {}

private:
    int32_t open() {
        file_ = std::make_shared<const settingsFileC>(loadSetupFile(u"menu.cfg"));
        return 1;
    }

    mzIDispatchC listFor(const mzComStringC& environment) const { return new menuListC(file_, keysOf(environment)); }

    void execute(int32_t key) const {
        if (value(mzComStringC::number(key), "Callback").isEmpty())
            proxyThrowExecuteException("no command " + mzComStringC::number(key), "ExecuteMenu");
    }

    bool isOfferedIn(int32_t key, const mzComStringC& environment) const {
        const std::vector<mzComStringC> keys = keysOf(environment);
        return std::find(keys.begin(), keys.end(), mzComStringC::number(key)) != keys.end();
    }

    std::vector<mzComStringC> keysOf(const mzComStringC& environment) const {
        return splitList(value("environments", environment));
    }
};

const proxyMethodEntry menuC::members[] = {
    method<&menuC::open>("Open"),
    method<&menuC::text<"MenuName">>("GetMenuName"),
    method<&menuC::text<"ToolbarName">>("GetToolbarName"),
    method<&menuC::text<"MenuSmallIcon">>("GetMenuSmallIcon"),
    method<&menuC::text<"MenuLargeIcon">>("GetMenuLargeIcon"),
    method<&menuC::text<"MenuExtraLargeIcon">>("GetMenuExtraLargeIcon"),
    method<&menuC::text<"ToolbarSmallIcon">>("GetToolbarSmallIcon"),
    method<&menuC::text<"ToolbarLargeIcon">>("GetToolbarLargeIcon"),
    method<&menuC::text<"ToolbarExtraLargeIcon">>("GetToolbarExtraLargeIcon"),
    method<&menuC::listFor>("GetMenuListForEnvironment"),
    method<&menuC::execute>("ExecuteMenu"),
    method<&menuC::isOfferedIn>("TestMenu"),
    {},
};

class menuServiceC : public hostComponentT<menuServiceC> {
public:
    static constexpr namesS names{"menuServiceC"};
    static const proxyMethodEntry members[];

private:
    mzComStringC translate(const mzComStringC& text, const mzComStringC& context) const {
        const settingsFileC file = loadSetupFile(u"translations.cfg");
        return file.find(context, text).value_or(file.find("*", text).value_or(text));
    }
};

const proxyMethodEntry menuServiceC::members[] = {
    method<&menuServiceC::newObject<menuC>>("GetMenu"),
    method<&menuServiceC::translate>("TranslateResourceText"),
    {},
};

const bool added = addHostService<menuServiceC>("iface.menuservice");

} // namespace
