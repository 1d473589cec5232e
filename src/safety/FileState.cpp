/*
 * Asks the file system for size and modification time without opening the file; when either query
 * fails, the result equals that of a missing file.
 */
#include "safety/FileState.h"

#include <filesystem>

FileState ReadFileState(const wxString& path) {
    const std::filesystem::path file(static_cast<const char*>(path.fn_str()));
    std::error_code failure;
    FileState state;
    state.size = std::filesystem::file_size(file, failure);
    if (failure) return {};
    state.modified = std::filesystem::last_write_time(file, failure).time_since_epoch().count();
    if (failure) return {};
    state.exists = true;
    return state;
}
