/*
 * Turns what is chosen in the menus into changes of the document. RunCommand takes the commands
 * that need no row, and RunOnKey leads the others to the agent or file of the key. The functions
 * that edit the document mostly return the key of what they made, and FinishChange brings tree,
 * selection, tab titles and the modified mark in line with it. Tabs and scriptAgent go by index,
 * so an insertion that shifts agents needs Renumber before FinishChange. Imports read from the
 * disk, which is why open documents are saved first.
 */
#include <wx/button.h>
#include <wx/msgdlg.h>
#include <wx/textdlg.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/AgentFileImport.h"
#include "agenteditor/AgentFileRefresh.h"
#include "agenteditor/AgentMenus.h"
#include "agenteditor/AgentNodes.h"
#include "agenteditor/AgentRemoval.h"
#include "app/BulletList.h"
#include "app/CreaturesText.h"
#include "editor/CaosEditorPanel.h"
#include "platform/FileDialogs.h"
#include "platform/KeyboardFocus.h"
#include "window/CodeText.h"
#include "window/DocumentTree.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"
#include "window/PopupMenu.h"

namespace {

// False when the games cannot store the name; the user was told.
bool EncodeName(const wxString& name, std::string& bytes, const wxString& caption, wxWindow* parent) {
    wxString unsupported;
    // The characters that cannot be stored are collected for the message, and the caller must not
    // use `bytes` after false.
    if (EncodeCreaturesText(name, bytes, &unsupported)) return true;
    wxMessageBox(FormatUnsupportedCharsMessage(unsupported), caption, wxOK | wxICON_INFORMATION, parent);
    return false;
}

// The files are read from the disk, which an open text can be ahead of. False: nothing is to be read now.
bool SaveOpenTexts(IAppFrame& frame, const std::vector<wxString>& paths) {
    // Each path is checked against the open documents of all kinds. An empty list gives true, and
    // documents that were saved before a later Cancel stay saved.
    for (const wxString& path : paths) {
        for (IDocument* document : DocumentsOf<IDocument>(frame)) {
            if (!document->HoldsPath(path) || !document->IsModified()) continue;
            const wxString question =
                wxString::Format("'%s' has unsaved changes. Save them before adding the file?",
                                 wxFileName(path).GetFullName());
            const int answer = wxMessageBox(question, "Unsaved Changes",
                                            wxYES_NO | wxCANCEL | wxICON_QUESTION, frame.GetFrameWindow());
            // With No the file is still added, in the state that it has on the disk.
            if (answer == wxNO) continue;
            if (answer == wxYES) document->Save(false);
            // This catches Cancel too, along with a save that failed or was called off: in each
            // case the document is still modified.
            if (document->IsModified()) return false;
        }
    }
    return true;
}

} // namespace

// A click outside the selection moves the selection to that row, while a click inside keeps a
// multiple selection whole. The removable keys are read after that, so they fit what the user
// sees. Commands other than removing the selection work on the clicked row alone.
void AgentEditorPanel::ShowItemMenu(const wxTreeItemId& row, const wxPoint& place) {
    const std::optional<NodeKey> clicked = tree->GetKey(row);
    if (!clicked) return;
    if (!tree->IsSelected(row)) tree->SelectKey(*clicked);
    const std::vector<NodeKey> removable = RemovableKeys(document, tree->GetSelectedKeys());
    ShowMenu(*tree, AgentItemMenu(document, *clicked, removable), clicked, place);
}

// For the empty area.
void AgentEditorPanel::OnContextMenu(wxContextMenuEvent&) {
    // With no selection and no key, RunCommand can still add agents and files, but it passes over
    // commands that need a row.
    tree->UnselectAll();
    UpdateRemoveButton();
    ShowMenu(*tree, AgentTreeMenu(document), std::nullopt, wxDefaultPosition);
}

// The menu opens at the lower edge of the button, hence the button's height as y. The current row
// may be missing, and then the key is empty.
void AgentEditorPanel::ShowAddMenu() {
    const std::optional<NodeKey> current = tree->GetCurrentKey();
    ShowMenu(*addButton, AgentAddMenu(document, current), current, {0, addButton->GetSize().y});
}

// Waits for the choice and runs it at once. wxID_NONE means that nothing was chosen, and it must
// not reach RunCommand, which would compare it as a number.
void AgentEditorPanel::ShowMenu(wxWindow& window, const MenuRows& rows, const std::optional<NodeKey>& key,
                                const wxPoint& position) {
    const int command = ChooseFromMenu(window, rows, position);
    if (command != wxID_NONE) RunCommand(command, key);
}

// Commands below RemoveAgent are AddAgent plus the number of an agent type: AddAgent + 2 adds an
// agent of type 2. Another command placed below RemoveAgent would therefore be taken for a type. A
// key whose label is empty is dropped without a message.
void AgentEditorPanel::RunCommand(int command, const std::optional<NodeKey>& key) {
    if (command < AgentCommand::RemoveAgent)
        AddNewAgent(static_cast<AgentType>(command - AgentCommand::AddAgent));
    else if (command == AgentCommand::AddFiles)
        AddFiles(AgentForScripts(document, key, scriptAgent), false);
    else if (command == AgentCommand::RemoveSelection)
        RemoveSelection();
    else if (key && !AgentNodeLabel(document, *key).empty()) // a reload can take it away
        RunOnKey(command, *key);
}

// Whatever has no case of its own ends in Remove, so a new command for a row needs a case here or
// it will delete the row. Most cases use the agent of the key; adding to the dependencies uses its
// item.
void AgentEditorPanel::RunOnKey(int command, const NodeKey& key) {
    switch (command) {
    case AgentCommand::DuplicateAgent:
        return DuplicateAgent(key.agent);
    case AgentCommand::AddDescription:
        return AddDescription(key.agent);
    case AgentCommand::AddDependency:
        return AddDependency(key.agent);
    case AgentCommand::NewInstallScript:
        return FinishChange(AddInstallScript(document, key.agent));
    case AgentCommand::AddInstallScripts:
        return AddFiles(key.agent, true);
    case AgentCommand::AddRemoveScript:
        return FinishChange(AddRemoveScript(document, key.agent));
    case AgentCommand::AddToDependencies:
        return AddFileToDependencies(key);
    case AgentCommand::OpenScript:
        return OpenInTab(key);
    case AgentCommand::AddIntTag:
        return AddTag(key.agent, true);
    case AgentCommand::AddStringTag:
        return AddTag(key.agent, false);
    default: // all others remove what the key names
        return Remove({key});
    }
}

// The last step of a change that adds, removes or moves rows. The tree is built anew before the
// selection, since `selected` can name a row that the old tree did not have. Agents that moved
// must have gone through Renumber by now.
void AgentEditorPanel::FinishChange(const NodeKey& selected) {
    RebuildTree();
    SelectKey(selected);
    if (FindFocusInside(*this) == addButton) tree->SetFocus(); // there, a blank or Enter would add more
    tabs.UpdateTitles();                                       // they count the scripts
    MarkModified();
}

// `newKey` gets a key from before the change and returns the one that holds after it. The bare
// index scriptAgent is wrapped in an Agent key to take the same path. It starts as -1, so `newKey`
// must cope with that as well.
void AgentEditorPanel::Renumber(const std::function<NodeKey(const NodeKey&)>& newKey) {
    tabs.Renumber(newKey);
    scriptAgent = newKey({AgentNode::Agent, scriptAgent}).agent;
}

// The row can be expanded only after FinishChange has built it. Renumber is left out, which holds
// as long as AddAgent puts the new agent behind the others.
void AgentEditorPanel::AddNewAgent(AgentType type) {
    const NodeKey added = AddAgent(document, type);
    FinishChange(added);
    tree->ExpandKey(added);
}

// The duplicate gets the texts as they stand in the tabs, saved or not, while the original agent
// keeps its stored ones. A text that the games cannot store stops the whole command before the
// document has changed.
void AgentEditorPanel::DuplicateAgent(int agent) {
    wxString error;
    AgentDocument current;
    if (!CopyWithTabTexts(current, error)) {
        wxMessageBox(error, "Duplicate Agent", wxOK | wxICON_INFORMATION, this);
        return;
    }
    // This refers into the local copy and not into the document, whose list of agents grows during
    // the call.
    const AgentBlock& source = current.agents[static_cast<std::size_t>(agent)];
    const NodeKey copy = ::DuplicateAgent(document, agent, source);
    // Agents behind the copy move up by one: with a copy at index 1, the tabs of agent 2 now
    // belong to agent 3.
    Renumber([&](const NodeKey& key) { return KeyAfterInsertedAgent(key, copy.agent); });
    FinishChange(copy);
    tree->ExpandKey(copy);
}

// No key comes back when there is no language left to add, and then nothing is marked as modified.
void AgentEditorPanel::AddDescription(int agent) {
    const std::optional<NodeKey> added = ::AddDescription(document, agent);
    if (!added) {
        wxMessageBox("This agent already has descriptions for every supported language.", "Add Description",
                     wxOK | wxICON_INFORMATION, this);
        return;
    }
    FinishChange(*added);
    // The focus has to be set after FinishChange, which can move it to the tree.
    GetPage(AgentPages::Description).FocusFirstText();
}

// Only the file name goes into the document, without its folder: "art/ball.c16" is stored as
// "ball.c16". The file itself is not read here.
void AgentEditorPanel::AddDependency(int agent) {
    const wxString path =
        ChooseFileToOpen(this, ForPart({"Pick a dependency file", "All Files (*.*)|*.*", "", ""}));
    std::string name;
    if (!path.empty() && EncodeName(wxFileName(path).GetFullName(), name, "Add Dependency", this))
        FinishChange(::AddDependency(document, agent, name));
}

void AgentEditorPanel::AddTag(int agent, bool isInt) {
    wxWindow* parent = frame.GetFrameWindow();
    const wxString entered = wxGetTextFromUser(
        isInt ? "New integer tag name:" : "New string tag name:", "Add Custom Tag", "", parent);
    std::string name;
    // A cancelled dialog gives an empty text too, so both end here without a message.
    if (entered.empty() || !EncodeName(entered, name, "Add Custom Tag", parent)) return;
    FinishChange(AddCustomTag(document, agent, isInt, name));
    GetPage(AgentPages::Tag).FocusFirstText();
}

void AgentEditorPanel::AddFileToDependencies(const NodeKey& file) {
    // A file that is already listed leaves the document unmodified.
    if (!IsFileMissingFromDependencies(document, file.item)) return;
    ::AddFileToDependencies(document, file.item);
    FinishChange(file);
}

// The parameter hides the member of the same name: it is the agent that gets the scripts, and the
// member stays as it is. Files that fail do not stop the others, so one call can both change the
// document and report failures.
void AgentEditorPanel::AddFiles(int scriptAgent, bool onlyScripts) {
    const FileDialogSetup scripts{"Add Install Script", "CAOS scripts (*.cos)|*.cos|All Files (*.*)|*.*", "",
                                  ""};
    const FileDialogSetup all =
        ForPart({"Add File or Script",
                 "Agent resources and scripts (*.cos;*.c16;*.s16;*.s32;*.blk;*.wav;*.catalogue;*.oeshad)"
                 "|*.cos;*.c16;*.s16;*.s32;*.blk;*.wav;*.catalogue;*.oeshad|All Files (*.*)|*.*",
                 "", ""});
    const std::vector<wxString> paths = ChooseFilesToOpen(this, onlyScripts ? scripts : all);
    if (!SaveOpenTexts(frame, paths)) return;
    const AgentImport import = ImportAgentFiles(document, paths, scriptAgent, onlyScripts);
    if (import.last) {
        // The tab would put the old script back with its next save.
        CaosEditorPanel* tab = tabs.Find({AgentNode::RemoveScript, scriptAgent});
        if (tab && !import.removals.empty()) {
            // The tab may have edits that the document lacks, so the new lines are merged into the
            // text of the tab instead of replacing it. They come in the encoding of the games and
            // are decoded to UTF-8, as the editor's bytes are.
            std::string text = GetCodeBytes(*tab->control);
            std::vector<std::string> removals;
            for (const std::string& removal : import.removals)
                removals.push_back(DecodeCreaturesText(removal).utf8_string());
            AddRemovals(text, removals, document.agents[static_cast<std::size_t>(scriptAgent)].scripts,
                        !import.hadScripts);
            SetCodeText(*tab->control, wxString::FromUTF8(text));
        }
        FinishChange(*import.last);
        OfferOtherGenome();
    }
    // What could be added stays in the document even when failures are listed.
    if (import.failures.empty()) return;
    wxMessageBox("Some selected files could not be added:\n\n" + BulletList(import.failures), "Add Files",
                 wxOK | wxICON_WARNING, this);
}

// The dialog starts in the folder of the last refresh if that still exists, otherwise beside the
// document. The function that is passed along tells whether a file is open in a tab or a shader
// editor.
void AgentEditorPanel::RefreshFiles() {
    const wxString start = wxDirExists(refreshFolder) ? refreshFolder : wxPathOnly(GetDocumentPath());
    const wxString folder = ChooseFolder(this, "Choose a folder with updated agent files", start);
    if (folder.empty()) return;
    refreshFolder = folder;
    const AgentFileRefresh result = RefreshAgentFiles(document, folder, [this](int file) {
        return tabs.Find({AgentNode::File, 0, file}) || FindShaderEditor(file);
    });
    // Files keep their indices here, so the tree is rebuilt without Renumber or a new selection.
    // The report is shown even when nothing was updated.
    if (!result.updated.empty()) {
        RebuildTree();
        MarkModified();
    }
    wxMessageBox(result.Report(), "Refresh Files",
                 wxOK | (result.HasProblems() ? wxICON_WARNING : wxICON_INFORMATION), this);
}
