/*
 * Covers the digests and the data folders that rely on them. A user's copy of a data file is
 * preferred over the installed one, SyncUserDataFile creates or removes that copy, and
 * CleanupShippedFiles deletes copies of what the program ships anyway. The cleanup test builds a
 * folder with copies, other files and links, and checks after each run what is left.
 */
#include "DataDirectoryManager.h"

#include <wx/stdpaths.h>

#include "app/Sha256.h"
#include "support/TestFolder.h"

namespace fs = std::filesystem;

TEST(AppSha256, KnownDigests) {
    EXPECT_EQ(Sha256Hex("abc", 3), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Sha256Hex("", 0), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(FileSha256("/missing"), "");
}

TEST(AppDataFolders, TheUsersCopyComesFirst) {
    const TestFolder folder;
    folder.Write("caos.syntax", "installed");
    const wxString copy = GetUserDataDir() + "/data/c3/mine.syntax";

    // With neither a source nor a copy there is nothing to do: the call succeeds and doesn't even
    // create the folder. A path still comes back for the file.
    EXPECT_TRUE(
        DataDirectoryManager::SyncUserDataFile(GameVersion::C3, "mine.syntax", folder.Path("missing")));
    EXPECT_FALSE(wxDirExists(GetUserDataDir() + "/data"));
    EXPECT_NE(DataDirectoryManager::ResolveDataFile(GameVersion::C3, "mine.syntax"), "");

    EXPECT_TRUE(
        DataDirectoryManager::SyncUserDataFile(GameVersion::C3, "mine.syntax", folder.Path("caos.syntax")));
    EXPECT_EQ(DataDirectoryManager::ResolveDataFile(GameVersion::C3, "mine.syntax"), copy);
    EXPECT_EQ(FileSha256(copy), FileSha256(folder.Path("caos.syntax")));

    // A source that has gone takes the user's copy with it.
    EXPECT_TRUE(
        DataDirectoryManager::SyncUserDataFile(GameVersion::C3, "mine.syntax", folder.Path("missing")));
    EXPECT_FALSE(wxFileExists(copy));
    // A value that is no known game falls back to the folder of c1.
    EXPECT_TRUE(
        DataDirectoryManager::ResolveDataFile(static_cast<GameVersion>(6), "a").EndsWith("/data/c1/a"));
}

TEST(AppDataFolders, CopiesOfShippedFilesAreRemoved) {
    const fs::path shipped = DataDirectoryManager::ShippedDataPath("c3").utf8_string();
    // Stops here if the shipped data isn't there, as the copies below are made from this file.
    ASSERT_TRUE(fs::exists(shipped / "stimuli.txt"));
    const TestFolder user, elsewhere;
    const fs::path data = user.path / "data";
    const auto cleanUp = [&] { DataDirectoryManager::CleanupShippedFiles(user.Path()); };
    for (const char* folder : {"c1", "c2/inner", "c3", "cv"})
        fs::create_directories(data / folder);
    // Only the first is a copy in the place it is shipped to. The other two have the same bytes,
    // but one has another name and one lies directly in data, so both are kept.
    for (const char* copy : {"c3/stimuli.txt", "c1/mine.txt", "stimuli.txt"})
        fs::copy_file(shipped / "stimuli.txt", data / copy);
    user.Write("data/cv/.hidden", "");

    cleanUp();
    // Folders left empty are removed, nested ones too, whereas a hidden file is enough to keep cv.
    EXPECT_FALSE(fs::exists(data / "c3"));
    EXPECT_FALSE(fs::exists(data / "c2"));
    for (const char* kept : {"c1/mine.txt", "stimuli.txt", "cv/.hidden"})
        EXPECT_TRUE(fs::exists(data / kept)) << kept;

    // What lies behind a link is not the program's.
    fs::copy_file(shipped / "stimuli.txt", elsewhere.path / "stimuli.txt");
    // This name is free because the first cleanup removed the real c3.
    fs::create_directory_symlink(elsewhere.path, data / "c3");
    cleanUp();
    EXPECT_TRUE(fs::exists(data / "c3/stimuli.txt"));
    // Deletes the link but not the folder behind it, so the file in elsewhere can still be read on
    // the next line.
    fs::remove_all(data);
    elsewhere.Write("c3/stimuli.txt", elsewhere.Read("stimuli.txt"));
    // Now data itself is the link, with a real c3 behind it.
    fs::create_directory_symlink(elsewhere.path, data);
    cleanUp();
    EXPECT_TRUE(fs::exists(data / "c3/stimuli.txt"));

    fs::remove_all(data);
    fs::create_directories(data / "c3");
    // This time the file is the link: its content matches the shipped file, but it is no copy and
    // stays.
    fs::create_symlink(shipped / "stimuli.txt", data / "c3/stimuli.txt");
    cleanUp();
    EXPECT_TRUE(fs::exists(data / "c3/stimuli.txt"));
    fs::remove_all(data);
    fs::create_directories(data);
    // With nothing in it, the data folder itself is removed.
    cleanUp();
    EXPECT_FALSE(fs::exists(data));
}
