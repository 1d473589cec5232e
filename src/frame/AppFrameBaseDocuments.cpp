#include "frame/AppFrameBase.h"

#include <wx/menu.h>

#include "app/Preferences.h"
#include "editor/CaosEditorPanel.h"
#include "editor/IScriptOwner.h"
#include "frame/AppController.h"
#include "frame/CommandLineWindows.h"
#include "frame/MenuLabels.h"
#include "preferences/CommandIds.h"

CaosEditorPanel* AppFrameBase::NewCaosScript(const wxString& title, bool activate) {
    const int documentId = documentCounter++;
    const wxString caption = title.empty() ? wxString::Format("Untitled %d", documentId + 1) : title;
    CaosEditorPanel* editor = nullptr;
    KeepEditorFocus([&] { editor = AddCaosEditor(caption, documentId, activate); });
    if (activate) RestoreEditorFocus(editor);
    UpdateWindowMenu();
    return editor;
}

CaosEditorPanel* AppFrameBase::NewCaosScriptWithText(const wxString& title, const wxString& text, int family,
                                                     int genus, int species, int event, bool activate) {
    CaosEditorPanel* editor = NewCaosScript(title, activate);
    editor->SetScriptClassifier(family, genus, species, event);
    editor->LoadText(text);
    return editor;
}

CaosEditorPanel* AppFrameBase::OpenCobScriptEditor(IScriptOwner& owner, const wxString& title,
                                                   const wxString& text) {
    CaosEditorPanel* editor = NewCaosScriptWithText(title, text, -1, -1, -1, -1, true);
    editor->owner = &owner;
    return editor;
}

CaosEditorPanel* AppFrameBase::OpenAgentScriptEditor(IScriptOwner& owner, const wxString& title,
                                                     const wxString& text) {
    return OpenCobScriptEditor(owner, title, text);
}

CaosEditorPanel* AppFrameBase::NewPlainTextEditor(IScriptOwner& owner, const wxString& title,
                                                  const wxString& text) {
    CaosEditorPanel* editor = NewCaosScriptWithText(title, text, -1, -1, -1, -1, true);
    editor->SetPlainTextMode(owner);
    return editor;
}

void AppFrameBase::CloseCaosEditor(CaosEditorPanel* editor) {
    const int index = FindDocument(editor);
    if (index < 0) return;
    if (editor->owner) editor->owner->TabClosed(*editor);
    RemoveDocument(index);
}

CaosEditorPanel* AppFrameBase::GetActiveCaosEditor() {
    return GetCaosEditor(GetActiveDocumentIndex());
}

int AppFrameBase::GetCaosEditorCount() {
    return GetDocumentCount();
}

CaosEditorPanel* AppFrameBase::GetCaosEditor(int index) {
    return dynamic_cast<CaosEditorPanel*>(GetDocument(index));
}

std::vector<CaosEditorPanel*> AppFrameBase::CaosEditors() {
    std::vector<CaosEditorPanel*> editors;
    for (int i = 0; i < GetCaosEditorCount(); ++i)
        if (CaosEditorPanel* editor = GetCaosEditor(i)) editors.push_back(editor);
    return editors;
}

CaosEditorPanel* AppFrameBase::FindCaosEditorByClassifier(int family, int genus, int species, int event,
                                                          int sourceKind, bool activate) {
    for (CaosEditorPanel* editor : CaosEditors()) {
        if (std::tie(editor->family, editor->genus, editor->species, editor->event) !=
                std::tie(family, genus, species, event) ||
            editor->GetSourceKind() != sourceKind)
            continue;
        if (activate) ActivateCaosChild(editor);
        return editor;
    }
    return nullptr;
}

CaosEditorPanel* AppFrameBase::FindCaosEditorByPath(const wxString& path) {
    if (path.empty()) return nullptr;
    for (CaosEditorPanel* editor : CaosEditors()) {
        if (editor->filePath != path) continue;
        ActivateCaosChild(editor);
        return editor;
    }
    return nullptr;
}

void AppFrameBase::ActivateCaosChild(CaosEditorPanel* editor) {
    ActivateDocument(FindDocument(editor));
}

void AppFrameBase::GoToEditorLine(int documentId, int line) {
    for (CaosEditorPanel* editor : CaosEditors()) {
        if (editor->documentId != documentId) continue;
        CaosEditorPanel::GoToLine(editor, line - 1);
        // The user goes on from there to the next line.
        if (IsToolShown(ToolWindow::ErrorOutput)) ShowErrorOutput();
        return;
    }
}

int AppFrameBase::FindDocument(const wxWindow* document) {
    for (int i = 0; i < GetDocumentCount(); ++i)
        if (GetDocument(i) == document) return i;
    return -1;
}

wxString AppFrameBase::GetDocumentInfo(int index) {
    const CaosEditorPanel* editor = GetCaosEditor(index);
    if (!editor) return GetDocumentCaption(index);
    return (editor->IsModified() ? wxString::FromUTF8("• ") : wxString()) + editor->title;
}

void AppFrameBase::SetDocumentTitle(wxWindow* document, const wxString& title) {
    if (const int index = FindDocument(document); index >= 0) SetDocumentCaption(index, title);
    UpdateWindowMenu();
}

void AppFrameBase::StepThroughDocuments(int step) {
    const int count = GetDocumentCount();
    if (count == 0) return;
    const int active = GetActiveDocumentIndex();
    if (active < 0)
        ActivateDocument(step > 0 ? 0 : count - 1);
    else
        ActivateDocument((active + count + step) % count);
}

void AppFrameBase::UpdateWindowMenu() {
    AppController::UpdateWindowMenu(GetMenuBar(), *this, GetActiveDocumentIndex());
}

void AppFrameBase::RefreshDocumentItems() {
    for (int i = 0; i < GetDocumentCount(); ++i) {
        wxMenuItem* item = GetMenuBar()->FindItem(CommandId::FirstDocument + i);
        if (!item) continue;
        item->SetItemLabel(DocumentMenuLabel(i, GetDocumentInfo(i)));
        item->Check(i == GetActiveDocumentIndex());
    }
}

bool AppFrameBase::HasUnsavedChanges(wxWindow* document) {
    const auto* editor = dynamic_cast<CaosEditorPanel*>(document);
    return editor && editor->IsModified() && !editor->owner; // its owner saves it
}

bool AppFrameBase::ConfirmDocumentClose(wxWindow* document) {
    auto* editor = dynamic_cast<CaosEditorPanel*>(document);
    return !editor || editor->SaveDocument();
}

void AppFrameBase::CloseDocument(wxWindow* document) {
    if (auto* editor = dynamic_cast<CaosEditorPanel*>(document)) CloseCaosEditor(editor);
}

bool AppFrameBase::ConfirmAllDocuments() {
    std::vector<wxWindow*> documents;
    for (int i = 0; i < GetDocumentCount(); ++i)
        documents.push_back(GetDocument(i));
    for (wxWindow* document : documents) {
        // An earlier question may have closed it.
        const int index = FindDocument(document);
        if (index < 0 || !HasUnsavedChanges(document)) continue;
        ActivateDocument(index);
        if (!ConfirmDocumentClose(document)) return false;
    }
    return true;
}

void AppFrameBase::OnClose(wxCloseEvent& event) {
    if (!ConfirmAllDocuments() || !controller->CommandLine().ConfirmDiscardSnippets()) {
        if (event.CanVeto()) event.Veto();
        return;
    }
    StorePlace();
    preferences.windowMaximized = IsMaximized();
    StoreLayout();
    preferences.Save();
    Destroy();
}
