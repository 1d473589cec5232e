/*
 * Builds dictionary archives in memory, writes them to a folder and loads them as a dictionary.
 * ArchiveWriter appends to a payload in the order in which it will be read: the head, the number
 * of tables, then the records of each table. File compresses that payload and puts the text header
 * before it. Archive does this for sound files, while the tests of damaged ones take the steps
 * themselves, to leave something out or to write a wrong number.
 */
#include <zlib.h>

#include "caos/CAOSSyntax.h"
#include "support/TestFolder.h"

using enum CAOSSyntaxKind;

namespace {

struct Record {
    std::string name;
    std::string types;
    // Anything but 0 makes the word a flow command, as with mine in the first test.
    int flow = 0;
    // The index of the table that holds the second words. NEW: has 7, so Simp in table 7 becomes
    // new: simp.
    int subTable = 0;
    // The index into the list of categories. Both -1 and a number past the end give an empty
    // category.
    int category = 0;
    std::string parameters{};
};
using Table = std::vector<Record>;

// Writes dictionaries as the engines ship them.
class ArchiveWriter {
public:
    // The low byte goes first, so 6 is written as 06 00 00 00. The cast keeps the lowest eight
    // bits of the shifted value.
    void Integer(std::uint32_t value) {
        for (int shift = 0; shift < 32; shift += 8)
            payload += static_cast<char>(value >> shift);
    }
    // The length stands before the text, and no zero byte follows it.
    void String(const std::string& text) {
        Integer(text.size());
        payload += text;
    }
    // Load accepts version 6, and another number is passed to see it refused. The strings named
    // dropped have to be read past to reach what follows.
    void Head(const std::vector<std::string>& categories, int version = 6) {
        Integer(0);
        Integer(version);
        String("dropped");
        Integer(categories.size());
        for (const std::string& category : categories)
            String(category);
        Integer(1);
        String("dropped");
    }
    void Records(const Table& table) {
        Integer(table.size());
        for (const Record& record : table) {
            Integer(7);
            String(record.name);
            String(record.types);
            Integer(record.flow);
            Integer(record.subTable);
            // The order in the file differs from that of the struct: the parameters come before
            // the category. The description is made from the name, so a test can tell whose it is.
            String(record.parameters);
            Integer(record.category);
            String("about " + record.name);
            Integer(9);
        }
    }
    std::string File() const {
        // compressBound gives room for the worst case, and compress then sets size to what it
        // wrote. Without the resize, unused zero bytes would follow the stream.
        uLongf size = compressBound(payload.size());
        std::string compressed(size, '\0');
        compress(reinterpret_cast<Bytef*>(compressed.data()), &size,
                 reinterpret_cast<const Bytef*>(payload.data()), payload.size());
        compressed.resize(size);
        return "Creatures Evolution Engine - Archived information file. zLib 1.13 compressed.\x1A\x04" +
               compressed;
    }

    std::string payload;
};

std::string Archive(const std::vector<Table>& tables) {
    ArchiveWriter writer;
    writer.Head({"Agents", "Flow"});
    writer.Integer(tables.size());
    for (const Table& table : tables)
        writer.Records(table);
    return writer.File();
}

} // namespace

TEST(CaosSyntaxArchive, ReadsTheEnginesWords) {
    const TestFolder folder;
    // Load finds this supplement by itself, as it lies beside the dictionary under the same base
    // name. Entries count if their letter is a single capital and a word follows, so the lines
    // with c, CC and a bare C add nothing. Of two version lines the last one holds.
    folder.Write("caos.oe", "# supplement\r\n"
                            "cmd C new: simp\r\n"
                            "cmd S   text\n"
                            "cmd c wait\ncmd CC wait\ncmd C\n"
                            "syn hex\nsyn\n"
                            "version 3\nversion 2\n");
    // The place of a table decides the kind of its words: 0 holds commands, 1 integer functions, 2
    // variables, 4 string functions and 5 agents. Table 7 is reached through NEW: alone.
    const std::vector<Table> tables = {
        {{"NEW:", "*", 0, 7},
         {"wait", "i", 0, 0, -1},
         {"goto", "#"},
         {"mine", "", 1},
         {"subr", ""},
         {"two words", ""}},
        {{"text", "i", 0, 0, 2}, {"rand", "ii", 0, 0, 1}},
        {{"va00", ""}},
        {},
        {{"text", "s"}, {"gtos", "i"}},
        {{"targ", ""}},
        {{"orphan", ""}},
        {{"Simp", "-iiii", 0, 0, 0, "family genus species event"}},
    };
    CAOSSyntax syntax;
    ASSERT_TRUE(syntax.Load(folder.Write("caos.syntax", Archive(tables))));

    const CAOSSyntaxEntry* simp = syntax.FindCommand("new: simp");
    ASSERT_TRUE(simp);
    EXPECT_EQ(simp->kind, Command);
    // The leading minus sign in the archive is not an argument and is dropped, as is the star of
    // NEW:.
    EXPECT_EQ(simp->argumentTypes, "iiii");
    EXPECT_EQ(simp->category, "agents");
    EXPECT_EQ(simp->description, "about Simp");
    EXPECT_EQ(simp->classifierArgumentCount, 4);
    EXPECT_TRUE(simp->isEditionCommand);
    EXPECT_EQ(syntax.GetTokenKind("new:"), Prefix);
    EXPECT_TRUE(syntax.FindCommand("new:")->argumentTypes.empty());

    EXPECT_EQ(syntax.GetTokenKind("wait"), Command);
    EXPECT_FALSE(syntax.FindCommand("wait")->isEditionCommand);
    EXPECT_EQ(syntax.FindCommand("wait")->category, "");
    EXPECT_EQ(syntax.FindCommand("rand")->category, "flow");
    // goto has 0 as its flow number and is recognised all the same, while mine owes its kind to
    // that number.
    EXPECT_EQ(syntax.GetTokenKind("goto"), Flow);
    EXPECT_EQ(syntax.GetTokenKind("mine"), Flow);
    // The archive gives subr no arguments, so its label type is added on loading.
    EXPECT_EQ(syntax.FindCommand("subr")->argumentTypes, "#");
    EXPECT_EQ(syntax.GetTokenKind("va00"), Variable);
    EXPECT_EQ(syntax.GetTokenKind("targ"), ObjRef);
    // No table has this word. Operators are known without the archive.
    EXPECT_EQ(syntax.GetTokenKind("and"), Operator);
    EXPECT_FALSE(syntax.FindCommand("two words"));

    // text stands in tables 1 and 4. FindFunction returns the integer one with i, FindAny the
    // string one with s.
    EXPECT_EQ(syntax.FindFunction("text")->argumentTypes, "i");
    EXPECT_EQ(syntax.FindAny("text")->argumentTypes, "s");
    EXPECT_TRUE(syntax.FindAny("text")->isEditionCommand);
    EXPECT_EQ(syntax.editionVersion, 2);
    EXPECT_EQ(syntax.editionCommands, (std::set<std::string, std::less<>>{"C new: simp", "S text"}));
    EXPECT_EQ(syntax.syntaxFeatures, (std::set<std::string, std::less<>>{"hex"}));
}

TEST(CaosSyntaxArchive, RefusesDamagedFilesWithoutWords) {
    const TestFolder folder;
    const Table words = {{"wait", "i"}};
    std::map<std::string, std::string> files;

    // The text header is 79 bytes long, so 110 leaves 31 bytes of the stream and 79 leaves none.
    files["broken stream"] = Archive({words}).substr(0, 110);
    files["no payload"] = Archive({words}).substr(0, 79);
    files["no tables"] = Archive({});
    files["too many tables"] = Archive(std::vector<Table>(201, words));

    ArchiveWriter otherVersion;
    otherVersion.Head({}, 5);
    otherVersion.Integer(1);
    otherVersion.Records(words);
    files["other version"] = otherVersion.File();

    ArchiveWriter cutOff;
    cutOff.Head({});
    cutOff.Integer(1);
    cutOff.Records(words);
    // This takes one byte from the last number of the last record, while the compressed stream
    // itself is whole.
    cutOff.payload.pop_back();
    files["ends within a record"] = cutOff.File();

    ArchiveWriter hugeList;
    hugeList.Integer(0);
    hugeList.Integer(6);
    hugeList.String("");
    // Over four billion strings are announced and none follow, so loading must fail without
    // reserving room for them.
    hugeList.Integer(0xFFFFFFFF);
    files["list without end"] = hugeList.File();

    ArchiveWriter endless;
    endless.Head({});
    endless.Integer(1);
    endless.Records(words);
    // 65 MiB of zeros shrink to a small file, and the records before them are sound. Only the
    // unpacked size gives a reason to refuse it.
    endless.payload.append(65 << 20, '\0');
    files["far too large"] = endless.File();

    for (const auto& [name, content] : files) {
        SCOPED_TRACE(name);
        CAOSSyntax syntax;
        EXPECT_FALSE(syntax.Load(folder.Write("caos.syntax", content)));
        EXPECT_FALSE(syntax.loaded);
        // A refused file leaves no entries at all, not even the words that are added to a text
        // dictionary by default.
        EXPECT_TRUE(syntax.entries.empty());
    }
}

TEST(CaosSyntaxArchive, KeepsTheTablesBeforeAnOversizedOne) {
    const TestFolder folder;
    CAOSSyntax syntax;
    // The load succeeds although the table of 5001 records is too large. That table is left out
    // together with those behind it, so va00 is missing as well.
    ASSERT_TRUE(syntax.Load(
        folder.Write("caos.syntax", Archive({{{"wait", "i"}}, Table(5001, {"rand", ""}), {{"va00", ""}}}))));
    EXPECT_TRUE(syntax.FindCommand("wait"));
    EXPECT_FALSE(syntax.FindCommand("rand"));
    EXPECT_FALSE(syntax.FindCommand("va00"));
}
