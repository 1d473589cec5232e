/*
 * Checks that the temporary folder is a real directory which its user alone can enter, and that
 * repeated calls return the same one. TMPDIR leads to a scratch folder meanwhile.
 */
#include "platform/TemporaryFolder.h"

#include <sys/stat.h>

#include "support/TestFolder.h"

TEST(PlatformTemporaryFolder, BelongsToTheUserAlone) {
    const TestFolder scratch;
    setenv("TMPDIR", scratch.path.c_str(), 1);
    const auto rightsOf = [](const wxString& path) {
        // lstat does not follow links, so a link to a directory yields 0 here.
        struct stat folder {};
        return lstat(path.fn_str(), &folder) == 0 && S_ISDIR(folder.st_mode) ? folder.st_mode & 0777 : 0;
    };
    const wxString usual = TemporaryFolder();
    EXPECT_TRUE(usual.StartsWith(scratch.Path("naro-"))) << usual;
    EXPECT_EQ(rightsOf(usual), 0700u);
    chmod(usual.fn_str(), 0777);
    EXPECT_EQ(TemporaryFolder(), usual);
    EXPECT_EQ(rightsOf(usual), 0700u);

    // Somebody was there first.
    std::filesystem::remove(usual.utf8_string());
    // A link now occupies the usual name, so another folder must be chosen and kept.
    std::filesystem::create_directory_symlink("/", usual.utf8_string());
    const wxString other = TemporaryFolder();
    EXPECT_NE(other, usual);
    EXPECT_EQ(rightsOf(other), 0700u);
    EXPECT_EQ(TemporaryFolder(), other);
    unsetenv("TMPDIR");
}
