/*
 * Makes a read-only, unwrapped, fixed-width text field and fills it without needless changes.
 */
#include "window/PreviewField.h"

#include <wx/textbuf.h>
#include <wx/textctrl.h>

wxTextCtrl* NewPreviewField(wxWindow* parent, int pointSize) {
    auto* field = new wxTextCtrl(parent, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                                 wxTE_MULTILINE | wxTE_READONLY | wxTE_DONTWRAP);
    const int size = pointSize > 0 ? pointSize : field->GetFont().GetPointSize();
    field->SetFont(wxFontInfo(size).Family(wxFONTFAMILY_TELETYPE));
    return field;
}

void ShowInField(wxTextCtrl& field, const wxString& text) {
    wxString shown = wxTextBuffer::Translate(text, wxTextFileType_Unix);
    shown.Replace(wxString(wxUniChar(0)), ""); // the field would stay empty
    // Compared after the conversion, as line ends alone could make an unchanged text look new.
    // ChangeValue, unlike SetValue, sends no text event.
    if (field.GetValue() != shown) field.ChangeValue(shown);
}
