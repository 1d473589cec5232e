/*
 * Edits one custom tag of an agent, an integer or a string, in a form that shows the value field
 * of its kind. ShowItem keeps the key in shown, and GetIntTag and GetStringTag look the tag up by
 * it for each use; they ask for different kinds, so at most one of them finds something. A change
 * in a field goes straight into the document's tag, and TagChanged then renews the warning and the
 * label and marks the document as modified.
 */
#include "agenteditor/TagPage.h"

#include <limits>

#include <wx/spinctrl.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentNodes.h"
#include "window/PropertyForm.h"
#include "window/WrappedText.h"

namespace {

// The spin control works with int, so its range ends at 2147483647, while a tag's value is
// unsigned and can reach 4294967295.
constexpr int largestNumber = std::numeric_limits<int>::max();

} // namespace

TagPage::TagPage(wxWindow* book, IAgentEditor& editor) : AgentEditorPage(book, editor) {
    heading = new wxStaticText(this, wxID_ANY, "Custom tag");
    GetSizer()->Add(heading, 0, wxALL, 8);

    auto* form = NewForm();
    name = form->AddRow("Tag name:", new wxTextCtrl(this, 11125));
    auto* values = form->AddRow("Value:", new wxBoxSizer(wxHORIZONTAL));
    text = new wxTextCtrl(this, 11126);
    number = new wxSpinCtrl(this, 11127, "", wxDefaultPosition, wxDefaultSize, wxSP_ARROW_KEYS, 0,
                            largestNumber, 0);
    values->Add(text, 1, wxEXPAND);
    values->Add(number);
    GetSizer()->Add(form, 0, wxEXPAND | wxALL, 8);

    warning = new WrappedText(this);
    warning->SetForegroundColour(wxColour(192, 64, 0));
    GetSizer()->Add(warning, 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM, 8);
    GetSizer()->AddStretchSpacer();

    name->Bind(wxEVT_TEXT, [this](wxCommandEvent&) {
        IntTag* intTag = GetIntTag();
        StringTag* stringTag = GetStringTag();
        if ((intTag && ReadName(*name, intTag->name)) || (stringTag && ReadName(*name, stringTag->name)))
            TagChanged();
    });
    text->Bind(wxEVT_TEXT, [this](wxCommandEvent&) {
        if (GetStringTag() && ReadText(*text, GetStringTag()->value)) TagChanged();
    });
    FollowNumber(*number, [this] {
        const auto value = static_cast<std::uint32_t>(number->GetValue());
        // An event that brings the value the tag already has must not mark the document as
        // modified.
        if (!GetIntTag() || GetIntTag()->value == value) return;
        GetIntTag()->value = value;
        TagChanged();
    });
}

IntTag* TagPage::GetIntTag() {
    AgentBlock* agent = ItemAt(editor.GetDocument().agents, shown.agent);
    // Null when another kind of item is shown or the key leads to no tag, as with the -1 it holds
    // before the first ShowItem. The pointer leads into the agent's own list, so it is fetched
    // anew and not kept.
    return agent && shown.kind == AgentNode::IntTag ? ItemAt(agent->customIntTags, shown.item) : nullptr;
}

StringTag* TagPage::GetStringTag() {
    AgentBlock* agent = ItemAt(editor.GetDocument().agents, shown.agent);
    return agent && shown.kind == AgentNode::StringTag ? ItemAt(agent->customStringTags, shown.item)
                                                       : nullptr;
}

void TagPage::ShowItem(const NodeKey& key) {
    shown = key;
    const IntTag* intTag = GetIntTag();
    const StringTag* stringTag = GetStringTag();
    if (intTag) {
        heading->SetLabel("Integer tag (PRAY AGTI returns this)");
        FillField(*name, intTag->name);
        // Without the limit, a value such as 3000000000 would turn negative in the cast. It is
        // shown as 2147483647.
        number->SetValue(static_cast<int>(std::min<std::uint32_t>(intTag->value, largestNumber)));
    } else if (stringTag) {
        heading->SetLabel("String tag (PRAY AGTS returns this)");
        FillField(*name, stringTag->name);
        FillField(*text, stringTag->value);
    }
    // The pointers serve as conditions: without a tag both value fields are hidden.
    number->Show(intTag);
    text->Show(stringTag);
    // Has to come after FillField, which decides whether the field can be edited.
    warning->ShowText(stringTag && !text->IsEditable()
                          ? "This text is too long to be changed here. The PRAY source has room for it."
                          : "");
    // Showing or hiding a control does not move the others by itself.
    Layout();
}

void TagPage::TagChanged() {
    warning->ShowText(CustomTagWarning(editor.GetDocument(), shown));
    editor.RenewLabel(shown);
    editor.MarkModified();
}
