#pragma once

#include <string>

#include <wx/string.h>

// A stored text of a game as a text field can show it: without NUL bytes, at which fields cut a text off, and
// with line breaks of one kind. What the user has not touched is never written back.
wxString TextForField(const std::string& text);
