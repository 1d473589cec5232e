#include "window/ToolChildFrame.h"

#include "window/MdiArea.h"

ToolChildFrame::ToolChildFrame(MdiArea& area, const wxString& title) : MdiChildFrame(area, title) {
    Bind(wxEVT_CLOSE_WINDOW, &ToolChildFrame::OnClose, this);
}

void ToolChildFrame::OnClose(wxCloseEvent& event) {
    if (event.CanVeto()) {
        event.Veto();
        Hide();
        return;
    }
    area.ForgetChild(this);
    Destroy();
}
