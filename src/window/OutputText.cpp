/*
 * Prepares text and fonts for output controls and trims or measures what such a control holds.
 */
#include "window/OutputText.h"

#include <algorithm>

#include <wx/textctrl.h>

#include "app/Preferences.h"
#include "caos/CodeTheme.h"

namespace {

constexpr std::size_t longestText = 1'000'000;
constexpr int smallestFont = 2;

wxString WithoutExcess(const wxString& text) {
    if (text.length() <= longestText) return text;
    return text.Left(longestText) + "\n(The rest of this message is left out.)";
}

} // namespace

wxString ToOutputText(const wxString& text) {
    // Cut first, so that the replacements never run over an enormous text.
    wxString plain = WithoutExcess(text);
    // Pairs go before single returns, or each "\r\n" would become two line breaks.
    plain.Replace("\r\n", "\n");
    plain.Replace("\r", "\n");
    plain.Replace(wxUniChar(0x2029), "\n");
    plain.Replace(wxString(wxUniChar(0)), "");
    return plain;
}

int HeightBelowView(const wxTextCtrl& control) {
    const int seen = control.GetScrollPos(wxVERTICAL) + control.GetScrollThumb(wxVERTICAL);
    return std::max(0, control.GetScrollRange(wxVERTICAL) - seen);
}

void RemoveOutput(wxTextCtrl& control, long end) {
    // Made editable just for the removal, and read-only again afterwards.
    control.SetEditable(true);
    control.Remove(0, end);
    control.SetEditable(false);
}

wxFont OutputFont(const wxString& face, int size, int zoom) {
    // One point smaller than the given size. The limit applies again after zooming: size 10 with a
    // zoom of -20 gives 2.
    const int base = std::max(smallestFont, size - 1);
    return CodeFont(face, std::max(smallestFont, base + zoom));
}

wxFont OutputFont(int zoom) {
    const Preferences& preferences = CurrentPreferences();
    return OutputFont(preferences.fontName, preferences.fontSize, zoom);
}
