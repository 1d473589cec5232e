/*
 * Prepares stored game text for display; decoding comes first, since the later steps work on
 * characters.
 */
#include "app/TextForField.h"

#include <wx/textbuf.h>

#include "app/CreaturesText.h"

wxString TextForField(const std::string& text) {
    wxString shown = DecodeCreaturesText(text);
    shown.Replace(wxString(wxUniChar(0)), "");
    return wxTextBuffer::Translate(shown, wxTextFileType_Unix);
}
