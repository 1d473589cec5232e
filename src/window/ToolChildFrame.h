#pragma once

#include "window/MdiChildFrame.h"

class ToolPanel;

// A window beside the documents, as a child window. Closing it only hides it.
class ToolChildFrame : public MdiChildFrame {
public:
    ToolChildFrame(MdiArea& area, const wxString& title);

    ToolPanel* panel = nullptr; // a child of this window

private:
    void OnClose(wxCloseEvent& event);
};
