/*
 * Asks the file system whether paths lead to one file, and which path is the real one behind
 * links.
 */
#include "app/SameFile.h"

#include <filesystem>

#include <wx/string.h>

bool IsSameFile(const wxString& path, const wxString& other) {
    std::error_code missing;
    // Equal paths match even when no file is there; otherwise a failed lookup counts as different.
    return path == other || std::filesystem::equivalent(path.fn_str().data(), other.fn_str().data(), missing);
}

wxString FindRealPath(const wxString& path) {
    namespace fs = std::filesystem;
    std::error_code failure;
    const fs::path file(path.fn_str().data()); // old names are no UTF-8
    // Parts that do not exist yet are kept as written behind the resolved folders.
    const fs::path real = fs::weakly_canonical(fs::absolute(file, failure), failure);
    return failure ? path : wxString(real.c_str(), *wxConvFileName);
}
