#include "DataDirectoryManager.h"

#include <wx/stdpaths.h>

#include "app/Sha256.h"
#include "support/TestFolder.h"

namespace fs = std::filesystem;

TEST(AppSha256, KnownDigests) {
    EXPECT_EQ(Sha256Hex("abc", 3), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Sha256Hex("", 0), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    const std::string million(1000000, 'a');
    EXPECT_EQ(Sha256Hex(million.data(), million.size()),
              "cdc76e5c9914fb9281a1c7e284d73e67f1809a48a497200e046d39ccc7112cd0");
    EXPECT_EQ(Sha256Hex("abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq", 56),
              "248d6a61d20638b8e5c026930c3e6039a33ce45964ff2167f6ecedd419db06c1");
    EXPECT_EQ(FileSha256("/missing"), "");
}

TEST(AppDataFolders, TheUsersCopyComesFirst) {
    const TestFolder folder;
    folder.Write("caos.syntax", "installed");
    const wxString copy = GetUserDataDir() + "/data/c3/mine.syntax";

    EXPECT_TRUE(
        DataDirectoryManager::SyncUserDataFile(GameVersion::C3, "mine.syntax", folder.Path("missing")));
    EXPECT_FALSE(wxDirExists(GetUserDataDir() + "/data"));
    EXPECT_NE(DataDirectoryManager::ResolveDataFile(GameVersion::C3, "mine.syntax"), "");

    EXPECT_TRUE(
        DataDirectoryManager::SyncUserDataFile(GameVersion::C3, "mine.syntax", folder.Path("caos.syntax")));
    EXPECT_EQ(DataDirectoryManager::ResolveDataFile(GameVersion::C3, "mine.syntax"), copy);
    EXPECT_EQ(FileSha256(copy), FileSha256(folder.Path("caos.syntax")));

    EXPECT_TRUE(
        DataDirectoryManager::SyncUserDataFile(GameVersion::C3, "mine.syntax", folder.Path("missing")));
    EXPECT_FALSE(wxFileExists(copy));
    EXPECT_TRUE(
        DataDirectoryManager::ResolveDataFile(static_cast<GameVersion>(6), "a").EndsWith("/data/c1/a"));
}
