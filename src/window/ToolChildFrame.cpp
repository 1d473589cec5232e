#include "window/ToolChildFrame.h"

#include "window/MdiArea.h"
#include "window/MdiLayout.h"

ToolChildFrame::ToolChildFrame(MdiArea& area, const wxString& title) : MdiChildFrame(area, title) {
    Bind(wxEVT_CLOSE_WINDOW, &ToolChildFrame::OnClose, this);
    GetParent()->Bind(wxEVT_SIZE, &ToolChildFrame::OnAreaSize, this);
}

void ToolChildFrame::SetFirstPlace(const wxRect& place) {
    firstPlace = place;
    SetSize(place);
}

void ToolChildFrame::OnAreaSize(wxSizeEvent& event) {
    event.Skip();
    if (GetRect() == firstPlace)
        SetFirstPlace(MdiLayout::MoveIntoView(firstPlace, GetParent()->GetClientSize()));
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
