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

// The characters in quotes with their code points, separated by commas.
wxString ListUnsupportedChars(const wxString& unsupported);
wxString FormatUnsupportedCharsMessage(const wxString& unsupported);

// Code points of a text; a surrogate pair counts as the one character it stands for.
std::vector<std::uint32_t> SplitCodePoints(const wxString& text);

// The text of a file by its byte-order mark: UTF-8 or UTF-16; without one Windows-1252.
wxString DecodeTextFileBytes(const std::vector<std::uint8_t>& bytes);
wxString DecodeUtf16Bytes(const std::uint8_t* data, std::size_t length, bool bigEndian);

bool ReadTextFile(const wxString& path, wxString& text, wxString& error);
// Writes nothing when a character has no place in Windows-1252; `error` names the first line that has one.
bool WriteCreaturesTextFile(const wxString& path, const wxString& text, wxString& error);
