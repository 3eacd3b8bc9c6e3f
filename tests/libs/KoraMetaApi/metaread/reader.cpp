/*
 * Runs small command programs through a metaReaderC and checks what is executed, thrown and
 * logged. The fixture is itself the reader: it parses a program and passes its notes as the data
 * pointer, which commands cast back and append to. Location changes go into the same vector, so
 * their order relative to the commands can be compared.
 */
#include "libs/KoraMetaApi/metaread/reader.h"

#include "model/core/view.h"
#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

using lines = std::vector<std::string>;

// Notes its label and its first operand in the lines behind `data`.
struct noteS : metaReaderCommandC {
    noteS(const char* name, std::string label, int* ended = nullptr)
        : metaReaderCommandC(name), label(std::move(label)), ended(ended) {}
    ~noteS() override {
        if (ended) ++*ended;
    }
    void execute(metaReaderC*, metaTreePtrT firstChild, void* data) override {
        // The cast is unchecked, so data must point to a lines vector. Without operands the text
        // is empty and the label stands alone.
        static_cast<lines*>(data)->push_back(label + firstChild.treeText().toStdString());
    }

    std::string label;
    int* ended;
};

// Hands its operands back to the reader with the same data, so nested commands write to the same
// notes.
struct blockS : metaReaderCommandC {
    blockS() : metaReaderCommandC("BLOCK") {}
    void execute(metaReaderC* reader, metaTreePtrT firstChild, void* data) override { reader->run(firstChild, data); }
};

class metaReader : public standInTestC, protected metaReaderC {
protected:
    metaReader() {
        addCommand(nullptr);
        addCommand(new noteS("A", "a"));
        // The earlier command of a name wins, so "hidden" must not turn up in any notes.
        addCommand(new noteS("A", "hidden"));
        addCommand(new blockS);
    }

    void runText(const char* program) { execute(metaNodeChainC(parseTree(program)).first(), &notes); }
    void locationChanged(int32_t location) override { notes.push_back("line " + std::to_string(location)); }

    static std::string errorOf(auto body) try {
        body();
        return "no error";
    } catch (const metaApiErrorC& error) {
        return error.what();
    }

    lines notes;
};

TEST_F(metaReader, runsTheCommandsItKnowsAndTellsEachNewLocation) {
    runText("A(1,2),UNKNOWN(A),A,\nBLOCK(A(3),\nA(4))");
    EXPECT_THAT(notes, ElementsAre("line 1", "a1", "a", "line 2", "a3", "line 3", "a4"));
    notes.clear();
    runText("\n\nA");
    EXPECT_THAT(notes, ElementsAre("a"));
}

TEST_F(metaReader, stopsAtTheFirstFailure) {
    EXPECT_EQ(errorOf([&] { runText(""); }), "Run to empty Node");
    EXPECT_EQ(errorOf([&] { exeNode({}, &notes, false); }), "Exe to a NULL node");
    const metaObjectC unknown = metaObjectC::createNew("B");
    // With true as the last argument an unknown name is an error, whereas runText passes over one.
    EXPECT_EQ(errorOf([&] { exeNode(unknown.getNode(), &notes, true); }), "unknown commando:B");
    EXPECT_THAT(notes, ElementsAre());

    EXPECT_EQ(errorOf([&] { runText("A,\n5,A"); }), "non name token");
    EXPECT_THAT(notes, ElementsAre("line 1", "a", "line 2"));
}

TEST_F(metaReader, logsBothEndsOfACommandThatSucceeds) {
    logFrom(logInfo);
    // A BLOCK without operands fails, so its Start line has no matching End.
    errorOf([&] { runText("A,\nBLOCK"); });
    EXPECT_THAT(logged(),
                ElementsAre("10000 ExeNode Start Name 'A' at location 1", "10000 ExeNode End Name 'A' at location 1",
                            "10000 ExeNode Start Name 'BLOCK' at location 2"));

    logFrom(logTrace);
    errorOf([&] { runText("5"); });
    EXPECT_THAT(logged(),
                ElementsAre("5000 Enter Frame execute(root,data)", "5000 Enter Frame exeNode(node,data,forceClass)",
                            "5000 Leave Frame exeNode(node,data,forceClass)",
                            "40000 Exception in exeNode(node,data,forceClass)", "5000 Leave Frame execute(root,data)",
                            "40000 Exception in execute(root,data)"));
}

TEST_F(metaReader, keepsItsCommandsInOrderAndDeletesOnlyItsOwn) {
    static_assert(!std::is_copy_constructible_v<metaReaderC>);
    int ended = 0;
    {
        // The borrower is built with false and leaves the commands alone. It is declared last and
        // so destroyed first, while the commands still exist; 9 endings instead of 18 show that
        // each was deleted once.
        metaReaderC owner, borrower(false);
        for (int i = 0; i < 9; ++i) {
            auto* command = new noteS("A", "", &ended);
            owner.addCommand(command);
            borrower.addCommand(command);
            EXPECT_EQ(owner.getCommand(i), command);
        }
        EXPECT_EQ(owner.getCommandCount(), 9u);
        EXPECT_EQ(owner.getCommand(9), nullptr);
    }
    EXPECT_EQ(ended, 9);
}

} // namespace
