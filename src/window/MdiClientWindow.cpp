/*
 * Manages the stack, activation, arrangement and scrolling of the child windows. `children` holds
 * the stacking order and `byActivation` the order of use; both must contain the same windows,
 * which Add and Remove ensure. Clicks pass through FilterEvent, which raises and activates the
 * window around them, and when the active window goes, ActivateNextInsteadOf picks a successor.
 * Scrolling moves the windows themselves, with `scrolled` recording how far, and changes of the
 * scroll bars are gathered into one later update. The rectangles for arranging come from
 * MdiLayout.
 */
#include "window/MdiClientWindow.h"

#include <algorithm>

#include <wx/region.h>

#include "platform/ChildWindows.h"
#include "window/MdiChildFrame.h"
#include "window/MdiLayout.h"

namespace {

constexpr int leastTileHeight = 110; // device-independent pixels: a title and a few lines

// Pairs windows and places by index, so there must be at least as many places as windows.
// Maximising ends first, since OnSize gives a maximised window the size of the whole area.
void Place(const std::vector<MdiChildFrame*>& windows, const std::vector<wxRect>& places) {
    for (std::size_t i = 0; i < windows.size(); ++i) {
        windows[i]->Maximize(false);
        windows[i]->SetSize(places[i]);
    }
}

// Setting a bar lays the area out anew, which asks for the bars again.
void SetScrollBar(wxWindow& area, int orientation, int position, int shown, int range) {
    if (area.GetScrollPos(orientation) == position && area.GetScrollThumb(orientation) == shown &&
        area.GetScrollRange(orientation) == range)
        return;
    area.SetScrollbar(orientation, position, shown, range);
}

} // namespace

MdiClientWindow::MdiClientWindow(wxWindow* parent)
    : wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxHSCROLL | wxVSCROLL) {
    PaintChildrenAsStacked(*this);
    DropOnFrontmostChild(*this);
    // From here on FilterEvent sees the events of the whole application, not just those of this
    // window. The destructor has to remove the filter again.
    wxEvtHandler::AddFilter(this);
    Bind(wxEVT_SIZE, &MdiClientWindow::OnSize, this);
    for (const auto& type : {wxEVT_SCROLLWIN_TOP, wxEVT_SCROLLWIN_BOTTOM, wxEVT_SCROLLWIN_LINEUP,
                             wxEVT_SCROLLWIN_LINEDOWN, wxEVT_SCROLLWIN_PAGEUP, wxEVT_SCROLLWIN_PAGEDOWN,
                             wxEVT_SCROLLWIN_THUMBTRACK, wxEVT_SCROLLWIN_THUMBRELEASE})
        Bind(type, &MdiClientWindow::OnScroll, this);
    wxGetTopLevelParent(this)->Bind(wxEVT_SHOW, &MdiClientWindow::OnMainWindowShown, this);
}

MdiClientWindow::~MdiClientWindow() {
    wxEvtHandler::RemoveFilter(this);
    // With no active window, a call to Remove ends before it activates a successor that is about
    // to be destroyed as well. The children go here and not in the base class, because by then the
    // lists would no longer exist.
    active = nullptr;
    DestroyChildren();
}

void MdiClientWindow::TileHorizontally() {
    std::vector<MdiChildFrame*> windows = WindowsToArrange();
    // The active window is last in the stacking order; reversed, it gets the first place, at the
    // top left.
    std::reverse(windows.begin(), windows.end());
    Place(windows,
          MdiLayout::TileRows(TilingArea(), static_cast<int>(windows.size()), FromDIP(leastTileHeight)));
}

void MdiClientWindow::TileVertically() {
    std::vector<MdiChildFrame*> windows = WindowsToArrange();
    std::reverse(windows.begin(), windows.end());
    Place(windows,
          MdiLayout::TileColumns(TilingArea(), static_cast<int>(windows.size()), FromDIP(leastTileHeight)));
}

void MdiClientWindow::Cascade() {
    std::vector<MdiChildFrame*> windows = WindowsToArrange();
    for (MdiChildFrame* window : windows)
        window->Maximize(false);
    // As large as a document, the next output would hide the script.
    std::erase_if(windows, [](const MdiChildFrame* window) { return window->HasOwnState(); });
    // Not reversed, unlike tiling: the rearmost window gets the first place and each one in front
    // of it lies further down and right, so the title bars behind stay in view.
    Place(windows, MdiLayout::Cascade(TilingArea(), static_cast<int>(windows.size()), FromDIP(25)));
}

std::vector<MdiChildFrame*> MdiClientWindow::WindowsToArrange() {
    // Raising the active window puts it at the end of `children`, and thus at the end of the
    // result, unless it is minimised or hidden.
    if (active) BringToFront(active);
    return ShownChildren(false);
}

void MdiClientWindow::ArrangeIcons() {
    const std::vector<MdiChildFrame*> windows = ShownChildren(true);
    if (windows.empty()) return;
    const int count = static_cast<int>(windows.size());
    const auto places = MdiLayout::Icons(GetClientSize(), count, windows.front()->MinimizedSize());
    for (int i = 0; i < count; ++i)
        windows[i]->SetSize(places[i]);
}

std::vector<MdiChildFrame*> MdiClientWindow::ShownChildren(bool minimized) const {
    std::vector<MdiChildFrame*> shown;
    for (MdiChildFrame* child : children)
        if (child->IsShown() && child->IsIconized() == minimized) shown.push_back(child);
    return shown;
}

bool MdiClientWindow::IsCovered(const MdiChildFrame& child) const {
    if (!child.IsShown() || child.IsIconized()) return false;
    // Starts with the part of the window inside the area and takes away every open window in front
    // of it. The title bar is followed separately, as it can be hidden while some content still
    // shows.
    wxRegion visible(child.GetRect().Intersect(GetClientSize()));
    wxRect titleBar = child.TitleRect();
    titleBar.Offset(child.GetPosition());
    wxRegion visibleTitle(titleBar);
    // Runs from the front down to the child, which must therefore be in `children`; without it the
    // loop would have no end.
    for (auto other = children.rbegin(); *other != &child; ++other) {
        if (!(*other)->IsShown() || (*other)->IsIconized()) continue;
        visible.Subtract((*other)->GetRect());
        visibleTitle.Subtract((*other)->GetRect());
    }
    return visible.IsEmpty() || visibleTitle.IsEmpty();
}

// The client size shrinks while scroll bars are shown. This size does not depend on them, so
// arranged windows can use the room that the bars give back.
wxSize MdiClientWindow::SizeWithoutScrollBars() const {
    return GetSize() - GetWindowBorderSize();
}

wxSize MdiClientWindow::TilingArea() const {
    wxSize area = SizeWithoutScrollBars();
    const std::vector<MdiChildFrame*> minimized = ShownChildren(true);
    // One row is kept free at the bottom, however many windows are minimised.
    if (!minimized.empty()) area.y -= minimized.front()->MinimizedSize().y;
    return area;
}

wxPoint MdiClientWindow::FreeIconPlace(const MdiChildFrame* child) const {
    std::vector<MdiChildFrame*> minimized = ShownChildren(true);
    // The child may already count as minimised and must not block a place with its own rectangle.
    std::erase(minimized, child);
    // One place more than there are other windows: if two of them occupy the first and the third
    // place, the second is returned. Windows moved by hand can touch several places, and if none
    // is free, the bottom left corner is used.
    const int places = static_cast<int>(minimized.size()) + 1;
    for (const wxRect& place : MdiLayout::Icons(GetClientSize(), places, child->MinimizedSize()))
        if (std::none_of(minimized.begin(), minimized.end(),
                         [&](MdiChildFrame* other) { return other->GetRect().Intersects(place); }))
            return place.GetPosition();
    return {0, GetClientSize().y - child->MinimizedSize().y};
}

// A new window goes to the front of the stack but to the end of the activation order, until
// SetActive moves it up.
void MdiClientWindow::Add(MdiChildFrame* child) {
    children.push_back(child);
    byActivation.push_back(child);
}

void MdiClientWindow::Remove(MdiChildFrame* child) {
    std::erase(children, child);
    std::erase(byActivation, child);
    if (child != active) return;
    // Cleared first, so that SetActive does not send a deactivation to the window that is leaving.
    // That window is still asked for HasOwnState while its successor is chosen, so it must be
    // alive here.
    active = nullptr;
    ActivateNextInsteadOf(child, false);
}

void MdiClientWindow::BringToFront(MdiChildFrame* child) {
    const wxRect place = child->GetRect();
    const wxRect reachable = MdiLayout::KeepReachable(place, GetClientSize(), child->TitleHeight());
    // Done even if the window is already in front, so that activating it also brings back a title
    // bar that lies out of reach.
    if (reachable != place) child->SetSize(reachable);
    if (children.back() == child) return;
    std::erase(children, child);
    children.push_back(child);
    Restack();
}

void MdiClientWindow::Restack() {
    StackWindows({children.begin(), children.end()});
}

void MdiClientWindow::SetActive(MdiChildFrame* child) {
    if (child == active) return;
    // The new state is in place before either window is told. The previous one hears first, and
    // its handler may activate yet another window; the check below then spares `child` an
    // activation that no longer holds.
    MdiChildFrame* previous = std::exchange(active, child);
    // The toolkit does not look again when a window is shown; the area itself would take the Tab key's focus.
    m_container.UpdateCanFocusChildren();
    if (child) {
        std::erase(byActivation, child);
        byActivation.insert(byActivation.begin(), child);
    }
    if (previous) previous->SendActivation(false);
    if (child && child == active) child->SendActivation(true);
}

// Windows with a state of their own neither pass it on here nor take over that of others.
void MdiClientWindow::MaximizeOthersLike(const MdiChildFrame* child) {
    if (child->HasOwnState()) return;
    for (MdiChildFrame* other : children)
        if (!other->HasOwnState()) other->SetOpenState(child->OpenState());
}

void MdiClientWindow::MaximizeLikeOthers(MdiChildFrame* child) {
    if (child->HasOwnState()) return;
    const auto other = std::ranges::find_if(
        children, [](const MdiChildFrame* open) { return open->IsShown() && !open->HasOwnState(); });
    if (other != children.end()) child->SetOpenState((*other)->OpenState());
}

MdiChildFrame* MdiClientWindow::NextInsteadOf(const MdiChildFrame* child) const {
    // A document gives way to a document: other windows may lie behind it.
    const auto rank = [child](const MdiChildFrame* other) {
        // The lowest rank wins. Instead of a document, an open document has 0, another open window
        // 1, a minimised document 2 and another minimised window 3.
        return 2 * other->IsIconized() + (!child->HasOwnState() && other->HasOwnState());
    };
    MdiChildFrame* next = nullptr;
    // The list starts with the window used last, and only a strictly lower rank replaces a find,
    // so equal ranks go to the most recent one.
    for (MdiChildFrame* other : byActivation)
        if (other != child && other->IsShown() && (!next || rank(other) < rank(next))) next = other;
    return next;
}

void MdiClientWindow::ActivateNextInsteadOf(MdiChildFrame* child, bool withFocus) {
    MdiChildFrame* next = NextInsteadOf(child);
    // Only a covered window is raised; otherwise the stacking order stays as it is.
    if (next && IsCovered(*next)) BringToFront(next);
    SetActive(next);
    if (next && withFocus) next->FocusContent();
}

// A click anywhere in a child window brings it to the front and activates it, also where no control takes the
// focus. The menus of tool windows leave the keyboard in the document, as they do when docked.
int MdiClientWindow::FilterEvent(wxEvent& event) {
    const wxEventType type = event.GetEventType();
    if (type != wxEVT_LEFT_DOWN && type != wxEVT_RIGHT_DOWN && type != wxEVT_MIDDLE_DOWN) return Event_Skip;
    MdiChildFrame* child = MdiChildFrame::Around(wxDynamicCast(event.GetEventObject(), wxWindow));
    if (!child || child->GetParent() != this) return Event_Skip;
    BringToFront(child);
    // The window has come to the front, but the active one stays active.
    if (type == wxEVT_RIGHT_DOWN && child->HasOwnState()) return Event_Skip;
    SetActive(child);
    const auto takeFocus = [child] {
        // Checked again because this may run later, when another window has become active or the
        // click has already put the focus on a control inside.
        if (child->IsActive() && !child->HasFocusInside()) child->FocusContent();
    };
    if (type == wxEVT_RIGHT_DOWN)
        takeFocus(); // before a menu opens: what has the keyboard when it closes comes to the front
    else
        child->CallAfter(takeFocus);
    return Event_Skip;
}

void MdiClientWindow::FollowChildren() {
    // However many changes come in one go, one update is queued. The flag falls when that update
    // runs.
    if (std::exchange(scrollBarsPending, true)) return;
    CallAfter(&MdiClientWindow::UpdateScrollBars);
}

void MdiClientWindow::UpdateScrollBars() {
    scrollBarsPending = false;
    const wxRect area(GetClientSize());
    wxRect windows(0, 0, 1, 1);
    bool isMaximized = false;
    for (const MdiChildFrame* child : ShownChildren(false)) {
        isMaximized |= child->IsMaximized();
        windows.Union(child->GetRect());
    }
    wxRect reach = area;
    // Compared with the size without scroll bars, so that the bars do not make themselves
    // necessary by the room they take.
    if (isMaximized || wxRect(SizeWithoutScrollBars()).Contains(windows))
        scrolled = {};
    else
        reach.Union(windows).Union({-scrolled, wxSize(1, 1)});
    scrolled = -reach.GetPosition();
    SetScrollBar(*this, wxHORIZONTAL, scrolled.x, area.width, reach.width);
    SetScrollBar(*this, wxVERTICAL, scrolled.y, area.height, reach.height);
}

void MdiClientWindow::OnScroll(wxScrollWinEvent& event) {
    wxPoint place = scrolled;
    (event.GetOrientation() == wxHORIZONTAL ? place.x : place.y) = event.GetPosition();
    ScrollTo(place);
}

void MdiClientWindow::ScrollTo(const wxPoint& place) {
    // Old minus new position: scrolling from 100 to 150 moves the windows by -50, to the left.
    // Minimised windows stay where they are.
    const wxPoint distance = std::exchange(scrolled, place) - place;
    // Setting the bars anew would end the gliding that a click beside their thumb starts.
    const bool wasPending = std::exchange(scrollBarsPending, true);
    for (MdiChildFrame* child : ShownChildren(false))
        child->Move(child->GetPosition() + distance);
    // Puts back the earlier value instead of false, because an update queued before the scrolling
    // is still to come.
    scrollBarsPending = wasPending;
}

void MdiClientWindow::OnSize(wxSizeEvent& event) {
    event.Skip();
    FollowChildren();
    const wxSize size = GetClientSize();
    // New room shows first what was scrolled away.
    const wxPoint grown(std::max(0, size.x - lastSize.x), std::max(0, size.y - lastSize.y));
    // If the area grows from 800 to 860 while 100 are scrolled away, 40 remain and the windows
    // move 60 to the right.
    if (scrolled != wxPoint())
        ScrollTo({std::max(0, scrolled.x - grown.x), std::max(0, scrolled.y - grown.y)});
    for (MdiChildFrame* child : children) {
        if (child->IsMaximized())
            child->SetSize(size);
        else if (child->IsIconized())
            child->Move(child->GetPosition() + wxPoint(0, size.y - lastSize.y));
    }
    // Stored last, since the steps above need the difference from the previous size.
    lastSize = size;
}

// Only now do the windows have a place in the stack.
void MdiClientWindow::OnMainWindowShown(wxShowEvent& event) {
    event.Skip();
    // Deferred until the handling of the show event is over.
    CallAfter(&MdiClientWindow::Restack);
}
