/*
 * Runs the file dialogs with prepared answers and checks the paths that come back, the type and
 * folder shown first, and the question before a file is replaced. wxTEST_DIALOG hands each dialog
 * that opens to the next expectation in its list. FileDialogAnswer stands for a user who enters a
 * path, while the local structs look into the dialog or change it before they close it. The setup
 * named saving supplies the types for most tests.
 */
#include "platform/FileDialogs.h"

#include <gtk/gtk.h>
#include <wx/dirdlg.h>
#include <wx/filename.h>
#include <wx/msgdlg.h>

#include "support/FileDialogAnswer.h"
#include "support/TestFolder.h"

namespace {

// Types count from 0 in this order. The first pattern of a type gives the extension that is added,
// so type 1 adds .html and not .htm.
const FileDialogSetup saving{
    "Save", "Agents (*.agent)|*.agent|Web (*.html;*.htm)|*.html;*.htm|All Files (*.*)|*.*", "", ""};

} // namespace

TEST(PlatformFileDialogs, ANameWithoutAnExtensionGetsThatOfTheType) {
    const TestFolder folder;
    struct Case {
        int type;
        const char *typed, *saved;
    };
    // Not every dot starts an extension: "Ball 1.2" still gets .agent, while "ball.pray" is kept
    // although it does not fit the type. The pattern *.* has no extension to add.
    const Case cases[] = {
        {0, "Ball", "Ball.agent"}, {0, "Ball 1.2", "Ball 1.2.agent"}, {0, "ball.pray", "ball.pray"},
        {1, "page", "page.html"},  {2, "script", "script"},
    };
    for (const Case& each : cases) {
        wxString path;
        wxTEST_DIALOG(path = ChooseFileToSave(nullptr, saving),
                      FileDialogAnswer(folder.Path(each.typed), each.type));
        EXPECT_EQ(path, folder.Path(each.saved));
    }
}

TEST(PlatformFileDialogs, AnExtensionThatIsTypedInFrontOfTheProposedOneCountsOnce) {
    const TestFolder folder;
    // A name that exists is taken as it is, so this one keeps both extensions below.
    folder.Write("both.agent.agent", "");
    struct Case {
        const char *proposed, *typed, *saved;
    };
    // The last extension goes when the part before it is one already: "toy.HTM.agent" becomes
    // "toy.HTM", whatever the case of the letters. In "toy.old.agent" and "toy 2.2.agent" the
    // middle part is no extension, so nothing goes. A doubled extension that was proposed and left
    // alone is kept as well.
    const Case cases[] = {
        {"", "toy.agent.agent", "toy.agent"},
        {"", "toy.HTM.agent", "toy.HTM"},
        {"a.wav", "toy.wav.wav", "toy.wav"},
        {"a.cos", "notes.txt.cos", "notes.txt"},
        {"", "both.agent.agent", "both.agent.agent"},
        {"old.agent.agent", "old.agent.agent", "old.agent.agent"},
        {"", "toy.old.agent", "toy.old.agent"},
        {"a 1.2", "toy 2.2.agent", "toy 2.2.agent"},
    };
    for (const Case& each : cases) {
        wxString path;
        wxTEST_DIALOG(path = ChooseFileToSave(nullptr, {"Save", saving.types, folder.Path(), each.proposed}),
                      FileDialogAnswer(folder.Path(each.typed)));
        EXPECT_EQ(path, folder.Path(each.saved));
    }
}

TEST(PlatformFileDialogs, TheTypeIsThatOfTheNameAndTheNameFollowsIt) {
    const TestFolder folder;
    struct Case {
        const char* proposed;
        int first, chosen;
        const char* saved;
    };
    // Plays a user who only changes the type. It first checks the type the dialog opened with,
    // then picks another and accepts as soon as the dialog has a path.
    struct Choice : wxExpectModalBase<wxFileDialog, Choice> {
        explicit Choice(const Case& each) : each(each) {}
        int OnInvoked(wxFileDialog* dialog) const override {
            EXPECT_EQ(dialog->GetFilterIndex(), each.first) << each.proposed;
            dialog->SetFilterIndex(each.chosen);
            WaitUntil([&] { return !dialog->GetPath().empty(); }, 2000);
            return wxID_OK;
        }
        const Case& each;
    };
    // An extension that belongs to one of the types is exchanged, so "toy.agent" becomes
    // "toy.html" under type 1. "toy.htm" stays there because *.htm is among the patterns of that
    // type. No type names .cos, so "toy.cos" opens with type 0 and is not changed. "toy 1.2" has
    // no extension and gets one.
    const Case cases[] = {
        {"toy.agent", 0, 1, "toy.html"}, {"toy.agent", 0, 2, "toy.agent"}, {"toy.htm", 1, 1, "toy.htm"},
        {"toy.htm", 1, 0, "toy.agent"},  {"toy.cos", 0, 1, "toy.cos"},     {"toy 1.2", 0, 1, "toy 1.2.html"},
    };
    for (const Case& each : cases) {
        wxString path;
        wxTEST_DIALOG(path = ChooseFileToSave(nullptr, {"Save", saving.types, folder.Path(), each.proposed}),
                      Choice(each));
        EXPECT_EQ(path, folder.Path(each.saved));
    }
}

// Such as those of old disks, in Latin-1.
TEST(PlatformFileDialogs, FoldersAndNamesNeedNotBeUtf8) {
    const TestFolder folder;
    // Turns the bytes of a name into a wxString with the conversion for file names, as \xfc alone
    // is not valid UTF-8. The letter h is no hex digit, so the escape ends before it.
    const auto pathOf = [&](const char* name) {
        return wxString((folder.path / name).c_str(), *wxConvFileName);
    };
    folder.Write("M\xfchlen/M\xfchle.agent", "");
    wxString path;
    wxTEST_DIALOG(path = ChooseFileToOpen(nullptr, saving),
                  FileDialogAnswer(pathOf("M\xfchlen/M\xfchle.agent")));
    EXPECT_EQ(path, pathOf("M\xfchlen/M\xfchle.agent"));

    // Accepts the proposed file after checking that the filter in use lets it through.
    struct Acceptance : wxExpectModalBase<wxFileDialog, Acceptance> {
        int OnInvoked(wxFileDialog* dialog) const override {
            WaitUntil([&] { return !dialog->GetPath().empty(); }, 2000);
            GFile* file = g_file_new_for_path(path.fn_str());
            GFileInfo* info =
                g_file_query_info(file, "standard::*", G_FILE_QUERY_INFO_NONE, nullptr, nullptr);
            // The filter is asked with the display name alone, which GLib gives in UTF-8 even if
            // the bytes on disk are not. The string belongs to info, so info is released only
            // after the check.
            const GtkFileFilterInfo shown{GTK_FILE_FILTER_DISPLAY_NAME, nullptr, nullptr,
                                          g_file_info_get_display_name(info), nullptr};
            EXPECT_TRUE(gtk_file_filter_filter(
                gtk_file_chooser_get_filter(GTK_FILE_CHOOSER(dialog->m_widget)), &shown))
                << shown.display_name;
            g_object_unref(info);
            g_object_unref(file);
            return wxID_OK;
        }
        wxString path;
    } acceptance;
    acceptance.path = path;
    wxTEST_DIALOG(
        path = ChooseFileToSave(nullptr, {"Save", saving.types, wxPathOnly(path), wxFileNameFromPath(path)}),
        acceptance);
    // The folder must keep its bytes, as it exists under them. The name to be written comes back
    // in UTF-8, where \xc3\xbc is the same letter as \xfc in Latin-1.
    EXPECT_EQ(path, pathOf("M\xfchlen/M\xc3\xbchle.agent"));

    struct FolderAcceptance : wxExpectModalBase<wxDirDialog, FolderAcceptance> {
        int OnInvoked(wxDirDialog*) const override {
            Wait(500);
            return wxID_OK;
        }
    };
    wxTEST_DIALOG(path = ChooseFolder(nullptr, "Choose", pathOf("M\xfchlen")), FolderAcceptance());
    EXPECT_EQ(path, pathOf("M\xfchlen"));
}

TEST(PlatformFileDialogs, PicturesThatLieElsewhereHaveAFolderOfTheirOwn) {
    const TestFolder folder;
    for (const char* name : {"Cobs/toy.png", "Cobs/toy.cob", "Pictures/toy.png"})
        folder.Write(name, "");
    // Opens a file so that its folder is remembered, either as a document or, through ForPart, as
    // a part of one.
    const auto choose = [&](const char* name, bool isPart) {
        const FileDialogSetup setup{"Open", "All Files (*.*)|*.*", "", ""};
        wxTEST_DIALOG(ChooseFileToOpen(nullptr, isPart ? ForPart(setup) : setup),
                      FileDialogAnswer(folder.Path(name)));
    };
    // Tells in which folder the dialog opens. It cancels, so that looking does not count as a
    // choice.
    const auto firstFolder = [](bool isPart) {
        struct Look : wxExpectModalBase<wxFileDialog, Look> {
            int OnInvoked(wxFileDialog* dialog) const override {
                *shown = wxFileNameFromPath(dialog->GetDirectory());
                return wxID_CANCEL;
            }
            // OnInvoked is const, so it cannot set a member, but it can write through this
            // pointer.
            wxString* shown = nullptr;
        } look;
        wxString shown;
        look.shown = &shown;
        const FileDialogSetup setup{"Open", "All Files (*.*)|*.*", "", ""};
        wxTEST_DIALOG(ChooseFileToOpen(nullptr, isPart ? ForPart(setup) : setup), look);
        return shown;
    };
    // Until a part is chosen from elsewhere, the dialog for parts opens where the last document
    // was. The picture from Pictures then gives parts a folder of their own, while documents stay
    // with Cobs.
    choose("Cobs/toy.cob", false);
    EXPECT_EQ(firstFolder(true), "Cobs");
    choose("Pictures/toy.png", true);
    EXPECT_EQ(firstFolder(false), "Cobs");
    EXPECT_EQ(firstFolder(true), "Pictures");
    // Taking a part from the folder of the documents ends the separate folder. When a document is
    // then opened from Pictures, the parts follow it there.
    choose("Cobs/toy.png", true);
    choose("Pictures/toy.png", false);
    EXPECT_EQ(firstFolder(true), "Pictures") << "beside the documents again";
}

TEST(PlatformFileDialogs, ASuggestedNameIsNoPath) {
    const TestFolder folder;
    struct Acceptance : wxExpectModalBase<wxFileDialog, Acceptance> {
        int OnInvoked(wxFileDialog* dialog) const override {
            EXPECT_EQ(dialog->GetFilename(), "In-out.agent");
            return wxID_CANCEL;
        }
    };
    // The slash would make "In" a folder, so a hyphen takes its place. The extension is already in
    // the proposal.
    wxTEST_DIALOG(ChooseFileToSave(nullptr, {"Save", saving.types, folder.Path(), "In/out"}), Acceptance());
}

TEST(PlatformFileDialogs, AsksAboutTheNameThatIsWritten) {
    const TestFolder folder;
    folder.Write("Ball.agent", "old");
    wxString path;
    // "Ball" is typed, but "Ball.agent" is what would be replaced, so the question must come for
    // that file. No leads back to the file dialog, and Yes ends it with the path.
    wxTEST_DIALOG(path = ChooseFileToSave(nullptr, saving), FileDialogAnswer(folder.Path("Ball"), 0),
                  wxExpectModal<wxMessageDialog>(wxID_NO), FileDialogAnswer(folder.Path("Ball"), 0),
                  wxExpectModal<wxMessageDialog>(wxID_YES));
    EXPECT_EQ(path, folder.Path("Ball.agent"));
    wxTEST_DIALOG(path = ChooseFileToSave(nullptr, saving), wxExpectModal<wxFileDialog>("", wxID_CANCEL));
    EXPECT_EQ(path, "");
}
