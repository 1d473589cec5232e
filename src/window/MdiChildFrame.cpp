/*
 * Keeps a child window's state, place and activation in step with the client area that holds it.
 * SetState keeps the normal rectangle and sets the new size, and PlaceContent then fits or hides
 * the content. Showing, hiding and moving are reported to the client, which knows the active
 * child. Focus that arrives inside makes the window active; Activate works the other way and
 * brings the focus in.
 */
#include "window/MdiChildFrame.h"

#include <wx/app.h>

#include "platform/KeyboardFocus.h"
#include "window/MdiArea.h"
#include "window/MdiClientWindow.h"
#include "window/MdiLayout.h"

// A static table, so that the handlers of derived windows come first.
// clang-format off
wxBEGIN_EVENT_TABLE(MdiChildFrame, wxPanel)
    EVT_PAINT(MdiChildFrame::OnPaint)
    EVT_SIZE(MdiChildFrame::OnSize)
    EVT_CHILD_FOCUS(MdiChildFrame::OnChildFocus)
    EVT_CLOSE(MdiChildFrame::OnCloseWindow)
    EVT_LEFT_DOWN(MdiChildFrame::OnLeftDown)
    EVT_LEFT_UP(MdiChildFrame::OnLeftUp)
    EVT_LEFT_DCLICK(MdiChildFrame::OnDoubleClick)
    EVT_MOTION(MdiChildFrame::OnMotion)
    EVT_LEAVE_WINDOW(MdiChildFrame::OnLeaveWindow)
    EVT_MOUSE_CAPTURE_LOST(MdiChildFrame::OnCaptureLost)
wxEND_EVENT_TABLE();
// clang-format on

MdiChildFrame::MdiChildFrame(MdiArea& area, const wxString& title)
    : area(area), client(area.ClientArea()), title(title) {
    // Hidden before Create, so that it doesn't flash up. The base class's Show is named because
    // this class's own would already call the client, which doesn't know the window yet.
    wxPanel::Show(false);
    // Multiplied first, as 3 / 5 alone would be 0: a client area of 1000 by 700 gives 600 by 420.
    Create(client, wxID_ANY, wxDefaultPosition, client->GetClientSize() * 3 / 5);
    SetBackgroundStyle(wxBG_STYLE_PAINT);
    KeepTabKeyInside(*this);
    client->Add(this);
}

MdiChildFrame::~MdiChildFrame() {
    client->Remove(this);
}

MdiChildFrame* MdiChildFrame::Around(wxWindow* window) {
    // Stops at a top-level window: a control in a dialog lies in no child window, even if one is
    // the dialog's parent.
    for (; window && !window->IsTopLevel(); window = window->GetParent())
        if (auto* frame = dynamic_cast<MdiChildFrame*>(window)) return frame;
    return nullptr;
}

void MdiChildFrame::SetTitle(const wxString& newTitle) {
    title = newTitle;
    RefreshRect(TitleRect());
}

void MdiChildFrame::ShowInFront() {
    if (IsIconized()) Restore();
    // Show gives false for a window that is shown already and then hasn't brought it to the front.
    if (!Show()) client->BringToFront(this);
    if (state == State::Normal) SetSize(MdiLayout::MoveIntoView(GetRect(), client->GetClientSize()));
}

void MdiChildFrame::Activate() {
    ShowInFront();
    client->SetActive(this);
    if (!HasFocusInside()) FocusContent();
}

bool MdiChildFrame::IsActive() const {
    return client->GetActiveChild() == this;
}

void MdiChildFrame::Maximize(bool maximize) {
    if (maximize == IsMaximized()) return;
    SetState(maximize ? State::Maximized : State::Normal);
    client->MaximizeOthersLike(this);
}

void MdiChildFrame::Iconize(bool iconize) {
    if (!iconize) {
        if (IsIconized()) Restore();
        return;
    }
    // Asked first, because SetState hides the content and the focus would be gone.
    const bool hadFocus = HasFocusInside();
    SetState(State::Minimized);
    if (IsActive()) client->ActivateNextInsteadOf(this, hadFocus);
}

void MdiChildFrame::Restore() {
    // A window that was maximised before it was minimised comes back maximised; only a second
    // Restore gives it its normal size.
    if (IsIconized())
        SetState(stateBeforeMinimized);
    else
        Maximize(false);
}

void MdiChildFrame::SetOpenState(State newState) {
    if (IsIconized())
        stateBeforeMinimized = newState;
    else
        SetState(newState);
}

void MdiChildFrame::SetState(State newState) {
    if (newState == state) return;
    // Stored only on leaving the normal state, so going from maximised to minimised doesn't
    // overwrite it.
    if (state == State::Normal) normalRect = GetRect();
    if (newState == State::Minimized) stateBeforeMinimized = state;
    // Set before SetSize, whose size event runs PlaceContent, which reads the state.
    state = newState;
    switch (state) {
    case State::Normal:
        SetSize(normalRect);
        break;
    case State::Minimized:
        SetSize({client->FreeIconPlace(this), MinimizedSize()});
        break;
    case State::Maximized:
        SetSize(wxRect(client->GetClientSize()));
        break;
    }
    PlaceContent();
    Refresh();
}

bool MdiChildFrame::Show(bool show) {
    const bool hadFocus = !show && HasFocusInside();
    // Done while still hidden, so that it doesn't appear in its old size first.
    if (show && !IsShown()) client->MaximizeLikeOthers(this);
    if (!wxPanel::Show(show)) return false;
    client->FollowChildren();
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
    // Not deleted at once, since one of its own handlers may be running, such as OnCloseWindow.
    wxTheApp->ScheduleForDestruction(this);
    return true;
}

void MdiChildFrame::AddChild(wxWindowBase* child) {
    wxPanel::AddChild(child);
    // The child is still being constructed here, so placing it waits until the current event is
    // over.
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
    // Without a remembered control that can take the focus, the panel itself asks for it.
    if (!lastFocus.GiveBack()) SetFocus();
}

void MdiChildFrame::OnChildFocus(wxChildFocusEvent& event) {
    event.Skip();
    // A hidden window must not become active when the focus moves inside it.
    if (IsActive() || !IsShown()) return;
    client->BringToFront(this);
    client->SetActive(this);
}

void MdiChildFrame::OnCloseWindow(wxCloseEvent&) {
    Destroy();
}

void MdiChildFrame::PlaceContent() {
    for (wxWindow* child : GetChildren()) {
        // Dialogs and other top-level children keep their own place on the screen.
        if (child->IsTopLevel()) continue;
        child->Show(!IsIconized()); // so that it cannot keep the keyboard focus
        if (!IsIconized()) child->SetSize(ContentRect());
    }
}

// A move alone sends no event.
void MdiChildFrame::DoMoveWindow(int x, int y, int width, int height) {
    wxPanel::DoMoveWindow(x, y, width, height);
    // SetSize leads here too, so the client hears of a new place even when the size stays the
    // same.
    client->FollowChildren();
}

void MdiChildFrame::OnSize(wxSizeEvent& event) {
    event.Skip();
    PlaceContent();
    Refresh();
}
