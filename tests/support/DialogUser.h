#pragma once

#include <functional>

#include <gtest/gtest.h>

#include <wx/dialog.h>
#include <wx/modalhook.h>

// Works in a modal dialog of one type in the user's place, without showing it. Other dialogs are left to
// others, such as ModalAnswers.
template <typename Dialog>
class DialogUser : public wxModalDialogHook {
public:
    // Gives the dialog's answer.
    explicit DialogUser(std::function<int(Dialog&)> use) : use(std::move(use)) { Register(); }
    ~DialogUser() override { EXPECT_TRUE(wasUsed) << "the dialog did not come"; }

protected:
    int Enter(wxDialog* shown) override {
        auto* dialog = dynamic_cast<Dialog*>(shown);
        if (!dialog) return wxID_NONE;
        wasUsed = true;
        return use(*dialog);
    }

private:
    const std::function<int(Dialog&)> use;
    bool wasUsed = false;
};
