#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "caos/CAOSDiagnostic.h"

// An agent's name command, such as "DS-Name".
struct NameDirective {
    std::string key; // as written
    int line = 0;
};

// Reads the "*#" lines above the first line of code: tags (name = value) and commands (key and arguments).
// The checks derived from it hold the rules of their kind.
class DirectiveReader {
protected:
    // A stretch of a line, with its place.
    struct Piece {
        std::string text;
        int line = 0;
        int column = 0;
    };

    // The kind, such as "CAOS2PRAY", begins some messages.
    explicit DirectiveReader(std::string kind);
    ~DirectiveReader() = default;

    // Empties the findings and reads the directives; false when the text has none.
    bool Read(std::string_view text);

    virtual void CheckTagName(const Piece&) {}
    virtual void CheckTagValue(const Piece& name, const Piece& value) = 0; // the value is not empty
    virtual void CheckCommand(const Piece& key, bool hasArguments) = 0;

    void AddDiagnostic(const Piece& marked, const std::string& message);
    void AddAtFirstDirective(const std::string& message);
    void AddDuplicateNames();

    std::vector<CAOSDiagnostic> diagnostics;
    std::vector<NameDirective> nameDirectives;

private:
    void ReadDirective(std::string_view line, std::size_t star);
    void CheckArguments(std::string_view line, std::size_t position);
    Piece PieceOf(std::string_view line, std::size_t start, std::size_t end) const;

    std::string kind;
    int lineNumber = 0;
    Piece firstDirective; // its "*#"
};

// A comment that begins with "*#"; "*##" begins a frame of hash signs around a plain comment.
bool BeginsDirective(std::string_view comment);

// The places of a directive's parts in its line: "*# name = value" or "*# key argument argument".
struct DirectiveParts {
    std::size_t nameStart; // or of the key; the line's end in an empty directive
    std::size_t nameEnd;
    std::size_t equals;     // npos in a command
    std::size_t valueStart; // or of the arguments; the line's end without
};
DirectiveParts SplitDirective(std::string_view line, std::size_t star);

// An optional minus sign, digits, and nothing but blanks behind them.
bool IsDirectiveInteger(std::string_view value);

// For a text that begins with a double quote: whether a later one closes it. A backslash takes the next byte.
bool IsClosedString(std::string_view value);
