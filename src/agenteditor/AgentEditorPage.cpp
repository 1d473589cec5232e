/*
 * Makes the pages of the agent editor and puts them into its book in a fixed order. The base class
 * gives each page a reference to the editor, which must outlive it, and forms with a common
 * spacing. AddTo creates all pages at once with the book as their parent, so they are destroyed
 * with it.
 */
#include "agenteditor/AgentEditorPage.h"

#include <wx/simplebook.h>
#include <wx/sizer.h>

#include "agenteditor/AgentPage.h"
#include "agenteditor/ChunkPage.h"
#include "agenteditor/DependencyPage.h"
#include "agenteditor/DescriptionPage.h"
#include "agenteditor/EggPage.h"
#include "agenteditor/FilePage.h"
#include "agenteditor/PraySourcePage.h"
#include "agenteditor/ScriptPage.h"
#include "agenteditor/TagPage.h"
#include "window/PropertyForm.h"
#include "window/WrappedText.h"

AgentEditorPage::AgentEditorPage(wxWindow* book, IAgentEditor& editor) : DocumentPage(book), editor(editor) {}

PropertyForm* AgentEditorPage::NewForm() {
    return new PropertyForm(this, {4, 8});
}

namespace {

// For rows of the tree that only hold others.
class EmptyPage : public AgentEditorPage {
public:
    EmptyPage(wxWindow* book, IAgentEditor& editor) : AgentEditorPage(book, editor) {
        auto* hint = new WrappedText(this, wxALIGN_CENTRE_HORIZONTAL);
        hint->ShowText("Select an item in the tree to edit it.");
        GetSizer()->AddStretchSpacer();
        GetSizer()->Add(hint, 0, wxEXPAND | wxALL, 16);
        GetSizer()->AddStretchSpacer();
    }
    // The hint is the same for every row, so the key does not matter.
    void ShowItem(const NodeKey&) override {}
};

template <typename Page>
void Add(wxSimplebook& book, IAgentEditor& editor, const char* name) {
    book.AddPage(new Page(&book, editor), name);
}

} // namespace

// The order must match AgentPages::Index, because AgentEditorPanel uses its values as page
// numbers: Egg is 8, so EggPage comes ninth.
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
