/*
 * Checks what FindScriptPatchChanges makes of an editor's text: patch operations, warnings, notes
 * or an error. It gets the text, the game, the versions that the document has fetched, and a
 * function that gives the game's current script. Describe turns the result into one string, so
 * that the cases can be compared as text. Further tests check that the editor's layout alone makes
 * no change, and how StoredScript brings a game's reply into the stored form.
 */
#include "frame/ScriptPatchChanges.h"

#include "caos/ScriptLayout.h"
#include "editor/ScriptVersions.h"
#include "patch/PatchOperationText.h"
#include "support/ShippedGame.h"

namespace {

const ScriptTuple egg{2, 3, 4, 9};
const std::string stored = "inst,wait 1,endm";

// Of a document that has fetched the script so.
ScriptVersions Fetched(const std::string& script) {
    ScriptVersions versions;
    versions.ScriptFetched({GameVersion::C2, egg}, script);
    return versions;
}

// An error stands alone. Otherwise the operations come first, then warnings and notes, cut to 45
// and 30 bytes so that the cases hold only their beginnings. An unchanged script gives no
// operation, but it may give a note.
std::string Describe(const ScriptPatchChanges& changes) {
    if (!changes.error.empty()) return "error: " + changes.error.utf8_string();
    std::string text;
    for (const ScriptPatchChange& change : changes.scripts)
        if (!change.generated.unchanged) text += WorldPatch::BuildOperationText(change.generated.operation);
    for (const wxString& warning : changes.warnings)
        text += "warning: " + warning.utf8_string().substr(0, 45) + "\n";
    for (const wxString& note : ListPatchNotes(changes))
        text += "note: " + note.utf8_string().substr(0, 30) + "\n";
    return text;
}

} // namespace

TEST(FrameScriptPatchChanges, StartFromTheOpenedOrTheCurrentScript) {
    const std::string edited = "scrp 02 3 4 9\n  inst * now\n  wait 2\nendm\n";
    const std::string edit = "edit 2 3 4 9\n- inst,wait 1,endm\n+ inst,wait 2,endm\n";
    const std::string usesCurrent = "note: The patch uses the game's curr\n";
    // With isOpened the document has fetched the stored script and the patch starts there; current
    // then only decides on warnings and notes. Otherwise the patch starts from current, where an
    // empty text means that the game has no such script, and a missing one that it couldn't be
    // read.
    struct Case {
        std::string text;
        bool isOpened;
        std::optional<std::string> current;
        std::string expected;
    };
    // The first text has 02 for 2, a comment and extra blanks, and still gives a plain header and
    // one line with commas. Around the change an edit keeps the spelling of the script it starts
    // from, as in ",wait 1 ENDM".
    const Case cases[] = {
        {edited, true, stored, edit},
        {edited, true, {}, edit + "note: Naro couldn't reach the game t\n"},
        {edited, true, "inst,wait 2,endm", edit + "note: The game already has this chan\n"},
        {edited, true, "inst,endm", edit + "warning: The game's script 2 3 4 9 has changed since t\n"},
        {edited, false, stored, edit + usesCurrent},
        {edited, false, "",
         "add 2 3 4 9\ninst\nwait 2\nendm\n" + usesCurrent + "note: The game has no script 2 3 4 9\n"},
        {edited,
         false,
         {},
         "error: Naro couldn't read the game's script 2 3 4 9, which the patch has to start from. "
         "Check that the game is running."},
        {"scrp 2 3 4 9,wait 2,endm", false, "wait 1,endm",
         "edit 2 3 4 9\n- wait 1,endm\n+ wait 2,endm\n" + usesCurrent},
        {"scrp 2 3 4 9\ninst\nwait  1\nendm\nrscr\nkill targ\n", true, stored,
         "note: Script 2 3 4 9 is the same as \nnote: Save as Patch skips install an\n"},
        {"scrp 2 3 4 9\ninst\nwait 1\nendm", true, "inst,wait 2,endm", ""},
        {"* only a note\n" + edited, true, stored, edit},
        {edited, false, "inst,,wait 1 ENDM", "edit 2 3 4 9\n- ,wait 1 ENDM\n+ ,wait 2 ENDM\n" + usesCurrent},
        {"scrp 2 3 4 9\nendm\nscrp 02 3 4 9\nendm", true, stored,
         "error: Event script 2 3 4 9 appears more than once in this editor."},
        {"iscr\ninst", true, stored,
         "error: Save as Patch needs an event script. Start it with \"scrp F G S E\" and end it with "
         "\"endm\"."},
        {"scrp 2 3 4 9\n\xE4\xB8\x80\nendm", true, stored, "error: "},
    };
    for (const Case& c : cases) {
        std::string found = Describe(FindScriptPatchChanges(wxString::FromUTF8(c.text), GameVersion::C2,
                                                            c.isOpened ? Fetched(stored) : ScriptVersions(),
                                                            [&](const ScriptTuple&) { return c.current; }));
        // Only the beginning of this message is fixed here, so the rest is cut off before the
        // comparison.
        if (c.expected == "error: ") found.resize(c.expected.size());
        EXPECT_EQ(found, c.expected) << c.text;
    }
}

TEST(FrameScriptPatchChanges, ManyScriptsAreCounted) {
    wxString text;
    for (const char* event : {"1", "2", "3", "9"})
        text += wxString("scrp 2 3 4 ") + event + "\ninst\nwait 1\nendm\n";
    // Event 9 differs and is edited, 1 is missing and is added, 2 and 3 are the same. That makes 4
    // scripts in the first note and 2 in the second.
    const auto changes = FindScriptPatchChanges(text, GameVersion::C2, {}, [](const ScriptTuple& script) {
        return script.event == 9 ? "inst,endm" : script.event == 1 ? "" : stored;
    });
    EXPECT_EQ(ListPatchNotes(changes),
              (std::vector<wxString>{"The patch starts from the game's current version of 4 scripts.",
                                     "2 scripts are the same as the game's and are left out.",
                                     "The game has no script 2 3 4 1, so the patch adds it."}));
}

// The editor shows each script in lines of its own.
TEST(FrameScriptPatchChanges, LayoutIsNoChange) {
    const CAOSSyntax& syntax = ShippedGame::Of(GameVersion::C2).syntax;
    // Among these are scripts with a comma too many, with no commas, with unknown commands,
    // without inst or with a blank at the end. A game may hold them like that, and showing them
    // must not look like an edit.
    for (const std::string script :
         {"inst,doif obv0 gt 3,anim [0 1 2R],setv obv1 add obv0,else,dde: puts [a, b],endi,endm",
          "snde cras,wait 5,reps 3,gsub go,repe,stop,subr go,addv va00 1,retn,endm",
          "setv norn from,stim writ from 0 255 0 0 10 20 0 0 0 0 0 0,endm",
          "enum 2 5 3,kill targ,next,scrx 2 5 3 9,endm",
          "anim[0 1  2],dde: putv va00,unknown va00 7,unknown 1,wait 5,endm", "inst,,wait 5 ENDM",
          "inst,wait 5,endm,", "inst wait 5 endm "}) {
        // The script goes through the editor's layout and is read back from it. The one note says
        // that nothing has changed, and an operation or a second note would fail the test.
        const wxString shown = LayOutFetchedScript(script, egg, syntax, {});
        const auto changes = FindScriptPatchChanges(shown, GameVersion::C2, Fetched(script),
                                                    [&](const ScriptTuple&) { return script; });
        EXPECT_EQ(Describe(changes), "note: Script 2 3 4 9 is the same as \n") << shown;
    }
}

TEST(FrameScriptPatchChanges, RepliesOfBothGamesGiveTheStoredScript) {
    // The bars around a reply are taken off and a missing endm is added, so all four replies give
    // the same script.
    for (const char* reply : {"inst,wait 1", "inst,wait 1,endm", "|inst,wait 1|", "|inst,wait 1,endm|"})
        EXPECT_EQ(StoredScript(reply), stored) << reply;
    // An empty reply gets no endm, since an empty text means that there is no script.
    EXPECT_EQ(StoredScript("||"), "");
    // Only bars at the ends are taken off; the one inside the string belongs to the script.
    EXPECT_EQ(StoredScript("outs \"a|b\""), "outs \"a|b\",endm");
    // An endm with a comma or a blank after it counts as the end, so no second one is added and
    // the text stays as the game has it.
    for (const char* end : {"endm", "inst,endm,", "inst,endm "})
        EXPECT_EQ(StoredScript("|" + std::string(end) + "|"), end);
}
