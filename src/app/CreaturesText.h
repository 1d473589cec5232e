#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <wx/string.h>

// CAOS text travels to files and engines as 8-bit Windows-1252. Every byte has a character.
wxString DecodeCreaturesText(const std::string& bytes);

// False when a character has no place in Windows-1252: `bytes` then stays as it was, and `unsupported` lists
// each such character once.
bool EncodeCreaturesText(const wxString& text, std::string& bytes, wxString* unsupported = nullptr);

// The text with a question mark for each of them.
wxString ReplaceUnsupportedChars(const wxString& text);

// What to tell the user about them.
wxString FormatUnsupportedCharsMessage(const wxString& unsupported);
// What to add when they stand in a text of several lines, where one can look like a blank. Empty when there
// are none.
wxString TellUnsupportedLine(const wxString& text);

// The text of a file by its byte-order mark: UTF-8 or UTF-16; without one Windows-1252.
wxString DecodeTextFileBytes(const std::vector<std::uint8_t>& bytes);
// The same, but a text without a mark that is valid UTF-8 counts as such.
wxString DecodeGameText(const std::string& bytes);

// Gives every line break of any kind the form "\r\n", as the games' own files have it.
wxString ToCrLfLineEndings(const wxString& text);

// On failure `error` tells the path and, where the user can't see it there, the reason.
bool ReadTextFile(const wxString& path, wxString& text, wxString& error);
// Writes nothing when a character has no place in Windows-1252; `error` names the first line that has one.
bool WriteCreaturesTextFile(const wxString& path, const wxString& text, wxString& error);
