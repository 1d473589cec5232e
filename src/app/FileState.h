#pragma once

#include <cstdint>

#include <wx/string.h>

// Tells whether a file has got another content since; its time alone says nothing, for many programs set it
// anew. Equal for all files that are missing.
struct FileState {
    bool exists = false;
    std::uint64_t size = 0;
    std::int64_t digest = 0; // the first 64 bits; 0 when the file cannot be read now

    bool operator==(const FileState&) const = default;
};

// For the user-interface thread only. Reads the content again only when the size or the time is another one.
FileState ReadFileState(const wxString& path);

// What stands in a file in place of the text that a document has from it.
enum class TextOnDisk { Same, Other, Gone };
