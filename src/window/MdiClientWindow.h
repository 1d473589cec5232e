#pragma once

#include <vector>

#include <wx/event.h>
#include <wx/panel.h>

class MdiChildFrame;

// The part of the main window in which child windows live. It knows their order and which one is active.
class MdiClientWindow : public wxPanel, private wxEventFilter {
public:
    explicit MdiClientWindow(wxWindow* parent);
    ~MdiClientWindow() override;

    // Null when no child window is shown.
    MdiChildFrame* GetActiveChild() const { return active; }
    // From the back to the front.
    std::vector<MdiChildFrame*> ShownChildren(bool minimized) const;
    // Whether a window is open, but others hide its title bar: nobody knows it by what is left of it.
    bool IsCovered(const MdiChildFrame& child) const;
    // How far all windows have moved to the left and up.
    const wxPoint& GetScrolled() const { return scrolled; }

    void TileHorizontally(); // one below the other
    void TileVertically();   // side by side
    void Cascade();          // the documents alone
    void ArrangeIcons();     // the minimised windows along the bottom

private:
    friend class MdiChildFrame;

    void Add(MdiChildFrame* child);
    void Remove(MdiChildFrame* child);
    void BringToFront(MdiChildFrame* child);
    void SetActive(MdiChildFrame* child);
    void MaximizeOthersLike(const MdiChildFrame* child);
    void MaximizeLikeOthers(MdiChildFrame* child);
    // The one that was active last. A minimised one only when there is no other.
    MdiChildFrame* NextInsteadOf(const MdiChildFrame* child) const;
    void ActivateNextInsteadOf(MdiChildFrame* child, bool withFocus);
    wxPoint FreeIconPlace(const MdiChildFrame* child) const;

    // The active one in front.
    std::vector<MdiChildFrame*> WindowsToArrange();
    wxSize SizeWithoutScrollBars() const;
    // The area above the minimised windows.
    wxSize TilingArea() const;
    void Restack();

    int FilterEvent(wxEvent& event) override;
    // The scroll bars reach as far as the windows do; without windows out of view there are none.
    void FollowChildren();
    void UpdateScrollBars();
    void OnScroll(wxScrollWinEvent& event);
    void ScrollTo(const wxPoint& place);
    void OnSize(wxSizeEvent& event);
    void OnMainWindowShown(wxShowEvent& event);

    std::vector<MdiChildFrame*> children;     // from the back to the front
    std::vector<MdiChildFrame*> byActivation; // the one that was active last comes first
    MdiChildFrame* active = nullptr;
    wxSize lastSize;
    wxPoint scrolled;
    bool scrollBarsPending = false;
};
