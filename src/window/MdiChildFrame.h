#pragma once

#include <wx/panel.h>

#include "window/LastFocus.h"

class MdiArea;
class MdiClientWindow;

// A window inside the main window: it has a title bar, can be moved, resized, minimised, maximised and
// closed, and its one child fills it. It receives wxEVT_ACTIVATE and wxEVT_CLOSE_WINDOW as a frame does.
class MdiChildFrame : public wxPanel {
public:
    // Hidden until Show or Activate.
    MdiChildFrame(MdiArea& area, const wxString& title);
    ~MdiChildFrame() override;

    // The child window that holds a control; null when it lies in none.
    static MdiChildFrame* Around(wxWindow* window);

    void SetTitle(const wxString& newTitle);
    const wxString& GetTitle() const { return title; }

    // Shows the window in front of the others, not minimised, but active only when no other window is.
    void ShowInFront();
    // The same, and gives it the keyboard focus.
    void Activate();
    bool IsActive() const;
    void Raise() override { Activate(); }

    void Maximize(bool maximize = true);
    bool IsMaximized() const { return state == State::Maximized; }
    void Iconize(bool iconize = true);
    bool IsIconized() const { return state == State::Minimized; }
    // Back to the state before it was minimised, or to the size before it was maximised.
    void Restore();

    // A hidden window appears in front of the others.
    bool Show(bool show = true) override;
    // Hides the window at once and deletes it after the current event.
    bool Destroy() override;
    void AddChild(wxWindowBase* child) override;

protected:
    // All other windows are maximised and restored together.
    virtual bool HasOwnState() const { return false; }

    MdiArea& area;

private:
    friend class MdiClientWindow;
    enum class State { Normal, Minimized, Maximized };
    enum class Button { None, Close, Maximize, Minimize }; // from the right
    static constexpr int dragTitle = -1;

    void SetState(State newState);
    // The state without regard to whether it is minimised.
    State OpenState() const { return IsIconized() ? stateBeforeMinimized : state; }
    void SetOpenState(State newState);
    void SendActivation(bool activated);
    bool HasFocusInside() const;
    void FocusContent();

    int BorderWidth() const;
    int TitleHeight() const;
    wxSize MinimizedSize() const;
    wxRect TitleRect() const;
    wxRect ContentRect() const;
    wxRect ButtonRect(Button button) const;
    Button ButtonAt(const wxPoint& point) const;
    int EdgesAt(const wxPoint& point) const;
    wxPoint MouseInArea(const wxMouseEvent& event) const;
    void PlaceContent();
    void PaintButton(wxDC& dc, Button button) const;

    void OnPaint(wxPaintEvent& event);
    void DoMoveWindow(int x, int y, int width, int height) override;
    void OnSize(wxSizeEvent& event);
    void OnChildFocus(wxChildFocusEvent& event);
    void OnCloseWindow(wxCloseEvent& event);
    void OnLeftDown(wxMouseEvent& event);
    void OnLeftUp(wxMouseEvent& event);
    void OnDoubleClick(wxMouseEvent& event);
    void OnMotion(wxMouseEvent& event);
    void OnLeaveWindow(wxMouseEvent& event);
    void OnCaptureLost(wxMouseCaptureLostEvent& event);
    void Press(Button button);
    void Hover(Button button);

    MdiClientWindow* client;
    wxString title;
    State state = State::Normal;
    State stateBeforeMinimized = State::Normal;
    wxRect normalRect;
    const LastFocus lastFocus{*this};

    Button hovered = Button::None;
    Button pressed = Button::None;
    int dragged = 0; // the edges that follow the mouse, or dragTitle
    wxPoint dragStart;
    wxRect rectAtDragStart;

    wxDECLARE_EVENT_TABLE();
};
