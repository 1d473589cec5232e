#include "frame/IDEFrame.h"

#include <wx/control.h>
#include <wx/dcclient.h>
#include <wx/menu.h>

#include "frame/SeveralDocuments.h"
#include "window/IDocument.h"
#include "window/MayClose.h"
#include "window/MenuText.h"

namespace {

// Commands of the tab menu; they mean nothing elsewhere.
enum TabCommand { CloseTab = 8000, CloseAllTabs, CloseOtherTabs, ReloadTab, FirstTab };

} // namespace

void IDEFrame::OnPageClose(wxAuiNotebookEvent& event) {
    event.Veto(); // the notebook never removes a page by itself
    IDocument* document = GetDocument(event.GetSelection());
    if (document && MayClose(*document)) CallAfter([this, document] { CloseDocument(document); });
}

void IDEFrame::OnTabRightUp(wxAuiNotebookEvent& event) {
    IDocument* document = GetDocument(event.GetSelection());
    if (!document) return;
    wxMenu menu;
    FillTabMenu(menu, event.GetSelection());
    const int command = GetPopupMenuSelectionFromUser(menu);
    if (command >= FirstTab) return ActivateDocument(command - FirstTab);
    // The notebook is still busy with its event.
    CallAfter([this, command, document] {
        if (FindDocument(document) >= 0) RunTabCommand(command, document);
    });
}

void IDEFrame::FillTabMenu(wxMenu& menu, int tab) {
    // A long path would push the menu's edge out of the screen.
    const wxString source = wxControl::Ellipsize(GetDocument(tab)->GetReloadSource(), wxClientDC(this),
                                                 wxELLIPSIZE_MIDDLE, FromDIP(400));
    menu.Append(ReloadTab, source.empty() ? wxString("Reload") : "Reload from " + EscapeMenuText(source))
        ->Enable(!source.empty());
    menu.AppendSeparator();
    menu.Append(CloseTab, "Close");
    menu.Append(CloseAllTabs, "Close All Tabs");
    menu.Append(CloseOtherTabs, "Close All Tabs Except This One");
    menu.AppendSeparator();

    auto* tabs = new wxMenu; // of scripts and COBs only, which is intended
    for (int i = 0; i < GetDocumentCount(); ++i)
        if (GetDocument(i)->GetKind() <= DocumentKind::Cob)
            tabs->AppendCheckItem(FirstTab + i, EscapeMenuText(GetDocumentInfo(i)))->Check(i == tab);
    menu.AppendSubMenu(tabs, "All Tabs");
}

void IDEFrame::RunTabCommand(int command, IDocument* document) {
    switch (command) {
    case CloseTab:
        CloseIfAllowed(document);
        break;
    case CloseAllTabs:
        CloseDocuments(*this);
        break;
    case CloseOtherTabs:
        CloseDocuments(*this, document);
        break;
    case ReloadTab:
        document->Reload(true);
        break;
    }
}
