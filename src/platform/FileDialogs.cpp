#include "platform/FileDialogs.h"

#include <memory>
#include <utility>

#include <wx/dirdlg.h>
#include <wx/filedlg.h>
#include <wx/msgdlg.h>
#include <wx/utils.h>

#include <gtk/gtk.h>

namespace {

// Where the user chose last.
wxString lastFolder;
wxString lastFolderOfParts; // empty when they lie beside the documents

std::function<wxString()> proposeFolder;

wxString ProposedFolder() {
    return proposeFolder ? proposeFolder() : wxString();
}

wxString FirstFolder(const FileDialogSetup& setup) {
    if (!setup.folder.empty()) return setup.folder;
    if (setup.isPart && !lastFolderOfParts.empty()) return lastFolderOfParts;
    for (const wxString& folder : {lastFolder, ProposedFolder(), lastFolderOfParts})
        if (!folder.empty()) return folder;
    return wxGetHomeDir();
}

void RememberFolder(const wxString& folder, bool isOfParts) {
    if (!isOfParts)
        lastFolder = folder;
    else
        lastFolderOfParts = folder == lastFolder || folder == ProposedFolder() ? wxString() : folder;
}

// The patterns of each type, as the desktop's dialog understands them: "*.[cC][oO][sS]" also finds A.COS, and
// "*" also finds names without a dot.
wxString PatternsOfDialog(const wxString& patterns) {
    if (patterns == "*.*") return "*";
    wxString result;
    for (const wxUniChar character : patterns) {
        const wxUniChar lower = wxTolower(character), upper = wxToupper(character);
        result += lower == upper ? wxString(character) : "[" + wxString(lower) + upper + "]";
    }
    // A name that is no UTF-8 is shown with this sign for a letter, and with a note behind its extension.
    for (const wxString& pattern : wxSplit(result, ';', 0))
        result += L";*\uFFFD" + pattern + "*";
    return result;
}

wxString TypesOfDialog(const wxString& types) {
    wxArrayString parts = wxSplit(types, '|', 0);
    for (std::size_t i = 1; i < parts.size(); i += 2)
        parts[i] = PatternsOfDialog(parts[i]);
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

bool HavePatterns(const wxString& patterns, const wxString& extension) {
    for (const wxString& pattern : wxSplit(patterns, ';', 0))
        if (pattern.IsSameAs("*." + extension, false)) return true;
    return false;
}

// The first one that has this extension.
int FindType(const wxString& types, const wxString& extension) {
    const wxArrayString parts = wxSplit(types, '|', 0);
    for (std::size_t i = 1; i < parts.size(); i += 2)
        if (HavePatterns(parts[i], extension)) return static_cast<int>(i / 2);
    return wxNOT_FOUND;
}

// Whether the dialog's types or the proposed name have it, or it is that of notes.
bool IsExtensionOfDialog(const wxString& extension, const FileDialogSetup& setup) {
    if (extension.empty()) return false;
    if (extension.IsSameAs("txt", false)) return true;
    if (extension.IsSameAs(wxFileName(setup.name).GetExt(), false)) return true;
    return FindType(setup.types, extension) != wxNOT_FOUND;
}

// The dialog selects only the part of the proposed name before its extension: who types "toy.cos" there has
// "toy.cos.cos". It has already asked about a file of that name.
wxString WithoutSecondExtension(const wxString& path, const FileDialogSetup& setup) {
    const wxFileName typed(path), shorter(path.BeforeLast('.'));
    const bool isDoubled = HasExtension(path) && IsExtensionOfDialog(typed.GetExt(), setup) &&
                           IsExtensionOfDialog(shorter.GetExt(), setup);
    const bool isMeant = typed.GetFullName() == setup.name || wxFileExists(path);
    return isDoubled && !isMeant ? shorter.GetFullPath() : path;
}

// An old name can have bytes that are no UTF-8.
wxString NewName(const wxString& name) {
    const wxString text = wxString::FromUTF8(name.fn_str());
    return text.empty() ? wxString(name.fn_str(), wxConvISO8859_1) : text;
}

bool ConfirmReplacing(wxWindow* parent, const wxString& path) {
    const wxString question = wxString::Format(
        "A file named \"%s\" already exists. Do you want to replace it?", wxFileName(path).GetFullName());
    return wxMessageBox(question, "Replace File", wxYES_NO | wxNO_DEFAULT | wxICON_WARNING, parent) == wxYES;
}

// The toolkit's dialogs know no paths that are no UTF-8, such as those of old disks: these go through the
// desktop's.
GtkFileChooser* ChooserOf(const wxWindow& dialog) {
    return GTK_FILE_CHOOSER(dialog.m_widget);
}

wxString TakePath(char* path) {
    const std::unique_ptr<char, decltype(&g_free)> owned(path, g_free);
    return path ? wxString(path, *wxConvFileName) : wxString();
}

class Dialog : public wxFileDialog {
public:
    Dialog(wxWindow* parent, const FileDialogSetup& setup, long style)
        : wxFileDialog(parent, setup.title, FirstFolder(setup), setup.name, TypesOfDialog(setup.types),
                       style),
          isPart(setup.isPart), types(setup.types) {
        gtk_file_chooser_set_current_folder(ChooserOf(*this), FirstFolder(setup).fn_str());
        if (HasFlag(wxFD_SAVE)) TieNameToType(wxFileName(setup.name).GetExt());
    }

    void SetPath(const wxString& path) override {
        if (!HasFlag(wxFD_SAVE)) {
            gtk_file_chooser_set_filename(ChooserOf(*this), path.fn_str());
            return;
        }
        const wxFileName file(path);
        gtk_file_chooser_set_current_folder(ChooserOf(*this), file.GetPath().fn_str());
        gtk_file_chooser_set_current_name(ChooserOf(*this), file.GetFullName().utf8_str());
    }

    wxString GetPath() const override { return TakePath(gtk_file_chooser_get_filename(ChooserOf(*this))); }

    void GetPaths(wxArrayString& paths) const override {
        GSList* chosen = gtk_file_chooser_get_filenames(ChooserOf(*this));
        for (const GSList* each = chosen; each; each = each->next)
            paths.Add(TakePath(static_cast<char*>(each->data)));
        g_slist_free(chosen);
    }

    bool Run() {
        if (ShowModal() != wxID_OK) return false;
        wxArrayString paths;
        GetPaths(paths);
        RememberFolder(wxFileName(paths.empty() ? GetPath() : paths[0]).GetPath(), isPart);
        return true;
    }

private:
    void TieNameToType(const wxString& extension) {
        const int type = FindType(types, extension);
        if (type != wxNOT_FOUND) SetFilterIndex(type);
        const auto changed = +[](GtkFileChooser*, GParamSpec*, Dialog* dialog) { dialog->FollowType(); };
        g_signal_connect(ChooserOf(*this), "notify::filter", G_CALLBACK(changed), this);
    }

    // Who chooses another type means another extension, too.
    void FollowType() {
        const std::unique_ptr<char, decltype(&g_free)> typed(
            gtk_file_chooser_get_current_name(ChooserOf(*this)), g_free);
        const wxString name = wxString::FromUTF8(typed.get());
        const int type = FindType(types, wxFileName(name).GetExt());
        const wxString extension = ExtensionOfType(types, GetFilterIndex());
        if (type == wxNOT_FOUND || type == GetFilterIndex() || extension.empty()) return;
        ReplaceName(name.BeforeLast('.') + extension);
    }

    // What is typed next goes on where it would have gone.
    void ReplaceName(const wxString& name) {
        GtkWidget* field = gtk_window_get_focus(GTK_WINDOW(m_widget));
        int start = 0, end = 0;
        if (GTK_IS_EDITABLE(field)) gtk_editable_get_selection_bounds(GTK_EDITABLE(field), &start, &end);
        gtk_file_chooser_set_current_name(ChooserOf(*this), name.utf8_str());
        if (GTK_IS_EDITABLE(field)) gtk_editable_select_region(GTK_EDITABLE(field), start, end);
    }

    const bool isPart;
    const wxString types;
};

} // namespace

void BeginFileDialogsIn(std::function<wxString()> folder) {
    proposeFolder = std::move(folder);
}

wxString GetFirstFolder() {
    return FirstFolder({});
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
    named.name = WithExtension(NewName(setup.name), setup.types, 0);
    named.name.Replace("/", "-");
    Dialog dialog(parent, named, wxFD_SAVE | (setup.addsToFile ? 0 : wxFD_OVERWRITE_PROMPT));
    while (dialog.Run()) {
        const wxString chosen = dialog.GetPath();
        const wxString path =
            WithoutSecondExtension(WithExtension(chosen, setup.types, dialog.GetFilterIndex()), named);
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
    gtk_file_chooser_set_current_folder(ChooserOf(dialog), start.fn_str());
    return dialog.ShowModal() == wxID_OK ? TakePath(gtk_file_chooser_get_filename(ChooserOf(dialog)))
                                         : wxString();
}

bool MayReplaceExisting(wxWindow* parent, const wxString& path) {
    return !wxFileExists(path) || ConfirmReplacing(parent, path);
}
