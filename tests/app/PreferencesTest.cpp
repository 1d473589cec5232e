/*
 * Checks that settings survive a trip through the configuration file, and that damaged or strange
 * files neither break loading nor lose entries the program does not know. Tests either write raw
 * text with Store and load it, or save one Preferences object and load another, so that nothing is
 * compared with values still in memory. They share the single file at GetConfigPath, which the
 * fixture removes before and after each test. The later tests cover resetting, the report of
 * failed saves, and the limits of the lists.
 */
#include "app/Preferences.h"

#include <filesystem>
#include <random>

#include <wx/filename.h>
#include <wx/log.h>

#include "app/FileBytes.h"
#include "app/LogCollector.h"

namespace {

struct AppPreferences : testing::Test {
    AppPreferences() { wxRemoveFile(Preferences::GetConfigPath()); }
    ~AppPreferences() override { wxRemoveFile(Preferences::GetConfigPath()); }

    // Returns void because a fatal assertion needs that. It leaves only this function, so the
    // caller goes on after a failure.
    static void Store(const std::string& content) {
        wxString error;
        ASSERT_TRUE(AtomicWriteFile(Preferences::GetConfigPath(), content, error));
    }
    static std::string Stored() {
        std::vector<std::uint8_t> bytes;
        wxString error;
        ReadFileBytes(Preferences::GetConfigPath(), bytes, error);
        return {bytes.begin(), bytes.end()};
    }
    // Loads into a new object, so no value of an earlier load can show through.
    static Preferences LoadFrom(const std::string& content) {
        Store(content);
        Preferences preferences;
        preferences.Load();
        return preferences;
    }
    wxLogNull silent;
};

} // namespace

TEST_F(AppPreferences, MissingFileAndMissingKeysDiffer) {
    Preferences fresh;
    fresh.Load();
    // Without a file the layout mode is 1, but a file that merely lacks the key gives 0, as below.
    EXPECT_EQ(fresh.layoutMode, 1);
    EXPECT_EQ(fresh.globalHotkey, "Ctrl+`");

    const Preferences loaded = LoadFrom("[Editor]\nFontName=Mono\nFontSize=14\n[Window]\nWidth=1000\n");
    EXPECT_EQ(loaded.layoutMode, 0);
    // The command line has no font of its own in this file and takes that of the editor.
    EXPECT_EQ(loaded.commandLineFontName, "Mono");
    EXPECT_EQ(loaded.commandLineFontSize, 14);
    EXPECT_EQ(loaded.windowWidth, 1000);
    // A width alone is used but does not count as a stored size.
    EXPECT_FALSE(loaded.windowSizeStored);
    EXPECT_TRUE(loaded.autoRecoveryEnabled);

    // An empty file, one of zero bytes and one with only a foreign group are treated like a
    // missing file, hence 1 and not 0.
    for (const std::string& damaged :
         {std::string(), std::string(500, '\0'), std::string("[Other]\nKey=1\n")})
        EXPECT_EQ(LoadFrom(damaged).layoutMode, 1) << "says no more than a missing file";
}

TEST_F(AppPreferences, ValuesOutOfRangeAreBroughtBack) {
    struct Case {
        const char *group, *key;
        // A pointer to the member under test, so that one loop can check different settings.
        int Preferences::*field;
        const char* stored;
        int loaded;
    };
    // Numbers that fit an int are mostly moved to the nearest limit: font size 3 becomes 6 and 100
    // becomes 72. Numbers too large for an int give the default instead, as 5000000000 gives a
    // width of 900. A window height of 1 also gives 650 and not a smallest height.
    const Case cases[] = {
        {"Editor", "FontSize", &Preferences::fontSize, "3", 6},
        {"Editor", "FontSize", &Preferences::fontSize, "100", 72},
        {"Editor", "FontSize", &Preferences::fontSize, "99999999999999999999", 10},
        {"Editor", "TabWidth", &Preferences::tabWidth, "0", 1},
        {"Editor", "TabWidth", &Preferences::tabWidth, "12", 8},
        {"CommandLine", "Opacity", &Preferences::overlayOpacity, "5", 20},
        {"CommandLine", "Opacity", &Preferences::overlayOpacity, "150", 100},
        {"CommandLine", "FontSize", &Preferences::commandLineFontSize, "1", 6},
        {"General", "Theme", &Preferences::theme, "7", 2},
        {"General", "Theme", &Preferences::theme, "0", 0},
        {"General", "LayoutMode", &Preferences::layoutMode, "abc", 0},
        {"General", "LayoutMode", &Preferences::layoutMode, "1", 1},
        {"Window", "Width", &Preferences::windowWidth, "5000000000", 900},
        {"Window", "Height", &Preferences::windowHeight, "1", 650},
        {"Editor", "ZoomLevel", &Preferences::zoomLevel, "-2000000000", -100},
        {"Editor", "ZoomLevel", &Preferences::zoomLevel, "50", 50},
    };
    for (const Case& each : cases) {
        const std::string content =
            std::string("[") + each.group + "]\n" + each.key + "=" + each.stored + "\n";
        EXPECT_EQ(LoadFrom(content).*each.field, each.loaded) << content;
    }
    EXPECT_EQ(LoadFrom("[General]\nDefaultGameVersion=6\n").defaultGameVersion, GameVersion::C3);
    EXPECT_EQ(LoadFrom("[General]\nDefaultGameVersion=5\n").defaultGameVersion, GameVersion::SM);
    // One negative coordinate discards the whole position, even though Y alone would be usable.
    EXPECT_EQ(LoadFrom("[Window]\nX=-5\nY=100\n").windowPosition, wxPoint(-1, -1));
    EXPECT_TRUE(LoadFrom("[Editor]\nIndentUseTabs=-3\n").indentUseTabs);
}

TEST_F(AppPreferences, AllComesBack) {
    Preferences saved;
    saved.windowPosition = {5, 0};
    // Dollar signs, backslashes, percent signs and quotes have a meaning in configuration files or
    // in the expansion of variables; they must come back literally. The values below add spaces at
    // either end, line breaks and tabs.
    saved.wikiUrlTemplate = "https://example.org/$HOME/\\%s?a=\"b\"";
    saved.auiPerspective = " layout2|name=a;caption=\xC3\xA9\n\t|";
    saved.errorBeep = true;
    saved.defaultGameVersion = GameVersion::C1;
    saved.recentFiles = {"/games/a b.cos", wxString::FromUTF8("/games/\xE6\xBC\xA2.cos")};
    saved.SetGameOfScript("/games/a b.cos", {GameVersion::C3, "Creatures 3"});
    saved.SetGameOfScript("/games/\\\"c.cos ", GameVersion::C1);
    saved.gameFolders = {"/games/Docking Station", "/games/ds-2"};
    // The second colour is invalid. It must not be written, so only "comment" is expected after
    // loading.
    saved.lightColourOverrides = {{"comment", wxColour(1, 2, 255)}, {"bad", wxColour()}};
    saved.shortcuts = {{"file.new", "Ctrl+Shift+N"}, {"file.open", ""}};
    // An expression without a name, one of several lines and a set without expressions must all be
    // kept.
    saved.watchSets = {{"norns", {{"", "outv totl 4 0 0"}, {"money", "outs \"$5\"\nouts \"a\\b\""}}},
                       {"empty", {}}};
    saved.Save();

    Preferences loaded;
    loaded.Load();
    EXPECT_EQ(loaded.windowPosition, saved.windowPosition);
    EXPECT_TRUE(loaded.windowSizeStored);
    EXPECT_EQ(loaded.wikiUrlTemplate, saved.wikiUrlTemplate);
    EXPECT_EQ(loaded.auiPerspective, saved.auiPerspective);
    EXPECT_TRUE(loaded.errorBeep);
    EXPECT_EQ(loaded.defaultGameVersion, GameVersion::C1);
    EXPECT_EQ(loaded.recentFiles, saved.recentFiles);
    EXPECT_EQ(NameOfGame(loaded.GetGameOfScript("/games/a b.cos")), "Creatures 3");
    EXPECT_EQ(loaded.GetGameOfScript("/games/\\\"c.cos ").version, GameVersion::C1);
    EXPECT_EQ(loaded.gameFolders, saved.gameFolders);
    EXPECT_EQ(loaded.lightColourOverrides, (std::map<wxString, wxColour>{{"comment", wxColour(1, 2, 255)}}));
    EXPECT_EQ(loaded.shortcuts, saved.shortcuts);
    ASSERT_EQ(loaded.watchSets.size(), 2u);
    EXPECT_EQ(loaded.watchSets[0].expressions[0].name, "");
    EXPECT_EQ(loaded.watchSets[0].expressions[1].caos, saved.watchSets[0].expressions[1].caos);
    EXPECT_TRUE(loaded.watchSets[1].expressions.empty());
}

TEST_F(AppPreferences, UnknownEntriesSurviveAndRemovedOnesGo) {
    // The list has a gap at File0, and File12 is not taken over. Saving numbers the entries from 0
    // again, so /b.cos moves from File1 to File0.
    Preferences preferences = LoadFrom("[Later]\nFeature=on\n[RecentFiles]\nFile1=/b.cos\nFile12=/c.cos\n"
                                       "[Colors.Dark]\ntext=#010203\ncomment=nonsense\n");
    EXPECT_EQ(preferences.recentFiles, std::vector<wxString>{"/b.cos"});
    preferences.Save();
    const std::string content = Stored();
    EXPECT_NE(content.find("[Later]\nFeature=on\n"), std::string::npos) << content;
    EXPECT_NE(content.find("File0=/b.cos\n"), std::string::npos) << content;
    EXPECT_NE(content.find("IndentUseTabs=0\n"), std::string::npos) << content;
    // Searching for "File1" also finds "File12", so this covers both old entries.
    for (const char* gone : {"File1", "comment=", "[Window]\nX"})
        EXPECT_EQ(content.find(gone), std::string::npos) << content;
}

TEST_F(AppPreferences, NonsenseNeitherStopsNorLosesAnything) {
    using namespace std::string_literals;
    // Counts of two billion must not lead to that many sets. Set7 is found by its name and keeps
    // its one expression, although that has number 3; Set8 has no name and is left out.
    const Preferences huge =
        LoadFrom("[WatchSets]\nCount=2000000000\n[WatchSets/Set7]\nName=far\nCount=2000000000\n"
                 "Expr3_CAOS=outv 1\n[WatchSets/Set8]\nExpr0_CAOS=outv 2\n");
    ASSERT_EQ(huge.watchSets.size(), 1u);
    EXPECT_EQ(huge.watchSets[0].expressions.size(), 1u);

    // The suffix s keeps the zero byte and what follows; without it the text would end after
    // "junk". The valid group at the end must still be read.
    EXPECT_EQ(LoadFrom("junk\0\n[\n[General\n[]\n=\n[/]\n[..]\n!a=\\\n[General]\nTheme=1\n"s).theme, 1);

    // The seed is fixed, and the standard defines the numbers of this generator, so a failing
    // round can be repeated.
    std::mt19937 random(1);
    const std::string alphabet = "[]=\\/.\"!#;\n\r\0\xFF\xC3 aT1$%"s;
    for (int round = 0; round < 100; ++round) {
        std::string content = "[Later]\nFeature=on\n";
        // Takes the four beginnings in turn, so that the random text lands in different groups, 25
        // rounds each.
        content += std::array{"", "[Shortcuts]\n", "[Colors.Dark]\n", "[WatchSets]\nCount=9\n"}[round % 4];
        for (int i = 0; i < 200; ++i)
            content += alphabet[random() % alphabet.size()];
        Preferences preferences = LoadFrom(content);
        preferences.fontSize = 33;
        preferences.Save();
        // The entry from before the random text must survive, and the new font size must win over
        // anything that text may have set.
        ASSERT_NE(Stored().find("Feature=on"), std::string::npos) << content;
        preferences.Load();
        ASSERT_EQ(preferences.fontSize, 33) << content;
    }
}

TEST_F(AppPreferences, NothingIsSavedAfterAReset) {
    Preferences preferences;
    preferences.Save();
    EXPECT_TRUE(wxFileExists(Preferences::GetConfigPath()));
    preferences.ResetToDefaults();
    // The reset removes the file, and a later save of the same object, for example at exit, must
    // not bring it back.
    preferences.Save();
    EXPECT_FALSE(wxFileExists(Preferences::GetConfigPath()));
}

TEST_F(AppPreferences, WatchSetsAndTheGamesOfScriptsOutlastAReset) {
    Preferences preferences;
    preferences.layoutMode = 0;
    preferences.shortcuts = {{"file.new", "Ctrl+Shift+N"}};
    preferences.watchSets = {{"norns", {{"", "outv totl 4 0 0"}}}};
    preferences.recentFiles = {"/ball.cos"};
    preferences.SetGameOfScript("/ball.cos", GameVersion::C2);
    preferences.gameFolders = {"/games/ds-2"};
    preferences.Save();
    preferences.ResetToDefaults();
    preferences.Save();

    Preferences loaded;
    loaded.Load();
    EXPECT_EQ(loaded.GetGameOfScript("/ball.cos").version, GameVersion::C2);
    EXPECT_EQ(loaded.gameFolders, preferences.gameFolders);
    EXPECT_TRUE(loaded.recentFiles.empty());
    ASSERT_EQ(loaded.watchSets.size(), 1u);
    EXPECT_EQ(loaded.watchSets[0].expressions.at(0).caos, "outv totl 4 0 0");
    // The file still exists here, yet the layout mode is 1 as without a file, and not the 0 of a
    // missing key.
    EXPECT_EQ(loaded.layoutMode, 1);
    EXPECT_FALSE(loaded.windowSizeStored);
    EXPECT_TRUE(loaded.shortcuts.empty());
}

TEST_F(AppPreferences, AFailureToSaveIsToldOnceUntilASaveSucceeds) {
    const Preferences preferences;
    // Undoes the fixture's wxLogNull, which would keep messages from the collector.
    wxLog::EnableLogging(true);
    const auto messageOfSaving = [&] {
        const LogCollector log;
        preferences.Save();
        return log.messages;
    };
    // A folder with content at the temporary name keeps the save from creating its file there.
    const wxString obstacle = Preferences::GetConfigPath() + ".naro-tmp";
    // In each round the first failure is reported and the second is not. The successful save at
    // the end resets this, which the second round proves by getting a message again.
    for (int round = 0; round < 2; ++round) {
        wxFileName::Mkdir(obstacle + "/full", wxS_DIR_DEFAULT, wxPATH_MKDIR_FULL);
        EXPECT_NE(messageOfSaving(), "");
        EXPECT_EQ(messageOfSaving(), "");
        wxFileName::Rmdir(obstacle, wxPATH_RMDIR_RECURSIVE);
        EXPECT_EQ(messageOfSaving(), "");
    }

    // A file that cannot be read is left alone.
    const std::string path = Preferences::GetConfigPath().utf8_string();
    // 4 GiB, too much to be read. Saving over it would lose entries that could not be loaded, so
    // the size must be unchanged at the end.
    constexpr std::uintmax_t tooLarge = std::uintmax_t(1) << 32;
    std::filesystem::resize_file(path, tooLarge);
    EXPECT_TRUE(messageOfSaving().StartsWith("\nYour settings could not be saved.\n"));
    EXPECT_EQ(messageOfSaving(), "");
    EXPECT_EQ(std::filesystem::file_size(path), tooLarge);
}

TEST_F(AppPreferences, ListsOfTheUser) {
    Preferences preferences;
    // Eleven files go into a list of ten, so /0.cos drops out. Adding /5.cos again only moves it
    // to the front; /5.COS counts as another file and pushes out /1.cos, which leaves /2.cos last.
    for (int i = 0; i < 11; ++i)
        preferences.AddRecentFile(wxString::Format("/%d.cos", i));
    preferences.AddRecentFile("/5.cos");
    preferences.AddRecentFile("/5.COS");
    ASSERT_EQ(preferences.recentFiles.size(), 10u);
    EXPECT_EQ(preferences.recentFiles[0], "/5.COS");
    EXPECT_EQ(preferences.recentFiles[1], "/5.cos");
    EXPECT_EQ(preferences.recentFiles[9], "/2.cos");

    // One script more than the 200 that are kept, so /0.cos is forgotten. Setting /1.cos again
    // replaces its entry and pushes out nothing, so /2.cos is still known.
    for (int i = 0; i < 201; ++i)
        preferences.SetGameOfScript(wxString::Format("/%d.cos", i), GameVersion::CV);
    preferences.SetGameOfScript("/1.cos", GameVersion::C2);
    EXPECT_EQ(preferences.scriptGames.size(), 200u);
    EXPECT_EQ(preferences.GetGameOfScript("/0.cos").version, GameVersion::None);
    EXPECT_EQ(preferences.GetGameOfScript("/1.cos").version, GameVersion::C2);
    EXPECT_EQ(preferences.GetGameOfScript("/2.cos").version, GameVersion::CV);

    // With two sets of the same name, setting "a" replaces the first and keeps the count, "c" is
    // appended, and removing "a" takes both away.
    preferences.watchSets = {{"a", {}}, {"b", {}}, {"a", {}}};
    preferences.SetWatchSet({"a", {{"x", "outv 1"}}});
    preferences.SetWatchSet({"c", {}});
    EXPECT_EQ(preferences.watchSets.size(), 4u);
    EXPECT_EQ(preferences.watchSets[0].expressions.size(), 1u);
    preferences.RemoveWatchSet("a");
    ASSERT_EQ(preferences.watchSets.size(), 2u);
    EXPECT_EQ(preferences.watchSets[0].name, "b");
}
