/*
 * Computes, paints and handles the mouse for the border, title bar and buttons around a child
 * window's content. The rectangles are derived from the current size and state on each call, so
 * painting and hit testing agree. A left press records either a button or a drag with its starting
 * point and rectangle. Motion then moves or resizes the window from that start, and the release
 * ends the drag and may run the button's command. MdiLayout limits where a drag can lead.
 */
#include "window/MdiChildFrame.h"

#include <wx/control.h>
#include <wx/dcclient.h>
#include <wx/settings.h>

#include "window/MdiClientWindow.h"
#include "window/MdiLayout.h"

namespace {

constexpr int borderDip = 4;

wxCursor EdgeCursor(int edges) {
    using namespace MdiLayout;
    if (edges == (Left | Top) || edges == (Right | Bottom)) return wxCURSOR_SIZENWSE;
    if (edges == (Right | Top) || edges == (Left | Bottom)) return wxCURSOR_SIZENESW;
    if (edges & (Left | Right)) return wxCURSOR_SIZEWE;
    return edges ? wxCURSOR_SIZENS : wxNullCursor;
}

} // namespace

// Zero while maximised, so that the title bar and the content reach the edges of the window.
int MdiChildFrame::BorderWidth() const {
    return IsMaximized() ? 0 : FromDIP(borderDip);
}

int MdiChildFrame::TitleHeight() const {
    return GetCharHeight() + FromDIP(8);
}

// Takes the border from the constant, because BorderWidth() is zero for a maximised window.
// OnMotion also uses this size as the smallest one that dragging an edge can reach.
wxSize MdiChildFrame::MinimizedSize() const {
    return {FromDIP(180), TitleHeight() + 2 * FromDIP(borderDip)};
}

wxRect MdiChildFrame::TitleRect() const {
    const int border = BorderWidth();
    return {border, border, GetSize().x - 2 * border, TitleHeight()};
}

wxRect MdiChildFrame::ButtonRect(Button button) const {
    const wxRect bar = TitleRect();
    const int size = bar.height;
    // The button's number counts squares from the right end of the bar. If the bar covers x 4 to
    // 303 and is 24 high, number 1 starts at 280 and number 2 at 256.
    return {bar.GetRight() + 1 - size * static_cast<int>(button), bar.y, size, size};
}

MdiChildFrame::Button MdiChildFrame::ButtonAt(const wxPoint& point) const {
    for (const Button button : {Button::Close, Button::Maximize, Button::Minimize})
        if (ButtonRect(button).Contains(point)) return button;
    return Button::None;
}

int MdiChildFrame::EdgesAt(const wxPoint& point) const {
    if (state != State::Normal) return 0;
    const wxSize size = GetSize();
    const int border = BorderWidth();
    const bool onBorder = !wxRect(size).Deflate(border).Contains(point);
    if (!onBorder) return 0;
    // A corner reaches further along the border than the border is thick, which makes it easier to
    // hit. With a border of 4 in a window 200 high, the point (2, 10) gives Left and Top, but (2,
    // 100) gives Left alone.
    const int corner = 4 * border;
    int edges = 0;
    if (point.x < corner) edges |= MdiLayout::Left;
    if (point.x >= size.x - corner) edges |= MdiLayout::Right;
    if (point.y < corner) edges |= MdiLayout::Top;
    if (point.y >= size.y - corner) edges |= MdiLayout::Bottom;
    return edges;
}

wxRect MdiChildFrame::ContentRect() const {
    const int border = BorderWidth();
    const int top = border + TitleHeight();
    const wxSize size = GetSize();
    // At its minimised size the window has a height of 0 left for the content; the lower limit of
    // 1 keeps the rectangle from being empty or negative.
    return {border, top, std::max(1, size.x - 2 * border), std::max(1, size.y - top - border)};
}

void MdiChildFrame::OnPaint(wxPaintEvent&) {
    wxPaintDC dc(this);
    dc.SetPen(wxSystemSettings::GetColour(wxSYS_COLOUR_BTNSHADOW));
    dc.SetBrush(wxSystemSettings::GetColour(IsActive() ? wxSYS_COLOUR_HIGHLIGHT : wxSYS_COLOUR_BTNFACE));
    // Fills the border and the title bar in one step; the content's background then goes over the
    // middle.
    dc.DrawRectangle(GetSize());
    dc.SetPen(*wxTRANSPARENT_PEN);
    dc.SetBrush(GetBackgroundColour());
    dc.DrawRectangle(ContentRect());

    const wxRect bar = TitleRect();
    const int margin = FromDIP(6);
    const int room = ButtonRect(Button::Minimize).x - bar.x - 2 * margin;
    dc.SetFont(GetFont());
    // PaintButton reads this colour back from the dc for its signs, so it has to be set before the
    // buttons are painted.
    dc.SetTextForeground(
        wxSystemSettings::GetColour(IsActive() ? wxSYS_COLOUR_HIGHLIGHTTEXT : wxSYS_COLOUR_BTNTEXT));
    const wxString text = wxControl::Ellipsize(title, dc, wxELLIPSIZE_END, std::max(0, room));
    dc.DrawText(text, bar.x + margin, bar.y + (bar.height - dc.GetCharHeight()) / 2);
    for (const Button button : {Button::Close, Button::Maximize, Button::Minimize})
        PaintButton(dc, button);
}

void MdiChildFrame::PaintButton(wxDC& dc, Button button) const {
    const wxRect rect = ButtonRect(button);
    const wxColour foreground = dc.GetTextForeground();
    dc.SetPen(*wxTRANSPARENT_PEN);
    if (button == hovered) {
        dc.SetBrush(wxColour(foreground.Red(), foreground.Green(), foreground.Blue(), 60));
        dc.DrawRectangle(rect);
    }
    dc.SetPen(wxPen(foreground, FromDIP(1)));
    dc.SetBrush(*wxTRANSPARENT_BRUSH);
    // Three tenths come off each side: a button 24 high loses 7 all round, which leaves a sign of
    // 10 by 10.
    const wxRect sign = wxRect(rect).Deflate(rect.height * 3 / 10);
    const bool restores =
        (button == Button::Minimize && IsIconized()) || (button == Button::Maximize && IsMaximized());
    if (button == Button::Close) {
        // DrawLine does not draw its end point, so the ends here and below lie one pixel further
        // on.
        dc.DrawLine(sign.GetTopLeft(), sign.GetBottomRight() + wxPoint(1, 1));
        dc.DrawLine(sign.GetBottomLeft(), sign.GetTopRight() + wxPoint(1, -1));
    } else if (restores) {
        const int offset = FromDIP(2);
        dc.DrawRectangle(sign.x, sign.y + offset, sign.width - offset, sign.height - offset);
        dc.DrawLine(sign.x + offset, sign.y, sign.GetRight() + 1, sign.y);
        dc.DrawLine(sign.GetRight(), sign.y, sign.GetRight(), sign.GetBottom() + 1 - offset);
    } else if (button == Button::Maximize) {
        dc.DrawRectangle(sign);
    } else {
        dc.DrawLine(sign.GetBottomLeft(), sign.GetBottomRight() + wxPoint(1, 0));
    }
}

// A window cannot be dragged by more than the mouse moves within the area.
wxPoint MdiChildFrame::MouseInArea(const wxMouseEvent& event) const {
    // Measured in the client window, because the frame moves during a drag and its own coordinates
    // would move along.
    const wxPoint point = client->ScreenToClient(ClientToScreen(event.GetPosition()));
    const wxSize area = client->GetClientSize();
    return {std::clamp(point.x, 0, std::max(0, area.x)), std::clamp(point.y, 0, std::max(0, area.y))};
}

void MdiChildFrame::OnLeftDown(wxMouseEvent& event) {
    pressed = ButtonAt(event.GetPosition());
    if (pressed == Button::None) {
        dragged = EdgesAt(event.GetPosition());
        // Any place that is neither a button nor an edge drags the window, even when it is
        // minimised. A maximised one stays where it is.
        if (!dragged && !IsMaximized()) dragged = dragTitle;
        dragStart = MouseInArea(event);
        rectAtDragStart = GetRect();
    }
    // With the mouse captured, motion and release still arrive when the pointer has left the
    // window.
    if (!HasCapture()) CaptureMouse();
}

void MdiChildFrame::OnLeftUp(wxMouseEvent& event) {
    if (HasCapture()) ReleaseMouse();
    dragged = 0;
    const Button released = ButtonAt(event.GetPosition());
    // A button acts only if the press and the release hit the same one. The capture is already
    // released and `pressed` cleared when the command runs, which may close the window.
    if (std::exchange(pressed, Button::None) == released) Press(released);
}

void MdiChildFrame::Press(Button button) {
    switch (button) {
    case Button::None:
        break;
    case Button::Minimize:
        Iconize(!IsIconized());
        break;
    case Button::Maximize:
        Maximize(!IsMaximized());
        break;
    case Button::Close:
        Close();
        break;
    }
}

void MdiChildFrame::OnDoubleClick(wxMouseEvent& event) {
    // The second press of a quick pair comes as a double click. Over a button it counts as an
    // ordinary press, so that the button answers every click.
    if (ButtonAt(event.GetPosition()) != Button::None)
        OnLeftDown(event);
    else if (IsIconized())
        Activate();
    else if (TitleRect().Contains(event.GetPosition()))
        Maximize(!IsMaximized());
}

void MdiChildFrame::OnMotion(wxMouseEvent& event) {
    // The distance is taken from the start of the drag and applied to the rectangle of that
    // moment. Limits that held the window back on the way therefore leave no lasting offset from
    // the mouse.
    const wxPoint distance = MouseInArea(event) - dragStart;
    if (dragged == dragTitle) {
        wxRect moved = rectAtDragStart;
        moved.Offset(distance);
        Move(MdiLayout::KeepReachable(moved, client->GetClientSize(), TitleHeight()).GetPosition());
    } else if (dragged) {
        SetSize(MdiLayout::DragEdges(rectAtDragStart, dragged, distance, MinimizedSize()));
    } else {
        Hover(ButtonAt(event.GetPosition()));
        SetCursor(EdgeCursor(EdgesAt(event.GetPosition())));
    }
}

void MdiChildFrame::Hover(Button button) {
    if (std::exchange(hovered, button) != button) RefreshRect(TitleRect());
}

void MdiChildFrame::OnLeaveWindow(wxMouseEvent&) {
    Hover(Button::None);
    // A drag keeps its cursor, even when the pointer runs ahead of the window.
    if (!dragged) SetCursor(wxNullCursor);
}

// The release will not arrive here any more, so the drag and the pressed button are dropped
// without a command.
void MdiChildFrame::OnCaptureLost(wxMouseCaptureLostEvent&) {
    dragged = 0;
    pressed = Button::None;
}
