#include "agenteditor/AgentEditorPage.h"

#include <algorithm>

#include <wx/simplebook.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

AgentEditorPage::AgentEditorPage(wxWindow* book, IAgentEditor& editor)
    : wxPanel(book, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxBORDER_NONE),
      editor(editor) {
    SetSizer(new wxBoxSizer(wxVERTICAL));
}

void AgentEditorPage::FocusFirstField() {
    const auto field = std::ranges::find_if(GetChildren(), &wxWindow::CanAcceptFocusFromKeyboard);
    if (field != GetChildren().end()) (*field)->SetFocus();
}

namespace {

// For rows of the tree that only hold others.
class EmptyPage : public AgentEditorPage {
public:
    EmptyPage(wxWindow* book, IAgentEditor& editor) : AgentEditorPage(book, editor) {
        auto* hint = new wxStaticText(this, wxID_ANY, "Select an item in the tree to edit it.",
                                      wxDefaultPosition, wxDefaultSize, wxALIGN_CENTRE_HORIZONTAL);
        GetSizer()->AddStretchSpacer();
        GetSizer()->Add(hint, 0, wxEXPAND | wxALL, 16);
        GetSizer()->AddStretchSpacer();
    }
    void ShowItem(const NodeKey&) override {}
};

template <typename Page>
void Add(wxSimplebook& book, IAgentEditor& editor, const char* name) {
    book.AddPage(new Page(&book, editor), name);
}

} // namespace

void AgentPages::AddTo(wxSimplebook& book, IAgentEditor& editor) {
    Add<EmptyPage>(book, editor, "empty");
    Add<EmptyPage>(book, editor, "agent");
    Add<EmptyPage>(book, editor, "description");
    Add<EmptyPage>(book, editor, "dependency");
    Add<EmptyPage>(book, editor, "script-info");
    Add<EmptyPage>(book, editor, "file");
    Add<EmptyPage>(book, editor, "unknown");
    Add<EmptyPage>(book, editor, "othertag");
    Add<EmptyPage>(book, editor, "eggs");
    Add<EmptyPage>(book, editor, "pray-source");
}
