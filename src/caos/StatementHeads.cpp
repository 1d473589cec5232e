/*
 * Walks a text token by token and leaves `word` empty wherever a token cannot begin a statement.
 * What one word demands of the next is carried in `demand` from call to call, so the tokens have
 * to be read in order. ReadCodeLines starts a new reader for each line, which keeps demands and
 * open literals from crossing a line break.
 */
#include "caos/StatementHeads.h"

#include <algorithm>
#include <utility>

#include "app/AsciiText.h"
#include "caos/TokenEnds.h"

namespace {

bool IsOneOf(std::string_view word, std::initializer_list<std::string_view> words) {
    return std::ranges::find(words, word) != words.end();
}

bool BeginsLine(std::string_view text, std::size_t token) {
    while (token > 0 && IsCaosSeparator(text[token - 1]) && !IsLineBreak(text[token - 1]))
        --token;
    return token == 0 || IsLineBreak(text[token - 1]);
}

} // namespace

bool IsScriptHeader(std::string_view word) {
    return IsOneOf(word, {"scrp", "iscr", "rscr"});
}

bool IsLabel(std::string_view word, bool beginsLine) {
    return word != "endm" && !(beginsLine && IsScriptHeader(word));
}

bool StatementHeads::Next() {
    word.clear();
    std::string_view token;
    do {
        token = NextToken(text, end);
        if (token.empty()) return false;
    } while (IsAsciiBlank(token[0])); // a page break
    start = end - token.size();
    if (IsComment()) {
        // The token stops before its line break, which is stepped over here. `demand` stays as it
        // is, so a label may follow in the line below.
        if (end < text.size()) end = NextLine(text, end);
        return true;
    }

    // Taking the demand out before the checks limits it to one token, even when that token is a
    // literal.
    const Demand demanded = std::exchange(demand, Demand::Nothing);
    if (!IsAsciiLetter(token[0]) || demanded == Demand::Name) return true;
    word = ToLowerCopy(token);
    // A cleared label demands nothing itself: in "gsub goto" the second word is a label, and the
    // word behind it may begin a statement.
    if (demanded == Demand::Label && IsLabel(word, BeginsLine(text, start))) word.clear();
    if (word.ends_with(':') || IsOneOf(word, {"hist", "pray"})) demand = Demand::Name;
    if (IsOneOf(word, {"subr", "gsub", "goto"})) demand = Demand::Label;
    return true;
}

bool ChangesScripts(std::string_view text) {
    for (StatementHeads tokens(text); tokens.Next();)
        if (IsOneOf(tokens.Word(), {"scrp", "scrx"})) return true;
    return false;
}

std::vector<CodeLine> ReadCodeLines(std::string_view text) {
    std::vector<CodeLine> codeLines;
    int number = 0;
    for (const std::string_view line : SplitLines(text)) {
        StatementHeads tokens(line);
        if (tokens.Next() && !tokens.IsComment())
            codeLines.push_back({line, number, tokens.Word(), tokens.End()});
        ++number;
    }
    return codeLines;
}
