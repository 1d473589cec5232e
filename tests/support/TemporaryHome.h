#pragma once

#include <cstdlib>
#include <filesystem>
#include <map>
#include <string>

// Sends HOME and the XDG folders to a new folder, so that no test touches the developer's own files.
class TemporaryHome {
public:
    TemporaryHome() {
        std::string pattern = (std::filesystem::temp_directory_path() / "dovodiro-test-XXXXXX").string();
        folder = mkdtemp(pattern.data());
        Redirect("HOME", "");
        Redirect("XDG_CONFIG_HOME", "config");
        Redirect("XDG_CACHE_HOME", "cache");
        Redirect("XDG_DATA_HOME", "share");
    }
    ~TemporaryHome() {
        for (const auto& [variable, value] : before)
            value.empty() ? unsetenv(variable) : setenv(variable, value.c_str(), 1);
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }
    TemporaryHome(const TemporaryHome&) = delete;
    TemporaryHome& operator=(const TemporaryHome&) = delete;

    std::filesystem::path folder;

private:
    void Redirect(const char* variable, const char* name) {
        const auto target = folder / name;
        std::filesystem::create_directories(target);
        const char* old = std::getenv(variable);
        before[variable] = old ? old : "";
        setenv(variable, target.c_str(), 1);
    }

    std::map<const char*, std::string> before;
};
