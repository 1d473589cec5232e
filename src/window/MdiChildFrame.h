#pragma once

#include <wx/panel.h>

class MdiArea;
class MdiClientWindow;

// A window inside the main window: it has a title bar, can be moved, resized, minimised, maximised and
// closed, and its one child fills it. It receives wxEVT_ACTIVATE and wxEVT_CLOSE_WINDOW as a frame does.
class MdiChildFrame : public wxPanel {
public:
    MdiChildFrame(MdiArea& area, const wxString& title);
    ~MdiChildFrame() override;

    void SetTitle(const wxString& title);
    const wxString& GetTitle() const { return title; }

    // Shows the window in front of the others and gives it the keyboard focus.
    void Activate();
    bool IsActive() const;
    void Raise() override { Activate(); }

    void Maximize(bool maximize = true);
    bool IsMaximized() const { return state == State::Maximized; }
    void Iconize(bool iconize = true);
    bool IsIconized() const { return state == State::Minimized; }
    void Restore();

    // In front of the others, but not active unless no other window is.
    bool Show(bool show = true) override;
    // Hides the window at once and deletes it after the current event.
    bool Destroy() override;

protected:
    MdiArea& area;

private:
    friend class MdiClientWindow;
    enum class State { Normal, Minimized, Maximized };

    wxString title;
    State state = State::Normal;
};
