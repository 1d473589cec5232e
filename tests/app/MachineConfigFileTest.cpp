/*
 * Checks how quoted keys and their values are parsed from configuration text, how Windows-style
 * folder names become real paths on a file system that heeds case, and how numbered folder entries
 * are collected. The first test needs no files; the others work in a small folder tree that the
 * fixture creates.
 */
#include "app/MachineConfigFile.h"

#include "support/TestFolder.h"

namespace fs = std::filesystem;

TEST(AppMachineConfigFile, ReadsEntries) {
    const struct {
        const char* line;
        const char* value; // null: no entry
    } cases[] = {
        {R"("Key" "C:\Games\DS\")", "C:\\Games\\DS\\"},
        {"\"Key\"   Docking Station   ", "Docking Station"},
        {"\"Key\"\tvalue\r", "value"},
        {"before \"Key\" \"no end ", "no end"},
        {"\"Key\" \"inner \" after", "inner"},
        {"\"Key\" \"  \"", "  "},
        {"\"Key\" \"\"", ""},
        {"\"Key\"", nullptr},
        {"\"Key\" \t\r", nullptr},
        {"\"Key value", nullptr},
        {"Key value", nullptr},
        {"", nullptr},
    };
    for (const auto& [line, value] : cases) {
        SCOPED_TRACE(line);
        const auto values = ParseMachineConfig(line);
        EXPECT_EQ(values, value ? MachineConfigValues({{"Key", value}}) : MachineConfigValues());
    }
    // Keys differ by case, and the last line with the same key wins.
    EXPECT_EQ(ParseMachineConfig("\"Key\" 1\r\n\"key\" 2\r\n\"Key\" 3"),
              (MachineConfigValues{{"Key", "3"}, {"key", "2"}}));
}

class AppMachineConfigFolders : public testing::Test {
protected:
    AppMachineConfigFolders() {
        for (const char* name : {"Game/Images", "Game/more", "Shared/Images"})
            fs::create_directories(root / name);
    }

    const TestFolder folder;
    // Refers into folder, and game is built from it, so the three must stay declared in this
    // order.
    const fs::path& root = folder.path;
    const std::string game = root / "Game";
};

TEST_F(AppMachineConfigFolders, ResolvesAFolderFromThatOfTheFile) {
    EXPECT_EQ(MachineConfigFolder("images", game), game + "/Images");
    // From Game up to the root, where SHARED finds Shared; the dot and the empty part between the
    // backslashes drop out. Parts that do not exist, as in the next line, keep their spelling.
    EXPECT_EQ(MachineConfigFolder("..\\SHARED\\.\\\\images", game), root / "Shared/Images");
    EXPECT_EQ(MachineConfigFolder("New\\Folder", game), game + "/New/Folder");
    EXPECT_EQ(MachineConfigFolder("/else/../where", game), "/where");
    EXPECT_EQ(MachineConfigFolder("Q:\\Games", game), "Q:/Games");
    EXPECT_EQ(MachineConfigFolder("", game), "");
}

TEST_F(AppMachineConfigFolders, ListsExistingFoldersUpToTheFirstMissingNumber) {
    // Entry 1 names a missing folder and 2 is empty, so both are skipped. Number 4 has no entry,
    // which ends the search before 5, although its folder exists.
    const wxString file =
        folder.Write("Game/machine.cfg", "\"Images Directory\" Images\n"
                                         "\"Auxiliary 1 Images Directory\" \"gone\"\n"
                                         "\"Auxiliary 2 Images Directory\" \"\"\n"
                                         "\"Auxiliary 3 Images Directory\" \"..\\shared\\images\"\n"
                                         "\"Auxiliary 5 Images Directory\" \"more\"\n"
                                         "\"Title\" \"\xc9t\xe9\"\n");
    MachineConfigValues values;
    ASSERT_TRUE(ReadMachineConfigFile(file.utf8_string(), values));
    EXPECT_EQ(MachineConfigFolders(values, "Images Directory", game),
              (std::vector<std::string>{game + "/Images", root / "Shared/Images"}));
    EXPECT_EQ(values["Title"], "Été") << "files of Windows games are not UTF-8";

    // A failed read leaves the earlier values in place.
    EXPECT_FALSE(ReadMachineConfigFile(game + "/missing.cfg", values));
    EXPECT_EQ(values["Title"], "Été");
}
