#pragma once

#include <vector>

#include <wx/modalhook.h>
#include <wx/weakref.h>
#include <wx/window.h>

// As long as it lives, no window of the program stays on top while a dialog waits for an answer: the dialog
// would lie behind it with the keyboard.
class DialogsInFront : public wxModalDialogHook {
public:
    DialogsInFront() { Register(); }

protected:
    int Enter(wxDialog* dialog) override;
    void Exit(wxDialog* dialog) override;

private:
    int openDialogs = 0;
    std::vector<wxWindowRef> lowered; // stay on top again afterwards
};
