/*
 * Opens the items of an agent document in editors and takes edited text back into it. OpenInTab
 * defers to OpenTab, which sends shader packs to a shader editor of the frame and lays out
 * everything else as text in a tab of this panel. Tabs are found again by their NodeKey, shader
 * editors by the string that ShaderKey builds. StoreText goes the other way, from a tab's text to
 * the document.
 */
#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/AgentNodes.h"
#include "agenteditor/PreviewText.h"
#include "agenteditor/StoredFileNames.h"
#include "app/CreaturesText.h"
#include "shader/ShaderPanel.h"
#include "window/IAppFrame.h"
#include "window/TurnToGame.h"

// File items pass by their name alone, all other kinds by whether the key leads to a script.
bool AgentEditorPanel::CanOpenInTab(const NodeKey& key) {
    if (key.kind != AgentNode::File) return FindAgentScript(document, key) != nullptr;
    const BundledFile* file = ItemAt(document.files, key.item);
    return file && (IsCatalogueName(file->name) || IsShaderPackName(file->name));
}

void AgentEditorPanel::OpenInTab(const NodeKey& key) {
    // The lambda runs later from the event loop. It holds a copy of the key, and OpenTab checks
    // that again, as the item can be gone by then.
    CallAfter([this, key] { OpenTab(key); });
}

void AgentEditorPanel::OpenTab(const NodeKey& key) {
    if (!CanOpenInTab(key)) return;
    const std::string* script = FindAgentScript(document, key);
    if (script) TurnToGameOfOpened(frame, *this);
    if (tabs.BringToFront(key)) return;
    // Shader packs have no tab here, so BringToFront can't find them; OpenShaderEditor does its
    // own search. The index is in range because CanOpenInTab has found the file.
    if (!script && IsShaderPackName(document.files[static_cast<std::size_t>(key.item)].name))
        return OpenShaderEditor(key.item);
    const wxString title = GetTabTitle(key), text = LayOutText(key);
    tabs.Add(script ? frame.OpenAgentScriptEditor(tabs, title, text)
                    : frame.NewPlainTextEditor(tabs, title, text),
             key);
}

wxString AgentEditorPanel::LayOutText(const NodeKey& key) const {
    const std::string* script = FindAgentScript(document, key);
    return script ? FormatScriptPreview(*script, GetSyntax(key))
                  : DecodeTextFileBytes(document.files[static_cast<std::size_t>(key.item)].data);
}

NodeKey AgentEditorPanel::NeedRemoveScript(int agent) {
    const NodeKey key{AgentNode::RemoveScript, agent};
    // A remove script that exists is returned untouched, without FinishChange.
    if (FindAgentScript(document, key)) return key;
    AddRemoveScript(document, agent);
    FindAgentScript(document, key)->clear(); // what a new one begins with removes some other agent
    FinishChange(key);
    return key;
}

wxString AgentEditorPanel::ShaderKey(int file) const {
    const std::string& name = document.files[static_cast<std::size_t>(file)].name;
    // The position tells files of the same name apart, as in "...:2:name" and "...:5:name". It
    // also means that a key fits only as long as the file keeps its position.
    return wxString::Format("naro-agent-shader:%d:%s", number, DecodeCreaturesText(name));
}

ShaderPanel* AgentEditorPanel::FindShaderEditor(int file) {
    const wxString key = ShaderKey(file);
    for (int i = 0; i < frame.GetShaderEditorCount(); ++i)
        if (ShaderPanel* editor = frame.GetShaderEditor(i); editor->GetDocumentPath() == key) return editor;
    return nullptr;
}

void AgentEditorPanel::OpenShaderEditor(int file) {
    const wxString key = ShaderKey(file);
    if (frame.FindShaderEditorByPath(key)) return;
    ShaderPanel* editor = frame.NewShaderEditor();
    const BundledFile& pack = document.files[static_cast<std::size_t>(file)];
    const wxString name = DecodeCreaturesText(pack.name);
    if (editor->LoadPack(pack.data, name, key)) return;
    // Read before the editor is closed, since the log belongs to it.
    const wxString reason = editor->GetLog();
    frame.CloseShaderEditor(editor);
    frame.ReportError(wxString::Format("Failed to open embedded shader pack '%s'. %s", name, reason));
}

wxString AgentEditorPanel::GetTabTitle(const NodeKey& key) const {
    return AgentTabTitle(document, key, file.path);
}

// True also when the text changed nothing. Only a refusal gives false, and only a real change
// marks the document as modified.
bool AgentEditorPanel::StoreText(const NodeKey& key, const wxString& text, wxString& error) {
    const StoreResult result = StoreAgentText(document, key, text, error);
    if (result == StoreResult::Changed) {
        RenewLabel(key);
        MarkModified();
        RefreshPage();
    }
    return result != StoreResult::Refused;
}
