/*
 * Makes text fit to stand in HTML and builds the opening tags of a page. Both escaping functions
 * share one template, so the same replacements serve `wxString` and 8-bit text.
 */
#include "caos/HtmlText.h"

namespace {

template <typename Text>
Text Escape(const Text& text, bool escapesQuotes) {
    Text result;
    result.reserve(text.length() + text.length() / 8);
    for (const auto character : text) {
        // Reads the source and writes to a separate result, so the "&" of an added entity is not
        // escaped again: "<&" becomes "&lt;&amp;".
        if (character == '&') {
            result += "&amp;";
        } else if (character == '<') {
            result += "&lt;";
        } else if (character == '>') {
            result += "&gt;";
        } else if (character == '"' && escapesQuotes) {
            result += "&quot;";
        } else {
            result += character;
        }
    }
    return result;
}

} // namespace

wxString EscapeHtml(const wxString& text) {
    return Escape(text, false);
}

std::string EscapeHtmlQuoted(const std::string& text) {
    return Escape(text, true);
}

std::string HtmlPageStart(const HtmlPageColours& colours) {
    const auto attribute = [](const char* name, const std::string& colour) {
        // An empty colour leaves out the whole attribute.
        return colour.empty() ? "" : std::string(" ") + name + "=\"" + colour + "\"";
    };
    return "<html><body" + attribute("bgcolor", colours.background) + attribute("text", colours.text) +
           attribute("link", colours.link) + ">";
}
