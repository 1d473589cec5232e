#include "agenteditor/AgentEditorPage.h"

#include <algorithm>

#include <wx/simplebook.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/textentry.h>

#include "agenteditor/AgentPage.h"
#include "agenteditor/ChunkPage.h"
#include "agenteditor/DependencyPage.h"
#include "agenteditor/DescriptionPage.h"
#include "agenteditor/EggPage.h"
#include "agenteditor/FilePage.h"
#include "agenteditor/PraySourcePage.h"
#include "agenteditor/ScriptPage.h"
#include "agenteditor/TagPage.h"
#include "app/CreaturesTextEntryFilter.h"
#include "window/PropertyForm.h"

AgentEditorPage::AgentEditorPage(wxWindow* book, IAgentEditor& editor)
    : wxScrolledWindow(book, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                       wxTAB_TRAVERSAL | wxBORDER_NONE | wxVSCROLL),
      editor(editor) {
    SetSizer(new wxBoxSizer(wxVERTICAL));
    SetScrollRate(0, 10);
}

void AgentEditorPage::FocusFirstField() {
    const auto field = std::ranges::find_if(GetChildren(), &wxWindow::CanAcceptFocusFromKeyboard);
    if (field != GetChildren().end()) (*field)->SetFocus();
}

PropertyForm* AgentEditorPage::NewForm() {
    return new PropertyForm(this, {4, 8});
}

void AgentEditorPage::KeepFromWheel(wxWindow& control) {
    control.Bind(wxEVT_MOUSEWHEEL, [this](wxMouseEvent& event) { HandleOnMouseWheel(event); });
}

bool AgentEditorPage::ReadText(wxTextEntry& field, std::string& text) {
    const std::string before = text;
    return CreaturesTextEntryFilter(field, text, this) && text != before;
}

bool AgentEditorPage::ReadName(wxTextEntry& field, std::string& name) {
    wxString entered = field.GetValue();
    if (entered.Replace("\n", "") + entered.Replace("\r", "") > 0) {
        field.ChangeValue(entered);
        field.SetInsertionPointEnd();
    }
    return ReadText(field, name);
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
    Add<AgentPage>(book, editor, "agent");
    Add<DescriptionPage>(book, editor, "description");
    Add<DependencyPage>(book, editor, "dependency");
    Add<ScriptPage>(book, editor, "script-info");
    Add<FilePage>(book, editor, "file");
    Add<ChunkPage>(book, editor, "unknown");
    Add<TagPage>(book, editor, "othertag");
    Add<EggPage>(book, editor, "eggs");
    Add<PraySourcePage>(book, editor, "pray-source");
}
