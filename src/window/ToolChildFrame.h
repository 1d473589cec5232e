#pragma once

#include "window/MdiChildFrame.h"

class ToolPanel;

// A window beside the documents, as a child window. Closing it only hides it.
class ToolChildFrame : public MdiChildFrame {
public:
    ToolChildFrame(MdiArea& area, const wxString& title);

    // Until the user moves it, the window stays there, or as near as the area has room for it.
    void SetFirstPlace(const wxRect& place);

    ToolPanel* panel = nullptr; // a child of this window

private:
    bool HasOwnState() const override { return true; }
    void OnAreaSize(wxSizeEvent& event);
    wxRect GetUnscrolledRect() const;
    void OnClose(wxCloseEvent& event);

    wxRect firstPlace;
    wxRect currentPlace; // where the window has put itself last
};
