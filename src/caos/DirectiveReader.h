#pragma once

#include <string>
#include <vector>

#include "caos/CAOSDiagnostic.h"

// An agent's name command, such as "DS-Name".
struct NameDirective {
    std::string key; // as written
    int line = 0;
};

// Reads the "*#" lines above the first line of code. The checks derived from it hold the rules of their kind.
class DirectiveReader {
protected:
    // name = value
    struct Tag {
        std::string name; // without trailing blanks
        std::string value;
        int line = 0;
        int column = 0;
        int valueColumn = 0;
    };
    // key "argument" argument
    struct Command {
        std::string key; // as written
        std::string lowerKey;
        bool hasArguments = false;
        int line = 0;
        int column = 0;
    };

    // The kind, such as "CAOS2PRAY", begins some messages.
    explicit DirectiveReader(std::string kind);
    ~DirectiveReader() = default;

    // Empties the findings and reads the directives; false when the text has none.
    bool Read(const std::string& text);

    virtual void CheckTagName(const Tag&) {}
    virtual void CheckTag(const Tag& tag) = 0; // only with a value
    virtual void CheckCommand(const Command& command) = 0;

    void AddDiagnostic(int line, int column, int length, const std::string& message);
    void AddAtFirstDirective(const std::string& message);
    void AddDuplicateNames();

    std::vector<CAOSDiagnostic> diagnostics;
    std::vector<NameDirective> nameDirectives;

private:
    void ReadDirective(const std::string& line, std::size_t star);
    void CheckArguments(const std::string& line, std::size_t position);

    std::string kind;
    int lineNumber = 0;
    int firstLine = 0;
    int firstColumn = 0;
};

// An optional minus sign, digits, and nothing but blanks behind them.
bool IsDirectiveInteger(const std::string& value);

// For a text that begins with a double quote: whether a later one closes it. A backslash takes the next byte.
bool IsClosedString(const std::string& value);
