#include "window/MdiChildFrame.h"

#include <wx/app.h>
#include <wx/control.h>
#include <wx/dcclient.h>
#include <wx/settings.h>

#include "platform/ChildWindows.h"
#include "window/MdiArea.h"
#include "window/MdiClientWindow.h"
#include "window/MdiLayout.h"

namespace {

wxCursor EdgeCursor(int edges) {
    using namespace MdiLayout;
    if (edges == (Left | Top) || edges == (Right | Bottom)) return wxCURSOR_SIZENWSE;
    if (edges == (Right | Top) || edges == (Left | Bottom)) return wxCURSOR_SIZENESW;
    if (edges & (Left | Right)) return wxCURSOR_SIZEWE;
    return edges ? wxCURSOR_SIZENS : wxNullCursor;
}

} // namespace

// A static table, so that the handlers of derived windows come first.
wxBEGIN_EVENT_TABLE(MdiChildFrame, wxPanel) EVT_PAINT(MdiChildFrame::OnPaint) EVT_SIZE(MdiChildFrame::OnSize)
    EVT_CHILD_FOCUS(MdiChildFrame::OnChildFocus) EVT_CLOSE(MdiChildFrame::OnCloseWindow)
        EVT_LEFT_DOWN(MdiChildFrame::OnLeftDown) EVT_LEFT_UP(MdiChildFrame::OnLeftUp)
            EVT_LEFT_DCLICK(MdiChildFrame::OnDoubleClick) EVT_MOTION(MdiChildFrame::OnMotion)
                EVT_LEAVE_WINDOW(MdiChildFrame::OnLeaveWindow)
                    EVT_MOUSE_CAPTURE_LOST(MdiChildFrame::OnCaptureLost) wxEND_EVENT_TABLE()

                        MdiChildFrame::MdiChildFrame(MdiArea& area, const wxString& title)
    : area(area), client(area.ClientArea()), title(title) {
    wxPanel::Show(false);
    Create(client, wxID_ANY, wxDefaultPosition, client->GetClientSize() * 3 / 5);
    SetBackgroundStyle(wxBG_STYLE_PAINT);
    KeepTabKeyInside(*this);
    client->Add(this);
}

MdiChildFrame::~MdiChildFrame() {
    client->Remove(this);
}

MdiChildFrame* MdiChildFrame::Around(wxWindow* window) {
    for (; window && !window->IsTopLevel(); window = window->GetParent())
        if (auto* frame = dynamic_cast<MdiChildFrame*>(window)) return frame;
    return nullptr;
}

void MdiChildFrame::SetTitle(const wxString& newTitle) {
    title = newTitle;
    RefreshRect(TitleRect());
}

void MdiChildFrame::Activate() {
    if (IsIconized()) Restore();
    Show();
    client->BringToFront(this);
    client->SetActive(this);
    if (!HasFocusInside()) FocusContent();
}

bool MdiChildFrame::IsActive() const {
    return client->GetActiveChild() == this;
}

void MdiChildFrame::Maximize(bool maximize) {
    if (maximize)
        SetState(State::Maximized);
    else if (IsMaximized())
        Restore();
}

void MdiChildFrame::Iconize(bool iconize) {
    if (!iconize) {
        if (IsIconized()) Restore();
        return;
    }
    const bool hadFocus = HasFocusInside();
    SetState(State::Minimized);
    if (IsActive()) client->ActivateNextInsteadOf(this, hadFocus);
}

void MdiChildFrame::Restore() {
    SetState(IsIconized() ? stateBeforeMinimized : State::Normal);
}

void MdiChildFrame::SetState(State newState) {
    if (newState == state) return;
    if (state == State::Normal) normalRect = GetRect();
    if (newState == State::Minimized) stateBeforeMinimized = state;
    state = newState;
    switch (state) {
    case State::Normal:
        SetSize(normalRect);
        break;
    case State::Minimized:
        SetSize({client->FreeIconPlace(this), MinimizedSize()});
        break;
    case State::Maximized:
        SetSize(client->GetClientSize());
        break;
    }
    PlaceContent();
    Refresh();
}

bool MdiChildFrame::Show(bool show) {
    const bool hadFocus = !show && HasFocusInside();
    if (!wxPanel::Show(show)) return false;
    if (show) {
        PlaceContent();
        client->BringToFront(this);
        if (!client->GetActiveChild()) client->SetActive(this);
    } else if (IsActive()) {
        client->ActivateNextInsteadOf(this, hadFocus);
    }
    return true;
}

bool MdiChildFrame::Destroy() {
    if (IsBeingDeleted()) return false;
    Show(false);
    wxTheApp->ScheduleForDestruction(this);
    return true;
}

void MdiChildFrame::AddChild(wxWindowBase* child) {
    wxPanel::AddChild(child);
    CallAfter(&MdiChildFrame::PlaceContent);
}

void MdiChildFrame::SendActivation(bool activated) {
    Refresh();
    wxActivateEvent event(wxEVT_ACTIVATE, activated, GetId());
    event.SetEventObject(this);
    ProcessWindowEvent(event);
}

bool MdiChildFrame::HasFocusInside() const {
    return IsDescendant(FindFocus());
}

void MdiChildFrame::FocusContent() {
    if (lastFocus && lastFocus->IsShownOnScreen())
        lastFocus->SetFocus();
    else
        SetFocus();
}

void MdiChildFrame::OnChildFocus(wxChildFocusEvent& event) {
    event.Skip();
    lastFocus = event.GetWindow();
    if (IsActive() || !IsShown()) return;
    client->BringToFront(this);
    client->SetActive(this);
}

void MdiChildFrame::OnCloseWindow(wxCloseEvent&) {
    Destroy();
}

// Geometry

int MdiChildFrame::TitleHeight() const {
    return GetCharHeight() + FromDIP(8);
}

wxSize MdiChildFrame::MinimizedSize() const {
    return {FromDIP(180), TitleHeight() + 2 * FromDIP(4)};
}

wxRect MdiChildFrame::TitleRect() const {
    const int border = BorderWidth();
    return {border, border, GetSize().x - 2 * border, TitleHeight()};
}

wxRect MdiChildFrame::ButtonRect(Button button) const {
    const wxRect bar = TitleRect();
    const int size = bar.height;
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
    return {border, top, std::max(1, size.x - 2 * border), std::max(1, size.y - top - border)};
}

void MdiChildFrame::PlaceContent() {
    for (wxWindow* child : GetChildren()) {
        if (child->IsTopLevel()) continue;
        child->Show(!IsIconized()); // so that it cannot keep the keyboard focus
        if (!IsIconized()) child->SetSize(ContentRect());
    }
}

void MdiChildFrame::OnSize(wxSizeEvent& event) {
    event.Skip();
    PlaceContent();
    Refresh();
}

// Title bar

void MdiChildFrame::OnPaint(wxPaintEvent&) {
    wxPaintDC dc(this);
    dc.SetPen(wxSystemSettings::GetColour(wxSYS_COLOUR_BTNSHADOW));
    dc.SetBrush(wxSystemSettings::GetColour(IsActive() ? wxSYS_COLOUR_HIGHLIGHT : wxSYS_COLOUR_BTNFACE));
    dc.DrawRectangle(GetSize());
    dc.SetPen(*wxTRANSPARENT_PEN);
    dc.SetBrush(GetBackgroundColour());
    dc.DrawRectangle(ContentRect());

    const wxRect bar = TitleRect();
    const int margin = FromDIP(6);
    const int room = ButtonRect(Button::Minimize).x - bar.x - 2 * margin;
    dc.SetFont(GetFont());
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
    const wxRect sign = wxRect(rect).Deflate(rect.height * 3 / 10);
    const bool restores =
        (button == Button::Minimize && IsIconized()) || (button == Button::Maximize && IsMaximized());
    if (button == Button::Close) {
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

// Mouse

void MdiChildFrame::OnLeftDown(wxMouseEvent& event) {
    pressed = ButtonAt(event.GetPosition());
    if (pressed == Button::None) {
        dragged = EdgesAt(event.GetPosition());
        if (!dragged && !IsMaximized()) dragged = dragTitle;
        dragStart = ClientToScreen(event.GetPosition());
        rectAtDragStart = GetRect();
    }
    if (!HasCapture()) CaptureMouse();
}

void MdiChildFrame::OnLeftUp(wxMouseEvent& event) {
    if (HasCapture()) ReleaseMouse();
    dragged = 0;
    const Button released = ButtonAt(event.GetPosition());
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
    if (ButtonAt(event.GetPosition()) != Button::None)
        OnLeftDown(event);
    else if (IsIconized())
        Activate();
    else if (TitleRect().Contains(event.GetPosition()))
        Maximize(!IsMaximized());
}

void MdiChildFrame::OnMotion(wxMouseEvent& event) {
    const wxPoint distance = ClientToScreen(event.GetPosition()) - dragStart;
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
    if (!dragged) SetCursor(wxNullCursor);
}

void MdiChildFrame::OnCaptureLost(wxMouseCaptureLostEvent&) {
    dragged = 0;
    pressed = Button::None;
}
