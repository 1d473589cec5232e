/*
 * Adds, removes, names and activates documents as pages of the notebook, and keeps `byUse` as the
 * order in which they were in front. A page change reaches OnPageChanged, and
 * UpdateForSelectedPage then moves the page to the end of `byUse` and gives it the keyboard.
 * RemoveDocument holds that path back with `removingPage` and runs the update once itself.
 */
#include "frame/IDEFrame.h"

#include <algorithm>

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
    const wxAuiTabCtrl* row = RowOf(document);
    std::erase(byUse, document);
    removingPage = true;
    notebook->RemovePage(index);
    // First the row that lost the tab gets its own last used document, then the last used of all
    // is selected. With `byUse` A, B and A alone in that row, A comes to its front and B ends up
    // selected. `row` is only compared, as the row can go with its last tab.
    TurnToLastUsed([&](wxWindow* other) { return RowOf(other) == row; });
    TurnToLastUsed([](wxWindow*) { return true; });
    removingPage = false;
    document->Hide();
    UpdateForSelectedPage();
    // Deleted later, since its own code may still be running.
    wxTheApp->ScheduleForDestruction(document);
}

// The toolkit itself turns to a neighbour of the document that goes.
void IDEFrame::TurnToLastUsed(const std::function<bool(wxWindow*)>& isMeant) {
    const auto last = std::find_if(byUse.rbegin(), byUse.rend(), isMeant);
    if (last != byUse.rend()) notebook->SetSelection(notebook->FindPage(*last));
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
    if (wxWindow* document = notebook->GetCurrentPage()) {
        std::erase(byUse, document);
        byUse.push_back(document);
    }
    ShowActiveDocument();
    FocusActiveDocument();
    ScrollToShownTabs();
}
