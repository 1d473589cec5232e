#include "app/SameFile.h"

#include <filesystem>

#include <wx/string.h>

bool IsSameFile(const wxString& path, const wxString& other) {
    std::error_code missing;
    return path == other || std::filesystem::equivalent(path.fn_str().data(), other.fn_str().data(), missing);
}
