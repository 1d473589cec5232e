#include "app/CreaturesTextEntryFilter.h"

#include <wx/msgdlg.h>
#include <wx/textctrl.h>

#include "app/CreaturesText.h"

bool CreaturesTextEntryFilter(wxTextCtrl* control, std::string& value, wxWindow* parent) {
    const wxString entered = control->GetValue();
    wxString unsupported;
    if (EncodeCreaturesText(entered, value, &unsupported)) return true;

    wxString accepted = DecodeCreaturesText(value);
    accepted.Replace(wxString(wxUniChar(0)), "");
    const long acceptedLength = static_cast<long>(accepted.length());
    const long removed = std::max(0L, static_cast<long>(entered.length()) - acceptedLength);
    const long caret = std::max(0L, control->GetInsertionPoint() - removed);
    control->ChangeValue(accepted);
    control->SetInsertionPoint(std::min(caret, acceptedLength));

    wxMessageBox(FormatUnsupportedCharsMessage(unsupported), "Character Not Supported",
                 wxOK | wxICON_INFORMATION, parent);
    return false;
}
