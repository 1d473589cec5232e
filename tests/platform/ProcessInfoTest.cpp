#include "platform/ProcessInfo.h"

#include <sys/wait.h>
#include <unistd.h>

using namespace platform;

TEST(PlatformProcessInfo, KnowsThisProgram) {
    const int self = getpid();
    const auto processes = ListProcesses();
    const auto entry =
        std::find_if(processes.begin(), processes.end(), [&](auto& each) { return each.id == self; });
    ASSERT_NE(entry, processes.end());
    EXPECT_EQ(entry->executableName, "core_tests");
    EXPECT_EQ(WorkingDirectory(self), std::filesystem::current_path());
    EXPECT_EQ(std::filesystem::path(ExecutablePath(self)).filename(), "core_tests");
    EXPECT_EQ(IsElevated(self), geteuid() == 0);
    EXPECT_GE(StartTime(self), StartTime(getppid()));
    EXPECT_GT(StartTime(self), 0);
}

TEST(PlatformProcessInfo, KnowsNothingOfAnEndedOne) {
    const pid_t child = fork();
    if (child == 0) _exit(0);
    waitpid(child, nullptr, 0);
    for (const int ended : {static_cast<int>(child), 0, -1}) {
        EXPECT_FALSE(IsProcessRunning(ended));
        EXPECT_EQ(WorkingDirectory(ended), "");
        EXPECT_EQ(ExecutablePath(ended), "");
        EXPECT_EQ(StartTime(ended), 0);
        EXPECT_EQ(IsElevated(ended), std::nullopt);
    }
}
