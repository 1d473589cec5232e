#pragma once

#include <string>

#include <wx/string.h>

// CAOS text travels to files and engines as 8-bit Windows-1252.
wxString DecodeCreaturesText(const std::string& bytes);

// False when a character has no place in Windows-1252; `unsupported` then lists each such character once.
bool EncodeCreaturesText(const wxString& text, std::string& bytes, wxString* unsupported = nullptr);

wxString FormatUnsupportedCharsMessage(const wxString& unsupported);

bool ReadTextFile(const wxString& path, wxString& text, wxString& error);
bool WriteCreaturesTextFile(const wxString& path, const wxString& text, wxString& error);
