/*
 * Registers a file type and a program with the desktop, ties them together by their ids and opens
 * a file the way a desktop does. The program is a shell script that writes down the path it was
 * given. It runs as a process of its own, so the test has to wait for its output.
 */
#include "platform/FileTypes.h"

#include <filesystem>

#include <gio/gio.h>
#include <gtest/gtest.h>

#include "support/TestFolder.h"
#include "support/Waiting.h"

namespace {

const FileType pump{"application/x-test-pump", "Pumps & more", "pump", true};

// What the desktop does when the user opens a file of the type.
void OpenAsDesktop(const FileType& type, const std::filesystem::path& file) {
    GAppInfo* program = g_app_info_get_default_for_type(type.id.c_str(), FALSE);
    ASSERT_TRUE(program);
    GFile* opened = g_file_new_for_path(file.c_str());
    GList* files = g_list_append(nullptr, opened);
    EXPECT_TRUE(g_app_info_launch(program, files, nullptr, nullptr));
    // This frees only the list, so the file in it is released on its own.
    g_list_free(files);
    g_object_unref(opened);
    g_object_unref(program);
}

} // namespace

TEST(PlatformFileTypes, FilesOpenInTheProgram) {
    TestFolder folder;
    // Spaces, quotes, $ and backquotes have a meaning in the command line of a desktop entry and
    // must be escaped there.
    const auto program = folder.path / "a \"good\" $HOME `program`";
    folder.Write(program.filename(),
                 "#!/bin/sh\nprintf '%s' \"$1\" > '" + folder.path.string() + "/opened'\n");
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    // The second round shows that everything can be defined again over what is there.
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(DefineFileType(pump));
        EXPECT_TRUE(DefineProgram("test-pump", "Pumps", program));
        EXPECT_TRUE(OpenTypeWithProgram(pump.id, "test-pump"));
    }
    const auto file = folder.path / "my file.pump";
    OpenAsDesktop(pump, file);
    EXPECT_TRUE(WaitUntil([&] { return folder.Read("opened") == file; })) << folder.Read("opened");
}

TEST(PlatformFileTypes, WhatCannotBeWrittenFails) {
    // A percent sign starts a placeholder in such a command line, and a program with one in its
    // path is refused.
    EXPECT_FALSE(DefineProgram("test-percent", "Pumps", "/bin/100%"));
    EXPECT_FALSE(OpenTypeWithProgram(pump.id, "nobody"));
    const std::filesystem::path types = std::filesystem::path(g_get_user_data_dir()) / "mime";
    std::filesystem::remove_all(types);
    // A file where the folder should be keeps anything from being written below it.
    std::ofstream(types) << "in the way";
    EXPECT_FALSE(DefineFileType(pump));
    std::filesystem::remove(types);
}
