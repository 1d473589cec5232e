/*
 * Runs the sample scripts of each game through the checkers and the formatter. ForEachScript loads
 * the dictionary of the game, reads each file of its folder and hands the raw bytes to the test.
 * The formatter works on decoded text, so the tests decode the bytes first. CodeOf then reduces
 * both sides to the tokens that a new layout must leave alone.
 */
#include "DataDirectoryManager.h"
#include "app/CreaturesText.h"
#include "caos/CAOS2COBDirectives.h"
#include "caos/CAOS2PRAYDirectives.h"
#include "caos/CAOSChecker.h"
#include "caos/CAOSFormatter.h"
#include "caos/CAOSSyntax.h"
#include "caos/DataFile.h"
#include "caos/Findings.h"

namespace {

constexpr GameVersion allGames[] = {GameVersion::C1, GameVersion::C2, GameVersion::C3, GameVersion::CV,
                                    GameVersion::SM};

// Calls the test for each script of the game: scripts as players write them.
template <typename Test>
void ForEachScript(GameVersion game, Test test) {
    CAOSSyntax syntax;
    ASSERT_TRUE(syntax.Load(DataDirectoryManager::ResolveDataFile(game, "caos.syntax")));
    const auto folder = std::filesystem::path(SAMPLE_FOLDER) / "scripts" / GameFolderName(game);
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        SCOPED_TRACE(file.path());
        std::string text;
        ASSERT_TRUE(ReadDataFile(wxString::FromUTF8(file.path().string()), text));
        test(text, syntax);
        ++count;
    }
    // An empty folder would let each test pass without having tried a script.
    EXPECT_GT(count, 0) << folder;
}

// Line breaks are what the formatter changes, so they are left out together with the comments. A
// lost or altered comment is therefore not noticed by the comparisons below.
std::vector<CAOSToken> CodeOf(const std::string& text) {
    std::vector<CAOSToken> tokens = Tokenize(text);
    std::erase_if(tokens, [](const CAOSToken& token) {
        return token.kind == CAOSTokenKind::Comment || token.kind == CAOSTokenKind::Newline;
    });
    return tokens;
}

} // namespace

// Each script must pass the general checker and the directive checker that belongs to its game:
// PRAY for the C3 era, COB for the others.
TEST(CaosShippedScripts, GiveNoFindings) {
    for (const GameVersion game : allGames) {
        ForEachScript(game, [game](const std::string& text, const CAOSSyntax& syntax) {
            EXPECT_EQ(Describe(CAOSChecker(syntax, game).Check(text)), Findings());
            const auto directives =
                IsC3Era(game) ? CAOS2PRAYDirectives().Check(text) : CAOS2COBDirectives().Check(text, game);
            EXPECT_EQ(Describe(directives), Findings());
        });
    }
}

// Nor while the program still takes them for scripts of another game.
TEST(CaosShippedScripts, AreNoNotes) {
    for (const GameVersion other : allGames) {
        CAOSSyntax words;
        ASSERT_TRUE(words.Load(DataDirectoryManager::ResolveDataFile(other, "caos.syntax")));
        // Each dictionary meets the scripts of each game, 25 pairs in all. The dictionary that
        // ForEachScript passes in belongs to the scripts' own game and is ignored, since "words"
        // is the one to try.
        for (const GameVersion game : allGames)
            ForEachScript(game, [&](const std::string& text, const CAOSSyntax&) {
                // The header in front makes a loose script look like a script fetched for one
                // event, whatever the file begins with.
                EXPECT_FALSE(CAOSFormatter::IsNotes("scrp 2 13 5 9\n" + DecodeCreaturesText(text), words));
            });
    }
}

// A wrong number of arguments in the dictionary would tear statements apart.
TEST(CaosShippedScripts, AreLaidOutOneStatementALine) {
    for (const GameVersion game : allGames) {
        ForEachScript(game, [](const std::string& text, const CAOSSyntax& syntax) {
            EXPECT_TRUE(CAOSFormatter::IsScript(DecodeCreaturesText(text), syntax));
            std::string layout;
            // The layout is turned back into bytes so that its tokens can be compared with those
            // of the raw file. Encoding fails if the result holds a character that cannot be
            // written in that form.
            ASSERT_TRUE(EncodeCreaturesText(
                CAOSFormatter::Reformat(DecodeCreaturesText(text), syntax, 4, true, true, false), layout));

            const std::vector<CAOSToken> before = CodeOf(text);
            const std::vector<CAOSToken> after = CodeOf(layout);
            // Only the texts are compared, because line and column change with the layout. Ranges
            // of different lengths are unequal, so a lost last token is noticed too.
            ASSERT_TRUE(std::ranges::equal(before, after, {}, &CAOSToken::text, &CAOSToken::text));
            int lastLine = 0;
            for (const CAOSToken& token : after) {
                // Only the first token of a line is judged. An argument in that place shows that a
                // statement was broken in two.
                if (token.line == lastLine) continue;
                const CAOSSyntaxKind kind = syntax.GetTokenKind(token.text);
                EXPECT_TRUE(kind == CAOSSyntaxKind::Command || kind == CAOSSyntaxKind::Flow ||
                            kind == CAOSSyntaxKind::Prefix)
                    << token.text << " begins line " << token.line << " of\n"
                    << layout;
                lastLine = token.line + int(std::ranges::count(token.text, '\n'));
            }
        });
    }
}

// Text that is still being typed is incomplete. Laying it out must neither lose nor split a token,
// and laying out the result again must change nothing.
TEST(CaosShippedScripts, CutAnywhereTheyKeepTheirTokensInAStableLayout) {
    for (const GameVersion game : allGames) {
        ForEachScript(game, [](const std::string& text, const CAOSSyntax& syntax) {
            // Cuts fall at 0, 7, 14 bytes and so on, thus also inside strings, comments and
            // numbers. Length 0 covers the empty text.
            for (std::size_t length = 0; length <= text.size(); length += 7) {
                const wxString cut = DecodeCreaturesText(text.substr(0, length));
                const wxString once = CAOSFormatter::Reformat(cut, syntax, 4, true, true, false);
                ASSERT_EQ(CAOSFormatter::Reformat(once, syntax, 4, true, true, false), once) << cut;
                ASSERT_TRUE(std::ranges::equal(CodeOf(cut.utf8_string()), CodeOf(once.utf8_string()), {},
                                               &CAOSToken::text, &CAOSToken::text))
                    << cut;
            }
        });
    }
}
