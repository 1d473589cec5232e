#include "app/CreaturesTextEntryFilter.h"

#include <wx/msgdlg.h>
#include <wx/textentry.h>
#include <wx/window.h>

#include "app/CreaturesText.h"
#include "app/TextForField.h"

namespace {

// Behind what was edited, in the text that comes back. During the text event some desktops still report the
// caret of before it.
long CaretIn(const wxString& accepted, const wxString& entered) {
    const auto same = std::mismatch(accepted.rbegin(), accepted.rend(), entered.rbegin(), entered.rend());
    return static_cast<long>(same.first.base() - accepted.begin());
}

} // namespace

bool CreaturesTextEntryFilter(wxTextEntry& field, std::string& value, wxWindow* parent) {
    const wxString entered = field.GetValue();
    wxString unsupported;
    if (EncodeCreaturesText(entered, value, &unsupported)) return true;

    const wxString accepted = TextForField(value);
    const auto placeCaret = [&field, caret = CaretIn(accepted, entered)] { field.SetInsertionPoint(caret); };
    field.ChangeValue(accepted);
    placeCaret();
    // The desktop finishes the edit after this event and moves the caret once more.
    dynamic_cast<wxWindow&>(field).CallAfter([placeCaret, unsupported, parent] {
        placeCaret();
        wxMessageBox(FormatUnsupportedCharsMessage(unsupported), "Character Not Supported",
                     wxOK | wxICON_INFORMATION, parent);
    });
    return false;
}
