#pragma once

#include <cstdlib>
#include <map>
#include <string>

#include "support/TestFolder.h"

// A folder to which HOME and the XDG folders lead, so that no test touches the developer's own files.
class TemporaryHome : public TestFolder {
public:
    TemporaryHome() {
        Redirect("HOME", "");
        Redirect("XDG_CONFIG_HOME", "config");
        Redirect("XDG_CACHE_HOME", "cache");
        Redirect("XDG_DATA_HOME", "share");
    }
    ~TemporaryHome() {
        for (const auto& [variable, value] : before)
            value.empty() ? unsetenv(variable) : setenv(variable, value.c_str(), 1);
    }

private:
    void Redirect(const char* variable, const char* name) {
        const auto target = path / name;
        std::filesystem::create_directories(target);
        const char* old = std::getenv(variable);
        before[variable] = old ? old : "";
        setenv(variable, target.c_str(), 1);
    }

    std::map<const char*, std::string> before;
};
