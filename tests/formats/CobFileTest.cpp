/*
 * Builds COB files from strings, puts them into a temporary folder and checks what the reader
 * makes of them, what the writer makes of a document, and which message either gives when it
 * refuses. The tests go through the fixture: Read and Save expect success, ErrorOf hands back the
 * message, and they share one folder and one error string. The main check is the round trip, where
 * a document that was read and not edited has to be saved as the same bytes. Edited documents are
 * compared with a whole expected file too, so a block out of place is noticed.
 */
#include "formats/CobReader.h"
#include "formats/CobWriter.h"
#include "formats/SampleCobs.h"
#include "support/TestFolder.h"

namespace {

struct FormatsCobFile : testing::Test {
    // A failed read is reported but does not stop the test, which goes on with whatever the
    // document then holds. A test that indexes into the result should check the size first or use
    // at().
    CobDocument Read(const std::string& file) {
        CobDocument document;
        EXPECT_TRUE(ReadCob(folder.Write("in.cob", file), document, error)) << error;
        return document;
    }
    // Gives an empty string when the file is accepted, so a damaged file that is read without
    // complaint fails the comparison with its expected message.
    std::string ErrorOf(const std::string& file) {
        CobDocument document;
        return ReadCob(folder.Write("bad.cob", file), document, error) ? "" : error.utf8_string();
    }
    std::string Save(const CobDocument& document) {
        EXPECT_TRUE(SaveCob(folder.Path("out.cob"), document, error)) << error;
        return folder.Read("out.cob");
    }

    TestFolder folder;
    wxString error;
};

// A block of a type without a meaning to the reader. It has to be counted in unknownBlocks and
// saved again unchanged.
const std::string unknown = CobBlock("what", "ever\0");
const std::string c2Cob =
    "cob2" + cobFile + CobAgentBlock("Pump") + unknown + cobAuthor + CobAgentBlock("Valve", "") + unknown;

// Bytes of another tool behind the fields of each block, and authors that a later one replaces.
std::string WithBytesBehind(const std::string& block) {
    // A block starts with four characters of type and four bytes of size. CobBlock gets the old
    // payload plus the extra bytes, so the new size covers them and they lie inside the block,
    // behind its fields, instead of between two blocks.
    return CobBlock(block.substr(0, 4), block.substr(8) + "behind");
}
const std::string c2WithBytesBehind = "cob2" + WithBytesBehind(cobAuthor) + WithBytesBehind(cobFile) +
                                      cobAuthor + WithBytesBehind(CobAgentBlock("Pump")) +
                                      WithBytesBehind(cobAuthor);

CobAgent AgentWithPicture(std::int32_t width, std::int32_t height) {
    CobAgent agent;
    agent.name = "Pump\x80";
    // The number of pixels matches the dimensions even for 1 x 65536, so the size limit is the
    // only thing wrong with such a picture.
    agent.picture = {width, height, std::vector<std::uint32_t>(static_cast<std::size_t>(width * height), 1)};
    return agent;
}

} // namespace

TEST_F(FormatsCobFile, UneditedFilesComeBackByteForByte) {
    const std::string c1 = C1Cob();
    // A Creatures 1 file that ends right after the agent's name. The loop below also tries it with
    // an empty description and with a lone 0x1A, which as a length byte would announce 26
    // characters that do not follow.
    const std::string noPicture = C1CobHeader(0, 0) + Number(0) + Number(0) + Number(0, 2) + C1Text("Pump");
    for (const std::string& file :
         {std::string("cob2"), c2Cob, "cob2" + cobAuthor + cobAuthor, c2WithBytesBehind, c1,
          noPicture + C1Text(""), noPicture, noPicture + "\x1A"}) {
        const CobDocument document = Read(file);
        EXPECT_FALSE(document.modified);
        EXPECT_EQ(Save(document), file);
    }
}

TEST_F(FormatsCobFile, ReadsCreatures2Files) {
    const CobDocument document = Read(c2Cob);
    EXPECT_EQ(document.game, CobGame::Creatures2);
    EXPECT_EQ(document.author.year, 1999);
    EXPECT_EQ(document.author.comments, "Hi");
    EXPECT_EQ(document.embeddedFiles.at(0).name, "pump.wav");
    EXPECT_EQ(Text(document.embeddedFiles[0].data), "RIFF");
    EXPECT_EQ(document.unknownBlocks.size(), 2u);
    // Stops the test here when the count is wrong, because the next line takes a reference to the
    // first element.
    ASSERT_EQ(document.agents.size(), 2u);
    const CobAgent& agent = document.agents[0];
    EXPECT_EQ(std::tuple(agent.quantity, agent.lastInjection, agent.reuseDelay), std::tuple(3, 4u, 5u));
    EXPECT_EQ(std::tuple(agent.expiryDay, agent.expiryMonth, agent.expiryYear), std::tuple(6u, 7u, 1998u));
    EXPECT_EQ(agent.installScripts, std::vector<std::string>{"inst,endm"});
    EXPECT_EQ(agent.removeScript, "rscr");
    EXPECT_EQ(agent.eventScripts, (std::vector<std::string>{"scrp 2 1 2 3,inst,endm", ""}));
    EXPECT_EQ(agent.requiredFiles.at(0).name, "pump");
    // The lowest byte is red and the highest is alpha: 0 is a transparent pixel, 0xFFFF00FF an
    // opaque one with full red and blue.
    EXPECT_EQ(agent.picture.pixels, (std::vector<std::uint32_t>{0, 0xFFFF00FF}));
}

TEST_F(FormatsCobFile, ReadsCreatures1Files) {
    const CobDocument document = Read(C1Cob());
    EXPECT_EQ(document.game, CobGame::Creatures1);
    const CobAgent& agent = document.agents.at(0);
    EXPECT_EQ(std::tuple(agent.expiryDay, agent.expiryMonth, agent.expiryYear), std::tuple(6u, 7u, 1997u));
    EXPECT_EQ(agent.sprinkle, 1);
    EXPECT_EQ(agent.eventScripts, std::vector<std::string>{"scrp 2 1 2 3,inst,endm"});
    // The empty second script has to stay in the list, or the file could not be saved with the
    // same script count.
    EXPECT_EQ(agent.installScripts, (std::vector<std::string>{"inst", ""}));
    EXPECT_EQ(agent.name + "/" + agent.description, "Pump/A pump");
    EXPECT_EQ(agent.c1PictureIndices, (std::vector<std::uint8_t>{1, 2, 3, 4, 5, 6}));
    EXPECT_EQ(agent.picture.pixels.size(), 6u);
}

TEST_F(FormatsCobFile, AddedBlocksFollowTheOldOnes) {
    CobDocument document = Read("cob2" + unknown + CobAgentBlock("Pump"));
    document.agents.push_back(Read("cob2" + CobAgentBlock("Valve")).agents[0]);
    const CobDocument other = Read("cob2" + cobFile + cobAuthor);
    document.embeddedFiles = other.embeddedFiles;
    document.author = other.author;
    // Blocks that were read keep their places. The new ones follow in the order author, agents,
    // files, whatever the order in which they were set above.
    EXPECT_EQ(Save(document),
              "cob2" + unknown + CobAgentBlock("Pump") + cobAuthor + CobAgentBlock("Valve") + cobFile);

    // The index 0x80000000 turns negative when it is taken as a signed 32-bit number, so a signed
    // comparison with the agent count would let it through. The message has to be about this entry
    // and not about the one of kind 4 before it.
    document.blockOrder = {{CobBlockKind{4}, 0}, {CobBlockKind::Agent, 0x80000000}};
    std::vector<std::uint8_t> bytes;
    EXPECT_FALSE(WriteCob(document, bytes, error));
    EXPECT_EQ(error, "blockOrder references missing agent");
}

TEST_F(FormatsCobFile, ANewCreatures1PictureIsEncoded) {
    CobDocument document = Read(C1Cob());
    document.agents[0].picture = {1, 2, {0xFF090909, 0xFF080808}}; // the palette is grey without the game
    // With the old indices gone, the writer has to work out new ones from the pixels. On the grey
    // ramp the shade 9 is entry 9 and the shade 8 is entry 8.
    document.agents[0].c1PictureIndices.clear();
    EXPECT_EQ(Text(Read(Save(document)).agents[0].c1PictureIndices), "\x09\x08");
}

TEST_F(FormatsCobFile, StringsOfCreatures1HaveThreeForms) {
    // The lengths stand on both sides of each limit. Up to 254 the length is a single byte; from
    // 255 to 65533 it is 0xFF and two bytes; from 65534 on it is three times 0xFF and four bytes.
    const std::pair<std::size_t, std::string> forms[] = {{254, "\xFE"},
                                                         {255, "\xFF" + Number(255, 2)},
                                                         {65533, "\xFF" + Number(65533, 2)},
                                                         {65534, "\xFF\xFF\xFF" + Number(65534)}};
    for (const auto& [length, prefix] : forms) {
        const std::string text(length, 't');
        std::vector<std::uint8_t> bytes;
        CobWriter::WriteC1String(bytes, text);
        EXPECT_EQ(Text(bytes), prefix + text);
        std::size_t position = 0;
        std::string again;
        EXPECT_TRUE(CobReader::Read(bytes, position, again, error));
        EXPECT_EQ(again, text);
        // The position must end up right behind the text, since the next field of a file is read
        // from there.
        EXPECT_EQ(position, bytes.size());
    }
}

TEST_F(FormatsCobFile, ARemovedAuthorTakesTheEarlierOnesAlong) {
    CobDocument document = Read("cob2" + cobAuthor + cobFile + cobAuthor + CobAgentBlock("Pump"));
    // Had the writer dropped just the last author block, the earlier one would count as the author
    // when the file is read again.
    document.author.present = false;
    EXPECT_EQ(Save(document), "cob2" + cobFile + CobAgentBlock("Pump"));
}

// Each item is a row of the editor.
TEST_F(FormatsCobFile, RefusesFilesOfTooManyItems) {
    // One more than the 10000 that are allowed. The scripts are really there, so it is the limit
    // that stops the reader and not the end of the file.
    std::string scripts;
    for (int i = 0; i < 10001; ++i)
        scripts += C1Text("");
    std::string files;
    for (int i = 0; i < 10001; ++i)
        files += cobFile;
    const std::string c1 =
        C1CobHeader(10001, 0) + scripts + Number(0) + Number(0) + Number(0, 2) + C1Text("a");
    for (const std::string& file : {c1, "cob2" + files})
        EXPECT_EQ(ErrorOf(file), "The file holds more than 10000 scripts and files (likely malformed file)");
}

TEST_F(FormatsCobFile, NamesTheDamage) {
    // The fixed header of an agent block takes 26 bytes; the cases below use 25 of them to fall
    // one short. The four empty strings in texts follow it, then two bytes for the number of event
    // scripts and two for the number of required files. Number(0) therefore fills both counts at
    // once.
    const std::string head(26, '\0');
    const std::string texts(4, '\0');
    // Announces one install script and then ends, so the cases below can append a damaged string
    // or picture.
    const std::string c1 = C1CobHeader(0, 1);
    // The block's size fits its payload, so the damage lies in the fields and not in the block's
    // header.
    const auto agent = [](const std::string& payload) { return "cob2" + CobBlock("agnt", payload); };
    const std::pair<std::string, const char*> cases[] = {
        {"", "File too small to be a COB"},
        {"cob2" + cobFile + "1234567", "C2 COB has trailing bytes after last block"},
        {"cob2agn\x80" + Number(1), "C2 block 'agn\u20ac' extends past EOF"},
        {agent(head.substr(1)), "agnt block too small for fixed header"},
        {agent(head + "name"), "Unterminated NUL string in C2 block"},
        {agent(head + texts), "agnt block truncated before event count"},
        {agent(head + texts + Number(1, 2)), "Unterminated NUL string in C2 block"},
        {agent(head + texts + Number(0, 2)), "agnt block truncated before reqfile count"},
        {agent(head + texts + Number(0, 2) + Number(1, 2)), "agnt block truncated in reqfile type"},
        {agent(head + texts + Number(0) + "123"), "agnt block truncated before picture dims"},
        {agent(head + texts + Number(0) + Number(0xFFFFFFFF)), "agnt block picture extends past block end"},
        {"cob2" + CobBlock("auth", "12345"), "auth block too small for fixed header"},
        {"cob2" + CobBlock("file", "123456789"), "file block too small for fixed header"},
        {"cob2" + CobBlock("file", std::string(6, '\0') + Number(0xFFFFFFFF) + Nul("a")),
         "file block data extends past block end"},
        {Number(2), "Unexpected C1 COB version: 2"},
        {c1.substr(0, 15), "Unexpected end of file (uint32)"},
        {c1.substr(0, 23), "Unexpected end of file (uint16)"},
        {c1, "Unexpected end of file (uint8)"},
        {c1 + "\xFF" + "1", "Unexpected end of file (uint16)"},
        {c1 + "\xFF\xFF\xFF" + "123", "Unexpected end of file (uint32)"},
        {c1 + "\xFF\xFF\xFF" + Number(0xFFFFFFFF), "C1 string length exceeds file size"},
        {c1 + Nul("") + Number(0xFFFFFFFF) + Number(0xFFFFFFFF) + "12", "C1 picture data extends past EOF"},
    };
    for (const auto& [file, expected] : cases)
        EXPECT_EQ(ErrorOf(file), expected);
}

TEST_F(FormatsCobFile, RefusesWhatTheGamesCannotRead) {
    // One more than a 16-bit count can hold: 65536 would be stored as 0.
    const std::vector<std::string> many(65536);
    const struct {
        CobGame game;
        std::function<void(CobDocument&)> change;
        const char* error;
    } cases[] = {
        {CobGame::Creatures1, [](CobDocument& d) { d.agents.resize(2); },
         "Creatures 1 COBs must contain exactly one agent"},
        {CobGame::Creatures1, [](CobDocument& d) { d.embeddedFiles.resize(1); },
         "Creatures 1 COBs cannot contain embedded files"},
        {CobGame::Creatures1, [](CobDocument& d) { d.author.present = true; },
         "Creatures 1 COBs cannot contain an author info block"},
        {CobGame::Creatures1, [](CobDocument& d) { d.agents[0].removeScript = "inst"; },
         "Creatures 1 COBs cannot contain a remove script"},
        {CobGame::Creatures1, [](CobDocument& d) { d.agents[0].requiredFiles.resize(1); },
         "Creatures 1 COBs cannot contain a required-files list"},
        {CobGame::Creatures1, [&](CobDocument& d) { d.agents[0].eventScripts = many; },
         "C1 COB cannot store more than 65535 event scripts"},
        {CobGame::Creatures2, [](CobDocument& d) { d.agents[0].installScripts.resize(2); },
         "Creatures 2 agents may have at most one install script"},
        {CobGame::Creatures2, [&](CobDocument& d) { d.agents[0].eventScripts = many; },
         "Cannot save agent 'Pump\u20ac': C2 agnt block cannot store more than 65535 event scripts (have "
         "65536)"},
        {CobGame::Creatures2, [](CobDocument& d) { d.agents[0] = AgentWithPicture(1, 65536); },
         "Cannot save agent 'Pump\u20ac': picture dimensions 1x65536 don't fit in the agnt block's uint16 "
         "width/height fields"},
        {CobGame{2}, [](CobDocument& d) { d.agents.clear(); }, "COB contains no agents"},
    };
    // The target exists before the save, so the loop can tell whether a refused document has
    // touched it.
    const wxString path = folder.Write("kept.cob", "kept");
    for (const auto& c : cases) {
        CobDocument document;
        document.game = c.game;
        // Each case starts from a new document with one agent and a picture of one pixel, and then
        // makes its own change.
        document.agents = {AgentWithPicture(1, 1)};
        c.change(document);
        EXPECT_FALSE(SaveCob(path, document, error));
        EXPECT_EQ(error.utf8_string(), c.error);
        EXPECT_EQ(folder.Read("kept.cob"), "kept");
    }
}
