#include "platform/FileDialogs.h"

#include <utility>

#include <wx/dirdlg.h>
#include <wx/filedlg.h>
#include <wx/msgdlg.h>
#include <wx/utils.h>

namespace {

// Where the user chose last.
wxString lastFolder;

std::function<wxString()> proposeFolder;

wxString FirstFolder(const FileDialogSetup& setup) {
    if (!setup.folder.empty()) return setup.folder;
    if (!lastFolder.empty()) return lastFolder;
    const wxString proposed = proposeFolder ? proposeFolder() : wxString();
    return proposed.empty() ? wxGetHomeDir() : proposed;
}

// The patterns of each type, as the desktop's dialog understands them: "*.[cC][oO][sS]" also finds A.COS, and
// "*" also finds names without a dot.
wxString PatternsInAnyCase(const wxString& patterns) {
    if (patterns == "*.*") return "*";
    wxString result;
    for (const wxUniChar character : patterns) {
        const wxUniChar lower = wxTolower(character), upper = wxToupper(character);
        result += lower == upper ? wxString(character) : "[" + wxString(lower) + upper + "]";
    }
    return result;
}

wxString TypesInAnyCase(const wxString& types) {
    wxArrayString parts = wxSplit(types, '|', 0);
    for (std::size_t i = 1; i < parts.size(); i += 2)
        parts[i] = PatternsInAnyCase(parts[i]);
    return wxJoin(parts, '|', 0);
}

// ".cos" for the type "CAOS Scripts (*.cos)|*.cos", nothing for "All Files (*.*)|*.*".
wxString ExtensionOfType(const wxString& types, int index) {
    const wxArrayString parts = wxSplit(types, '|', 0);
    const std::size_t patterns = 2 * static_cast<std::size_t>(std::max(index, 0)) + 1;
    const wxString extension = patterns < parts.size() ? parts[patterns].BeforeFirst(';').Mid(1) : wxString();
    return extension.Contains("*") ? wxString() : extension;
}

// "Ball 1.2" has none.
bool HasExtension(const wxString& path) {
    const wxString extension = wxFileName(path).GetExt();
    return !extension.empty() && wxIsalpha(extension[0]) && !extension.Contains(" ");
}

wxString WithExtension(const wxString& path, const wxString& types, int type) {
    return path.empty() || HasExtension(path) ? path : path + ExtensionOfType(types, type);
}

bool ConfirmReplacing(wxWindow* parent, const wxString& path) {
    const wxString question = wxString::Format(
        "A file named \"%s\" already exists. Do you want to replace it?", wxFileName(path).GetFullName());
    return wxMessageBox(question, "Replace File", wxYES_NO | wxNO_DEFAULT | wxICON_WARNING, parent) == wxYES;
}

class Dialog : public wxFileDialog {
public:
    Dialog(wxWindow* parent, const FileDialogSetup& setup, long style)
        : wxFileDialog(parent, setup.title, FirstFolder(setup), setup.name, TypesInAnyCase(setup.types),
                       style) {}

    bool Run() {
        if (ShowModal() != wxID_OK) return false;
        wxArrayString paths;
        GetPaths(paths);
        lastFolder = wxFileName(paths.empty() ? GetPath() : paths[0]).GetPath();
        return true;
    }
};

} // namespace

void BeginFileDialogsIn(std::function<wxString()> folder) {
    proposeFolder = std::move(folder);
}

wxString ChooseFileToOpen(wxWindow* parent, const FileDialogSetup& setup) {
    Dialog dialog(parent, setup, wxFD_OPEN | wxFD_FILE_MUST_EXIST);
    return dialog.Run() ? dialog.GetPath() : wxString();
}

std::vector<wxString> ChooseFilesToOpen(wxWindow* parent, const FileDialogSetup& setup) {
    Dialog dialog(parent, setup, wxFD_OPEN | wxFD_FILE_MUST_EXIST | wxFD_MULTIPLE);
    wxArrayString paths;
    if (dialog.Run()) dialog.GetPaths(paths);
    return {paths.begin(), paths.end()};
}

wxString ChooseFileToSave(wxWindow* parent, const FileDialogSetup& setup) {
    FileDialogSetup named = setup;
    // Else the toolkit adds the pattern.
    named.name = WithExtension(setup.name, setup.types, 0);
    named.name.Replace("/", "-");
    Dialog dialog(parent, named, wxFD_SAVE | (setup.addsToFile ? 0 : wxFD_OVERWRITE_PROMPT));
    while (dialog.Run()) {
        const wxString chosen = dialog.GetPath();
        const wxString path = WithExtension(chosen, setup.types, dialog.GetFilterIndex());
        // The dialog has asked about the name that was typed.
        if (path == chosen || setup.addsToFile || !wxFileExists(path) || ConfirmReplacing(parent, path))
            return path;
        dialog.SetPath(path);
    }
    return wxString();
}

wxString ChooseFolder(wxWindow* parent, const wxString& title, const wxString& folder) {
    // The toolkit would show the folders that were used last, where a typed one is not taken.
    const wxString start = wxDirExists(folder) ? folder : wxGetHomeDir();
    wxDirDialog dialog(parent, title, start, wxDD_DEFAULT_STYLE | wxDD_DIR_MUST_EXIST);
    return dialog.ShowModal() == wxID_OK ? dialog.GetPath() : wxString();
}

bool MayReplaceExisting(wxWindow* parent, const wxString& path) {
    return !wxFileExists(path) || ConfirmReplacing(parent, path);
}
