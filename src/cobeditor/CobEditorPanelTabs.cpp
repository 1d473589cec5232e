/*
 * Opens scripts in tabs and stores their edited texts back into the document; a script that
 * already has a tab is brought to the front, not opened twice.
 */
#include "cobeditor/CobEditorPanel.h"
#include "cobeditor/CobNodes.h"
#include "window/IAppFrame.h"
#include "window/TurnToGame.h"

void CobEditorPanel::OpenInTab(const NodeKey& key) {
    // Waits until the current event has been handled; OpenTab then checks that the script still
    // exists.
    CallAfter([this, key] { OpenTab(key); });
}

void CobEditorPanel::OpenTab(const NodeKey& key) {
    if (!FindCobScript(document, key)) return;
    TurnToGameOf(frame, *this);
    if (tabs.BringToFront(key)) return;
    tabs.Add(frame.OpenCobScriptEditor(tabs, GetTabTitle(key), LayOutText(key)), key);
}

wxString CobEditorPanel::LayOutText(const NodeKey& key) const {
    return LayOutCobScript(*FindCobScript(document, key), key, GetSyntax());
}

bool CobEditorPanel::StoreText(const NodeKey& key, const wxString& text, wxString& error) {
    const std::string* script = FindCobScript(document, key);
    if (!script) return true;
    // A copy is needed, because `script` points into the document that StoreCobText changes.
    const std::string before = *script;
    if (!StoreCobText(document, fileScripts, key, text, GetSyntax(), error)) return false;
    if (*script != before) MarkModified();
    RefreshPage();
    return true;
}
