#pragma once

#include <wx/dcclient.h>
#include <wx/splitter.h>

// The toolkit draws a splitter's bar at once when its sides change, also over a child window that lies in
// front of it. This one waits until the window is painted.
class Splitter : public wxSplitterWindow {
public:
    using wxSplitterWindow::wxSplitterWindow;

private:
    void DrawSash(wxDC& dc) override {
        if (dynamic_cast<wxPaintDC*>(&dc))
            wxSplitterWindow::DrawSash(dc);
        else
            Refresh();
    }
};
