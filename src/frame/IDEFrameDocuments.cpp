#include "frame/IDEFrame.h"

#include <wx/app.h>

#include "platform/KeyboardFocus.h"
#include "window/IDocument.h"

IDocument* IDEFrame::PlaceDocument(const MakePanel& make, bool activate) {
    IDocument* document = make(notebook);
    if (document) {
        PassByTabKey(*document->GetPanel()); // from a pane, it leads into the active one only
        KeepTabKeyInside(*document->GetPanel());
        notebook->AddPage(document->GetPanel(), document->GetCaption(), activate);
    }
    if (!activate) ScrollToShownTabs();
    return document;
}

void IDEFrame::RemoveDocument(int index) {
    wxWindow* document = notebook->GetPage(index);
    removingPage = true;
    notebook->RemovePage(index);
    removingPage = false;
    document->Hide();
    UpdateForSelectedPage();
    wxTheApp->ScheduleForDestruction(document);
}

IDocument* IDEFrame::GetDocument(int index) {
    return index >= 0 && index < GetDocumentCount() ? dynamic_cast<IDocument*>(notebook->GetPage(index))
                                                    : nullptr;
}

wxString IDEFrame::GetDocumentCaption(int index) {
    return GetDocument(index) ? notebook->GetPageText(index) : wxString();
}

void IDEFrame::SetDocumentCaption(int index, const wxString& caption) {
    notebook->SetPageText(index, caption);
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
    ShowActiveDocument();
    FocusActiveDocument();
    ScrollToShownTabs();
}
