#include "window/Clipboard.h"

#include <wx/clipbrd.h>

wxString ReadClipboardText() {
    wxTextDataObject data;
    const wxClipboardLocker locker;
    if (!locker || !wxTheClipboard->IsSupported(wxDF_UNICODETEXT)) return {};
    wxTheClipboard->GetData(data);
    return data.GetText();
}

void CopyToClipboard(const wxString& text) {
    if (text.empty()) return;
    const wxClipboardLocker locker;
    if (!!locker) wxTheClipboard->SetData(new wxTextDataObject(text));
}
