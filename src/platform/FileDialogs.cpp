#include "platform/FileDialogs.h"

#include <wx/arrstr.h>
#include <wx/dirdlg.h>
#include <wx/filedlg.h>
#include <wx/filename.h>
#include <wx/msgdlg.h>

namespace {

// This system's dialogs tell "A.COS" from "*.cos" and look for a dot in "*.*".
wxString MatchAnyCase(const wxString& patterns) {
    if (patterns == "*.*") return "*";
    wxString result;
    for (const wxUniChar c : patterns) {
        if (wxIsalpha(c))
            result << '[' << wxString(c).Lower() << wxString(c).Upper() << ']';
        else
            result << c;
    }
    return result;
}

// Description and patterns take turns.
wxString DialogTypes(const wxString& types) {
    wxArrayString parts = wxSplit(types, '|', 0);
    for (std::size_t i = 1; i < parts.size(); i += 2)
        parts[i] = MatchAnyCase(parts[i]);
    return wxJoin(parts, '|', 0);
}

wxString WithExtension(const wxString& path, const wxString& types, int chosenType) {
    const wxArrayString parts = wxSplit(types, '|', 0);
    const auto index = static_cast<std::size_t>(chosenType) * 2 + 1;
    const wxString pattern = index < parts.size() ? parts[index].BeforeFirst(';') : wxString();
    wxString extension;
    if (wxFileName(path).HasExt() || !pattern.StartsWith("*.", &extension) || extension == "*") return path;
    return path + "." + extension;
}

bool ConfirmReplace(wxWindow* parent, const wxString& path) {
    const wxString name = wxFileName(path).GetFullName();
    return wxMessageBox(wxString::Format("A file named '%s' already exists. Replace it?", name),
                        "Replace File", wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION, parent) == wxYES;
}

} // namespace

wxString ChooseFileToOpen(wxWindow* parent, const FileDialogSetup& setup) {
    wxFileDialog dialog(parent, setup.title, setup.folder, setup.name, DialogTypes(setup.types),
                        wxFD_OPEN | wxFD_FILE_MUST_EXIST);
    return dialog.ShowModal() == wxID_OK ? dialog.GetPath() : wxString();
}

std::vector<wxString> ChooseFilesToOpen(wxWindow* parent, const FileDialogSetup& setup) {
    wxFileDialog dialog(parent, setup.title, setup.folder, setup.name, DialogTypes(setup.types),
                        wxFD_OPEN | wxFD_FILE_MUST_EXIST | wxFD_MULTIPLE);
    if (dialog.ShowModal() != wxID_OK) return {};
    wxArrayString paths;
    dialog.GetPaths(paths);
    return {paths.begin(), paths.end()};
}

wxString ChooseFileToSave(wxWindow* parent, const FileDialogSetup& setup) {
    wxFileDialog dialog(parent, setup.title, setup.folder, setup.name, DialogTypes(setup.types),
                        wxFD_SAVE | wxFD_OVERWRITE_PROMPT);
    while (dialog.ShowModal() == wxID_OK) {
        const wxString chosen = dialog.GetPath();
        const wxString path = WithExtension(chosen, setup.types, dialog.GetFilterIndex());
        // The dialog has asked only for the name that was typed.
        if (path == chosen || !wxFileExists(path) || ConfirmReplace(parent, path)) return path;
    }
    return {};
}

wxString ChooseFolder(wxWindow* parent, const wxString& title, const wxString& folder) {
    wxDirDialog dialog(parent, title, folder, wxDD_DEFAULT_STYLE | wxDD_DIR_MUST_EXIST);
    return dialog.ShowModal() == wxID_OK ? dialog.GetPath() : wxString();
}
