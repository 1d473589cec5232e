#pragma once

#include <wx/dnd.h>
#include <wx/sizer.h>

class IAppFrame;
class wxTopLevelWindow;

void SetAppIcon(wxTopLevelWindow& window);

// A closed window keeps its state until it is shown again; it goes only with the program.
void HideWhenClosed(wxTopLevelWindow& window);

// Brings a window back whose title bar lies outside all displays, or that is too large for them.
void FitFrameToDisplay(wxTopLevelWindow& window);

// The place of a control in a row, with so many device-independent pixels to the next one.
wxSizerFlags InRow(const wxWindow& window, int gap = 0);

// A width for text, in device-independent pixels for letters of the usual size. Larger ones get more.
int TextWidth(const wxWindow& window, int width);

// Buttons side by side, in further lines where a narrow window has no room for them: it needs wxEXPAND.
wxSizer* NewButtonRow();

// Opens files once their drop is over: opening can ask questions.
void OpenDroppedFiles(IAppFrame& appFrame, const wxArrayString& paths);

// Opens the files that are dropped on a window.
class CaosFileDropTarget : public wxFileDropTarget {
public:
    explicit CaosFileDropTarget(IAppFrame& appFrame) : appFrame(appFrame) {}
    bool OnDropFiles(wxCoord x, wxCoord y, const wxArrayString& paths) override;

private:
    IAppFrame& appFrame;
};
