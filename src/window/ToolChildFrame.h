#pragma once

#include "window/MdiChildFrame.h"

class ToolPanel;

// A window beside the documents, as a child window. Closing it only hides it.
class ToolChildFrame : public MdiChildFrame {
public:
    ToolChildFrame(MdiArea& area, const wxString& title);

    // Until the user moves it, the window stays in view: the first messages of a start come before the main
    // window has its last size.
    void SetFirstPlace(const wxRect& place);

    ToolPanel* panel = nullptr; // a child of this window

private:
    void OnAreaSize(wxSizeEvent& event);
    void OnClose(wxCloseEvent& event);

    wxRect firstPlace;
};
