/*
 * Weighs a text line by line to judge whether it is code or prose. CountWords holds the words of a
 * line against the dictionary, KindOfHead classifies how the line begins, and CountLines sums both
 * up for IsScript and IsNotes. These two are not opposites: 3 command lines with 2 unknown ones
 * satisfy neither.
 */
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "app/AsciiText.h"
#include "caos/CAOSFormatter.h"
#include "caos/CAOSSyntax.h"
#include "caos/LiteralLines.h"
#include "caos/StatementHeads.h"
#include "caos/TokenEnds.h"

// Tells scripts from notes.

namespace {

struct WordCounts {
    int known = 0;
    int unknown = 0;
    bool hasOrdinaryWord = false; // which no game knows: their words have four letters

    bool IsProse() const { return hasOrdinaryWord && unknown > known; }
    bool IsSentence() const { return IsProse() && unknown >= 3; }
};

WordCounts CountWords(std::string_view line, const CAOSSyntax& syntax) {
    // Bytes with the top bit set belong to UTF-8 characters beyond ASCII, so words in other
    // alphabets count too.
    const auto isLetter = [](char byte) { return IsAsciiLetter(byte) || (byte & 0x80) != 0; };
    WordCounts words;
    std::size_t at = 0;
    for (std::string_view token; !(token = NextToken(line, at)).empty() && token[0] != '*';) {
        const bool isLiteral = token[0] == '"' || token[0] == '\'' || token[0] == '[';
        // Literals, numbers and bare symbols say nothing about the language of a line.
        if (isLiteral || std::ranges::none_of(token, isLetter)) continue;
        const bool isKnown = syntax.GetTokenKind(token) != CAOSSyntaxKind::Unknown;
        ++(isKnown ? words.known : words.unknown);
        words.hasOrdinaryWord |= !isKnown && token.size() != 4;
    }
    return words;
}

// What the line begins with. "New: ball" is no command, though some begin with "new:".
CAOSSyntaxKind KindOfHead(const CodeLine& line, const CAOSSyntax& syntax) {
    const CAOSSyntaxKind kind = syntax.GetTokenKind(line.head);
    if (kind != CAOSSyntaxKind::Prefix) return kind;
    std::size_t at = line.headEnd;
    const std::string name = line.head + ' ' + std::string(NextToken(line.text, at));
    // A name that is still a prefix after two words stays one and later counts as a command.
    // Otherwise the dictionary's answer for both words together decides.
    return syntax.IsMultiWordPrefix(name) ? kind : syntax.GetTokenKind(name);
}

struct LineCounts {
    std::size_t commands = 0; // lines that begin with one
    std::size_t unknown = 0;  // lines that begin with another word than the dictionary's
    std::size_t prose = 0;
    bool hasSentence = false;
};

LineCounts CountLines(std::string_view text, const CAOSSyntax& syntax) {
    const std::vector<bool> inLiteral = FindLinesInLiterals(text);
    LineCounts lines;
    for (const CodeLine& line : ReadCodeLines(text)) {
        // Text inside a literal that spans lines would be mistaken for prose. The line numbers
        // have to index this vector.
        if (inLiteral[static_cast<std::size_t>(line.number)]) continue;
        const WordCounts words = CountWords(line.text, syntax);
        const CAOSSyntaxKind kind = KindOfHead(line, syntax);
        if (words.IsProse())
            ++lines.prose;
        else if (kind == CAOSSyntaxKind::Unknown)
            lines.unknown += !line.head.empty();
        else // values and operators go on with the line above
            lines.commands += kind == CAOSSyntaxKind::Command || kind == CAOSSyntaxKind::Flow ||
                              kind == CAOSSyntaxKind::Prefix;
        lines.hasSentence |= words.IsSentence();
    }
    return lines;
}

} // namespace

bool CAOSFormatter::IsScript(const wxString& text, const CAOSSyntax& syntax) {
    const LineCounts lines = CountLines(WithPlainBlanks(text.utf8_string()), syntax);
    // 10 command lines outweigh 3 others, as 10 > 9, but not 4. An empty text is no script, since
    // 0 > 0 fails.
    return !lines.hasSentence && lines.commands > 3 * (lines.prose + lines.unknown);
}

bool CAOSFormatter::IsNotes(const wxString& text, const CAOSSyntax& syntax) {
    const LineCounts lines = CountLines(WithPlainBlanks(text.utf8_string()), syntax);
    // An empty text counts as notes, because it has no commands.
    return lines.hasSentence || lines.commands == 0 || lines.prose > lines.commands;
}
