#pragma once

#include <functional>
#include <vector>

#include <wx/string.h>

class wxWindow;

// What a file dialog shows at first.
struct FileDialogSetup {
    wxString title;
    wxString types;  // "CAOS Scripts (*.cos)|*.cos|All Files (*.*)|*.*"; patterns match in any case
    wxString folder; // empty: where the user chose last
    wxString name;
    bool addsToFile = false; // saving asks nothing about a file that exists
    bool isPart = false;
};

// For files that go into a document or come out of it, such as pictures: they have a last folder of their
// own.
inline FileDialogSetup ForPart(FileDialogSetup setup) {
    setup.isPart = true;
    return setup;
}

// Where dialogs without a folder begin until the user has chosen one. Else it is the home folder.
void BeginFileDialogsIn(std::function<wxString()> folder);
wxString GetFirstFolder(); // where a dialog without a folder would begin now

// All give an empty result when the user cancels.
wxString ChooseFileToOpen(wxWindow* parent, const FileDialogSetup& setup);
std::vector<wxString> ChooseFilesToOpen(wxWindow* parent, const FileDialogSetup& setup);
// A name without an extension gets that of the chosen type, and choosing another type changes the extension.
// Asks before an existing file is replaced.
wxString ChooseFileToSave(wxWindow* parent, const FileDialogSetup& setup);
// The same question for a path that no dialog has given. True also when there is no such file.
bool MayReplaceExisting(wxWindow* parent, const wxString& path);
wxString ChooseFolder(wxWindow* parent, const wxString& title, const wxString& folder = wxString());
