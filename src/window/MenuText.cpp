/*
 * Neutralises the characters that wxWidgets interprets in menu labels.
 */
#include "window/MenuText.h"

wxString EscapeMenuText(wxString text) {
    text.Replace("&", "&&");
    text.Replace("\t", " ");
    return text;
}
