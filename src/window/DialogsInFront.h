#pragma once

#include <memory>
#include <vector>

#include <wx/event.h>
#include <wx/modalhook.h>

// Then a small dialog that stays open has to, too, or it may lie behind with the keyboard.
bool DoesAnythingStayOnTop();

// As long as one lives, no window of the program stays on top: a dialog would lie behind it with the
// keyboard.
class NothingStaysOnTop {
public:
    NothingStaysOnTop();
    ~NothingStaysOnTop();
    NothingStaysOnTop(const NothingStaysOnTop&) = delete;
    NothingStaysOnTop& operator=(const NothingStaysOnTop&) = delete;
};

// Applies that to every dialog that waits for an answer. When the user turns to another window of the program
// meanwhile, the dialog comes to the front again.
class DialogsInFront : public wxModalDialogHook {
public:
    DialogsInFront();
    ~DialogsInFront() override;

protected:
    int Enter(wxDialog* dialog) override;
    void Exit(wxDialog* dialog) override;

private:
    void OnActivate(wxActivateEvent& event);

    std::vector<std::unique_ptr<NothingStaysOnTop>> openDialogs; // one for each
};
