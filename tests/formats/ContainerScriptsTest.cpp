/*
 * Lists, finds and saves the scripts inside agent files and both kinds of COB files, working on
 * files built from strings. Listing gives each script a key that names its container, agent and
 * place, and saving takes that key to find the script again. The fixture's List fills the shared
 * list, whose kind and entries tests can look at afterwards, while Write returns the file's new
 * bytes or the message. FindAgain goes through FindScriptAgain, which matches an opened script
 * with a file that has changed since. Much of the checking is about what must stay the same: other
 * blocks, bytes behind the fields, and the whole file when a save is refused.
 */
#include "formats/ContainerScripts.h"

#include "formats/SampleCobs.h"
#include "support/TestFolder.h"

namespace {

struct FormatsContainerScripts : testing::Test {
    // Each entry as "title|key|text".
    std::vector<std::string> List(const std::string& file) {
        // The shared list is filled anew by each call, so a test that needs an earlier listing has
        // to copy it first.
        EXPECT_TRUE(ListContainerScripts(list, folder.Write("file", file))) << list.error;
        std::vector<std::string> lines;
        for (const ContainerScriptEntry& entry : list.entries)
            lines.push_back((entry.title + "|" + entry.key + "|" + entry.text).utf8_string());
        return lines;
    }
    std::string ListError(const std::string& file) {
        return ListContainerScripts(list, folder.Write("file", file)) ? "" : list.error.utf8_string();
    }
    // The file afterwards, or the message when it was left alone.
    std::string Write(const std::string& file, const std::string& key, const wxString& text) {
        wxString error;
        const wxString path = folder.Write("file", file);
        // Puts the file in place first, so calls do not build on each other unless a test passes
        // on the result of one as the file of the next.
        const bool isWritten = WriteContainerScript(path, wxString::FromUTF8(key), text, error);
        if (isWritten) return folder.Read("file");
        // Each refused save is also checked for having left the bytes alone, so the tests of
        // messages need not do it.
        EXPECT_EQ(folder.Read("file"), file);
        return error.utf8_string();
    }

    TestFolder folder;
    ContainerScriptList list;
};

using Lines = std::vector<std::string>;

std::string Tags(std::uint32_t scriptCount, const std::vector<std::pair<std::string, std::string>>& texts) {
    // The script count is given apart from the texts, so a test can claim more or fewer scripts
    // than there are. Layout: the number of integer tags, here 1, with name and value, then the
    // number of text tags with theirs.
    std::string tags = Number(1) + Counted("Script Count") + Number(scriptCount) +
                       Number(static_cast<std::uint32_t>(texts.size()));
    for (const auto& [name, value] : texts)
        tags += Counted(name) + Counted(value);
    return tags;
}

// Which of the agent's scripts the tab finds that has shown this one of those before; -1 when it has gone.
int FindAgain(const Lines& before, std::size_t tab, const Lines& now) {
    // Gives texts the keys of scripts 1, 2 and so on of a single agent, so just the texts and
    // their places can decide what is found.
    const auto listScripts = [](const Lines& texts) {
        ContainerScriptList scripts;
        for (const std::string& text : texts)
            scripts.entries.push_back(
                {"", text, wxString::Format("pray:DSAG:a:script:%zu", scripts.entries.size() + 1)});
        return scripts;
    };
    const ContainerScriptList opened = listScripts(before), scripts = listScripts(now);
    const ContainerScriptEntry& script = opened.entries[tab];
    const auto* found = FindScriptAgain(scripts, script.key, script.text, ListOthers(opened, script.key));
    // The result points into the entries of scripts, so the distance from their start is the
    // index. It has to be worked out while that list still exists.
    return found ? static_cast<int>(found - scripts.entries.data()) : -1;
}

const char gone[] =
    "This script is no longer in the file. The file may have been changed since the script was opened.";
const wxString newScript = "scrp 2 1 2 3\n\n  outv 1\nendm\n";
// How newScript is stored: indentation and blank lines go, and commas join the lines.
const std::string newLine = "scrp 2 1 2 3,outv 1,endm";

} // namespace

TEST_F(FormatsContainerScripts, ListsAgentFiles) {
    // With a count of 3, "Script 4" is out of range and "Script 01" is not a valid name. The first
    // of the two tags named "Script 3" counts, and the empty removal script does not hide the
    // filled one behind it.
    const std::string pump = Tags(3, {{"Script 3", "three"},
                                      {"Script 1", ""},
                                      {"Script 01", "x"},
                                      {"Script 4", "x"},
                                      {"Script 3", "x"},
                                      {"Remove script", ""},
                                      {"Remove script", "rscr"}});
    // Scripts come in the order of their numbers, not of their tags. An agent with a count of 1
    // gets the title "Script" without a number, and an empty agent name leaves the prefix out.
    EXPECT_EQ(List("PRAY" + PlainChunk("FILE", "Script 1", "x") + PackedChunk("DSAG", "P\x80", pump) +
                   PlainChunk("AGNT", "", Tags(1, {{"Script 1", "one"}, {"Remove script", "rscr"}})) +
                   PlainChunk("EGGS", "e", Tags(0x80000000, {{"Script 1", "x"}}))),
              (Lines{"P\u20ac - Script 1|pray:DSAG:P\u20ac:script:1|",
                     "P\u20ac - Script 3|pray:DSAG:P\u20ac:script:3|three",
                     "P\u20ac - Removal Script|pray:DSAG:P\u20ac:remove|rscr",
                     "Script|pray:AGNT::script:1|one", "Removal Script|pray:AGNT::remove|rscr"}));
    EXPECT_EQ(list.kind, PrayContainer);
    // The claimed count is over two billion, yet there is one script. The work has to follow the
    // tags that exist and not the count.
    EXPECT_EQ(List("PRAY" + PlainChunk("DSAG", "a", Tags(0x7FFFFFFF, {{"Script 2", "two"}}))),
              Lines{"a - Script 2|pray:DSAG:a:script:2|two"});
}

TEST_F(FormatsContainerScripts, ListsCobFiles) {
    // The second agent's last texts are cut off.
    const std::string cut = CobBlock("agnt", std::string(27, '\0') + Nul("") + Nul("") + Nul("") +
                                                 Number(9, 2) + Nul("one") + "two");
    // The number in a key counts agents and not blocks, so the agent behind the file block is 1.
    // It claims nine event scripts but holds two, the last without its ending zero, and both are
    // still listed, with the endm they lack. The seven bytes at the end are too few for a block
    // header and are tolerated here.
    EXPECT_EQ(List("cob2" + cobAuthor + CobAgentBlock("Pump") + cobFile + cut + "1234567"),
              (Lines{"Pump - Install Script|cob2:0:Pump:install|inst,endm",
                     "Pump - Removal Script|cob2:0:Pump:remove|rscr",
                     "Pump - Event Script 1|cob2:0:Pump:event:0|scrp 2 1 2 3,inst,endm",
                     "Event Script 1|cob2:1:event:0|one,endm", "Event Script 2|cob2:1:event:1|two,endm"}));
    EXPECT_EQ(list.kind, Cob2Container);
    // A file without blocks is a valid container with nothing in it.
    EXPECT_EQ(List("cob2"), Lines());

    EXPECT_EQ(List(C1Cob()),
              (Lines{"Object Script|cob1:object:0|scrp 2 1 2 3,inst,endm",
                     "Install Script 1|cob1:install:0|inst", "Install Script 2|cob1:install:1|"}));
    EXPECT_EQ(list.kind, Cob1Container);
}

TEST_F(FormatsContainerScripts, SavesIntoAgentFiles) {
    // Builds the file before and after a save, so the comparison covers the other chunks, the
    // other tags and the bytes behind the tags. The agent's name has the key's own separators in
    // it, so a key cannot simply be split at the first colons.
    const auto file = [](const std::string& first, const std::string& removal) {
        return "PRAY" + PlainChunk("FILE", "a", "x") +
               PlainChunk("DSAG", "a:script:b",
                          Tags(2, {{"Script 2", "two"}, {"Script 1", first}, {"Remove script", removal}}) +
                              "behind") +
               PackedChunk("DSAG", "other", Tags(1, {{"Script 1", "one"}}));
    };
    EXPECT_EQ(Write(file("one", ""), "pray:DSAG:a:script:b:script:1", L"new\n\u20ac"), file("new\n\x80", ""));
    // The leading rscr line is not stored in an agent file; the tag holds what follows it.
    EXPECT_EQ(Write(file("one", ""), "pray:DSAG:a:script:b:remove", "rscr\nstop"), file("one", "stop"));
    // The chunk is packed anew, so its bytes are not compared; listing the result shows the text
    // that was saved.
    EXPECT_EQ(List(Write(file("one", ""), "pray:DSAG:other:script:1", "new")).back(),
              "other - Script|pray:DSAG:other:script:1|new");
}

TEST_F(FormatsContainerScripts, TellsAgentsWithOneNameApart) {
    const auto agent = [](const char* script) {
        return PlainChunk("DSAG", "a:2", Tags(1, {{"Script 1", script}}));
    };
    // The second DSAG agent of one name gets the number 2 behind its type. The AGNT chunk between
    // them has the same name but does not count, and the name "a:2" must not be mistaken for that
    // number.
    const std::string file = "PRAY" + agent("one") + PlainChunk("AGNT", "a:2", Tags(0, {})) + agent("two");
    EXPECT_EQ(List(file),
              (Lines{"a:2 - Script|pray:DSAG:a:2:script:1|one", "a:2 - Script|pray:DSAG2:a:2:script:1|two"}));
    EXPECT_EQ(List(Write(file, "pray:DSAG2:a:2:script:1", "new")),
              (Lines{"a:2 - Script|pray:DSAG:a:2:script:1|one", "a:2 - Script|pray:DSAG2:a:2:script:1|new"}));
}

TEST_F(FormatsContainerScripts, ASmallFileCannotClaimMuchMemory) {
    // The scripts really exist at two bytes each, so a file of about 20 KB would make 10001
    // entries.
    std::string events = std::string(26, '\0') + Nul("") + Nul("") + Nul("") + Nul("") + Number(10001, 2);
    for (int i = 0; i < 10001; ++i)
        events += Nul("x");
    EXPECT_EQ(ListError("cob2" + CobBlock("agnt", events)),
              "The file holds more than 10000 scripts (likely malformed file)");
    // One byte above the limit of 33554432. Zeros pack very well, so the file itself stays small
    // and the unpacked size has to be limited.
    const std::string zeros(0x2000001, '\0');
    EXPECT_EQ(ListError("PRAY" + PackedChunk("DSAG", "a", zeros)),
              "Refusing to load agent 'a': the file's agents hold more than 33554432 bytes in total (likely "
              "malformed file)");
}

TEST_F(FormatsContainerScripts, SavesIntoCobFiles) {
    // The agent in the middle ends inside its name. It still takes number 0, which makes Pump
    // number 1, and it has to be written back as it is.
    const std::string other = cobAuthor + CobBlock("agnt", std::string(26, '\0') + "unfinished") + cobFile;
    const std::string pump = "cob2" + other + CobAgentBlock("Pump") + "1234567";
    EXPECT_EQ(Write(pump, "cob2:1:Pump:install", newScript),
              "cob2" + other + CobAgentBlock("Pump", newLine) + "1234567");
    // Pump has one event script, number 0. Saving to the number right behind the last one appends
    // a script, and saving an empty text there takes it out again, which restores the file.
    const std::string changed = Write(pump, "cob2:1:Pump:event:1", newScript);
    EXPECT_EQ(List(changed).back(), "Pump - Event Script 2|cob2:1:Pump:event:1|" + newLine);
    EXPECT_EQ(Write(changed, "cob2:1:Pump:event:1", ""), pump);
    const char* const remove = "cob2:1:Pump:remove";
    // A removal script saved with or without its rscr line gives the same file.
    EXPECT_EQ(Write(Write(pump, remove, newScript), remove, "rscr\nstop"), Write(pump, remove, "stop"));

    // The comment runs to the end of its line, so joining the lines with a comma would pull outv
    // into it. This script keeps its line break and loses just the blank line and the indentation.
    EXPECT_EQ(Write(pump, "cob2:1:Pump:install", "inst * why\n\n  outv 1\n"),
              "cob2" + other + CobAgentBlock("Pump", "inst * why\noutv 1") + "1234567");

    // A text of three characters with the two-byte length, which is valid but longer than needed.
    // Saving one script writes the others in the short form too, while the bytes behind the
    // scripts stay.
    const std::string longForm = "\xFF" + Number(3, 2) + "one";
    const std::string c1 = C1CobHeader(1, 2) + longForm + C1Text("two") + longForm + "rest";
    EXPECT_EQ(Write(c1, "cob1:install:0", newScript),
              C1CobHeader(1, 2) + C1Text("one") + C1Text(newLine) + C1Text("one") + "rest");
    // The event scripts come first in the file and the install scripts after them, so object 0 is
    // the first text and install 0 the second.
    EXPECT_EQ(Write(c1, "cob1:object:0", newScript),
              C1CobHeader(1, 2) + C1Text(newLine) + C1Text("two") + C1Text("one") + "rest");
}

TEST_F(FormatsContainerScripts, AScriptIsFoundAgainByWhatStandsInIt) {
    const auto event = [](int number) { return "scrp 2 1 2 " + std::to_string(number) + "\nendm\n"; };
    // A script is known by the events in its scrp headers, so its place may change. In the third
    // row events 1 and 2 were opened; place 0 now has event 3, and event 2 leads to place 1. When
    // the new text has no header at all, the place decides, as with "inst" alone. An event script
    // whose place now has a foreign event counts as gone.
    const struct {
        std::string opened;
        Lines now;
        int found; // from 0; -1 when it has gone
    } cases[] = {
        {event(1), {event(5) + event(1)}, 0},           // another one was written in front of it
        {event(1) + event(2), {event(2)}, 0},           // the first one was taken out
        {event(1) + event(2), {event(3), event(2)}, 1}, // another script has its place
        {event(1), {"inst", event(1)}, 1},              // so has one that installs
        {event(1), {"inst\n" + event(1)}, 0},
        {event(1), {"inst"}, 0}, // its header was taken out
        {event(1), {event(3)}, -1},
        {"inst\n" + event(1), {event(3)}, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FindAgain({c.opened}, 0, c.now), c.found) << c.opened;
}

TEST_F(FormatsContainerScripts, AScriptWithoutEventsIsFoundAgainByItsText) {
    // Without events, an equal text is looked for first, and then the scripts that were not opened
    // in this tab are set aside. From a, b, c with b opened, the list a, new, c leaves just "new"
    // once a and c are matched, so that is b rewritten. In a, new nothing tells whether "new" was
    // b or c, so no script is taken.
    const struct {
        Lines opened;
        std::size_t tab;
        Lines now;
        int found;
    } cases[] = {
        {{"a", "b", "c"}, 1, {"b", "c"}, 0},
        {{"a", "b"}, 1, {"b"}, 0},
        {{"a", "b", "c"}, 0, {"b", "c"}, -1}, // it has gone itself
        {{"a", "b", "c"}, 1, {"a", "c"}, -1},
        {{"a", "b", "c"}, 1, {"a", "new", "c"}, 1}, // written anew
        {{"a", "b", "c"}, 1, {"a", "a", "c"}, 1},   // as a copy of another one
        {{"a", "b", "c"}, 1, {"a", "new"}, -1},     // perhaps the last one
        {{"", ""}, 0, {"new", ""}, 0},              // the other one is not taken for it
        {{"", ""}, 1, {"new", ""}, 1},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FindAgain(c.opened, c.tab, c.now), c.found) << c.opened[c.tab];
}

// Variants of an agent can have equal scripts.
TEST_F(FormatsContainerScripts, NoScriptOfAnotherAgentIsTakenForOneThatHasGone) {
    const std::string red = CobAgentBlock("Red"), blue = CobAgentBlock("Blue");
    List("cob2" + red + blue);
    // A copy, because the next call of List replaces the entries.
    const ContainerScriptList opened = list;
    List("cob2" + blue);
    for (const ContainerScriptEntry& script : opened.entries)
        EXPECT_FALSE(FindScriptAgain(list, script.key, script.text, ListOthers(opened, script.key)));
    // The key still has number 0, where Blue now stands. The name in the key keeps the script from
    // being written into that agent.
    EXPECT_EQ(Write("cob2" + blue, opened.entries[0].key.utf8_string(), "inst"), gone);
}

TEST_F(FormatsContainerScripts, LeavesTheFileAloneWhenTheScriptCannotBeSaved) {
    const std::string agent = PlainChunk("DSAG", "a", Tags(1, {{"Script 1", "one"}}));
    const std::string cob2 = "cob2" + CobAgentBlock("Pump");
    // The messages separate keys that cannot be read from keys that are well formed but lead
    // nowhere. With two agents of one name, DSAG3 is one too many and is gone, while DSAG1 is
    // invalid because numbers start at 2. In the COB file, event 2 is refused since 1 is the next
    // free place. The smallest 32-bit number must not be used as an index.
    const struct {
        std::string file;
        const char* key;
        const char* error;
    } cases[] = {
        {"cob", "cob2:0:install", "File too small to be a valid container"},
        {"PRAY" + agent, "pray:DSAG:b:script:1", gone},
        {"PRAY" + agent, "pray:AGNT:a:script:1", gone},
        {"PRAY" + agent, "pray:DSAG:a:script:2", gone},
        {"PRAY" + agent, "pray:DSAG:a:script:0", gone},
        {"PRAY" + agent, "pray:DSAG:a:remove", gone},
        {"PRAY" + agent, "pray:DSAG:a", "Invalid PRAY key"},
        {"PRAY" + agent, "pray:DSA:a:remove", "Invalid PRAY key"},
        {"PRAY" + agent, "pray:DSAG:\u0100:remove", "Invalid PRAY key"},
        {"PRAY" + agent, "", "Invalid PRAY key"},
        {"PRAY" + agent + agent, "pray:DSAG3:a:script:1", gone},
        {"PRAY" + agent + agent, "pray:DSAG1:a:script:1", "Invalid PRAY key"},
        {cob2, "cob2:1:Pump:install", gone},
        {cob2, "cob2:-2147483648:install", gone},
        {cob2, "cob2:0:Pump:event:2", gone},
        {cob2, "cob2:0:Pump:event", gone},
        {cob2, "cob2:0:install", gone}, // of an agent without a name
        {cob2, "cob2", gone},
        {cob2 + CobBlock("agnt", "short"), "cob2:1:Pump:install", gone},
        {cob2.substr(0, cob2.size() - 1), "cob2:0:install", "COB2 block extends past EOF"},
        {C1Cob().substr(0, 23), "cob1:object:0", "COB1 file too small"},
        {C1Cob(), "cob1:object:1", gone},
        {C1Cob(), "cob1:object:1x", "Invalid COB1 key"},
        {C1Cob(), "cob1:object", "Invalid COB1 key"},
        {"text" + C1Cob(), "cob1:object:0", gone},
        {C1Cob().substr(0, 30), "cob1:object:0", "C1 string length exceeds file size"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Write(c.file, c.key, "inst"), c.error) << c.key;
    // One valid key for each kind of container, so the text alone is the reason for the refusal.
    // U+0100 has no place in the games' one-byte character set.
    for (const auto& [file, key] :
         {std::pair("PRAY" + agent, "pray:DSAG:a:script:1"), std::pair(cob2, "cob2:0:Pump:install"),
          std::pair(C1Cob(), "cob1:object:0")})
        EXPECT_EQ(
            Write(file, key, L"\u0100"),
            "Remove or replace these characters before continuing. Creatures can't store them: \"\u0100\" "
            "(U+0100).");
}

TEST_F(FormatsContainerScripts, NamesWhyAFileCannotBeListed) {
    // Sizes lie just under a limit: 25 of the 26 header bytes of an agent block, and 23 of the 24
    // of a Creatures 1 file. The 24 zeros are long enough, so there the version is what fails. A
    // header that announces one script and ends fails at that script's length byte.
    const std::pair<std::string, const char*> cases[] = {
        {"cob", "File too small to be a valid container"},
        {"PRAYx", "PRAY file has 1 trailing bytes after the last complete chunk header"},
        {"PRAY" + PlainChunk("DSAG", "a", ""),
         "Tag block truncated reading int count (offset=0, need=4, size=0)"},
        {"cob2abc\x80" + Number(1), "COB2 block 'abc\u20ac' extends past EOF"},
        {"cob2" + CobBlock("agnt", std::string(25, '\0')), "agnt block too small for fixed header"},
        {C1Cob().substr(0, 23), "COB1 file too small for header"},
        {std::string(24, '\0'), "Unexpected COB1 version: 0"},
        {C1CobHeader(0, 1), "Unexpected end of file (uint8)"},
    };
    for (const auto& [file, error] : cases)
        EXPECT_EQ(ListError(file), error);
}
