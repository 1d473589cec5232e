/*
 * Compares what the process queries say with what the test knows of itself, of a child that has
 * ended and of a program run by another user. Unknown processes yield empty or zero answers
 * instead of errors. The last test needs root, since it takes on other user ids.
 */
#include "platform/ProcessInfo.h"

#include <csignal>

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
    // A parent cannot have started after its child, but both may fall into the same clock tick.
    EXPECT_GE(StartTime(self), StartTime(getppid()));
    EXPECT_GT(StartTime(self), 0);
}

TEST(PlatformProcessInfo, KnowsNothingOfAnEndedOne) {
    const pid_t child = fork();
    if (child == 0) _exit(0);
    // Once reaped, the child is not even a zombie, so its id names no process. The ids 0 and -1
    // have to be treated alike.
    waitpid(child, nullptr, 0);
    for (const int ended : {static_cast<int>(child), 0, -1}) {
        EXPECT_FALSE(IsProcessRunning(ended));
        EXPECT_EQ(WorkingDirectory(ended), "");
        EXPECT_EQ(ExecutablePath(ended), "");
        EXPECT_EQ(StartTime(ended), 0);
        EXPECT_EQ(IsElevated(ended), std::nullopt);
    }
}

TEST(PlatformProcessInfo, LeavesOutOtherUsersPrograms) {
    if (geteuid() != 0) GTEST_SKIP() << "only root can act for other users";
    constexpr uid_t player = 12345, developer = 12346;
    const pid_t game = fork();
    if (game == 0) {
        if (setuid(player) == 0) execl("/bin/sleep", "sleep", "60", nullptr);
        _exit(1);
    }
    // Lists the processes as `user` would see them. The effective id must return to 0 before the
    // next call, because without root rights it could not change to another user.
    const auto isListed = [game](uid_t user) {
        EXPECT_EQ(seteuid(user), 0);
        const auto processes = ListProcesses();
        EXPECT_EQ(seteuid(0), 0);
        return std::ranges::any_of(
            processes, [&](auto& each) { return each.id == game && each.executableName == "sleep"; });
    };
    // Until execl has run, the child still bears the name of the test program. This waits for
    // "sleep" to show up, for about five seconds at the longest (500 times 10 ms).
    for (int i = 0; i < 500 && !isListed(0); ++i)
        usleep(10'000);
    EXPECT_TRUE(isListed(player));
    EXPECT_FALSE(isListed(developer));
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
}
