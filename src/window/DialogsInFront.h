#pragma once

#include <memory>
#include <vector>

#include <wx/modalhook.h>

// As long as one lives, no window of the program stays on top: a dialog would lie behind it with the keyboard.
class NothingStaysOnTop {
public:
    NothingStaysOnTop();
    ~NothingStaysOnTop();
    NothingStaysOnTop(const NothingStaysOnTop&) = delete;
    NothingStaysOnTop& operator=(const NothingStaysOnTop&) = delete;
};

// Applies that to every dialog that waits for an answer.
class DialogsInFront : public wxModalDialogHook {
public:
    DialogsInFront() { Register(); }

protected:
    int Enter(wxDialog* dialog) override;
    void Exit(wxDialog* dialog) override;

private:
    std::vector<std::unique_ptr<NothingStaysOnTop>> openDialogs; // one for each
};
