#pragma once

#include <vector>

#include <wx/panel.h>

class MdiChildFrame;

// The part of the main window in which child windows live. It knows their order and which one is active.
class MdiClientWindow : public wxPanel {
public:
    explicit MdiClientWindow(wxWindow* parent);

    // Null when no child window is shown.
    MdiChildFrame* GetActiveChild() const { return active; }

    void TileHorizontally(); // one below the other
    void TileVertically();   // side by side
    void Cascade();
    void ArrangeIcons(); // the minimised windows along the bottom

private:
    friend class MdiChildFrame;

    std::vector<MdiChildFrame*> children; // from the back to the front
    MdiChildFrame* active = nullptr;
};
