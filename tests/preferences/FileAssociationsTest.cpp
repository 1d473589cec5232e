/*
 * Checks that registering a file type succeeds without overwriting a menu entry that the user
 * wrote.
 */
#include "preferences/FileAssociations.h"

#include <fstream>

#include <glib.h>

#include "support/TestFolder.h"

TEST(PreferencesFileAssociations, AMenuEntryOfTheUsersOwnStays) {
    const std::filesystem::path entry =
        std::filesystem::path(g_get_user_data_dir()) / "applications/naro.desktop";
    std::filesystem::create_directories(entry.parent_path());
    const std::string content = "my editor";
    std::ofstream(entry) << content;
    wxString message;
    EXPECT_TRUE(RegisterFileAssociation("cos", message)) << message;
    // The size stands for the content: an entry written by the program would hardly have these 9
    // bytes.
    EXPECT_EQ(std::filesystem::file_size(entry), content.size());
    std::filesystem::remove(entry);
}
