#pragma once

#include <string>

#include <wx/string.h>

// Text for between tags.
wxString EscapeHtml(const wxString& text);

// 8-bit text that may also stand inside a quoted attribute.
std::string EscapeHtmlQuoted(const std::string& text);

// Colours such as "#1E1E1E". Where one is empty, the page's viewer uses its own.
struct HtmlPageColours {
    std::string background{};
    std::string text{};
    std::string link{};
};

std::string HtmlPageStart(const HtmlPageColours& colours);
