#pragma once

#include <deque>
#include <functional>
#include <utility>
#include <vector>

#include <gtest/gtest.h>

#include <wx/modalhook.h>
#include <wx/msgdlg.h>

// Answers modal dialogs from a list instead of showing them, and keeps what the message boxes said.
class ModalAnswers : public wxModalDialogHook {
public:
    explicit ModalAnswers(std::initializer_list<int> answers) : answers(answers) { Register(); }
    ~ModalAnswers() override { EXPECT_TRUE(answers.empty()) << "fewer dialogs came than were expected"; }

    std::vector<wxString> messages;
    std::function<void()> meanwhile; // happens once, while the next dialog stands

protected:
    int Enter(wxDialog* dialog) override {
        const auto* box = dynamic_cast<wxMessageDialog*>(dialog);
        messages.push_back(box ? box->GetMessage() : dialog->GetTitle());
        if (answers.empty()) {
            ADD_FAILURE() << "an unexpected dialog: " << messages.back();
            return wxID_CANCEL;
        }
        const int answer = answers.front();
        answers.pop_front();
        if (meanwhile) std::exchange(meanwhile, nullptr)();
        return answer;
    }

private:
    std::deque<int> answers;
};
