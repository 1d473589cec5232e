#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "GameVersion.h"

class CAOSSyntax;
class wxStyledTextCtrl;

// What stands at a position of a code view, told by the lexer's styles. Names of commands are in lower case,
// their words joined by one blank.

// Whether the position lies in one of the "*#" lines above the code.
bool IsInDirective(wxStyledTextCtrl& control, int position);

// The whole name that the word at the position belongs to, such as "new: simp"; empty outside of names.
std::string GetNameAt(wxStyledTextCtrl& control, int position, const CAOSSyntax& syntax);

// The number at the position as it is written; empty when there is none.
std::string GetNumberAt(wxStyledTextCtrl& control, int position);

// One argument of a command or a function.
struct ArgumentPlace {
    std::string command; // empty when there is none
    int argument = 0;    // from 0
    int nameEnd = 0;     // the position behind the command's name
};

struct ArgumentOwner {
    ArgumentPlace statement;
    // The function whose argument the number is; without one the value before the number, which it is
    // compared with or assigned to.
    ArgumentPlace function;
};

// What the number at the position is an argument of.
ArgumentOwner FindArgumentOwner(wxStyledTextCtrl& control, int position, const CAOSSyntax& syntax);

// A number that has a meaning in one of the game's value tables.
struct DecodableNumber {
    int value = 0;
    std::string command;
    int argument = 0;
};
std::optional<DecodableNumber> FindDecodableNumber(wxStyledTextCtrl& control, int position,
                                                   const CAOSSyntax& syntax, GameVersion version);

struct Classifier {
    int family;
    int genus;
    int species;
};

// The classifier that follows a command such as "new: simp", from any of the command's words and from each of
// the three numbers.
std::optional<Classifier> FindClassifierAt(wxStyledTextCtrl& control, int position, const CAOSSyntax& syntax);

// Reads a run of digits behind blanks and commas and moves the position behind it; -1 when there is none.
int ParseNextNumber(std::string_view text, std::size_t& position);
