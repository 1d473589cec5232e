#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

// Whether a statement with this first word, in lower case, is the header of a script. A script never stands
// inside another: no block stays open before a header.
bool IsScriptHeader(std::string_view word);

// Whether a word behind "gsub", "goto" or "subr" is their label, and not the next statement. Labels may be
// called like commands, but "endm" always ends a script, and in a line of its own a header begins one.
bool IsLabel(std::string_view word, bool beginsLine);

// Reads a CAOS text token by token and knows which of them may begin a statement. Literals, comments, labels
// ("gsub loop") and words behind a prefix ("dde: scrp", "hist next") never do. It needs no dictionary, and so
// cannot tell an argument from a command; the words around scripts and blocks are no arguments.
class StatementHeads {
public:
    explicit StatementHeads(std::string_view text) : text(text) {}

    // Goes on to the next token; false at the end of the text.
    bool Next();
    // Goes on behind a later place.
    void MoveTo(std::size_t position) { end = position; }

    // The token in lower case, or nothing when no statement begins with it.
    const std::string& Word() const { return word; }
    bool IsComment() const { return text[start] == '*'; }
    std::size_t Start() const { return start; }
    std::size_t End() const { return end; } // of a comment: behind its line break

private:
    enum class Demand { Nothing, Name, Label };

    const std::string_view text;
    std::size_t start = 0;
    std::size_t end = 0;
    std::string word;
    Demand demand = Demand::Nothing; // of the last word, for the next one
};

// Whether a game that runs this text gets or loses event scripts by it.
bool ChangesScripts(std::string_view text);

// A line that holds code. Each is read by itself: a string that is not closed yet must not hide the scripts
// below it.
struct CodeLine {
    std::string_view text;
    int number = 0;   // from 0
    std::string head; // its first word as StatementHeads gives it
    std::size_t headEnd = 0;
};

std::vector<CodeLine> ReadCodeLines(std::string_view text);
