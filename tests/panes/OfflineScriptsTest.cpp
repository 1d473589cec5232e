/*
 * Checks the store of scripts read from one script file or from a folder of bootstrap files, and
 * the edits written back to those files. Loading fills a map keyed by the script's four numbers,
 * where a later script replaces an earlier one with the same numbers. Saving, adding and removing
 * work on the file's bytes, so most tests compare the whole file afterwards. After
 * SaveScriptToBootstrap, a free function, the store has to be told with ReadFileAgain; AddScript
 * and RemoveScript are methods of the store and update it themselves. Refused edits must leave the
 * file as it was.
 */
#include "panes/OfflineScripts.h"

#include "panes/BootstrapFile.h"
#include "panes/ScriptBlocks.h"
#include "support/TestFolder.h"

namespace {

constexpr ScriptTuple first{1, 2, 3, 1};
constexpr ScriptTuple second{1, 2, 3, 2};

// Lists the keys in the order of the map, so by number and not by place in the file.
std::string Keys(const OfflineScripts& store) {
    std::string keys;
    for (const auto& [key, script] : store.scripts)
        keys += ClassifierText(key) + ";";
    return keys;
}

// One bootstrap file, loaded.
struct Bootstrap {
    explicit Bootstrap(std::string_view text) : file(folder.Write("a.cos", text)) {
        store.LoadFolder(folder.Path());
    }
    std::string Text() const { return folder.Read("a.cos"); }
    // Why the text could not be saved; empty when it was.
    std::string Save(const ScriptTuple& script, const std::string& text) {
        wxString error;
        // The known text is read right before saving, so the file holds what the caller claims to
        // know. Tests about a file that changed in between call SaveScriptToBootstrap themselves.
        const std::string known = ReadBootstrapScript(file, script);
        const bool saved = SaveScriptToBootstrap(script, file, text, known, error);
        store.ReadFileAgain(file);
        return saved ? "" : error.utf8_string();
    }

    // The constructor writes into the folder to get the file's path. Members are built in the
    // order of their declaration, so the folder has to come before the file.
    TestFolder folder;
    wxString file;
    OfflineScripts store;
};

} // namespace

TEST(PanesOfflineScripts, LoadsAScriptFile) {
    const TestFolder folder;
    OfflineScripts store;
    EXPECT_EQ(store.LoadFile(folder.Path("none.txt")), OfflineScripts::Outcome::NoFile);
    const wxString file =
        folder.Write("all.txt", "scrp 1 2 3 2\ninst\n* why\nouts \"\xe9\"\nendm\nscrp 1 2 3 1\nendm");
    EXPECT_EQ(store.LoadFile(file), OfflineScripts::Outcome::Loaded);
    EXPECT_EQ(Keys(store), "1 2 3 1;1 2 3 2;");
    // The comment line is gone, a comma stands for the line break, and the single byte E9 of the
    // file has become the two UTF-8 bytes C3 A9.
    EXPECT_EQ(store.scripts[second].text, "inst,outs \"\xc3\xa9\"");
    EXPECT_EQ(store.source, ScriptoriumSource::File);

    EXPECT_EQ(store.LoadFile(folder.Write("empty.txt", "iscr\nendm")), OfflineScripts::Outcome::NoScripts);
    // A file without scripts is turned down, and the path of the earlier file stays.
    EXPECT_EQ(store.path, file);
}

TEST(PanesOfflineScripts, LoadsAFolderWithAllThatIsInside) {
    const TestFolder folder;
    OfflineScripts store;
    EXPECT_EQ(store.LoadFolder(folder.Path()), OfflineScripts::Outcome::NoFile);
    folder.Write("001 World/Z.COS", "scrp 1 2 3 1\nold\nendm");
    folder.Write("001 World/notes.txt", "scrp 9 9 9 9\nendm");
    folder.Write("010 Docking/b.cos", "* new one\nscrp 1 2 3 1\nnew\nendm\nscrp 1 2 3 2\nendm");
    folder.Write("a.cos", "iscr\ninst\nendm");
    // The link leads back to the folder that contains it, so a search that followed it would go
    // round in circles.
    std::filesystem::create_directory_symlink(folder.path, folder.path / "001 World" / "z");

    std::string names;
    for (const wxString& file : CollectCosFiles(folder.Path()))
        names += file.substr(folder.Path().size() - 1).utf8_string() + ";";
    EXPECT_EQ(names, "/001 World/Z.COS;/010 Docking/b.cos;/a.cos;");

    EXPECT_EQ(store.LoadFolder(folder.Path()), OfflineScripts::Outcome::Loaded);
    EXPECT_EQ(Keys(store), "1 2 3 1;1 2 3 2;");
    // Both .cos files have this script. Files count in the order of their paths, so the one in
    // "010 Docking" replaces the one in "001 World".
    EXPECT_EQ(store.FindBootstrapFile(first), folder.Path("010 Docking/b.cos"));
    EXPECT_EQ(store.TextWithHeader(first), "* new one\nscrp 1 2 3 1\nnew\nendm\n");
}

TEST(PanesOfflineScripts, SavingLeavesAllOtherBytesAlone) {
    // Mixed line ends, a continued line, a byte above 7F and a lower-case section word surround
    // the script, and all of it must come back byte for byte.
    const std::string before = "* top\r\n\r\niscr\ninst \\\r\nendm\r\n\r\n";
    const std::string after = "\r\n* of 2\nSCRP 1 2 3 2 * two\r\nslow\nendm\r\n\r\n\xe9\t\r\n\n";
    const std::string header = "* one\r\n\r\n*#VAR ov00\r\n\r\n";
    // The first text says the same as the file, so even the blanks around endm stay. The second
    // changes the body alone: the header keeps its blank lines and the body is written anew with
    // the file's line ends. The others have different comments, so the header is replaced as well,
    // a command behind the scrp numbers moves to its own line, and blank lines are dropped.
    const struct {
        const char* text; // of the editor
        std::string expected;
    } cases[] = {
        {"* one\n\n*#VAR ov00\nscrp 1 2 3 1\nstop\n\nendm\n",
         header + "scrp 1 2 3 1\r\nstop\r\n\r\n  endm  \r\n"},
        {"* one\n\n*#VAR ov00\nscrp 1 2 3 1\nstop\nslow\nendm\n",
         header + "scrp 1 2 3 1\r\nstop\r\nslow\r\nendm\r\n"},
        {"scrp 1 2 3 1 slow\nendm", "scrp 1 2 3 1\r\nslow\r\nendm\r\n"},
        {"scrp 1 2 3 1 * why\nslow\nendm", "scrp 1 2 3 1 * why\r\nslow\r\nendm\r\n"},
        {"* a\n* b\n\nscrp 1 2 3 1\n\nendm", "* a\r\n* b\r\nscrp 1 2 3 1\r\nendm\r\n"},
    };
    for (const auto& each : cases) {
        Bootstrap bootstrap(before + header + "scrp 1 2 3 1\r\nstop\r\n\r\n  endm  \r\n" + after);
        EXPECT_EQ(bootstrap.Save(first, each.text), "");
        EXPECT_EQ(bootstrap.Text(), before + each.expected + after);
        // Copied before the reload, to show that reading the one file again gives the same text as
        // loading the whole folder.
        const OfflineScripts saved = bootstrap.store;
        bootstrap.store.LoadFolder(bootstrap.folder.Path());
        EXPECT_EQ(bootstrap.store.TextWithHeader(first), saved.TextWithHeader(first));
    }
}

TEST(PanesOfflineScripts, KeepsLineEndsThatWereConvertedTwice) {
    Bootstrap bootstrap("* a\r\r\nscrp 1 2 3 1\r\r\nstop\r\r\nendm\r\r\nslow");
    EXPECT_EQ(bootstrap.store.TextWithHeader(first), "* a\nscrp 1 2 3 1\nstop\nendm\n");
    EXPECT_EQ(bootstrap.Save(first, "* a\nscrp 1 2 3 1\ninst\nendm"), "");
    // Lines that did not change keep their doubled carriage return, while the new line gets a
    // plain CR LF.
    EXPECT_EQ(bootstrap.Text(), "* a\r\r\nscrp 1 2 3 1\r\r\ninst\r\nendm\r\r\nslow");
    EXPECT_EQ(ReadBootstrapScript(bootstrap.file, first), bootstrap.store.TextWithHeader(first));
}

TEST(PanesOfflineScripts, RefusesToSaveWhatWouldBeLost) {
    const std::string script = "scrp 1 2 3 1\nstop\nendm";
    const std::string notOne = "The text must hold this one script, with nothing but comments above it.";
    Bootstrap bootstrap(script + "\n\n");
    EXPECT_EQ(bootstrap.Save(first, script + "\n" + script), notOne);
    EXPECT_EQ(bootstrap.Save(first, "inst\n" + script), notOne);
    EXPECT_EQ(bootstrap.Save(first, "stop"), "The script has no scrp line.");
    EXPECT_EQ(bootstrap.Save(first, "scrp 1 2 3 7\nendm"), "The scrp line no longer names script 1 2 3 1.");
    // The text itself is fine here, but the file has no script 1 2 3 2 to replace.
    EXPECT_EQ(bootstrap.Save(second, "scrp 1 2 3 2\nendm"),
              bootstrap.file.utf8_string() + " no longer contains this script.");
    EXPECT_NE(bootstrap.Save(first, "scrp 1 2 3 1\nouts \"\xe2\x98\x83\"\nendm"), ""); // a snowman
    // None of the refusals above may have touched the file or the store.
    EXPECT_EQ(bootstrap.Text(), script + "\n\n");
    EXPECT_EQ(bootstrap.store.scripts[first].text, "stop");
}

TEST(PanesOfflineScripts, ACommentBehindEndmKeepsTheNextScriptApart) {
    const std::string next = "\nscrp 1 2 3 2\nendm";
    Bootstrap bootstrap("scrp 1 2 3 1 stop endm * done" + next);
    EXPECT_EQ(Keys(bootstrap.store), "1 2 3 1;1 2 3 2;");
    EXPECT_EQ(bootstrap.Save(first, "scrp 1 2 3 1\nslow\nendm"), "");
    // The comment keeps its place behind the new endm. Its line break has to stay too, or the next
    // scrp would become part of the comment.
    EXPECT_EQ(bootstrap.Text(), "scrp 1 2 3 1\nslow\nendm * done" + next);
    wxString error;
    EXPECT_TRUE(bootstrap.store.RemoveScript(first, error)) << error;
    // Removal takes the comment and its line break along, so the rest starts right at the next
    // scrp.
    EXPECT_EQ(bootstrap.Text(), next.substr(1));
}

TEST(PanesOfflineScripts, CommentsThatNoEditorHadStay) {
    Bootstrap bootstrap("* File header\r\n\r\n* Comment A\r\n\r\nscrp 1 2 3 1\r\nendm\r\n* comment B\r\n"
                        "scrp 1 2 3 2\r\nstop\r\nendm\r\n");
    const std::string known = ReadBootstrapScript(bootstrap.file, second);
    wxString error;
    ASSERT_TRUE(bootstrap.store.RemoveScript(first, error)) << error;
    // With the first script gone, its comments stand above comment B. The editor had not seen them
    // there, but they do not count as a change to the second script.
    EXPECT_FALSE(HasOtherText(ReadBootstrapScript(bootstrap.file, second), known));
    const std::string rest = "* File header\r\n\r\n* Comment A\r\n\r\n";
    const auto save = [&](const std::string& text, const std::string& before) {
        EXPECT_TRUE(SaveScriptToBootstrap(second, bootstrap.file, text, before, error)) << error;
    };
    const std::string slow = "* comment B\nscrp 1 2 3 2\nslow\nendm\n";
    save(slow, known);
    EXPECT_EQ(bootstrap.Text(), rest + "* comment B\r\nscrp 1 2 3 2\r\nslow\r\nendm\r\n");
    // The editor knew comment B and dropped it, so it goes; the comments above it were not in the
    // known text and stay.
    save("scrp 1 2 3 2\nslow\nendm\n", slow);
    EXPECT_EQ(bootstrap.Text(), rest + "scrp 1 2 3 2\r\nslow\r\nendm\r\n");
    save("* C\nscrp 1 2 3 2\nslow\nendm\n", "scrp 1 2 3 2\nslow\nendm\n");
    EXPECT_EQ(bootstrap.Text(), rest + "* C\r\nscrp 1 2 3 2\r\nslow\r\nendm\r\n");

    const std::string now = ReadBootstrapScript(bootstrap.file, second);
    // Extra comments in the file are tolerated, but a known comment that is missing, such as D, or
    // another body is a real difference.
    EXPECT_TRUE(HasOtherText(now, "* D\nscrp 1 2 3 2\nslow\nendm\n"));
    EXPECT_TRUE(HasOtherText(now, "* C\nscrp 1 2 3 2\nendm\n"));
}

TEST(PanesOfflineScripts, OfTwoScriptsWithTheSameNumbersTheShownOneChanges) {
    const std::string unseen = "scrp 1 2 3 1\nold\nendm\n";
    Bootstrap bootstrap(unseen + "scrp 1 2 3 1\nnew\nendm");
    // Of two scripts with the same numbers the later one counts, so saving and removing must act
    // on that one and leave the first alone.
    EXPECT_EQ(bootstrap.store.scripts[first].text, "new");
    EXPECT_EQ(bootstrap.Save(first, "scrp 1 2 3 1\nnewer\nendm"), "");
    EXPECT_EQ(bootstrap.Text(), unseen + "scrp 1 2 3 1\nnewer\nendm");
    wxString error;
    EXPECT_TRUE(bootstrap.store.RemoveScript(first, error));
    EXPECT_EQ(bootstrap.Text(), unseen);
    EXPECT_EQ(bootstrap.store.scripts[first].text, "old"); // the game reads this one now
    const wxString later = bootstrap.folder.Write("b.cos", "scrp 1 2 3 1\nlater\nendm");
    bootstrap.store.LoadFolder(bootstrap.folder.Path());
    // Takes the script out of b.cos, which comes after a.cos, and so the one in a.cos counts
    // again.
    EXPECT_TRUE(bootstrap.store.RemoveScript(first, error));
    EXPECT_EQ(bootstrap.store.FindBootstrapFile(first), bootstrap.file);
}

TEST(PanesOfflineScripts, RemovesAScriptWithTheCommentsThatAreAboutIt) {
    // Comments directly above the scrp line go with it, but a blank line cuts them off, as with "*
    // credits". A *#CLASS line stays, and so does the *#VAR below it; with no *#CLASS in its
    // block, the *#VAR goes. Where blank lines stood on both sides, one is left. In the last case
    // the scrp behind dde: and the quoted endm are part of the body, so the whole line is one
    // script.
    const struct {
        const char* text;
        const char* expected;
    } cases[] = {
        {"scrp 1 2 3 1\nendm\n\nscrp 1 2 3 2\r\nendm\r\n", "\nscrp 1 2 3 2\r\nendm\r\n"},
        {"inst\n\n \n* a\n* b\nscrp 1 2 3 1\nendm\nslow \\\n\n", "inst\n\nslow \\\n\n"},
        {"inst\n* a\n\nscrp 1 2 3 1\nendm", "inst\n* a\n"},
        {"* credits\n\n* b\nscrp 1 2 3 1\nendm\n\ninst", "* credits\n\ninst"},
        {"* credits\n\n* b\nscrp 1 2 3 1\nendm\n* c\nscrp 1 2 3 2\nendm",
         "* credits\n\n* c\nscrp 1 2 3 2\nendm"},
        {"*#CLASS 1 2 3 - Ball\n*#SCRIPT 1 2 3 1 - Push\n* b\n*#VAR ov00 speed\nscrp 1 2 3 1\nendm\n",
         "*#CLASS 1 2 3 - Ball\n*#VAR ov00 speed\n"},
        {"inst\n* a\n\n*#VAR ov00 speed\n* b\nscrp 1 2 3 1\nendm\n\ninst\n", "inst\n* a\n\ninst\n"},
        {"scrp 1 2 3 1\nendm", ""},
        {"scrp 1 2 3 1 dde: scrp 1 2 3 2 outs \"endm\" endm", ""},
    };
    for (const auto& each : cases) {
        Bootstrap bootstrap(each.text);
        wxString error;
        EXPECT_TRUE(bootstrap.store.RemoveScript(first, error)) << error;
        EXPECT_EQ(bootstrap.Text(), each.expected);
        EXPECT_FALSE(bootstrap.store.scripts.contains(first));
        // The script is gone from the store by now, so a second removal has to report failure.
        EXPECT_FALSE(bootstrap.store.RemoveScript(first, error));
    }
}

TEST(PanesOfflineScripts, AScriptWithoutItsEndmTakesNoOtherAlong) {
    for (const char* next : {"scrp 1 2 3 2\nendm\n", "* Goes\nrscr\nscrx 1 2 3 1\nendm\n",
                             "endm scrp 1 2 3 2\nendm\n", "endm inst new: scen tree 1 0 0 endm\n"}) {
        // In two of the four texts there is an endm, but other code follows on its line. Removing
        // whole lines would take that code along, so this is refused like a missing endm.
        Bootstrap bootstrap("scrp 1 2 3 1\nstop\n" + std::string(next));
        wxString error;
        EXPECT_FALSE(bootstrap.store.RemoveScript(first, error));
        EXPECT_EQ(error, "It does not end in a line \"endm\", so what follows it would go, too.");
        EXPECT_TRUE(bootstrap.Text().ends_with(next));
        EXPECT_TRUE(bootstrap.store.scripts.contains(first));
    }
}

TEST(PanesOfflineScripts, AddsAScriptAtTheEndOfAFile) {
    Bootstrap bootstrap("scrp 1 2 3 1\r\nendm");
    const ScriptBlock script = *ReadOnlyScript("* new\nscrp 1 2 3 2\nstop\nendm");
    wxString error;
    EXPECT_TRUE(bootstrap.store.AddScript(script, bootstrap.file, error)) << error;
    // The file had no line break at its end. One is added first, then a blank line, and the new
    // script takes over the file's CR LF.
    EXPECT_EQ(bootstrap.Text(), "scrp 1 2 3 1\r\nendm\r\n\r\n* new\r\nscrp 1 2 3 2\r\nstop\r\nendm\r\n");
    EXPECT_EQ(bootstrap.store.FindBootstrapFile(second), bootstrap.file);
    EXPECT_FALSE(bootstrap.store.AddScript(script, bootstrap.file, error));
    EXPECT_EQ(error, "The bootstrap already has this script.");

    // Forgets the script in the store but not in the file, which shows that AddScript also looks
    // into the file itself.
    bootstrap.store.scripts.erase(second);
    EXPECT_FALSE(bootstrap.store.AddScript(script, bootstrap.file, error));
    EXPECT_EQ(error, bootstrap.file + " already has this script.");
    // The file does not exist yet and is created, with plain line feeds.
    EXPECT_TRUE(bootstrap.store.AddScript(script, bootstrap.folder.Path("new.cos"), error)) << error;
    EXPECT_EQ(bootstrap.folder.Read("new.cos"), "* new\nscrp 1 2 3 2\nstop\nendm\n");

    // It would become a part of the last script.
    for (const char* last : {"scrp 1 2 3 1\nstop\n", "scrp 1 2 3 1\nstop\nendm\x1a"}) {
        // The script before it ends properly, so the message must name the last one. In the second
        // text a control byte follows endm, which is enough to make the line count as something
        // else.
        Bootstrap open(std::string("scrp 1 2 3 7\nendm\n") + last);
        EXPECT_FALSE(open.store.AddScript(script, open.file, error));
        EXPECT_TRUE(error.StartsWith("Script 1 2 3 1 of " + open.file + " does not end in a line")) << error;
        EXPECT_TRUE(open.Text().ends_with(last));
    }

    // After a change to its last script.
    Bootstrap saved("scrp 1 2 3 1\r\nendm\r\n");
    // The new text has no line break at its end, but the file must keep its own, or the script
    // added next would not start on a fresh line.
    EXPECT_EQ(saved.Save(first, "scrp 1 2 3 1\nslow\nendm"), "");
    EXPECT_TRUE(saved.store.AddScript(script, saved.file, error)) << error;
    EXPECT_EQ(saved.Text(), "scrp 1 2 3 1\r\nslow\r\nendm\r\n\r\n* new\r\nscrp 1 2 3 2\r\nstop\r\nendm\r\n");
}

TEST(PanesOfflineScripts, AddsAScriptAboveTheRemovalSection) {
    const std::string added = "* new\nscrp 1 2 3 2\nstop\nendm\n";
    // The new script goes above the first real rscr line, in either case of letters, and above the
    // comments that lead up to it. A comment "* rscr" starts no section, and a scrp below the rscr
    // does not draw the new script down. The third file has no script above the section at all.
    const struct {
        std::string above, below;
    } cases[] = {
        {"scrp 1 2 3 1\nendm\n", "\n* rscr\n\n* Goes\nRSCR\nscrx 1 2 3 1\nendm\n"},
        {"scrp 1 2 3 1\nendm\n", "\nrscr\nscrx 1 2 3 1\n\nscrp 1 2 3 7\nendm\nrscr"},
        {"* credits\n", "\nrscr\nscrx 1 2 3 1\n* rscr\n"},
    };
    for (const auto& [above, below] : cases) {
        Bootstrap bootstrap(above + below + "\nscrp 9 9 9 9\nendm\n");
        wxString error;
        EXPECT_TRUE(bootstrap.store.AddScript(*ReadOnlyScript(added), bootstrap.file, error)) << error;
        EXPECT_EQ(bootstrap.Text(), above + "\n" + added + below + "\nscrp 9 9 9 9\nendm\n");
        EXPECT_TRUE(bootstrap.store.RemoveScript(second, error)) << error;
        // Removal also takes the blank line that adding had put in, so the file is back to its
        // first bytes.
        EXPECT_EQ(bootstrap.Text(), above + below + "\nscrp 9 9 9 9\nendm\n");
    }
}

TEST(PanesOfflineScripts, ReadsOneFileAgain) {
    Bootstrap bootstrap("scrp 1 2 3 1\nstop\nendm");
    bootstrap.folder.Write("a.cos", "scrp 1 2 3 1\nslow\nendm");
    // The result tells whether the set of scripts changed; a new text under the same number gives
    // false, although the store has taken it over.
    EXPECT_FALSE(bootstrap.store.ReadFileAgain(bootstrap.file));
    EXPECT_EQ(bootstrap.store.scripts[first].text, "slow");
    bootstrap.folder.Write("a.cos", "scrp 1 2 3 2\nendm");
    EXPECT_TRUE(bootstrap.store.ReadFileAgain(bootstrap.file));
    EXPECT_EQ(Keys(bootstrap.store), "1 2 3 2;");

    // Of two files with the same script the later one counts, whichever is read again.
    const wxString later = bootstrap.folder.Write("b.cos", "scrp 1 2 3 1\nendm");
    bootstrap.folder.Write("a.cos", "scrp 1 2 3 1\nslow\nendm\nscrp 1 2 3 2\nendm");
    bootstrap.store.LoadFolder(bootstrap.folder.Path());
    EXPECT_FALSE(bootstrap.store.ReadFileAgain(bootstrap.file));
    EXPECT_EQ(bootstrap.store.FindBootstrapFile(first), later);
    bootstrap.folder.Write("b.cos", "scrp 1 2 3 3\nendm");
    // Script 3 is new, and with script 1 gone from b.cos the one in a.cos shows through again.
    EXPECT_TRUE(bootstrap.store.ReadFileAgain(later));
    EXPECT_EQ(Keys(bootstrap.store), "1 2 3 1;1 2 3 2;1 2 3 3;");

    // A file that came into the folder after loading is accepted, while one from another folder is
    // turned down even if it has the name of a known file.
    EXPECT_TRUE(bootstrap.store.ReadFileAgain(bootstrap.folder.Write("new.cos", "scrp 1 2 3 4\nendm")));
    const TestFolder elsewhere;
    EXPECT_FALSE(bootstrap.store.ReadFileAgain(elsewhere.Write("a.cos", "scrp 1 2 3 5\nendm")));
}

TEST(PanesOfflineScripts, ReadsItsScriptFileAgain) {
    const TestFolder folder;
    OfflineScripts store;
    const wxString file = folder.Write("all.txt", "scrp 1 2 3 1\nstop\nendm");
    store.LoadFile(file);
    folder.Write("all.txt", "scrp 1 2 3 1\ninst\nslow\nendm");
    EXPECT_FALSE(store.ReadFileAgain(file));
    EXPECT_EQ(store.scripts[first].text, "inst,slow");
    folder.Write("all.txt", "scrp 1 2 3 2\nendm");
    EXPECT_TRUE(store.ReadFileAgain(file));
    // With a single script file as source, another file is ignored, even one in the same folder.
    EXPECT_FALSE(store.ReadFileAgain(folder.Write("other.txt", "scrp 1 2 3 1\nendm")));
    EXPECT_EQ(Keys(store), "1 2 3 2;");
    folder.Write("all.txt", "* none left");
    // Unlike LoadFile, which turns down a file without scripts, reading the current file again
    // empties the store and keeps the path.
    EXPECT_TRUE(store.ReadFileAgain(file));
    EXPECT_EQ(Keys(store), "");
    EXPECT_EQ(store.path, file);
}
