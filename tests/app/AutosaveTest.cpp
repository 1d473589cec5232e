/*
 * Follows recovery copies through their life: a base path is derived from the document, Write puts
 * the content into .autosave and the details into .autosave.meta, and ReadInfo or the Find
 * functions bring them back. Remove and SetAside then free the base path again. The tests share
 * one real folder, which the fixture deletes after each of them, so no test sees the copies of
 * another.
 */
#include "app/Autosave.h"

#include <sys/stat.h>

#include "app/FileBytes.h"

namespace {

struct AppAutosave : testing::Test {
    ~AppAutosave() override { wxFileName::Rmdir(Autosave::Folder(), wxPATH_RMDIR_RECURSIVE); }

    static std::string Read(const wxString& path) {
        std::vector<std::uint8_t> bytes;
        wxString error;
        EXPECT_TRUE(ReadFileBytes(path, bytes, error)) << error;
        return {bytes.begin(), bytes.end()};
    }
};

} // namespace

TEST_F(AppAutosave, EveryDocumentHasAPlaceOfItsOwn) {
    // Asking for the folder also creates it, as stat finds it right away. Recovery copies hold
    // users' documents, so only the owner may have rights to it.
    const wxString folder = Autosave::Folder();
    struct stat rights {};
    ASSERT_EQ(stat(folder.fn_str(), &rights), 0);
    EXPECT_EQ(rights.st_mode & 0777, 0700u);

    // Characters that file names can't hold everywhere become one underscore each, while spaces
    // and dots stay: "C:\" gives "C__". Kinds other than scripts add their own word, so a script
    // and a cob with the same path don't share a copy.
    EXPECT_EQ(Autosave::PathForDocument("C:\\Games\\p e.ts.cos"), folder + "/Naro_C__Games_p e.ts.cos");
    EXPECT_EQ(Autosave::PathForDocument("/a*?\"<>|b", RecoveryKind::Cob), folder + "/Naro_cob__a______b");
    EXPECT_EQ(Autosave::PathForUntitled(7, RecoveryKind::Agent),
              folder + "/Naro_agent_untitled_" + Autosave::ProcessTag() + "7");

    // In UTF-8 this name takes 400 + 100 * 3 = 700 bytes, more than the 255 that common file
    // systems allow. The derived names must be short enough to write and still differ when only
    // the folder does.
    const wxString deep = wxString('x', 400) + wxString(wchar_t(0x6F22), 100);
    const wxString one = Autosave::PathForDocument("/a/" + deep, RecoveryKind::Agent),
                   other = Autosave::PathForDocument("/b/" + deep, RecoveryKind::Agent);
    EXPECT_NE(one, other);
    for (const wxString& path : {one, other})
        EXPECT_TRUE(Autosave::Write(path, "text", "", ""));
}

TEST_F(AppAutosave, CopiesComeBack) {
    const wxString text = Autosave::PathForUntitled(1),
                   agent = Autosave::PathForDocument("/games/b.agent", RecoveryKind::Agent);
    AutosaveInfo info;
    // The details are stored line by line, so a line break in the title must not survive; it
    // becomes a space. The text itself is stored as UTF-8 with its line endings untouched.
    ASSERT_TRUE(Autosave::Write(text, L"outs \"\u6F22\"\r\n", "", "Untitled\n2"));
    ASSERT_TRUE(Autosave::ReadInfo(text, info));
    EXPECT_EQ(Read(text + ".autosave"), "outs \"\xE6\xBC\xA2\"\r\n");
    EXPECT_EQ(info.documentPath, "");
    EXPECT_EQ(info.title, "Untitled 2");
    EXPECT_NE(info.time, "");
    EXPECT_EQ(info.kind, "");

    // An empty document is still a valid copy, and the " *" at the end of the title is dropped.
    ASSERT_TRUE(Autosave::WriteBinary(agent, {}, "/games/b.agent", "b.agent *", "Agent"));
    ASSERT_TRUE(Autosave::ReadInfo(agent, info));
    EXPECT_EQ(Read(agent + ".autosave"), "");
    EXPECT_EQ(info.documentPath, "/games/b.agent");
    EXPECT_EQ(info.title, "b.agent");
    EXPECT_EQ(info.kind, "Agent");

    Autosave::Remove(agent);
    // Removing a copy that has already gone must do no harm.
    Autosave::Remove(agent);
    EXPECT_FALSE(Autosave::ReadInfo(agent, info));
    wxString error;
    // The content is still there, but these details end after the title, without a time, so the
    // copy is refused.
    AtomicWriteFile(text + ".autosave.meta", "/a\ntitle\n", error);
    EXPECT_FALSE(Autosave::ReadInfo(text, info));
}

TEST_F(AppAutosave, CopiesTellOfTheirFileAndThoseOfEarlierVersionsDoNot) {
    const FileState file{true, 12, -34};
    // A backslash and a line break inside one detail have to be escaped, or the detail would come
    // back as two or be taken for something else in the file.
    const wxString detail = "\\origin 1 1 1 1 1\nline";
    const wxString base = Autosave::PathForDocument("/a.cos");
    ASSERT_TRUE(Autosave::Write(base, "new", "/a.cos", "a.cos", {detail}, file));
    AutosaveInfo info;
    ASSERT_TRUE(Autosave::ReadInfo(base, info));
    EXPECT_EQ(info.fileState, file);
    EXPECT_EQ(info.details, std::vector<wxString>{detail});

    wxString error;
    // Both forms lack the state of the file. The first ends after the time, and the second has a
    // blank line and details behind it. Each must still be found for its file, with a default
    // FileState in place of the one written above.
    for (const char* old : {"/a.cos\na.cos\nyesterday\n", "/a.cos\na.cos\nyesterday\n\none\ntwo\\nlines\n"}) {
        ASSERT_TRUE(AtomicWriteFile(base + ".autosave.meta", std::string_view(old), error));
        const std::vector<AutosaveInfo> copies = Autosave::FindForFile(RecoveryKind::Script, "/a.cos");
        ASSERT_EQ(copies.size(), 1u);
        EXPECT_EQ(copies[0].time, "yesterday");
        EXPECT_EQ(copies[0].fileState, FileState());
    }
    EXPECT_EQ(Autosave::FindUntitled(RecoveryKind::Script).size(), 1u) << "its file has gone";
    EXPECT_TRUE(Autosave::FindForFile(RecoveryKind::Cob, "/a.cos").empty());
}

TEST_F(AppAutosave, AFailureKeepsThePreviousCopy) {
    const wxString base = Autosave::PathForDocument("/a.cos");
    AutosaveInfo info;
    ASSERT_TRUE(Autosave::Write(base, "first", "/a.cos", "a.cos"));
    // A folder that isn't empty stands at the name of the temporary file, so the second write
    // can't get as far as replacing the first copy.
    wxFileName::Mkdir(base + ".autosave.naro-tmp/full", wxS_DIR_DEFAULT, wxPATH_MKDIR_FULL);
    EXPECT_FALSE(Autosave::Write(base, "second", "/a.cos", "a.cos"));
    EXPECT_TRUE(Autosave::ReadInfo(base, info));
    EXPECT_EQ(Read(base + ".autosave"), "first");
}

TEST_F(AppAutosave, WhatCannotBeOpenedIsSetAside) {
    const wxString base = Autosave::PathForDocument("/a.cos");
    AutosaveInfo info;
    for (const char* content : {"first", "second"}) {
        ASSERT_TRUE(Autosave::Write(base, content, "/a.cos", "a.cos", {"typed, but not applied"}));
        // Setting aside moves the content and its details to a new name, so the base is free for
        // the next round. The second round must choose another name than .unrecovered, as the last
        // check finds "first" still there.
        const wxString kept = Autosave::SetAside(base);
        EXPECT_EQ(Read(kept), content);
        EXPECT_NE(Read(kept + ".meta").find("typed, but not applied"), std::string::npos);
        EXPECT_FALSE(Autosave::ReadInfo(base, info));
    }
    EXPECT_EQ(Read(base + ".unrecovered"), "first");
}
