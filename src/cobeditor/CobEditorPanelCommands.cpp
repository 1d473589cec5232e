/*
 * Runs the commands from the COB menus: adding parts, removing them, and exporting or importing an
 * agent's remove script. A command comes as a number with an optional row key. Additions pass
 * through FinishChange, which rebuilds the tree and selects the new row; removals pass through
 * Remove, which brings the document, the open tabs and fileScripts to the new keys together.
 * Removal questions and exports work on a copy of the document that includes texts still unsaved
 * in tabs.
 */
#include <wx/filename.h>
#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "cobeditor/CobDocumentEdits.h"
#include "cobeditor/CobEditorPanel.h"
#include "cobeditor/CobMenus.h"
#include "cobeditor/CobNodes.h"
#include "cobeditor/CobRemover.h"
#include "platform/FileDialogs.h"
#include "platform/KeyboardFocus.h"
#include "window/DocumentTree.h"
#include "window/OwnFile.h"

namespace {

// Keys hold positions, so what stands behind a removed item needs a new key. Filling a second map
// keeps a renumbered script from overwriting one that the loop has yet to reach.
CobScripts ScriptsAfterRemoval(const NodeKey& removed, CobScripts scripts) {
    CobScripts left;
    for (auto& [key, script] : scripts)
        if (!GoesWith(removed, key)) left[KeyAfterRemoval(removed, key)] = std::move(script);
    return left;
}

} // namespace

// The two additions handled here need no row; any other command without a key does nothing.
void CobEditorPanel::RunCommand(int command, const std::optional<NodeKey>& key) {
    if (command == CobCommand::AddAgent)
        FinishChange(AddAgent(document));
    else if (command == CobCommand::AddEmbeddedFile)
        ChooseEmbeddedFile();
    else if (key)
        RunOnKey(command, *key);
}

void CobEditorPanel::RunOnKey(int command, const NodeKey& key) {
    switch (command) {
    case CobCommand::AddEventScript:
        return FinishChange(AddEventScript(document, key.agent));
    case CobCommand::AddInstallScript:
        return FinishChange(AddInstallScript(document, key.agent));
    case CobCommand::AddRequiredFile:
        // AskForRequiredFile has already put the entry into the document; FinishChange is needed
        // here to select its row.
        if (const std::optional<NodeKey> added = AskForRequiredFile(key.agent)) FinishChange(*added);
        return;
    case CobCommand::OpenScript:
        return OpenInTab(key);
    case CobCommand::ExportRemover:
        return ExportRemover(key.agent);
    case CobCommand::ImportRemover:
        return ImportRemover(key.agent);
    default: // all others remove what the key names
        return RemoveAndSelectNext(key);
    }
}

// The tree must be rebuilt first, since the row of a new item exists only after that.
void CobEditorPanel::FinishChange(const NodeKey& selected) {
    RebuildTree();
    tree->SelectKey(selected);
    if (FindFocusInside(*this) == addButton) tree->SetFocus(); // there, a blank or Enter would add more
    tabs.UpdateTitles();                                       // they count the scripts
    MarkModified();
}

void CobEditorPanel::RemoveAndSelectNext(const NodeKey& key) {
    if (const std::optional<NodeKey> next = Remove(key)) tree->SelectKey(*next);
}

// Returns the key to select next, or nothing if the item can't go or the user declines. The order
// matters: tabs are closed while their keys still match the document, then the item goes, and only
// then do the remaining tabs and saved scripts get their new keys.
std::optional<NodeKey> CobEditorPanel::Remove(const NodeKey& key) {
    if (!CanRemoveCobItem(document, key)) {
        wxBell();
        return std::nullopt;
    }
    if (!MayRemove(key)) return std::nullopt;
    tabs.Close([&](const NodeKey& tab) { return GoesWith(key, tab); });
    const NodeKey next = RemoveCobItem(document, key);
    fileScripts = ScriptsAfterRemoval(key, std::move(fileScripts));
    tabs.Renumber([&](const NodeKey& tab) { return KeyAfterRemoval(key, tab); });
    RebuildTree();
    MarkModified();
    return next;
}

// What stands only in a tab goes, too.
bool CobEditorPanel::MayRemove(const NodeKey& key) {
    CobDocument current;
    wxString ignored;
    // A failure is ignored: a copy with question marks in it still serves for asking.
    CopyWithTabTexts(current, ignored);
    const auto [title, text] = AskAboutRemoval(current, key);
    // An empty text means that there is nothing to ask, and the removal goes ahead.
    return text.empty() || wxMessageBox(text, title, wxYES_NO | wxICON_QUESTION, this) == wxYES;
}

void CobEditorPanel::ExportRemover(int agent) {
    const wxString name = file.path.empty() ? wxString() : wxFileName(file.path).GetName() + "_remover.rcb";
    const wxString path = ChooseFileToSave(
        this, {"Export Remover as RCB", "RCB Files (*.rcb)|*.rcb|COB Files (*.cob)|*.cob|All Files (*.*)|*.*",
               "", name});
    if (path.empty()) return;
    wxString error;
    CobDocument current;
    // The leading :: picks the free function, not this method of the same name. The lambda refers
    // to `current`, which the condition below fills before Write can run it.
    const auto write = [&] { return ::ExportRemover(path, current, agent, error); };
    if (!CopyWithTabTexts(current, error) || !OwnFile().Write(frame, path, write, error))
        wxMessageBox(error, "Export Failed", wxOK | wxICON_ERROR, this);
}

void CobEditorPanel::ImportRemover(int agent) {
    const wxString path =
        ChooseFileToOpen(this, {"Import Remover from RCB",
                                "RCB / COB Files (*.rcb;*.cob)|*.rcb;*.cob|All Files (*.*)|*.*", "", ""});
    if (path.empty()) return;
    const auto fail = [this](const wxString& error) {
        wxMessageBox(error, "Import Failed", wxOK | wxICON_ERROR, this);
    };
    wxString error;
    std::string script;
    // Reading comes before the question and before any change, so an unreadable file leaves
    // document and tabs untouched.
    if (!ReadRemover(path, script, error)) return fail(error);
    const NodeKey key{CobNode::RemoveScript, agent};
    if (!MayRemove(key)) return;
    // An open tab would still hold the old script and could store it over the imported one.
    tabs.Close([&](const NodeKey& tab) { return tab == key; });
    if (std::string* old = FindCobScript(document, key)) *old = script;
    MarkModified();
    RefreshPage();
}
