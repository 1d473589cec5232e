#include "app/CreaturesTextEntryFilter.h"

#include <wx/msgdlg.h>
#include <wx/textentry.h>
#include <wx/window.h>

#include "app/CreaturesText.h"
#include "app/TextForField.h"

namespace {

// Behind the edit. During the text event some desktops still report the caret of before it.
std::size_t CaretAfterEdit(const wxString& before, const wxString& after) {
    const auto same = std::mismatch(after.rbegin(), after.rend(), before.rbegin(), before.rend());
    return static_cast<std::size_t>(same.first.base() - after.begin());
}

} // namespace

bool CreaturesTextEntryFilter(wxTextEntry& field, std::string& value, wxWindow* parent) {
    const wxString entered = field.GetValue();
    wxString unsupported;
    if (EncodeCreaturesText(entered, value, &unsupported)) return true;

    const wxString accepted = TextForField(value);
    const std::size_t removed = std::max(entered.length(), accepted.length()) - accepted.length();
    const std::size_t edited = CaretAfterEdit(accepted, entered);
    const long caret = static_cast<long>(std::min(std::max(edited, removed) - removed, accepted.length()));
    const auto placeCaret = [&field, caret] { field.SetInsertionPoint(caret); };
    field.ChangeValue(accepted);
    placeCaret();

    wxMessageBox(FormatUnsupportedCharsMessage(unsupported), "Character Not Supported",
                 wxOK | wxICON_INFORMATION, parent);
    // The desktop finishes the edit after this event and moves the caret once more.
    dynamic_cast<wxWindow&>(field).CallAfter(placeCaret);
    return false;
}
