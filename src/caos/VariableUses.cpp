/*
 * Collects the variables that the text of a script file uses, line by line, and keeps the first
 * use of each under a key. CollectIndexedVariableUses takes the words that CodeWords leaves after
 * skipping strings, comments, brackets and braces, and sorts them into object variables and those
 * of a script. CollectVariableUses walks the lines itself, because it must see the quoted name
 * behind a word and the command in front of it. Line numbers start at 0.
 */
#include "caos/VariableUses.h"

#include <algorithm>
#include <map>

#include "app/AsciiText.h"
#include "caos/TokenEnds.h"
#include "caos/VariableDescriptions.h"

namespace {

// Cuts the run of word bytes from the front of the line. The result is empty, and nothing is cut,
// when the line begins with another byte, so callers test the first byte before they loop on it.
std::string_view TakeCodeWord(std::string_view& line) {
    const auto end = std::ranges::find_if_not(line, IsAsciiWordByte);
    const std::string_view word = line.substr(0, end - line.begin());
    line.remove_prefix(word.size());
    return word;
}

// The words of a line that are code: outside of strings, comments, brackets and braces.
std::vector<std::string_view> CodeWords(std::string_view line) {
    // The order of the tests matters. Strings come first, so a brace between quotes doesn't count;
    // open braces come before the rest, so a * inside of them begins no comment. Braces nest, but
    // their depth starts at 0 again on the next line.
    std::vector<std::string_view> words;
    int openBraces = 0;
    std::string_view string;
    while (!line.empty()) {
        const char c = line.front();
        if (c == '"') {
            // A string without its closing quote takes the rest of the line with it.
            if (!TakeQuotedName(line, string)) break;
        } else if (openBraces > 0 || c == '{') {
            openBraces += c == '{' ? 1 : c == '}' ? -1 : 0;
            line.remove_prefix(1);
        } else if (c == '*') {
            break;
        } else if (c == '[') {
            line.remove_prefix(ByteStringEnd(line, 0));
        } else if (c == '\'') {
            line.remove_prefix(CharacterEnd(line, 0));
        } else if (IsAsciiWordByte(c)) {
            words.push_back(TakeCodeWord(line));
        } else {
            line.remove_prefix(1);
        }
    }
    return words;
}

} // namespace

std::vector<VariableUse> CollectIndexedVariableUses(const std::string& text,
                                                    const std::vector<ScriptRange>& ranges) {
    std::map<std::pair<int, std::string>, VariableUse> objectUses, scriptUses;
    int lineNumber = 0;
    for (const std::string_view line : SplitLines(text)) {
        for (const std::string_view word : CodeWords(line)) {
            if (!IsCaosVariableName(word)) continue;
            const bool isObject = IsUsableVariableAlias(word);
            const VariableUse use = {ToLowerCopy(word), isObject,
                                     isObject ? -1 : ScriptAt(ranges, lineNumber), lineNumber};
            (isObject ? objectUses : scriptUses).try_emplace({use.scriptIndex, use.variable}, use);
        }
        ++lineNumber;
    }
    std::vector<VariableUse> uses;
    for (const auto* part : {&objectUses, &scriptUses})
        for (const auto& [key, use] : *part)
            uses.push_back(use);
    return uses;
}

std::vector<NamedVariableUse> CollectVariableUses(const std::string& text,
                                                  const std::set<std::string>& namedWords,
                                                  const std::set<std::string>& variableCommands) {
    std::map<std::string, NamedVariableUse> firstUses;
    // Declared outside of the loop, so a command at the end of one line still counts for a
    // variable at the start of the next. Strings and signs between two words leave it as it is.
    std::string previous;
    int lineNumber = 0;
    for (std::string_view line : SplitLines(text)) {
        while (!line.empty() && line.front() != '*') {
            std::string_view name;
            if (line.front() == '"') {
                if (!TakeQuotedName(line, name)) break;
                continue;
            }
            if (!IsAsciiWordByte(line.front())) {
                line.remove_prefix(1);
                continue;
            }
            std::string word = ToLowerCopy(TakeCodeWord(line));
            // The min turns npos into the line's size when only blanks follow, since substr throws
            // for a position beyond the end.
            std::string_view rest = line.substr(std::min(line.find_first_not_of(" \t"), line.size()));
            // In setv game "eggs" 1, with setv among the commands, the word is game, previous is
            // setv and the name is eggs. TakeQuotedName cuts from the copy, so the line moves on
            // only after a match.
            if (namedWords.contains(word) && variableCommands.contains(previous) &&
                TakeQuotedName(rest, name)) {
                const std::string key = NamedVariableKey(word, name);
                firstUses.try_emplace(key, NamedVariableUse{word, std::string(name), key, lineNumber});
                line = rest;
            }
            previous = std::move(word);
        }
        ++lineNumber;
    }
    std::vector<NamedVariableUse> uses;
    for (const auto& [key, use] : firstUses)
        uses.push_back(use);
    return uses;
}
