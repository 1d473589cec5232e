/*
 * Rewrites the white space at the start of lines to one style without moving the text to another
 * column. FindIndentationChanges lists the replacements with their offsets in the unchanged text,
 * in ascending order, and ConvertAllIndentation builds the new text from them in one pass.
 */
#include "editor/Indentation.h"

#include <algorithm>
#include <utility>

#include "app/Preferences.h"
#include "caos/LiteralLines.h"
#include "caos/TokenEnds.h"

std::string ConvertIndentation(std::string_view whiteSpace, const IndentationStyle& style) {
    // A width of 0 would divide by zero below.
    const int tabWidth = std::max(1, style.tabWidth);
    int column = 0;
    // A tab reaches to the next stop. With a width of 4, a space and a tab make column 4, which is
    // one tab or four spaces; a tab and two spaces make column 6, which is one tab and two spaces,
    // or six spaces.
    for (const char blank : whiteSpace)
        column += blank == '\t' ? tabWidth - column % tabWidth : 1;
    const int tabs = style.useTabs ? column / tabWidth : 0;
    return std::string(static_cast<std::size_t>(tabs), '\t') +
           std::string(static_cast<std::size_t>(column - tabs * tabWidth), ' ');
}

std::vector<IndentationChange> FindIndentationChanges(std::string_view text, const IndentationStyle& style) {
    std::vector<IndentationChange> changes;
    if (HasOpenLiteral(text)) return changes; // no line surely is code
    std::size_t start = 0;
    for (const bool isInLiteral : FindLinesInLiterals(text)) {
        const std::size_t end = CommentEnd(text, start);
        const std::string_view line = text.substr(start, end - start);
        const std::string_view old = line.substr(0, line.find_first_not_of(" \t"));
        std::string converted = ConvertIndentation(old, style);
        // In a blank line the white space is the whole line, so the sizes are equal and it is left
        // out. Lines within literals are skipped because their leading blanks are part of the
        // value.
        if (!isInLiteral && old.size() < line.size() && converted != old)
            changes.push_back({start, old.size(), std::move(converted)});
        if (end < text.size()) start = NextLine(text, end);
    }
    return changes;
}

std::string ConvertAllIndentation(std::string_view text, const IndentationStyle& style) {
    std::string converted;
    std::size_t copied = 0;
    // The text between two changes is copied as it is, and `copied` marks how far the old text has
    // been used up. This needs changes that are sorted and do not overlap.
    for (const IndentationChange& change : FindIndentationChanges(text, style)) {
        converted.append(text.substr(copied, change.start - copied)).append(change.whiteSpace);
        copied = change.start + change.length;
    }
    return converted.append(text.substr(copied));
}

wxString WithUsualIndentation(const wxString& text) {
    const Preferences& preferences = CurrentPreferences();
    return wxString::FromUTF8(
        ConvertAllIndentation(text.utf8_string(), {preferences.tabWidth, preferences.indentUseTabs}));
}
