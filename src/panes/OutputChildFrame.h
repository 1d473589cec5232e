#pragma once

#include "window/MdiChildFrame.h"

class OutputPanel;

// An output pane as a child window. Closing it only hides it.
class OutputChildFrame : public MdiChildFrame {
public:
    OutputChildFrame(MdiArea& area, const wxString& title);

    OutputPanel* panel;

private:
    void OnClose(wxCloseEvent& event);
};
