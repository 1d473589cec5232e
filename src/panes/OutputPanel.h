#pragma once

#include <vector>

#include "window/ToolPanel.h"

class IAppFrame;
class wxTextCtrl;

// A line of an open script. -1 for none.
struct OutputLineTarget {
    int documentId = -1;
    int line = -1; // from 1
};

// The Error Output and Script Output panes: lines of text that can lead to a line of a script.
class OutputPanel : public ToolPanel {
public:
    explicit OutputPanel(wxWindow* parent);

    // Appends one or more lines; only the first leads to the target.
    void AppendMessage(const wxString& text, OutputLineTarget target = {});
    void Clear();
    void SetFontSize(int zoom) override;
    void ApplyTheme(const ThemeColors& colors) override;

    // Where double-clicked lines lead; without it they lead nowhere.
    IAppFrame* appFrame = nullptr;
    wxTextCtrl* textCtrl;

private:
    // Drops the oldest lines when there are too many; gives the number of removed characters.
    long TrimLines();
    void GoToTargetAtCaret();
    void OnContextMenu(wxContextMenuEvent& event);
    void OnDoubleClick(wxMouseEvent& event);
    void OnKeyDown(wxKeyEvent& event);

    std::vector<OutputLineTarget> lineTargets; // one for each line that ends
};
