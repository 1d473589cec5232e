#include "frame/KeepsPrompt.h"

#include <wx/frame.h>

#include "platform/KeyboardFocus.h"
#include "window/IAppFrame.h"

KeepsPrompt::KeepsPrompt(IAppFrame& frame)
    : frame(frame), commandLine(CommandLinePanel::WithPrompt(wxWindow::FindFocus())) {
    if (commandLine && wxGetTopLevelParent(commandLine) != frame.GetFrameWindow()) HoldKeyboard(*commandLine);
}

KeepsPrompt::~KeepsPrompt() {
    const auto takeBack = [commandLine = commandLine] {
        if (!commandLine || CommandLinePanel::WithPrompt(wxWindow::FindFocus()) == commandLine) return;
        wxGetTopLevelParent(commandLine)->Raise(); // it can be the popup
        commandLine->FocusInput();
    };
    takeBack();
    // A document that comes to the front takes the keyboard once more by such a call.
    if (commandLine) frame.GetFrameWindow()->CallAfter(takeBack);
}
