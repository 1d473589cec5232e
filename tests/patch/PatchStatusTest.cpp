/*
 * These tests check what a patch would do to given game scripts and to the remove scripts of
 * agents, without changing either. Each case parses a patch, runs the check and turns the statuses
 * into short lines through Describe, so one string comparison covers kind, reason, preview and
 * note. The order of the statuses counts as well.
 */
#include "patch/PatchStatus.h"

#include "patch/PatchParser.h"

using namespace PatchStatus;

namespace {

std::string Describe(const OperationStatus& status) {
    // Indexed by the status kind, so the order must match the enum.
    const char* const kinds[] = {"would apply", "applied", "cannot", "waiting", "skipped"};
    std::string text = kinds[static_cast<int>(status.kind)];
    if (!status.reason.empty()) text += " " + status.reason;
    if (status.otherOperationMatches) text += " (other)";
    if (status.hasPreview) text += " [" + status.before + "|" + status.after + "]";
    // Twelve characters tell the notes apart without tying the tests to their full wording.
    if (!status.note.empty()) text += " {" + status.note.substr(0, 12) + "}";
    return text + "\n";
}

} // namespace

TEST(PatchStatusCheck, Operations) {
    // An empty text means the game has no such script. A key that isn't here, such as 9 9 9 9,
    // means the script wasn't read, which gives another answer.
    const GameScripts scripts = {{{1, 1, 1, 1}, "a,x,x,endm"}, {{2, 2, 2, 2}, ""}, {{3, 3, 3, 3}, "b,endm"}};
    struct Case {
        const char* patch;
        const char* expected;
    };
    // In a,x,x,endm the fragment "a,x" covers characters 0 to 2 and ",x,x" covers 1 to 4, so they
    // overlap. An applied edit shows a preview only if it can be undone: b goes back to a, but an
    // empty "+" leaves no trace of its place. Of several edits to one script the first that fits
    // is used and later ones are skipped. One unread script holds back the other operations too.
    const Case cases[] = {
        {"edit 1 1 1 1\n- a\n+ b", "would apply [a,x,x,endm|b,x,x,endm]\n"},
        {"edit 1 1 1 1\n- x\n+ b", "cannot \"x\" is in the script 2 times\n"},
        {"edit 1 1 1 1\n- c\n+ b", "cannot \"c\" isn't in the script\n"},
        {"edit 1 1 1 1\n- a,x\n+ d\n- ,x,x\n+ e",
         "cannot two of its \"-\" fragments overlap in the script\n"},
        {"edit 1 1 1 1\n- c\n+ a\n- a\n+ b",
         "cannot Some changes are already present. \"a\" still needs to be replaced\n"},
        {"edit 2 2 2 2\n- a\n+ b", "cannot the game has no such script\n"},
        {"edit 3 3 3 3\n- a\n+ b", "applied [a,endm|b,endm]\n"},
        {"edit 3 3 3 3\n- a\n+", "applied {An empty \"+\"}\n"},
        {"edit 1 1 1 1\n- c\n+ x", "applied {Reversing th}\n"},
        {"add 2 2 2 2\ninst\nendm", "would apply [|inst,endm]\n"},
        {"add 3 3 3 3\nb\nendm", "applied [|b,endm]\n"},
        {"add 3 3 3 3\nendm", "cannot the game has a different script there\n"},
        {"remove 3 3 3 3", "would apply [b,endm|]\n"},
        {"remove 3 3 3 3\n- c", "cannot \"c\" isn't in the script\n"},
        {"remove 2 2 2 2", "applied {This removal}\n"},
        {"edit 1 1 1 1\n- c\n+ q\nedit 1 1 1 1\n- a\n+ b\nedit 1 1 1 1\n- a\n+ c",
         "cannot \"c\" isn't in the script (other)\nwould apply [a,x,x,endm|b,x,x,endm]\nskipped\n"},
        {"needs 2 2 2 2\nremove 3 3 3 3", "waiting until the game has script 2 2 2 2\n"},
        {"needs 3 3 3 3\n+ b\n+ c\nremove 3 3 3 3", "waiting until script 3 3 3 3 holds \"c\"\n"},
        {"needs 3 3 3 3\n+ b\nremove 3 3 3 3", "would apply [b,endm|]\n"},
        {"needs 9 9 9 9\nremove 3 3 3 3", "cannot the game's script wasn't read\n"},
        {"remove 9 9 9 9\nremove 3 3 3 3",
         "cannot the game's script wasn't read\ncannot the game's script wasn't read\n"},
    };
    for (const Case& c : cases) {
        std::string found;
        for (const OperationStatus& status : Check(WorldPatch::Parse(c.patch), scripts))
            found += Describe(status);
        EXPECT_EQ(found, c.expected) << c.patch;
    }
}

TEST(PatchStatusCheck, RemoveScriptsOfAgents) {
    // Names match regardless of case and trailing spaces. b.cob has the same agent and script as
    // a.cob and gets no line of its own.
    const std::vector<CobRemoveScript> records = {
        {"a.cob", "Red Ball  ", "a"}, {"b.cob", "red ball", "a"}, {"c.cob", "Red Ball", ""}};
    const auto check = [&](const std::string& patch) {
        std::string found;
        for (const std::vector<CobMatch>& matches : CheckAgentRemoval(WorldPatch::Parse(patch), records)) {
            // Written for each cob edit, so an agent without records still shows as a bare "cob".
            found += "cob\n";
            for (const CobMatch& match : matches)
                found += records[match.recordIndex].fileName + " " + Describe(match.status);
        }
        return found;
    };
    const std::string edit = "cob remove Red Ball\n- a\n+ b\n";
    EXPECT_EQ(
        check(edit + "cob remove Red Ball\n- c\n+ d\ncob remove X\n- a\n+ b"),
        "cob\na.cob would apply [a|b]\nc.cob cannot the agent has no remove script\n"
        "cob\na.cob cannot \"c\" isn't in the script (other)\nc.cob cannot the agent has no remove script\n"
        "cob\n");
    // The needs lines decide first: c.cob gets this reason too, not the one about its empty
    // script.
    EXPECT_EQ(check("needs 1 1 1 1\n" + edit), "cob\na.cob cannot the file also has needs lines\n"
                                               "c.cob cannot the file also has needs lines\n");
}
