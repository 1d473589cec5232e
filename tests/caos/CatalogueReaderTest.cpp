/*
 * Checks the reading of catalogue files, from single tokens up to finding the folders of a game.
 * Most tests write small files into a TestFolder and let ReadAll collect names from them; the map
 * it fills is keyed by three numbers. What is already in the maps matters, because a later block
 * replaces an earlier one only with OVERRIDE.
 */
#include "caos/CatalogueReader.h"
#include "support/TestFolder.h"

namespace {

using Token = std::pair<CatalogueToken, std::string>;

// Collects tokens until the reader reports End or Error. End is not listed, but Error is, as the
// last token.
std::vector<Token> Tokens(const std::string& content) {
    CatalogueReader reader(content);
    std::vector<Token> tokens;
    std::string text;
    for (;;) {
        const CatalogueToken token = reader.Tokenize(text);
        if (token == CatalogueToken::End) return tokens;
        // The text is not compared after an error, so it is blanked here.
        tokens.emplace_back(token, token == CatalogueToken::Error ? "" : text);
        if (token == CatalogueToken::Error) return tokens;
    }
}

// Passes null for the categories, which ReadAll accepts when only names are wanted.
CatalogueReader::SpeciesNames NamesIn(const std::string& content) {
    const TestFolder folder;
    folder.Write("a.catalogue", content);
    CatalogueReader::SpeciesNames names;
    CatalogueReader::ReadAll(folder.Path(), names, nullptr);
    return names;
}

// All blocks made here share the numbers 1 2 3, so files with this content compete for one key.
std::string Help(const std::string& name) {
    return "TAG \"Agent Help 1 2 3\" \"" + name + "\"\n";
}

} // namespace

TEST(CaosCatalogueReader, SplitsFilesIntoTokens) {
    using enum CatalogueToken;
    // A # or * begins a comment at the start of a line, but inside a word # is an ordinary
    // character, as is a quote. "-5" is a word because of its sign, and "12ab" falls into a number
    // and a word. The length 7 is given since the string ends in a null character, which would
    // otherwise be cut off.
    EXPECT_EQ(Tokens("# comment\n* another\nTAG\"a#b -5 12ab \"a \\\"b\\\\\\n\\0\"x"),
              (std::vector<Token>{{Word, "TAG\"a#b"},
                                  {Word, "-5"},
                                  {Number, "12"},
                                  {Word, "ab"},
                                  {String, std::string("a \"b\\\n\0", 7)},
                                  {Word, "x"}}));
    // An unclosed string, a line break in a string, an unknown escape, a backslash at the end and
    // a stray byte outside a string each give an error at once.
    for (const char* broken : {"\"open", "\"open\n\"", "\"\\q\"", "\"\\", "\x80"})
        EXPECT_EQ(Tokens(broken), (std::vector<Token>{{Error, ""}})) << broken;
}

TEST(CaosCatalogueReader, ReadsAgentsAndCategories) {
    const TestFolder folder;
    // Only the first string after a tag is taken as the name. The tag has to match exactly, so two
    // spaces or a small letter lose the block, and so does a number too large to hold. The count 9
    // of the array is not held against its two strings.
    folder.Write("a.catalogue", "\"before any block\" word\n"
                                "TAG \"Agent Help 2 21 30000\" \"Egg\" \"Lays eggs\"\n"
                                "TAG \"Agent Help  2 21 5\" \"no\" TAG \"agent help 2 21 5\" \"no\"\n"
                                "TAG \"Agent Help 2 21 99999999999\" \"no\"\n"
                                "ARRAY \"Agent Categories\" 9 \"A\" \"\xC4\"\n"
                                "TAG \"Agent Categories\" \"no\"\n");
    // The ending is recognised in capitals too. "later" comes without OVERRIDE and does not
    // displace "Egg", which relies on a.catalogue being read first. The array of one string
    // replaces entry 0 and leaves entry 1 standing. The array without a count ends the file, so
    // the tag behind it is not read.
    folder.Write("b.CATALOGUE", "TAG \"Agent Help 2 21 30000\" \"later\"\n"
                                "TAG OVERRIDE \"Agent Help 3 1 1\" \"Lift\"\n"
                                "ARRAY OVERRIDE \"Agent Categories\" 1 \"B\"\n"
                                "ARRAY \"no count\" \"x\" TAG \"Agent Help 5 5 5\" \"unread\"");
    CatalogueReader::SpeciesNames names = {{{3, 1, 1}, "old"}};
    CatalogueReader::CategoryNames categories;
    EXPECT_TRUE(CatalogueReader::ReadAll(folder.Path(), names, &categories));
    EXPECT_EQ(names, (CatalogueReader::SpeciesNames{{{2, 21, 30000}, "Egg"}, {{3, 1, 1}, "Lift"}}));
    // The single byte C4 has become the two bytes of UTF-8.
    EXPECT_EQ(categories, (CatalogueReader::CategoryNames{{0, "B"}, {1, "\xC3\x84"}}));
}

TEST(CaosCatalogueReader, ANumberBetweenStringsEndsTheFile) {
    // What was read before the number stays, and only the block after it is lost.
    EXPECT_EQ(NamesIn(Help("read") + "5 TAG \"Agent Help 4 4 4\" \"unread\"").size(), 1u);
    const TestFolder folder;
    CatalogueReader::SpeciesNames names;
    folder.Write("a.catalogue", "5");
    // A file that begins with the number yields nothing, and ReadAll reports failure.
    EXPECT_FALSE(CatalogueReader::ReadAll(folder.Path(), names, nullptr));
    EXPECT_FALSE(CatalogueReader::ReadAll(folder.Path("missing"), names, nullptr));
}

TEST(CaosCatalogueReader, ChoosesOneLanguage) {
    struct Case {
        std::vector<std::string> files;
        std::string chosen;
    };
    // The ending -en wins if written in small letters, then the file without a language. Failing
    // both, the choice agrees with byte order: "S-EN-GB" sorts before "S-de" because capitals come
    // first, while "S-en-GB" sorts after it.
    const Case cases[] = {
        {{"S.catalogue", "S-de.catalogue", "S-en.catalogue"}, "S-en.catalogue"},
        {{"S.catalogue", "S-de.catalogue", "S-EN.catalogue"}, "S.catalogue"},
        {{"S-de.catalogue"}, "S-de.catalogue"},
        {{"S-de.catalogue", "S-EN-GB.catalogue"}, "S-EN-GB.catalogue"},
        {{"S-de.catalogue", "S-en-GB.catalogue"}, "S-de.catalogue"},
        {{"S-fr.catalogue", "s.txt", ".catalogue"}, "S-fr.catalogue"},
    };
    for (const Case& c : cases) {
        const TestFolder folder;
        for (const std::string& file : c.files)
            folder.Write(file, Help(file));
        CatalogueReader::SpeciesNames names;
        EXPECT_TRUE(CatalogueReader::ReadAll(folder.Path(), names, nullptr));
        // Each file holds its own name, so the entry tells which one was read. The extra
        // parentheses keep the macro from splitting its arguments at the commas in the braces.
        EXPECT_EQ((names[{1, 2, 3}]), c.chosen);
    }
}

TEST(CaosCatalogueReader, FindsTheCataloguesOfAGame) {
    const TestFolder folder;
    const auto find = [&](const char* name) {
        std::vector<std::string> found;
        // Paths are made relative to the test folder, whose own place differs between runs.
        for (const wxString& each : CatalogueReader::CatalogueDirectories(folder.Path(name)))
            found.push_back(std::filesystem::path(each.utf8_string()).lexically_relative(folder.path));
        return found;
    };
    using Folders = std::vector<std::string>;
    std::filesystem::create_directories(folder.path / "Game/Bootstrap");
    // Without a catalogue folder on disk the list is empty, rather than holding a path that
    // doesn't exist.
    EXPECT_EQ(find("Game/Bootstrap"), Folders());

    std::filesystem::create_directories(folder.path / "Game/catalogue");
    EXPECT_EQ(find("Game/Bootstrap/"), Folders{"Game/catalogue"});

    std::filesystem::create_directories(folder.path / "Game/My Catalogue/More");
    // The values may be bare or quoted, differ in case from the folders on disk, and end in spaces
    // or a backslash. Three are named but two are expected: auxiliary number 3 comes without a
    // number 2.
    folder.Write("Game/Machine.cfg", "\"Catalogue Directory\"  my catalogue \r\n"
                                     "\"Auxiliary 1 Catalogue Directory\" \"My Catalogue\\More\\\"\r\n"
                                     "\"Auxiliary 3 Catalogue Directory\" catalogue\r\n");
    EXPECT_EQ(find("Game/Bootstrap/").size(), 2u);
    // The game's folder itself works as well as its Bootstrap folder, and the main directory comes
    // before the auxiliary ones.
    EXPECT_EQ(find("Game").front(), "Game/My Catalogue");
}
