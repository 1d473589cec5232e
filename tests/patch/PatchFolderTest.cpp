/*
 * These tests pin down how COS text is split into statements, how patch file names are ordered,
 * numbered and built, and what advice a patch gets about the other files in its folder. The
 * splitting and naming tests work on plain strings. The folder test writes real files first and
 * lists them once, because CheckOrder works from that listing and a map of game scripts. The last
 * test skips the disk and gives CheckOrder one later file and one game script at a time.
 */
#include "patch/PatchFolder.h"

#include "patch/CosStatements.h"
#include "patch/PatchParser.h"
#include "support/TestFolder.h"

using namespace WorldPatch;

TEST(PatchFolder, CosFilesAreReadLikeTheLauncherDoes) {
    using Statements = std::vector<std::string>;
    // A valid scrp header yields an extra scrx statement with its numbers normalised, so 02 3 4 9
    // becomes 2 3 4 9, and the script itself then runs up to endm as one statement. The note line
    // is dropped.
    EXPECT_EQ(ScanCosStatements("inst\nwait 1\nscrx 2 3 4 5\nscrp 02 3 4 9\n wait 2\n* note\nendm\n"),
              (Statements{"inst,wait 1", "scrx 2 3 4 5", "scrx 2 3 4 9", "scrp 02 3 4 9,wait 2,endm"}));
    // A scrx inside doif stays within the block; only the one after endi stands alone. The doubled
    // comma leaves no empty piece.
    EXPECT_EQ(ScanCosStatements("doif 1 eq 1,, scrx 1 1 1 1\nendi,scrx 2 2 2 2"),
              (Statements{"doif 1 eq 1,scrx 1 1 1 1,endi", "scrx 2 2 2 2"}));
    EXPECT_EQ(ScanCosStatements("etch 1 1 1\nnext\nscrx 2 2 2 2"),
              (Statements{"etch 1 1 1,next", "scrx 2 2 2 2"}));
    // A scrp without valid numbers yields no scrx, and what follows stays with it.
    EXPECT_EQ(ScanCosStatements("scrp x\ninst"), (Statements{"scrp x,inst"}));
}

// Equal numbers such as 02 and 2 fall back to comparing the text, and numbers too long for 64 bits
// still sort by value. The last two names sort by UTF-16 units: the surrogate pair starts at D83D,
// below FF21, although its UTF-8 bytes are higher.
TEST(PatchFolder, OrderAndNumbersOfNames) {
    // Each name comes before the next.
    const char* const names[] = {"0_a",
                                 "02_x.cos",
                                 "2_x.cos",
                                 "9_a",
                                 "10_a",
                                 "00000000000000000000011_a",
                                 "99999999999999999999_a",
                                 "B",
                                 "a",
                                 "aa",
                                 "\xF0\x9F\x98\x80",
                                 "\xEF\xBC\xA1"};
    // Stops one short of the end, since each step also reads name[1].
    for (const auto* name = names; name + 1 != std::end(names); ++name) {
        EXPECT_TRUE(PatchNameLess(name[0], name[1])) << name[0];
        EXPECT_FALSE(PatchNameLess(name[1], name[0])) << name[0];
    }
    // The files get empty text, so the number can come from their names alone.
    const auto next = [](std::initializer_list<const char*> files) {
        std::vector<FolderFile> listing;
        for (const char* file : files)
            listing.push_back({file, ""});
        return NextPatchNumber(listing);
    };
    EXPECT_EQ(next({}), "01");
    // A name without a number and one with 19 digits both leave the count at its start.
    EXPECT_EQ(next({"x.patch", "1234567890123456789_a.patch"}), "01");
    EXPECT_EQ(next({"01_a.patch", "7_b.cos"}), "08");
    // The width of the highest number is kept, so 0099 leads to 0100, while 99 below simply grows
    // to 100.
    EXPECT_EQ(next({"0099_x.patch"}), "0100");
    EXPECT_EQ(next({"99_x.patch"}), "100");

    // Runs of spaces and punctuation become one underscore, with none left at either end.
    EXPECT_EQ(PatchFileNameBase("--Fast Egg  Hatching!"), "fast_egg_hatching");
    EXPECT_EQ(PatchFileNameBase(wxString('A', 60)), wxString('a', 40));
    // A name with no usable letters gives an empty base.
    EXPECT_EQ(PatchFileNameBase(wxString::FromUTF8("\xC3\xA4")), "");
}

TEST(PatchFolder, OtherFilesOfTheFolderMatter) {
    const TestFolder folder;
    const wxString path = folder.path.string() + "/world patches";
    std::filesystem::create_directory(path.utf8_string());
    folder.Write("world patches/01_other.patch", "remove 9 9 9 9\n");
    folder.Write("world patches/02_MINE.patch", "edit 1 2 3 4\n- a\n+ b\n");
    folder.Write("world patches/3_z.patch", "edit 1 2 3 4\n- old\n+ now\nedit 1 2 3 4\n- a\n+ b\n");
    folder.Write("world patches/03_y.COS", "scrx 1 2 3 4\nscrp 5 5 5 5\ninst\nendm\n");
    folder.Write("world patches/notes.txt", "edit 1 2 3 4\n- a\n+ b\n");
    EXPECT_TRUE(IsWorldPatchesFolder(path));
    EXPECT_FALSE(IsWorldPatchesFolder(path + "/old"));
    // The listing is taken after all the writes, and every check below uses it.
    const std::vector<FolderFile> files = ListPatchFolder(path);

    const PatchFile patch = Parse("edit 1 2 3 4\n- a\n+ b\nedit 5 5 5 5\n- a\n+ b\n");
    const std::string advice = " runs after this patch and also changes script ";
    const std::string reason = ". The launcher checks it against the script produced by this patch.";
    // The advice names the other file twice, so its wording is split around both places.
    const std::string later = " already has the change from ", name =
                                                                   ", so this file starts from that version. "
                                                                   "Name it so it comes after ";
    // 02_MINE.patch differs from this name only in case and is not reported as another file.
    // 3_z.patch edits the same script twice but gets one message, and notes.txt gets none.
    EXPECT_EQ(PatchStatus::CheckOrder("02_mine.patch", patch, files, {}),
              (std::vector<std::string>{"03_y.COS runs after this patch and also changes 2 scripts. The "
                                        "launcher checks it against the scripts produced by this patch.",
                                        "3_z.patch" + advice + "1 2 3 4" + reason}));
    // The clash is found by value, 1 against 01. The game's script equals what 03_y.COS installs,
    // which brings the third message.
    EXPECT_EQ(
        PatchStatus::CheckOrder("1_new.patch", Parse("remove 5 5 5 5"), files, {{{5, 5, 5, 5}, "inst,endm"}}),
        (std::vector<std::string>{"01_other.patch already starts with 1.",
                                  "03_y.COS" + advice + "5 5 5 5" + reason,
                                  "The game's script 5 5 5 5" + later + "03_y.COS" + name + "03_y.COS."}));
    // Only the first edit of 3_z.patch shows in "now", and that is enough. The game message comes
    // last, hence back().
    EXPECT_EQ(
        PatchStatus::CheckOrder("02_mine.patch", Parse("remove 1 2 3 4"), files, {{{1, 2, 3, 4}, "now"}})
            .back(),
        "The game's script 1 2 3 4" + later + "3_z.patch" + name + "3_z.patch.");
    // A name without a number sorts after the numbered ones, so nothing runs later.
    EXPECT_TRUE(PatchStatus::CheckOrder("last.patch", patch, files, {}).empty());
}

TEST(PatchFolder, APatchThatFitsBeforeALaterOneMayStayThere) {
    // Only the last message is looked at, because advice about the game's script follows the
    // general advice that the later file changes the same script.
    const auto hasAdvice = [](const std::string& patch, const std::string& later, const std::string& game,
                              const char* laterName = "02_b.patch") {
        const auto messages =
            PatchStatus::CheckOrder("01_a.patch", Parse(patch), {{laterName, later}}, {{{1, 2, 3, 4}, game}});
        return !messages.empty() && messages.back().starts_with("The game's script");
    };
    const std::string a = "edit 1 2 3 4\n- a1\n+ a2\n", b = "edit 1 2 3 4\n- b1\n+ b2\n";
    const std::string add = "add 1 2 3 4\na1,b1,endm\n";
    EXPECT_FALSE(hasAdvice(a, b, "a2,b2,endm"));
    EXPECT_FALSE(hasAdvice(a, b, "a1,b2,endm")) << "the game does not have this one yet";
    EXPECT_FALSE(hasAdvice(a, b, "a0,b2,endm")) << "and can't get it";
    // The later one changes what this one brings.
    EXPECT_FALSE(hasAdvice(add, b, "a1,b2,endm"));
    // Taking a3 back to a2 gives the result of this patch, so the order still fits.
    EXPECT_FALSE(hasAdvice(a, "edit 1 2 3 4\n- a2\n+ a3\n", "a3,b1,endm"));
    EXPECT_FALSE(hasAdvice("edit 1 2 3 4\n- a1\n+ b2,a2\n", b, "b2,a2,b2,endm"));
    // The fragment a1 is not in the added script, so this removal belongs before the add.
    EXPECT_FALSE(hasAdvice("remove 1 2 3 4\n- a1\n", "add 1 2 3 4\na2\nendm\n", "a2,endm"));

    // This one starts from what the later one has made, or leaves it nothing to change.
    EXPECT_TRUE(hasAdvice(a, add, "a1,b1,endm"));
    EXPECT_TRUE(hasAdvice("edit 1 2 3 4\n- a1,b2\n+ a2,b2\n", b, "a2,b2,endm"));
    EXPECT_TRUE(hasAdvice("edit 1 2 3 4\n- b2\n+ b3,b2\n", b, "b3,b2,endm"));
    // Run first, this patch would turn a1 into a2 and leave no a1,b1 for the later edit.
    EXPECT_TRUE(hasAdvice(a, "edit 1 2 3 4\n- a1,b1\n+ a1,b2\n", "a1,b2,endm"));
    EXPECT_TRUE(hasAdvice("remove 1 2 3 4\n", b, "a1,b2,endm"));
    EXPECT_TRUE(hasAdvice("remove 1 2 3 4\n", add, "a1,b1,endm"));
    // What can't be taken back.
    EXPECT_TRUE(hasAdvice(a, "edit 1 2 3 4\n- b1,\n+\n", "a2,endm"));
    // A scrp replaces the whole script, so the text before it can't be worked out from the game.
    EXPECT_TRUE(hasAdvice(a, "scrp 1 2 3 4\na2\nendm\n", "a2,endm", "02_b.cos"));
}
