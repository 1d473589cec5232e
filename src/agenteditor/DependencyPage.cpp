/*
 * Edits the name and category of one dependency and previews the file it names. The page holds
 * only a key and looks the dependency up again for each access, so it keeps no pointer into the
 * document between events. Both edit handlers write to the dependency first and then call
 * DependencyChanged, which ends in ShowPreview. That looks for the file among the document's own
 * files, then in the connected game, and otherwise leaves just a note.
 */
#include "agenteditor/DependencyPage.h"

#include <wx/button.h>
#include <wx/choice.h>
#include <wx/log.h>
#include <wx/textctrl.h>

#include "agenteditor/AgentNodes.h"
#include "agenteditor/FilePreview.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "connection/GameConnection.h"
#include "window/IAppFrame.h"
#include "window/PropertyForm.h"
#include "window/WrappedText.h"

namespace {

// Where a game keeps the files of a category.
std::optional<GameDirectoryKind> FolderOf(std::uint32_t category) {
    using enum GameDirectoryKind;
    // Categories without an entry, such as 8 and 9, give nullopt, and ShowGameFile then reports
    // that it has no file.
    static const std::map<std::uint32_t, GameDirectoryKind> folders{
        {1, Sounds},      {2, Images},    {3, Genetics},           {4, BodyData},       {5, OverlayData},
        {6, Backgrounds}, {7, Catalogue}, {10, ExportedCreatures}, {11, ResourceFiles}, {12, Shaders}};
    const auto found = folders.find(category);
    return found == folders.end() ? std::nullopt : std::optional(found->second);
}

} // namespace

DependencyPage::DependencyPage(wxWindow* book, IAgentEditor& editor) : AgentEditorPage(book, editor) {
    jumpToFile = new wxButton(this, wxID_ANY, "Jump to File");
    GetSizer()->Add(jumpToFile, 0, wxALL, 8);

    auto* form = NewForm();
    name = form->AddRow("Filename:", new wxTextCtrl(this, 11118));
    category = form->AddRow("Category:", new wxChoice(this, 11119), PropertyForm::Width::Natural);
    KeepFromWheel(*category);
    for (const std::uint32_t each : SelectableDependencyCategories)
        category->Append(wxString::Format("%u - %s", each, DependencyCategoryName(each)));
    GetSizer()->Add(form, 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM, 8);

    note = new WrappedText(this);
    GetSizer()->Add(note, 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM, 8);
    preview = new FilePreview(this, editor);
    GetSizer()->Add(preview, 1, wxEXPAND | wxALL, 4);

    jumpToFile->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { JumpToFile(); });
    name->Bind(wxEVT_TEXT, [this](wxCommandEvent&) {
        AgentDependency* dependency = GetDependency();
        if (dependency && ReadName(*name, dependency->name)) DependencyChanged();
    });
    category->Bind(wxEVT_CHOICE, [this](wxCommandEvent&) {
        AgentDependency* dependency = GetDependency();
        if (!dependency || category->GetSelection() == wxNOT_FOUND) return;
        // The rows were appended in the order of this array, so a row number is also an array
        // index. The wxNOT_FOUND test above keeps -1 from being used as one.
        dependency->category = SelectableDependencyCategories[category->GetSelection()];
        DependencyChanged();
    });
}

AgentDependency* DependencyPage::GetDependency() {
    AgentBlock* agent = ItemAt(editor.GetDocument().agents, shown.agent);
    return agent ? ItemAt(agent->dependencies, shown.item) : nullptr;
}

// Needs an existing dependency, as the pointer is used unchecked: callers test GetDependency
// first. If several files share the name, the first one counts.
int DependencyPage::FindStoredFile() {
    const std::vector<BundledFile>& files = editor.GetDocument().files;
    const auto found = std::ranges::find(files, GetDependency()->name, &BundledFile::name);
    return found == files.end() ? -1 : static_cast<int>(found - files.begin());
}

void DependencyPage::ShowItem(const NodeKey& key) {
    shown = key;
    const AgentDependency* dependency = GetDependency();
    if (!dependency) return;
    FillField(*name, dependency->name);
    const auto found = std::ranges::find(SelectableDependencyCategories, dependency->category);
    const bool isSelectable = found != std::end(SelectableDependencyCategories);
    // A category outside the list leaves the choice without a selection. The stored number stays
    // as it is until the user picks a row.
    category->SetSelection(isSelectable ? static_cast<int>(found - SelectableDependencyCategories)
                                        : wxNOT_FOUND);
    // Forgetting the path makes ShowGameFile read the file again, even if this item leads to the
    // same path as the last one.
    gameFile.clear();
    ShowPreview();
}

void DependencyPage::DependencyChanged() {
    editor.RenewLabel(shown);
    editor.MarkModified();
    ShowPreview();
}

void DependencyPage::JumpToFile() {
    if (GetDependency() && FindStoredFile() >= 0) editor.SelectKey({AgentNode::File, 0, FindStoredFile()});
}

// A stored file goes through the lighter refresh, which leaves a picture or sound as it is.
void DependencyPage::RefreshItem() {
    if (!GetDependency()) return;
    if (FindStoredFile() >= 0)
        preview->RefreshStoredFile(FindStoredFile());
    else
        ShowPreview(); // the game can be another one
}

// Requires that the key leads to a dependency, since the reference is taken without a test.
void DependencyPage::ShowPreview() {
    const AgentDependency& dependency = *GetDependency();
    const wxString shownName = DecodeCreaturesText(dependency.name);
    const int storedFile = FindStoredFile();
    jumpToFile->Enable(storedFile >= 0);
    if (storedFile >= 0) {
        // The preview is about to show a stored file. If the old path stayed, a later return to
        // that game file would match it in ShowGameFile, which would then leave the stored file on
        // view.
        gameFile.clear();
        note->ShowText("Preview: " + shownName);
        preview->ShowStoredFile(storedFile);
        preview->Show();
    } else if (!ShowGameFile(dependency)) {
        gameFile.clear();
        // Hiding the preview alone would not end a sound: FilePreview stops it when the whole page
        // is hidden, and the page stays here.
        preview->StopSound();
        preview->Hide();
        note->ShowText(dependency.name.empty() ? wxString("No file referenced.")
                                               : "No preview for '" + shownName +
                                                     "'. Bundle the file with the agent or connect to a "
                                                     "game that has it.");
    }
    Layout();
}

bool DependencyPage::ShowGameFile(const AgentDependency& dependency) {
    GameConnection& game = editor.GetFrame().GetGameConnection();
    const auto folder = FolderOf(dependency.category);
    std::string path;
    // The tests run from left to right, so the game is asked for its version and the file only
    // when it is open, and the folder is dereferenced only when there is one.
    if (!game.IsOpen() || !IsC3Era(game.GetGameVersion()) || !folder ||
        !game.FindGameFile(dependency.name, *folder, path))
        return false;
    // The preview already shows this file. Loading it again would stop its sound and go back to
    // the first picture.
    if (path == gameFile) return true;

    // Keeps wxWidgets from reporting a failed read by itself; the caller shows its own note
    // instead.
    const wxLogNull silent;
    const wxString shownPath = wxString::FromUTF8(path);
    std::vector<std::uint8_t> bytes;
    wxString ignored;
    if (!ReadFileBytes(shownPath, bytes, ignored)) return false;
    // Set only after a successful read, so a path that failed is tried again next time.
    gameFile = path;
    note->ShowText("Preview: " + DecodeCreaturesText(dependency.name) +
                   "\nPreviewing from the connected game (not in this bundle):\n" + shownPath);
    preview->ShowFile(bytes, wxFileName(shownPath).GetFullName());
    preview->Show();
    return true;
}
