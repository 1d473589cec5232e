#pragma once

#include <functional>
#include <string>

// Answers for a lower-case name whether it may become a link.
using CommandLinkTest = std::function<bool(const std::string&)>;

// The word for an argument letter, such as "integer" for 'i'.
std::string ParamTypeName(char letter);

// A syntax line with the kind and every parameter's type; the parameter at `highlight` (-1 for none) gets the
// colour.
std::string SyntaxToHtml(const std::string& syntax, const std::string& name, const std::string& kindName,
                         const std::string& argumentTypes, int highlight, const std::string& colour);

// What the address of a link to a command begins with in the program's own pages.
inline constexpr char commandLinkStart[] = "cmd:";

// Turns "@#name@" into a link to the command where the test allows it, and every other marker into the bare
// name.
std::string ExpandCommandLinks(const std::string& text, const CommandLinkTest& isKnown,
                               const std::string& linkStart = commandLinkStart);

// A reference entry's description, with or without markup, as HTML with its command links. One with more
// markup than a view can bear becomes text.
std::string EntryDescriptionToHtml(const std::string& description, const CommandLinkTest& isKnown);
// The same for a description that is all text: tags are shown as they stand.
std::string PlainDescriptionToHtml(const std::string& description, const CommandLinkTest& isKnown,
                                   const std::string& linkStart = commandLinkStart);
