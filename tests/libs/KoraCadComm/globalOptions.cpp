/*
 * Checks how options are opened and read, and what remains when the host fails. getGlobalOptions()
 * opens the configuration in a local context, and each read through the result makes another. The
 * expected calls are therefore wrapped by inContext(), and faults in the context service count
 * twice.
 */
#include "libs/KoraCadComm/globalOptions.h"

#include "tests/libs/KoraCadComm/host.h"

using globalOptions = cadCommTestC;

namespace {

lines texts(const mzComVariantArrayC& list) {
    lines all;
    for (uint32_t i = 0; i < list.count(); ++i) all.push_back(variantToString(list[i]).toStdString());
    return all;
}

} // namespace

// An empty name leads to Open(), a given one to OpenWithConfigName().
TEST_F(globalOptions, areReadForTheProductOrForOneApplication) {
    const globalOptionsC product = getGlobalOptions("");
    EXPECT_EQ(hostCalls(), inContext({"GetConfig()", "Open()"}));
    const globalOptionsC demo = getGlobalOptions("DemoCAD");
    EXPECT_EQ(hostCalls(), inContext({"GetConfig()", "OpenWithConfigName(DemoCAD)"}));

    // The default is a number, so it cannot be mistaken for one of the host's texts.
    EXPECT_EQ(product.getOption("export", "format", 5), "STEP");
    EXPECT_EQ(demo.getOption("export", "format", 5), "JT");
    EXPECT_EQ(demo.getOption("export", "units", 5), "mm");
    EXPECT_EQ(demo.getOption("export", "colour", 5), 5);
    EXPECT_THAT(texts(demo.getOptionArray("export", "formats")), ElementsAre("STEP", "JT", "PDF"));
    EXPECT_THAT(texts(demo.getOptionArray("export", "colours")), IsEmpty());
    // The host answers these with an object whose default member is the list.
    EXPECT_THAT(texts(demo.getOptionKeys("export", "f")), ElementsAre("flatten", "format", "formats"));
    EXPECT_EQ(complaints(), complaintsS{});
}

TEST_F(globalOptions, eachReadHasAContextOfItsOwnAlsoWhenItFails) {
    ASSERT_TRUE(bind());
    const globalOptionsC options = getGlobalOptions("");
    // Drops the calls that opened the options, so that only those of the read are compared.
    takeJournal();
    options.getOptionKeys("a", "b");
    EXPECT_EQ(hostCalls(), inContext({"GetGlobalOptionKeys(a, b)"}, "object"));

    play("call GetGlobalOption");
    EXPECT_EQ(options.getOption("export", "format", 5), 5);
    // The exception is shown while the context is still active, and Deactivate() follows even so.
    EXPECT_EQ(hostCalls(),
              inContext({"GetGlobalOption(export, format)", "exception(" + played("GetGlobalOption") + ")"}, "object"));
}

TEST_F(globalOptions, aSingleValueIsNoList) {
    // The host now answers with something that is not a list, which reads as an empty one without
    // a complaint.
    play("result GetGlobalOptionKeys");
    EXPECT_EQ(getGlobalOptions("").getOptionKeys("export", "").count(), 0u);
    EXPECT_EQ(complaints(), complaintsS{});
}

TEST_F(globalOptions, failuresAreShownAndPassedOver) {
    const std::string noContexts = "failed to retrieve iface.contextservice";
    const std::string noContext = played("CreateContext");
    // `value` tells whether the read still worked: without a configuration the default comes back,
    // but without a context the option is read all the same. Opening and reading make one context
    // each, so context complaints come in pairs. A missing context service gives 2 x 2 null calls
    // and 2 log lines, a failed CreateContext 2 x (1 fault + 3 null calls).
    const struct {
        const char* fault;
        const char* value;
        complaintsS complaints;
    } cases[] = {
        {"lookup iface.configservice", "default", {{nullCall}, {"failed to retrieve iface.configservice"}}},
        {"call GetConfig", "default", {{played("GetConfig"), nullCall, nullCall}, {}}},
        {"result GetConfig", "default", {{unconverted("GetConfig"), nullCall, nullCall}, {}}},
        {"call Open", "default", {{played("Open")}, {}}},
        {"lookup iface.contextservice", "STEP", {lines(4, nullCall), lines(2, noContexts)}},
        {"call CreateContext",
         "STEP",
         {{noContext, nullCall, nullCall, nullCall, noContext, nullCall, nullCall, nullCall}, {}}},
        {"call activate", "STEP", {lines(2, played("activate")), {}}},
    };
    for (const auto& each : cases) {
        begin();
        play(each.fault);
        EXPECT_EQ(getGlobalOptions("").getOption("export", "format", "default"), each.value) << each.fault;
        EXPECT_EQ(complaints(), each.complaints) << each.fault;
    }
}
