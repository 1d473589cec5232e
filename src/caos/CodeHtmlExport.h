#pragma once

#include <wx/string.h>

class wxStyledTextCtrl;

// The styled text between two byte positions as one HTML "pre" block that looks like the code view.
wxString ExportCodeAsHtml(wxStyledTextCtrl* control, int start, int end);

// A complete document around such a block.
wxString WrapHtmlDocument(const wxString& fragment, const wxString& title);
