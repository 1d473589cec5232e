#pragma once

#include <cstdint>

#include <wx/string.h>

// Tells whether somebody has written a file since, without reading it. Equal for all files that are missing.
struct FileState {
    bool exists = false;
    std::uint64_t size = 0;
    std::int64_t modified = 0; // for comparison only

    bool operator==(const FileState&) const = default;
};

FileState ReadFileState(const wxString& path);

// What stands in a file in place of the text that a document has from it.
enum class TextOnDisk { Same, Other, Gone };
