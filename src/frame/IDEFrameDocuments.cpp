#include "frame/IDEFrame.h"

#include <wx/app.h>
#include <wx/stc/stc.h>

#include "editor/CaosEditorPanel.h"
#include "editor/IScriptOwner.h"

CaosEditorPanel* IDEFrame::NewCaosScript(const wxString& title, bool activate) {
    auto* editor = new CaosEditorPanel(notebook, this, GetSyntax(), documentCounter);
    editor->title = TitleForNewDocument(title);
    ++documentCounter;
    const auto addPage = [&] { notebook->AddPage(editor, editor->title, activate); };
    if (activate) {
        addPage();
        RestoreEditorFocus(editor);
    } else {
        KeepEditorFocus(addPage);
    }
    UpdateWindowMenu();
    return editor;
}

void IDEFrame::CloseCaosEditor(CaosEditorPanel* editor) {
    if (FindDocument(editor) < 0) return;
    if (editor->owner) editor->owner->TabClosed(*editor);
    RemovePage(editor);
}

void IDEFrame::RemovePage(wxWindow* document) {
    removingPage = true;
    notebook->RemovePage(FindDocument(document));
    removingPage = false;
    document->Hide();
    UpdateForSelectedPage();
    // It may be in the middle of the event that closes it.
    wxTheApp->ScheduleForDestruction(document);
}

void IDEFrame::RestoreEditorFocus(CaosEditorPanel* editor) {
    if (editor != GetActiveCaosEditor()) return;
    editor->control->SetFocus();
    CallAfter([this, editor] {
        if (editor == GetActiveCaosEditor()) editor->control->SetFocus();
    });
}

wxWindow* IDEFrame::GetDocument(int index) {
    return index >= 0 && index < GetDocumentCount() ? notebook->GetPage(index) : nullptr;
}

wxString IDEFrame::GetDocumentCaption(int index) {
    return GetDocument(index) ? notebook->GetPageText(index) : wxString();
}

void IDEFrame::SetDocumentTitle(wxWindow* document, const wxString& title) {
    if (const int index = FindDocument(document); index >= 0) notebook->SetPageText(index, title);
    UpdateWindowMenu();
}

int IDEFrame::GetDocumentCount() {
    return notebook ? static_cast<int>(notebook->GetPageCount()) : 0;
}

int IDEFrame::GetActiveDocumentIndex() {
    return notebook ? notebook->GetSelection() : -1;
}

void IDEFrame::ActivateDocument(int index) {
    if (GetDocument(index)) notebook->SetSelection(index);
}

void IDEFrame::OnPageChanged(wxAuiNotebookEvent& event) {
    event.Skip();
    if (!removingPage) UpdateForSelectedPage();
}

void IDEFrame::UpdateForSelectedPage() {
    if (CaosEditorPanel* editor = GetActiveCaosEditor()) {
        editor->ShowStatus();
        editor->control->SetFocus();
    } else {
        SetSecondaryStatus("");
        ClearCaretStatus();
    }
    UpdateWindowMenu();
}

void IDEFrame::ShowSelectedTab() {
    wxWindow* document = GetDocument(GetActiveDocumentIndex());
    wxAuiTabCtrl* tabs = nullptr;
    int tab = -1;
    if (document && notebook->FindTab(document, &tabs, &tab)) tabs->MakeTabVisible(tab, tabs);
}
