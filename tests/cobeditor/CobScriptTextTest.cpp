/*
 * Checks how COB scripts are laid out as editor text and turned back into the bytes of the file.
 * Laying out splits a script into lines and may add an "endm", while storing compares the text
 * with a snapshot of the file's scripts and decides which bytes to write. Text with the meaning of
 * the snapshot gets the old bytes back, and changed text is written in the form that the file
 * used. The later tests cover the two listings of doubtful scripts and the way the snapshot moves
 * on after a save.
 */
#include "cobeditor/CobScriptText.h"

#include "caos/CAOSSyntax.h"
#include "cobeditor/CobDocumentEdits.h"
#include "cobeditor/CobNodes.h"

namespace {

// A key without further numbers means the first agent and its first script, which is where
// StoredAs puts the script.
constexpr NodeKey event{CobNode::EventScript};
constexpr NodeKey install{CobNode::InstallScript};
const CAOSSyntax syntax;

// What the script is after its tab was saved.
std::string StoredAs(const std::string& script, const wxString& text, const NodeKey& key = event) {
    CobDocument document = NewCobDocument(CobGame::Creatures2);
    document.agents[0].eventScripts = {script};
    document.agents[0].installScripts = {script};
    wxString error;
    EXPECT_TRUE(StoreCobText(document, CollectCobScripts(document), key, text, syntax, error)) << error;
    return *FindCobScript(document, key);
}

} // namespace

TEST(CobeditorCobScriptText, OpenedAndSavedScriptsKeepTheirBytes) {
    // Opening and saving without an edit must not change a byte, whatever the spacing, line ends,
    // case, trailing commas or NULs. The explicit length 10 keeps the NUL after the nine
    // characters of "inst,endm".
    for (const std::string& script : std::vector<std::string>{"scrp 2 1 2 1,setv var0 1",
                                                              "scrp 2 1 2 1, setv var0 1 ,endm",
                                                              "inst setv var0 1 endm",
                                                              "inst\r\nsetv var0 1\r\nENDM\r\n,",
                                                              "inst\r\n  * why\r\nsetv  var0 1",
                                                              "inst\nendm * done\n* and more",
                                                              "dde: puts [Hello,  world],inst,",
                                                              {"inst,endm\0", 10},
                                                              "",
                                                              ","})
        for (const NodeKey& key : {event, install})
            EXPECT_EQ(StoredAs(script, LayOutCobScript(script, key, syntax), key), script);
    // An empty event script is shown with an "endm" ready below a blank line, but an empty install
    // script stays empty.
    EXPECT_EQ(LayOutCobScript("", event, syntax).Trim(), "\nendm");
    EXPECT_EQ(LayOutCobScript("", install, syntax), "");
    EXPECT_EQ(LayOutCobScript(std::string("inst,endm\0", 10), event, syntax), "inst,endm");
    // The added "endm" needs a line of its own, as it would become part of the comment if it
    // followed "done".
    EXPECT_TRUE(LayOutCobScript("inst\n* done", event, syntax).Trim().EndsWith("\nendm"));
    // The letter d occurs once in each "endm" and once in "done", which makes 3. A needlessly
    // added "endm" would make it 4.
    EXPECT_EQ(LayOutCobScript("inst\nendm * done\n* endm", event, syntax).Freq('d'), 3);
}

TEST(CobeditorCobScriptText, ChangedScriptsAreStoredInTheFormOfTheFile) {
    // Lines are joined by commas unless a comment is present, because a comment runs to the end of
    // its line and would swallow what follows. Text in brackets keeps its commas and asterisks,
    // and a line break there becomes a space, so "[a", break, " b]" gives "[a  b]". A typed "endm"
    // is dropped if the file's script had none, as in the first case, and an empty script with
    // nothing but "endm" typed stays empty.
    const struct {
        const char* before;
        const char* text;
        const char* after;
    } cases[] = {
        {"inst", "inst\n    setv var0 1\n\nENDM", "inst,setv var0 1"},
        {"inst,endm", "inst\n    setv var0 1\nendm\n", "inst,setv var0 1,endm"},
        {"inst,endm", "  inst  \r\n* why\r\nendm", "inst\n* why\nendm"},
        {"puts [Hello,world],endm", "puts [Hello, world]\nendm", "puts [Hello, world],endm"},
        {"puts [*],endm", "puts [* *]\nendm", "puts [* *],endm"},
        {"puts [a],endm", "puts [a\n* why\nendm", "puts [a\n* why\nendm"},
        {"puts [a],endm", "puts [a\n b]\nendm", "puts [a  b],endm"},
        {"inst,endm", "", ""},
        {"", "scrp 2 1 2 3\nendm\n", "scrp 2 1 2 3,endm"},
        {"", "\nendm\n", ""},
        {"inst,endm * done", "inst\nstop\nendm * done", "inst\nstop\nendm * done"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(StoredAs(each.before, each.text), each.after);
}

TEST(CobeditorCobScriptText, WordsThatOnlyScriptFilesKnowAreNotStored) {
    const char* const remover = "enum 2 7 211,kill targ,next";
    // The leading word is dropped in either case and whether a space, comma or line break follows
    // it.
    for (const char* text : {"rscr\nenum 2 7 211\n    kill targ\nnext\n",
                             "RSCR enum 2 7 211\nkill targ\nnext", "iscr,enum 2 7 211\nkill targ\nnext"})
        EXPECT_EQ(StoredAs("", text, install), remover);
    // A comment may stand before the dropped word and is kept. In the next check "rscr" is an
    // argument and not the first word, so it stays.
    EXPECT_EQ(StoredAs("", "* by Mira\n\nrscr\nstop", install), "* by Mira\nstop");
    EXPECT_EQ(StoredAs("", "setv var0 rscr", install), "setv var0 rscr");
}

TEST(CobeditorCobScriptText, ScriptsThatHoldFurtherOnesAreFound) {
    CobDocument document = NewCobDocument(CobGame::Creatures2);
    document.agents[0].installScripts = {"new: simp pump 5 0 3000 0,scrp 2 8 60 1,stop,endm"};
    document.agents[0].removeScript = "enum 2 8 60,kill targ,next,scrx 2 8 60 1";
    document.agents[0].eventScripts = {"* lever\nscrp 2 8 60 1\nstop\nendm\n* done",
                                       "scrp 2 8 60 1,stop,endm,scrp 2 7 60 1,stop,endm",
                                       "scrp 2 8 60 2,doif actv eq 0,endm,endi,stop,endm", "inst,stop", ""};
    // With an empty snapshot each script is judged. The event script at index 1 holds two "scrp"
    // blocks and is listed, while the one at index 2 has an inner "endm" but just one header.
    // Comments around a single script do not count either.
    EXPECT_EQ(ListScriptsWithOthers(document, {}),
              (std::vector<NodeKey>{{CobNode::InstallScript}, {CobNode::EventScript, 0, 1}}));
    // Scripts that are unchanged from the snapshot are not reported, so a file is not blamed for
    // what it already held.
    EXPECT_EQ(ListScriptsWithOthers(document, CollectCobScripts(document)), std::vector<NodeKey>());
}

TEST(CobeditorCobScriptText, EventScriptsThatNoGameCanUseAreFound) {
    CobDocument document = NewCobDocument(CobGame::Creatures2);
    document.agents[0].installScripts = {"inst,stop"};
    document.agents[0].eventScripts = {"* lever\nSCRP 2 8 60 1\nstop\nendm",
                                       "* lever\ninst,stop,endm",
                                       "stop,endm,scrp 2 8 60 1,stop,endm", // holds several
                                       "",
                                       "* to do\nendm",
                                       "snde \"beep\""};
    // Index 1 begins with "inst" and index 5 has no header at all. Index 2 is left to the other
    // listing, and indexes 3 and 4 hold no command that could need a header.
    EXPECT_EQ(ListScriptsWithoutHeader(document, {}),
              (std::vector<NodeKey>{{CobNode::EventScript, 0, 1}, {CobNode::EventScript, 0, 5}}));
    EXPECT_EQ(ListScriptsWithoutHeader(document, CollectCobScripts(document)), std::vector<NodeKey>());
}

TEST(CobeditorCobScriptText, TheBytesOfTheFileComeBackWithTheirMeaning) {
    CobDocument document = NewCobDocument(CobGame::Creatures2);
    document.agents[0].installScripts = {"inst  setv var0 1"};
    // This snapshot stays the same through the stores below, so the original double space can
    // still be recovered after the document has lost it.
    const CobScripts file = CollectCobScripts(document);
    wxString error;
    ASSERT_TRUE(StoreCobText(document, file, install, "inst\nsetv var0 2", syntax, error));
    EXPECT_EQ(document.agents[0].installScripts[0], "inst,setv var0 2");
    ASSERT_TRUE(StoreCobText(document, file, install, "inst\nsetv var0 1", syntax, error));
    EXPECT_EQ(document.agents[0].installScripts[0], "inst  setv var0 1");

    // The character cannot be stored in a COB, so the call fails, names it in the error and leaves
    // the script as it was.
    EXPECT_FALSE(StoreCobText(document, file, install, L"inst 好", syntax, error));
    EXPECT_TRUE(error.Contains(L"好")) << error;
    EXPECT_EQ(document.agents[0].installScripts[0], "inst  setv var0 1");
    // No script was put at this index, and the call succeeds although the text could not be
    // encoded.
    EXPECT_TRUE(StoreCobText(document, file, {CobNode::EventScript, 0, 5}, L"好", syntax, error));
}

TEST(CobeditorCobScriptText, AnEndmThatIsTypedLaterIsStored) {
    const struct {
        const char* inFile;
        const char* saved; // what the file has once the tab was saved without "endm"
        const char* later; // and once the word was typed
    } cases[] = {{"inst,endm", "stop", "stop,endm"},
                 {"", "stop", "stop,endm"},
                 {"inst * why\nendm", "stop", "stop,endm"},
                 {"inst", "stop", "stop"}}; // an old file's own form
    for (const auto& each : cases)
        for (const bool isFileSaved : {false, true}) {
            CobDocument document = NewCobDocument(CobGame::Creatures2);
            document.agents[0].eventScripts = {each.inFile};
            // A reference, so that save returns what the store has just left in the document.
            std::string& script = document.agents[0].eventScripts[0];
            CobScripts file = CollectCobScripts(document);
            const auto save = [&](const char* text) {
                wxString error;
                EXPECT_TRUE(StoreCobText(document, file, event, text, syntax, error)) << error;
                // The previous snapshot is passed along because the saved bytes alone are not
                // enough. After the first save "stop" looks the same in all four cases, yet a
                // later "endm" must be stored in the first three and dropped in the last.
                if (isFileSaved) file = CollectSavedScripts(document, file);
                return script;
            };
            EXPECT_EQ(save("stop"), each.saved);
            // Saving the same text again must not change the outcome.
            EXPECT_EQ(save("stop"), each.saved);
            EXPECT_EQ(save("stop\nendm"), each.later);
            EXPECT_EQ(save("stop\nendm\n"), each.later);
        }
}
