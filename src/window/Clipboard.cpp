/*
 * Reads and writes clipboard text; each function holds the clipboard open only while its locker
 * lives.
 */
#include "window/Clipboard.h"

#include <wx/clipbrd.h>

wxString ReadClipboardText() {
    wxTextDataObject data;
    const wxClipboardLocker locker;
    if (!locker || !wxTheClipboard->IsSupported(wxDF_UNICODETEXT)) return {};
    wxTheClipboard->GetData(data);
    return data.GetText();
}

bool ClipboardHoldsColumn() {
    const wxDataFormat markOfTheControl("SECONDARY");
    const wxClipboardLocker locker;
    return !!locker && wxTheClipboard->IsSupported(markOfTheControl);
}

void CopyToClipboard(const wxString& text) {
    if (text.empty()) return;
    const wxClipboardLocker locker;
    // The clipboard takes ownership of the data object, so it must not be deleted here.
    if (!!locker) wxTheClipboard->SetData(new wxTextDataObject(text));
}
