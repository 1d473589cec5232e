#include "app/FileState.h"

#include <filesystem>
#include <map>

#include "app/Sha256.h"

namespace {

struct LastLook {
    std::uint64_t size = 0;
    std::filesystem::file_time_type time;
    std::int64_t digest = 0;
};

} // namespace

FileState ReadFileState(const wxString& path) {
    static std::map<wxString, LastLook> lastLooks;
    const std::filesystem::path file(static_cast<const char*>(path.fn_str()));
    std::error_code failure;
    const std::uint64_t size = std::filesystem::file_size(file, failure);
    if (failure) return {};
    const auto time = std::filesystem::last_write_time(file, failure);
    if (failure) return {};

    const auto last = lastLooks.find(path);
    if (last != lastLooks.end() && last->second.size == size && last->second.time == time)
        return {true, size, last->second.digest};
    const std::string digest = FileSha256(path);
    if (digest.empty()) return {true, size}; // it may be readable the next time
    const auto start = static_cast<std::int64_t>(std::stoull(digest.substr(0, 16), nullptr, 16));
    // Else somebody is writing it, or only sets its time: the next look reads it again.
    if (std::filesystem::last_write_time(file, failure) == time) lastLooks[path] = {size, time, start};
    return {true, size, start};
}
