/*
 * Turns styled text from the code view into HTML. ExportCodeAsHtml reads pairs of text and style
 * bytes and gathers bytes of one style into runs, which SpanWriter escapes and wraps in coloured
 * spans. The default style needs no span, as the surrounding "pre" tag carries its font and
 * colours. Finish has to follow the last run, since blanks may still be held back.
 */
#include "caos/CodeHtmlExport.h"

#include <algorithm>
#include <string>

#include <wx/stc/stc.h>

#include "app/ThemeColors.h"
#include "caos/HtmlText.h"

namespace {

constexpr int defaultStyle = 0;

// Three tenths of the way from the background to the text.
wxColour BorderColour(const wxColour& background, const wxColour& foreground) {
    const auto mix = [](int from, int to) {
        // The added half makes the cast round to the nearest value: from 200 to 100 gives 170.5,
        // which is cut to 170.
        return static_cast<unsigned char>(from + 0.3 * (to - from) + 0.5);
    };
    return wxColour(mix(background.Red(), foreground.Red()), mix(background.Green(), foreground.Green()),
                    mix(background.Blue(), foreground.Blue()));
}

wxString OpeningTag(wxStyledTextCtrl& control) {
    const wxColour foreground = control.StyleGetForeground(defaultStyle);
    const wxColour background = control.StyleGetBackground(defaultStyle);
    const wxString face = control.StyleGetFaceName(defaultStyle).BeforeFirst(','); // without its fallback
    const int size = control.StyleGetSize(defaultStyle);

    wxString tag = "<pre style=\"display:inline-block;box-sizing:border-box;max-width:100%;margin:0;";
    tag << "background:" << HtmlColour(background) << ";color:" << HtmlColour(foreground) << ";";
    tag << (face.empty() ? wxString("font-family:monospace;") : "font-family:'" + face + "',monospace;");
    if (size > 0) tag << "font-size:" << size << "pt;";
    tag << "padding:12px 14px;border:1px solid " << HtmlColour(BorderColour(background, foreground)) << ";";
    tag << "border-radius:6px;line-height:1.4;overflow-x:auto;\">";
    return tag;
}

// Writes runs of text with one style each, and merges what looks alike.
class SpanWriter {
public:
    // Keeps references to both arguments, which must outlive the writer.
    SpanWriter(wxStyledTextCtrl& control, wxString& result) : control(control), result(result) {}

    void WriteRun(const std::string& run, int style) {
        if (run.empty()) return;
        const wxString opening = SpanTag(style);
        // Blanks that look like default text are held back until the next run shows where they
        // belong. When "doif" and "setv" look alike, "doif setv" becomes one span with the space
        // inside.
        if (opening.empty() && run.find_first_not_of(" \t\n") == run.npos) {
            // It may turn out to stand inside a span.
            blanks += run;
            return;
        }
        // The order counts: a span that ends here is closed before the blanks are written, and the
        // new one opens after them. An unchanged look keeps the span open, and the blanks go into
        // it.
        if (opening != openSpan) CloseSpan();
        WriteText(blanks);
        blanks.clear();
        if (opening != openSpan) result << opening;
        openSpan = opening;
        WriteText(run);
    }

    void Finish() {
        // Closing first leaves the last blanks outside the span.
        CloseSpan();
        WriteText(blanks);
    }

private:
    // Empty for text that looks like the default style.
    wxString SpanTag(int style) const {
        if (style == defaultStyle) return {};
        const wxColour colour = control.StyleGetForeground(style);
        const bool isBold = control.StyleGetBold(style);
        // Bold text gets a span even in the default colour.
        if (!isBold && colour == control.StyleGetForeground(defaultStyle)) return {};
        return "<span style=\"color:" + HtmlColour(colour) + (isBold ? ";font-weight:bold;\">" : ";\">");
    }

    void CloseSpan() {
        if (!openSpan.empty()) result << "</span>";
        openSpan.clear();
    }

    // The run must hold whole UTF-8 characters, or the conversion fails; ExportCodeAsHtml splits
    // only between characters for this reason.
    void WriteText(const std::string& text) { result << EscapeHtml(wxString::FromUTF8(text)); }

    wxStyledTextCtrl& control;
    wxString& result;
    std::string blanks; // not written yet
    wxString openSpan;  // its tag
};

} // namespace

wxString ExportCodeAsHtml(wxStyledTextCtrl* control, int start, int end) {
    if (!control || start >= end) return {};
    // Each position yields two bytes, first the text and then its style, hence the halved length
    // and the indices 2 * i and 2 * i + 1.
    const wxMemoryBuffer styledText = control->GetStyledText(start, end);
    const auto* bytes = static_cast<const char*>(styledText.GetData());
    // Never reads more than the control delivered, even if end lies behind the text.
    const std::size_t count = std::min<std::size_t>(end - start, styledText.GetDataLen() / 2);
    if (count == 0) return {};

    wxString result;
    result.reserve(count * 2 + 256);
    result << OpeningTag(*control);
    SpanWriter writer(*control, result);
    std::string run;
    unsigned char runStyle = defaultStyle;
    for (std::size_t i = 0; i < count; ++i) {
        const auto style = static_cast<unsigned char>(bytes[2 * i + 1]);
        // Continuation bytes of UTF-8 run from 0x80 to 0xBF: for 0xC3 0xA9, the second byte masked
        // with 0xC0 gives 0x80, so it stays in the run of the first.
        const bool continuesCharacter = (bytes[2 * i] & 0xC0) == 0x80;
        if (style != runStyle && !continuesCharacter) {
            writer.WriteRun(run, runStyle);
            run.clear();
            runStyle = style;
        }
        // Carriage returns are dropped, so "\r\n" becomes a plain line feed.
        if (bytes[2 * i] != '\r') run += bytes[2 * i];
    }
    // The loop writes a run only when the style changes, so the last one is still waiting.
    writer.WriteRun(run, runStyle);
    writer.Finish();
    return result << "</pre>";
}

wxString WrapHtmlDocument(const wxString& fragment, const wxString& title) {
    // The title is escaped here, but the fragment goes in as it is and must already be HTML.
    return "<!DOCTYPE html>\n<html>\n<head>\n<meta charset=\"UTF-8\">\n<title>" + EscapeHtml(title) +
           "</title>\n</head>\n<body>\n" + fragment + "\n</body>\n</html>\n";
}
