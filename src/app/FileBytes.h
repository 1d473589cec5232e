#pragma once

#include <cstdint>
#include <vector>

#include <wx/string.h>

// Reads a whole file. On failure `error` says why and `bytes` is empty.
bool ReadFileBytes(const wxString& path, std::vector<std::uint8_t>& bytes, wxString& error);

// Writes a temporary sibling and renames it over the target, so that a crash leaves the old file or the new
// one.
bool AtomicWriteFile(const wxString& path, const std::vector<std::uint8_t>& bytes, wxString& error);

// Reads bytes as UTF-8, and as ISO-8859-1 when they are not valid UTF-8.
wxString DecodeUtf8Text(const void* data, std::size_t length);

wxString FormatByteSize(std::uint64_t size);
