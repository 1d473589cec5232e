#include "frame/IDEFrame.h"

#include <wx/control.h>
#include <wx/dcclient.h>
#include <wx/menu.h>

#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "window/MenuText.h"

namespace {

// Commands of the tab menu; they mean nothing elsewhere.
enum TabCommand { CloseTab = 8000, CloseAllTabs, CloseOtherTabs, ReloadTab, FirstTab };

// Where a document can be read again from; empty when nowhere.
wxString ReloadSource(const wxWindow* page) {
    const auto* editor = dynamic_cast<const CaosEditorPanel*>(page);
    return editor ? editor->GetSourceKey() : wxString();
}

} // namespace

void IDEFrame::OnPageClose(wxAuiNotebookEvent& event) {
    event.Veto(); // the notebook never removes a page by itself
    wxWindow* page = GetDocument(event.GetSelection());
    if (!page || !ConfirmDocumentClose(page)) return;
    CallAfter([this, page] {
        if (FindDocument(page) >= 0) CloseDocument(page);
    });
}

bool IDEFrame::CloseDocumentPage(wxWindow* page) {
    if (!ConfirmDocumentClose(page)) return false;
    CloseDocument(page);
    return true;
}

void IDEFrame::CloseAllPagesExcept(wxWindow* page) {
    std::vector<wxWindow*> others;
    for (int i = GetDocumentCount() - 1; i >= 0; --i)
        if (GetDocument(i) != page) others.push_back(GetDocument(i));
    for (wxWindow* other : others)
        if (FindDocument(other) >= 0 && !CloseDocumentPage(other)) return;
}

void IDEFrame::OnTabRightUp(wxAuiNotebookEvent& event) {
    wxWindow* page = GetDocument(event.GetSelection());
    if (!page) return;
    wxMenu menu;
    FillTabMenu(menu, event.GetSelection());
    const int command = GetPopupMenuSelectionFromUser(menu);
    if (command >= FirstTab) return ActivateDocument(command - FirstTab);
    // The notebook is still busy with its event.
    CallAfter([this, command, page] {
        if (FindDocument(page) >= 0) RunTabCommand(command, page);
    });
}

void IDEFrame::FillTabMenu(wxMenu& menu, int tab) {
    // A long path would push the menu's edge out of the screen.
    const wxString source = wxControl::Ellipsize(ReloadSource(GetDocument(tab)), wxClientDC(this),
                                                 wxELLIPSIZE_MIDDLE, FromDIP(400));
    menu.Append(ReloadTab, source.empty() ? wxString("Reload") : "Reload from " + EscapeMenuText(source))
        ->Enable(!source.empty());
    menu.AppendSeparator();
    menu.Append(CloseTab, "Close");
    menu.Append(CloseAllTabs, "Close All Tabs");
    menu.Append(CloseOtherTabs, "Close All Tabs Except This One");
    menu.AppendSeparator();

    auto* tabs = new wxMenu;
    for (int i = 0; i < GetDocumentCount(); ++i)
        if (GetCaosEditor(i))
            tabs->AppendCheckItem(FirstTab + i, EscapeMenuText(GetDocumentInfo(i)))->Check(i == tab);
    menu.AppendSubMenu(tabs, "All Tabs");
}

void IDEFrame::RunTabCommand(int command, wxWindow* page) {
    switch (command) {
    case CloseTab:
        CloseDocumentPage(page);
        break;
    case CloseAllTabs:
        controller->CloseAllDocuments();
        break;
    case CloseOtherTabs:
        CloseAllPagesExcept(page);
        break;
    case ReloadTab:
        controller->ReloadCaosEditor(dynamic_cast<CaosEditorPanel*>(page), true);
        break;
    }
}
