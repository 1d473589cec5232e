/*
 * Keeps the open script tabs of one document, each an editor paired with the NodeKey of the text
 * it shows. Editors ask with themselves as the argument, KeyOf finds the key, and the document
 * answers by key. In the other direction, edits end in AnnounceEdit, which tells the document a
 * little later. An entry's editor can be null, so it is checked before use. StoreUnsaved leaves
 * the modified marks as they are, and MarkSaved clears them in a separate step.
 */
#include "editor/ScriptTabs.h"

#include <algorithm>
#include <ranges>

#include <wx/stc/stc.h>

#include "app/CreaturesText.h"
#include "editor/CaosEditorPanel.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

ScriptTabs::~ScriptTabs() {
    for (const Tab& tab : tabs)
        if (tab.editor) tab.editor->OwnerHasGone();
}

CaosEditorPanel* ScriptTabs::Find(const NodeKey& key) const {
    const auto tab = std::ranges::find(tabs, key, &Tab::key);
    return tab == tabs.end() ? nullptr : tab->editor.get();
}

bool ScriptTabs::BringToFront(const NodeKey& key) {
    CaosEditorPanel* tab = Find(key);
    if (tab) frame.ActivateCaosChild(tab);
    return tab != nullptr;
}

void ScriptTabs::Add(CaosEditorPanel* tab, const NodeKey& key) {
    if (!tab) return;
    tabs.push_back({tab, key});
    tab->control->Bind(wxEVT_STC_CHANGE, &ScriptTabs::OnTextChanged, this);
    tab->FollowIntendedGame(); // only its key tells which that is
}

bool ScriptTabs::HasUnsaved() const {
    return std::ranges::any_of(tabs, [](const Tab& tab) { return tab.editor && tab.editor->IsModified(); });
}

bool ScriptTabs::StoreUnsaved(const Store& store, wxString& error) const {
    wxString firstError;
    for (const Tab& tab : tabs) {
        if (!tab.editor || !tab.editor->IsModified()) continue;
        wxString reason;
        const wxString text = GetCodeText(*tab.editor->control);
        // A failure doesn't end the loop: the other texts are still handed to `store`, and only
        // the first error is reported.
        if (!store(tab.key, text, reason) && firstError.empty())
            firstError = tab.editor->GetCaption() + ": " + reason + TellUnsupportedLine(text);
    }
    if (firstError.empty()) return true;
    error = firstError;
    return false;
}

bool ScriptTabs::StoreUnsaved(wxString& error) {
    return StoreUnsaved([this](const NodeKey& key, const wxString& text,
                               wxString& reason) { return document.StoreText(key, text, reason); },
                        error);
}

void ScriptTabs::MarkSaved() {
    for (const Tab& tab : tabs)
        if (tab.editor) tab.editor->SetModified(false);
}

std::vector<ScriptTabs::Tab> ScriptTabs::ChosenTabs(const Choice& isChosen) const {
    std::vector<Tab> chosen;
    // A copy, because saving or closing a tab can lead to TabClosed, which erases from `tabs` and
    // would upset a loop over it.
    std::ranges::copy_if(tabs, std::back_inserter(chosen), isChosen, &Tab::key);
    return chosen;
}

bool ScriptTabs::Confirm(const Choice& isChosen) {
    // The first refusal ends the round: tabs after it are neither asked about nor saved.
    return std::ranges::all_of(ChosenTabs(isChosen), [](const Tab& tab) {
        return !tab.editor || tab.editor->SaveDocument(); // a question can have closed it
    });
}

void ScriptTabs::Close(const Choice& isChosen) {
    for (const Tab& tab : ChosenTabs(isChosen) | std::views::reverse)
        Close(tab.editor.get());
}

void ScriptTabs::CloseAll() {
    Close([](const NodeKey&) { return true; });
}

void ScriptTabs::Close(CaosEditorPanel* tab) {
    if (!tab) return;
    tab->SetModified(false); // no further question
    frame.CloseCaosEditor(tab);
}

void ScriptTabs::Renumber(const std::function<NodeKey(const NodeKey&)>& newKey) {
    for (Tab& tab : tabs)
        tab.key = newKey(tab.key);
    // Has to wait until the keys are new, since the titles are looked up by them.
    UpdateTitles();
}

void ScriptTabs::UpdateTitles() {
    for (const Tab& tab : tabs)
        if (tab.editor) tab.editor->SetTitle(document.GetTabTitle(tab.key));
}

bool ScriptTabs::StoreTab(CaosEditorPanel& tab, const wxString& text, wxString& error) {
    const NodeKey* key = KeyOf(tab);
    if (!key || document.StoreText(*key, text, error)) return true;
    error += TellUnsupportedLine(text);
    return false;
}

NodeKey ScriptTabs::KeyForGame(const CaosEditorPanel& tab) const {
    const NodeKey* key = KeyOf(tab);
    // A tab without an entry gets an empty key, so that the document still gives the answer.
    return key ? *key : NodeKey{};
}

NamedGame ScriptTabs::GetIntendedGame(const CaosEditorPanel& tab) const {
    return document.GetGameOfText(KeyForGame(tab));
}

bool ScriptTabs::MayBeFor(const CaosEditorPanel& tab, GameVersion game) const {
    return document.MayTextBeFor(KeyForGame(tab), game);
}

void ScriptTabs::SetGame(const CaosEditorPanel& tab, const NamedGame& game) {
    document.SetGameOfText(KeyForGame(tab), game);
}

bool ScriptTabs::IsRemoveScript(const CaosEditorPanel& tab) const {
    const NodeKey* key = KeyOf(tab);
    return key && document.IsRemoveScript(*key);
}

std::vector<std::string> ScriptTabs::GetInstallingScripts(const CaosEditorPanel& tab) const {
    const NodeKey* key = KeyOf(tab);
    const std::vector<NodeKey> scripts = document.ListScripts();
    if (!key || std::ranges::count(scripts, *key) == 0) return {}; // a catalogue belongs to no agent
    std::vector<std::string> texts;
    for (const NodeKey& script : scripts) {
        if (script.agent != key->agent || document.IsRemoveScript(script)) continue;
        // An open editor goes before the document, which may not have its latest edits yet.
        const CaosEditorPanel* open = Find(script);
        texts.push_back(open ? GetCodeBytes(*open->control) : document.LayOutText(script).utf8_string());
    }
    return texts;
}

CaosEditorPanel* ScriptTabs::OpenRemoveScript(const CaosEditorPanel& tab) {
    const NodeKey* key = KeyOf(tab);
    if (!key) return nullptr;
    const NodeKey removal = document.NeedRemoveScript(key->agent);
    document.OpenTab(removal);
    // Looked up only now, after the document had its chance to open the tab; null if there is
    // none.
    return Find(removal);
}

const NodeKey* ScriptTabs::KeyOf(const CaosEditorPanel& tab) const {
    // The result points into `tabs`, which Add and TabClosed change: use it at once and don't keep
    // it. Null means that the tab has no entry.
    const auto found = std::ranges::find(tabs, &tab, [](const Tab& entry) { return entry.editor.get(); });
    return found == tabs.end() ? nullptr : &found->key;
}

void ScriptTabs::TabModified(CaosEditorPanel&, bool) {
    AnnounceEdit();
}

void ScriptTabs::TabClosed(CaosEditorPanel& tab) {
    // Entries whose editor has vanished are swept out along with the closed one.
    std::erase_if(tabs, [&](const Tab& entry) { return !entry.editor || entry.editor == &tab; });
    document.TabClosed();
}

void ScriptTabs::OnTextChanged(wxStyledTextEvent& event) {
    // Without this the event would end here, and handlers bound earlier would miss the change.
    event.Skip();
    AnnounceEdit();
}

// The text control is in the middle of its change. A new title would make it paint itself now, which can go
// on for ever.
void ScriptTabs::AnnounceEdit() {
    // The call waits among this object's own pending events, which are dropped when it is
    // destroyed, so `this` still exists when it runs.
    CallAfter([this] { document.TabEdited(); });
}
