#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/AgentNodes.h"
#include "agenteditor/PreviewText.h"
#include "agenteditor/StoredFileNames.h"
#include "app/CreaturesText.h"
#include "window/IAppFrame.h"

bool AgentEditorPanel::CanOpenInTab(const NodeKey& key) {
    if (key.kind != AgentNode::File) return FindAgentScript(document, key) != nullptr;
    const BundledFile* file = ItemAt(document.files, key.item);
    return file && IsCatalogueName(file->name);
}

void AgentEditorPanel::OpenInTab(const NodeKey& key) {
    CallAfter([this, key] { OpenTab(key); });
}

void AgentEditorPanel::OpenTab(const NodeKey& key) {
    if (!CanOpenInTab(key) || tabs.BringToFront(key)) return;
    const std::string* script = FindAgentScript(document, key);
    if (!script) {
        const wxString text = DecodeTextFileBytes(document.files[static_cast<std::size_t>(key.item)].data);
        tabs.Add(frame.NewPlainTextEditor(tabs, GetTabTitle(key), text), key);
        return;
    }
    if (!IsC3Era(frame.GetGameVersion())) frame.SetGameVersion(GameVersion::C3);
    const wxString text = FormatScriptPreview(*script, frame.GetSyntax());
    tabs.Add(frame.OpenAgentScriptEditor(tabs, GetTabTitle(key), text), key);
}

wxString AgentEditorPanel::GetTabTitle(const NodeKey& key) const {
    return AgentTabTitle(document, key, filePath);
}

bool AgentEditorPanel::StoreText(const NodeKey& key, const wxString& text, wxString& error) {
    const StoreResult result = StoreAgentText(document, key, text, error);
    if (result == StoreResult::Changed) {
        RenewLabel(key);
        MarkModified();
        RefreshPage();
    }
    return result != StoreResult::Refused;
}

void AgentEditorPanel::TabClosed() {
    UnsavedWorkChanged();
    RefreshPage();
}
