/*
 * Moves text between a document's stored bytes and the fields of a page. `FillField` shows a text
 * and notes its kind of line ends; after an edit, `ReadText` or `ReadName` checks the field,
 * encodes it with those line ends and tells whether the stored text changed. `FieldHistory` hears
 * of corrections, so that they join the user's edit.
 */
#include "window/DocumentPage.h"

#include <algorithm>

#include <wx/sizer.h>
#include <wx/spinctrl.h>
#include <wx/textentry.h>

#include "app/CreaturesText.h"
#include "app/CreaturesTextEntryFilter.h"
#include "app/TextForField.h"
#include "window/FieldHistory.h"

namespace {

// Fields have line breaks of one kind, but for those that were pasted.
std::string WithLineEnds(const std::string& text, bool areCrLf) {
    const wxString shown = TextForField(text);
    std::string result;
    EncodeCreaturesText(areCrLf ? ToCrLfLineEndings(shown) : shown, result);
    return result;
}

} // namespace

DocumentPage::DocumentPage(wxWindow* book)
    : ScrolledForm(book, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                   wxTAB_TRAVERSAL | wxBORDER_NONE | wxVSCROLL) {
    SetSizer(new wxBoxSizer(wxVERTICAL));
    SetScrollRate(0, 10);
    // For a click beside the fields, the toolkit would select the whole text of the first one.
    Bind(wxEVT_LEFT_DOWN, [](wxMouseEvent&) {});
}

void DocumentPage::TurnTo(const NodeKey& key) {
    ShowItem(key);
    // A page that shows the same item again keeps its scroll position.
    if (std::exchange(shownKey, key) != key) Scroll(0, 0);
}

void DocumentPage::ScrollBothWays() {
    ShowScrollbars(wxSHOW_SB_DEFAULT, wxSHOW_SB_DEFAULT);
    SetScrollRate(10, 10);
}

void DocumentPage::FocusFirstText() {
    const auto isText = [](wxWindow* child) { return dynamic_cast<wxTextEntryBase*>(child) != nullptr; };
    const auto text = std::ranges::find_if(GetChildren(), isText);
    if (text != GetChildren().end()) (*text)->SetFocus();
}

void DocumentPage::KeepFromWheel(wxWindow& control) {
    control.Bind(wxEVT_MOUSEWHEEL, [this](wxMouseEvent& event) { HandleOnMouseWheel(event); });
}

void DocumentPage::FollowNumber(wxSpinCtrl& field, const std::function<void()>& store) {
    KeepFromWheel(field);
    // The second comes while the user types, the first only afterwards.
    field.Bind(wxEVT_SPINCTRL, [store](wxSpinEvent&) { store(); });
    field.Bind(wxEVT_TEXT, [store](wxCommandEvent&) { store(); });
}

void DocumentPage::FillField(wxTextEntry& field, const std::string& text) {
    const wxString shown = TextForField(text);
    // Unlike `SetValue`, this sends no text event, so filling a field does not look like an edit.
    field.ChangeValue(shown);
    field.SetEditable(field.GetValue().length() >= shown.length());
    if (text.find("\r\n") != std::string::npos)
        crLfFields.insert(&field);
    else
        crLfFields.erase(&field);
}

bool DocumentPage::ReadText(wxTextEntry& field, std::string& text) {
    // Compares in the form that the field shows, so an untouched text keeps its stored bytes, even
    // with mixed line ends.
    if (!field.IsEditable() || field.GetValue() == TextForField(text)) return false;
    const std::string before = text;
    const bool isAccepted = CreaturesTextEntryFilter(field, text, this);
    // Comes before the test for refusal, so the history learns of a changed field in both cases.
    FieldHistory::Get().FollowCorrection(field);
    if (!isAccepted) return false;
    text = WithLineEnds(text, crLfFields.contains(&field));
    return text != before;
}

bool DocumentPage::ReadName(wxTextEntry& field, std::string& name) {
    wxString entered = field.GetValue();
    // The sum makes both replacements run, where `||` would skip the second. A pasted "a\r\nb"
    // gives 1 + 1 = 2 and becomes "ab".
    if (entered.Replace("\n", "") + entered.Replace("\r", "") > 0) {
        field.ChangeValue(entered);
        field.SetInsertionPointEnd();
        FieldHistory::Get().FollowCorrection(field);
    }
    return ReadText(field, name);
}
