/*
 * Lists the places of the user's files, each with a button that opens its folder. The constructor
 * collects the paths and AddPath builds a row for each; the button goes through OpenFolder, which
 * creates the folder if need be. No control here leaves anything to store, so storing this page
 * changes no setting.
 */
#include "preferences/PathsPage.h"

#include <wx/button.h>
#include <wx/filename.h>
#include <wx/log.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "DataDirectoryManager.h"
#include "app/ProductInfo.h"
#include "app/SnippetStore.h"
#include "platform/FileManager.h"
#include "window/WindowHelpers.h"

namespace {

constexpr int textWidth = 460;

// A folder may not exist before something is saved to it, so it is made first, along with its
// missing parents. One that exists already counts as success. The log is silent until the function
// returns, so a failure to create it brings up no error box, and opening is tried regardless.
void OpenFolder(const wxString& folder) {
    const wxLogNull silent;
    wxFileName::Mkdir(folder, wxS_DIR_DEFAULT, wxPATH_MKDIR_FULL);
    OpenFileOrFolder(folder);
}

} // namespace

PathsPage::PathsPage(wxWindow* notebook, const Preferences& shown) : SettingsPage(notebook, shown) {
    auto* introduction = new wxStaticText(
        this, wxID_ANY,
        wxString::Format("These paths show where %s stores configuration and data files. Place custom data "
                         "files in the User Data Directory to override bundled defaults.",
                         ProductInfo::title));
    introduction->Wrap(FromDIP(textWidth));
    GetSizer()->Add(introduction, wxSizerFlags().Border(wxLEFT | wxRIGHT | wxBOTTOM, FromDIP(10)));

    wxSizer* group = AddGroup("Application Paths");
    const wxString configuration = Preferences::GetConfigPath();
    // The button of this row opens the folder around the file: for /a/b/settings that is /a/b. The
    // rows below show and open the same path.
    AddPath(group, "Configuration File", configuration, wxPathOnly(configuration));
    const std::pair<const char*, wxString> folders[] = {
        {"User Data Directory", GetUserDataDir()},
        {"Snippets Directory", SnippetFolderPath(GetUserConfigDir())},
        {"Substitutions Directory", SubstitutionFolderPath(GetUserConfigDir())},
    };
    for (const auto& [label, folder] : folders)
        AddPath(group, label, folder, folder);

    // A plain sizer instead of a titled group. Its left border of 5 and the 5 that AddToGroup puts
    // around the hint add up to the 10 of the introduction, so both texts start at the same place.
    auto* explanation = new wxBoxSizer(wxVERTICAL);
    GetSizer()->Add(explanation, wxSizerFlags().Border(wxLEFT, FromDIP(5)));
    AddHint(explanation,
            "Configuration File: Stores application settings and preferences.\n\nTo override a bundled file, "
            "put a file with the same name in data/c1/, data/c2/, data/c3/, data/cv/, or data/sm/ under the "
            "User Data Directory.\n\nSnippets and Substitutions Directories: Command line entries, one plain "
            "text file per game. common.txt holds the entries available in all games.");
}

void PathsPage::AddPath(wxSizer* group, const wxString& label, const wxString& path, const wxString& folder) {
    auto* title = new wxStaticText(this, wxID_ANY, label);
    title->SetFont(GetFont().Bold());
    // Starts empty because the constructor would read an ampersand in a path as a mnemonic, while
    // SetLabelText shows it as it is. A path that is too long loses its middle and keeps its start
    // and its end.
    auto* text = new wxStaticText(this, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                                  wxST_ELLIPSIZE_MIDDLE | wxST_NO_AUTORESIZE);
    text->SetLabelText(path);
    // With a small minimum and the spare width of the line, a long path adapts to the page. Its
    // full length would otherwise count towards the width that the dialog works out for its pages.
    text->SetMinSize(FromDIP(wxSize(100, -1)));
    auto* open = new wxButton(this, wxID_ANY, "Open", wxDefaultPosition, wxDefaultSize, wxBU_EXACTFIT);
    // Copies the folder, as the parameter is gone by the time of the click.
    open->Bind(wxEVT_BUTTON, [folder](wxCommandEvent&) { OpenFolder(folder); });

    auto* line = new wxBoxSizer(wxHORIZONTAL);
    line->Add(text, InRow(*this, 5).Proportion(1));
    line->Add(open, InRow(*this));
    auto* row = new wxBoxSizer(wxVERTICAL);
    // As wide as the page: the toolkit measures bold text too narrow, and would drop the last word.
    row->Add(title, wxSizerFlags().Expand().Border(wxBOTTOM, FromDIP(2)));
    row->Add(line, wxSizerFlags().Expand());
    group->Add(row, wxSizerFlags().Expand().Border(wxALL, FromDIP(5)));
}
