#pragma once

#include <string>

#include <wx/string.h>

// Text for between tags.
wxString EscapeHtml(const wxString& text);

// 8-bit text that may also stand inside a quoted attribute.
std::string EscapeHtmlQuoted(const std::string& text);
