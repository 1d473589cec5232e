#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include <wx/string.h>

// Reads a whole file. On failure `error` says why.
bool ReadFileBytes(const wxString& path, std::vector<std::uint8_t>& bytes, wxString& error);

// Whether a file may be replaced or removed. A folder that may be written in would allow it for protected
// files, folders and devices, too.
bool MayReplace(const wxString& path);

// What nobody misses after a power failure need not wait for the disk.
enum class FileFlush { ToDisk, Later };

// Replaces a file so that a crash or a full disk leaves the old content or the new one. Follows links.
// Refuses what ReadFileBytes could not read. Both log the system's own reason for a failure; who must stay
// silent puts a wxLogNull around the call.
bool AtomicWriteFile(const wxString& path, const std::vector<std::uint8_t>& bytes, wxString& error,
                     FileFlush flush = FileFlush::ToDisk);
bool AtomicWriteFile(const wxString& path, std::string_view bytes, wxString& error,
                     FileFlush flush = FileFlush::ToDisk);

// "1 byte", "1.5 KB" and so on, with 1024 bytes to the kilobyte.
wxString FormatByteSize(std::uint64_t size);
