/*
 * Puts an output panel into a child window whose text outlives closing: a close that can be vetoed
 * hides it, a forced one tells the area and destroys it.
 */
#include "panes/OutputChildFrame.h"

#include "panes/OutputPanel.h"
#include "window/MdiArea.h"

OutputChildFrame::OutputChildFrame(MdiArea& area, const wxString& title) : MdiChildFrame(area, title) {
    SetSize(FromDIP(wxSize(400, 200)));
    panel = new OutputPanel(this);
    Bind(wxEVT_CLOSE_WINDOW, &OutputChildFrame::OnClose, this);
}

void OutputChildFrame::OnClose(wxCloseEvent& event) {
    if (event.CanVeto()) {
        event.Veto();
        Hide();
        return;
    }
    area.ForgetChild(this);
    Destroy();
}
