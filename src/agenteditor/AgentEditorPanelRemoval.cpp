/*
 * Removes rows and tidies up what depended on them. AgentRemoval works out the effect of the keys
 * beforehand, so Remove can refuse, ask and close tabs while the document is still whole. Only
 * then is the removal applied, the remaining keys renumbered and the next row selected. The names
 * of removed files are remembered, so that eggs which still use one as their genome can be offered
 * another.
 */
#include <algorithm>

#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/AgentNodes.h"
#include "agenteditor/AgentRemoval.h"
#include "app/CreaturesText.h"
#include "shader/ShaderPanel.h"
#include "window/DocumentTree.h"
#include "window/IAppFrame.h"

void AgentEditorPanel::RemoveSelection() {
    Remove(RemovableKeys(document, tree->GetSelectedKeys()));
}

void AgentEditorPanel::Remove(const std::vector<NodeKey>& keys) {
    const AgentRemoval removal(document, keys);
    if (removal.IsEmpty()) {
        wxBell();
        return;
    }
    if (removal.LeavesNoAgent()) {
        wxMessageBox("At least one agent must remain in the document. Deselect one agent and try again.",
                     "Remove Items", wxOK | wxICON_WARNING, this);
        return;
    }
    const auto& [title, text] = removal.question;
    if (!text.empty() && wxMessageBox(text, title, wxYES_NO | wxICON_QUESTION, this) != wxYES) return;
    // Tabs are matched by their old keys, so they must close before the removal shifts the
    // indices.
    if (!CloseTabsOf(removal)) return;

    for (int file = 0; file < static_cast<int>(document.files.size()); ++file)
        if (removal.Takes({AgentNode::File, 0, file}))
            removedFiles.insert(document.files[static_cast<std::size_t>(file)].name);
    // From here on the old indices no longer fit, which is why the file names were noted above and
    // Renumber follows at once.
    removal.Apply(document);
    Renumber([&](const NodeKey& key) { return removal.Moved(key); });
    FinishChange(removal.next);
    OfferOtherGenome();
}

// Handles one removed genome per call, the first for which a substitute is found.
void AgentEditorPanel::OfferOtherGenome() {
    const auto removed = std::ranges::find_if(
        removedFiles, [&](const std::string& name) { return !FindOtherGenome(document, name).empty(); });
    if (removed == removedFiles.end()) return;
    // The name is taken out before the question, so a No is not followed by the same question
    // after the next change.
    const std::string old = removedFiles.extract(removed).value();
    const std::string other = FindOtherGenome(document, old);
    const wxString question =
        wxString::Format("The eggs still use the removed genome '%s'. Use '%s' instead?",
                         DecodeCreaturesText(old), DecodeCreaturesText(other));
    if (wxMessageBox(question, "Genetics File", wxYES_NO | wxICON_QUESTION, this) != wxYES) return;
    ReplaceGenome(document, old, other);
    if (const std::optional<NodeKey> key = tree->GetCurrentKey()) ShowItem(*key);
    MarkModified();
}

bool AgentEditorPanel::CloseTabsOf(const AgentRemoval& removal) {
    const ScriptTabs::Choice goes = [&](const NodeKey& key) { return removal.Takes(key); };
    std::vector<ShaderPanel*> shaders;
    for (int file = 0; file < static_cast<int>(document.files.size()); ++file)
        if (ShaderPanel* editor = FindShaderEditor(file); editor && goes({AgentNode::File, 0, file}))
            shaders.push_back(editor);
    // All questions come before the first tab is closed: a single refusal, even from the last
    // shader editor, leaves everything open. The shader editors are not asked once the tabs have
    // refused.
    if (!tabs.Confirm(goes) || !std::ranges::all_of(shaders, &ShaderPanel::ConfirmClose)) return false;
    tabs.Close(goes);
    for (ShaderPanel* editor : shaders)
        frame.CloseShaderEditor(editor);
    return true;
}
