#include <fstream>
#include <iterator>

#include "DataDirectoryManager.h"
#include "caos/CAOS2COBDirectives.h"
#include "caos/CAOS2PRAYDirectives.h"
#include "caos/CAOSChecker.h"
#include "caos/CAOSSyntax.h"
#include "caos/Findings.h"

namespace {

std::string ReadScript(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

} // namespace

// Scripts as players write them, one folder for each game.
TEST(CaosShippedScripts, GiveNoFindings) {
    for (const GameVersion game :
         {GameVersion::C1, GameVersion::C2, GameVersion::C3, GameVersion::CV, GameVersion::SM}) {
        CAOSSyntax syntax;
        ASSERT_TRUE(syntax.Load(DataDirectoryManager::ResolveDataFile(game, "caos.syntax")));

        const auto folder = std::filesystem::path(SAMPLE_FOLDER) / "scripts" / GameFolderName(game);
        int count = 0;
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            const std::string text = ReadScript(file.path());
            EXPECT_EQ(Describe(CAOSChecker(syntax, game).Check(text)), Findings()) << file.path();
            const auto directives =
                IsC3Era(game) ? CAOS2PRAYDirectives().Check(text) : CAOS2COBDirectives().Check(text, game);
            EXPECT_EQ(Describe(directives), Findings()) << file.path();
            ++count;
        }
        EXPECT_GE(count, 20) << folder;
    }
}
