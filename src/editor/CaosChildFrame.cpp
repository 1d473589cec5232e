/*
 * Puts one script editor panel into a child window and passes the window's close and activate
 * events on to it. The panel is asked first when the window closes, and a refusal vetoes the
 * closing where that is possible.
 */
#include "editor/CaosChildFrame.h"

#include "editor/CaosEditorPanel.h"
#include "window/IAppFrame.h"
#include "window/MdiArea.h"

CaosChildFrame::CaosChildFrame(MdiArea& area, IAppFrame& appFrame, const wxString& title, int documentId)
    : MdiChildFrame(area, title), appFrame(appFrame) {
    panel = new CaosEditorPanel(this, &appFrame, appFrame.GetSyntax(), documentId);
    panel->title = title;
    Bind(wxEVT_CLOSE_WINDOW, &CaosChildFrame::OnClose, this);
    Bind(wxEVT_ACTIVATE, &CaosChildFrame::OnActivate, this);
}

void CaosChildFrame::OnClose(wxCloseEvent& event) {
    if (panel->SaveDocument())
        appFrame.CloseCaosEditor(panel); // destroys this window
    else if (event.CanVeto())
        event.Veto();
}

void CaosChildFrame::OnActivate(wxActivateEvent& event) {
    // Lets the base class handle the activation as well.
    event.Skip();
    if (event.GetActive() && !area.IsShuttingDown()) panel->ShowStatus();
}
