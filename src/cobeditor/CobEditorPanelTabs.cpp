#include "cobeditor/CobEditorPanel.h"
#include "cobeditor/CobNodes.h"
#include "window/IAppFrame.h"

void CobEditorPanel::OpenInTab(const NodeKey& key) {
    CallAfter([this, key] { OpenTab(key); });
}

void CobEditorPanel::OpenTab(const NodeKey& key) {
    const std::string* script = FindCobScript(document, key);
    if (!script || tabs.BringToFront(key)) return;
    const GameVersion game = GetGameFor(frame.GetGameVersion());
    if (game != frame.GetGameVersion()) frame.SetGameVersion(game);
    const wxString text = LayOutCobScript(*script, key, frame.GetSyntax());
    tabs.Add(frame.OpenCobScriptEditor(tabs, GetTabTitle(key), text), key);
}

bool CobEditorPanel::StoreText(const NodeKey& key, const wxString& text, wxString& error) {
    const std::string* script = FindCobScript(document, key);
    if (!script) return true;
    const std::string before = *script;
    if (!StoreCobText(document, fileScripts, key, text, frame.GetSyntax(), error)) return false;
    if (*script != before) MarkModified();
    RefreshPage();
    return true;
}
