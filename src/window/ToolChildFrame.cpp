/*
 * Keeps a tool window at its first place while the area changes size, until its rectangle differs
 * from the one it last gave itself. Places are compared without the scroll offset, so scrolling
 * does not count as a move.
 */
#include "window/ToolChildFrame.h"

#include "window/MdiArea.h"
#include "window/MdiClientWindow.h"
#include "window/MdiLayout.h"

ToolChildFrame::ToolChildFrame(MdiArea& area, const wxString& title) : MdiChildFrame(area, title) {
    Bind(wxEVT_CLOSE_WINDOW, &ToolChildFrame::OnClose, this);
    GetParent()->Bind(wxEVT_SIZE, &ToolChildFrame::OnAreaSize, this);
}

void ToolChildFrame::SetFirstPlace(const wxRect& place) {
    firstPlace = place;
    SetSize(place);
    currentPlace = GetUnscrolledRect();
}

void ToolChildFrame::OnAreaSize(wxSizeEvent& event) {
    event.Skip();
    if (GetUnscrolledRect() != currentPlace) return; // the user has moved it
    const wxSize room = area.ClientArea()->GetClientSize();
    // Starts from the first size, not the present one: a window cut from 400 to 300 grows back to
    // 400 when there is room.
    wxSize size = firstPlace.GetSize();
    size.DecTo(room);
    wxRect place = MdiLayout::MoveIntoView({firstPlace.GetPosition(), size}, room);
    place.Offset(-area.ClientArea()->GetScrolled());
    SetSize(place);
    // Read back from the window, as a size it adjusted itself would otherwise pass for a move by
    // the user.
    currentPlace = GetUnscrolledRect();
}

wxRect ToolChildFrame::GetUnscrolledRect() const {
    return {GetPosition() + area.ClientArea()->GetScrolled(), GetSize()};
}

void ToolChildFrame::OnClose(wxCloseEvent& event) {
    if (event.CanVeto()) {
        event.Veto();
        Hide();
        return;
    }
    // A close that cannot be vetoed really ends the window, so the area must drop it before it is
    // destroyed.
    area.ForgetChild(this);
    Destroy();
}
