/*
 * Colours a stretch of a control's text. Style fetches the raw bytes, lets StyleSlashLine or
 * ScanCode work out a style for each, and hands these to WriteStyles; what is left over becomes
 * plain text. firstCodeLine is remembered between passes, so that HasCodeBefore need not search
 * from the top each time.
 */
#include "caos/CAOSLexer.h"

#include <algorithm>

#include <wx/stc/stc.h>

#include "caos/CAOSLexerScan.h"
#include "caos/CAOSSyntax.h"

namespace {

std::string GetBytes(wxStyledTextCtrl& control, int from, int to) {
    const wxCharBuffer bytes = control.GetTextRangeRaw(from, to);
    return std::string(bytes.data(), bytes.length());
}

// Writes each unbroken stretch of styles at once: the control is slow to take many small ones.
void WriteStyles(wxStyledTextCtrl& control, int position, std::string styles) {
    // With position 10 and the styles A, A, keepStyle, B, this writes two bytes at 10 and one at
    // 13. The calls to min turn a failed search into the end of the string.
    for (std::size_t from = 0; from < styles.size();) {
        const std::size_t to = std::min(styles.find(keepStyle, from), styles.size());
        control.StartStyling(position + static_cast<int>(from));
        control.SetStyleBytes(static_cast<int>(to - from), styles.data() + from);
        from = std::min(styles.find_first_not_of(keepStyle, to), styles.size());
    }
}

void StyleRestAsPlainText(wxStyledTextCtrl& control, int endPosition) {
    // Without a loaded dictionary this covers the whole range.
    const int styled = control.GetEndStyled();
    if (styled >= endPosition) return;
    control.StartStyling(styled);
    control.SetStyling(endPosition - styled, static_cast<int>(CAOSStyle::Default));
}

bool HoldsCode(const std::string& line) {
    const std::size_t first = line.find_first_not_of(" \t");
    return first != line.npos && line[first] != '*';
}

} // namespace

void CAOSLexer::Style(wxStyledTextCtrl* control, int endPosition) {
    if (syntax && syntax->loaded) {
        const int line = control->LineFromPosition(control->GetEndStyled());
        const int start = control->PositionFromLine(line);
        const std::string whole =
            commandLineMode ? GetBytes(*control, 0, control->GetLength()) : std::string();
        const std::size_t first = whole.find_first_not_of(" \t\r\n");
        if (first != whole.npos && whole[first] == '/') {
            // StyleSlashLine has seen the text from its beginning, so its styles are cut down to
            // the part from start on.
            WriteStyles(*control, start, StyleSlashLine(*this, whole).substr(start, endPosition - start));
        } else {
            const std::string text = GetBytes(*control, start, endPosition);
            WriteStyles(*control, start, ScanCode(*this, text, HasCodeBefore(*control, line)));
        }
    }
    StyleRestAsPlainText(*control, endPosition);
}

bool CAOSLexer::HasCodeBefore(wxStyledTextCtrl& control, int line) {
    // A pass at or above the remembered line searches again, since an edit there may have moved
    // the first code. If no line holds code, firstCodeLine becomes the line count and the result
    // is false.
    if (firstCodeLine < 0 || line <= firstCodeLine) {
        const int count = control.GetLineCount();
        const auto holdsCode = [&](int number) {
            return HoldsCode(
                GetBytes(control, control.PositionFromLine(number), control.GetLineEndPosition(number)));
        };
        firstCodeLine = 0;
        while (firstCodeLine < count && !holdsCode(firstCodeLine))
            ++firstCodeLine;
    }
    return line >= firstCodeLine;
}
