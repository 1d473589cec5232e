#pragma once

#include <cstddef>
#include <string>

#include <wx/string.h>

// The digest as 64 lower-case hexadecimal characters.
std::string Sha256Hex(const void* data, std::size_t length);

// Empty when the file cannot be read.
std::string FileSha256(const wxString& path);
