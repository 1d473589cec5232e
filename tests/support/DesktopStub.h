#pragma once

#include <cstdlib>

#include "support/TestFolder.h"
#include "support/Waiting.h"

// Stands in for the user's desktop: writes down what the program wants to have opened, and opens nothing.
class DesktopStub {
public:
    DesktopStub() : path(getenv("PATH")) {
        folder.Write(
            "xdg-open",
            "#!/bin/sh\nprintf '%s\\n' \"$@\" >> \"${0%/*}/part\"\nmv \"${0%/*}/part\" \"${0%/*}/opened\"\n");
        std::filesystem::permissions(folder.path / "xdg-open", std::filesystem::perms::owner_all);
        setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);
        setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
    }
    ~DesktopStub() {
        setenv("PATH", path.c_str(), 1);
        unsetenv("DBUS_SESSION_BUS_ADDRESS");
    }

    // What was asked for since the last call, each argument on a line; empty when nothing comes.
    std::string WaitForOpened() const {
        WaitUntil([this] { return std::filesystem::exists(folder.path / "opened"); }, 2000);
        const std::string opened = folder.Read("opened");
        std::filesystem::remove(folder.path / "opened");
        return opened;
    }

private:
    const std::string path;
    TestFolder folder;
};
