/*
 * Runs shell scripts through RunProgram and checks the exit code, the collected messages and the
 * limits on time, output and memory. RunShell supplies the fixture's folder and output text, which
 * each run fills anew. The last test kills the process that runs a program and watches whether
 * that program ends too.
 */
#include "platform/RunProgram.h"

#include <csignal>
#include <thread>

#include <sys/wait.h>

#include "support/TestFolder.h"

namespace {

class PlatformRunProgram : public testing::Test {
protected:
    int RunShell(const std::string& script, int longest = 60) {
        return RunProgram("/bin/sh", {"-c", script}, folder.path, output, {}, std::chrono::seconds(longest));
    }

    const TestFolder folder;
    std::string output;
};

} // namespace

TEST_F(PlatformRunProgram, TellsHowAProgramEnded) {
    EXPECT_EQ(RunShell("echo fault >&2; echo done; exit 3"), 3);
    // The error text was written first but comes last: standard output precedes standard error in
    // the result.
    EXPECT_EQ(output, "done\nfault\n");
    EXPECT_EQ(RunShell("echo started; sleep 600", 1), -1);
    EXPECT_EQ(output, "started\nEnded: it took longer than 1 seconds.\n");
    EXPECT_EQ(RunShell("kill -SEGV $$"), -1);
    EXPECT_EQ(output, "Ended: signal 11, Segmentation fault.\n");
    EXPECT_EQ(RunProgram("/nowhere", {}, folder.path, output, {}, std::chrono::seconds(60)), 127);
    EXPECT_EQ(output, "");
}

TEST_F(PlatformRunProgram, KeepsOnlyTheBeginningOfManyMessages) {
    // The 200000 bytes of messages are cut, yet the program ends normally. The 20 MB go to a file
    // and do not count as messages.
    EXPECT_EQ(RunShell("yes fault | head -c 200000 >&2; head -c 20000000 /dev/zero > made"), 0);
    EXPECT_LT(output.size(), 110'000u);
    EXPECT_TRUE(output.ends_with("\n(The rest of these messages is left out.)\n"));
    EXPECT_EQ(RunShell("yes fault"), -1);
    EXPECT_TRUE(output.ends_with("\nEnded: it wrote too many messages.\n"));
}

TEST_F(PlatformRunProgram, AProgramCannotTakeAllMemory) {
    EXPECT_EQ(RunShell("ulimit -d"), 0);
    // The shell reports this limit in units of 1024 bytes, so 4194304 means 4 GiB.
    EXPECT_EQ(output, "4194304\n");
}

TEST_F(PlatformRunProgram, AProgramEndsWithTheOneThatRunsIt) {
    const pid_t runner = fork();
    if (runner == 0) {
        // exec keeps the process id, so the number written by the shell is that of the sleep which
        // follows.
        RunShell("echo $$ > started; exec sleep 600");
        _exit(0);
    }
    const auto wait = [](const std::function<bool()>& isDone) {
        for (int i = 0; i < 500 && !isDone(); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return isDone();
    };
    // The line break comes last, so once it is there the number is complete.
    ASSERT_TRUE(wait([&] { return folder.Read("started").ends_with("\n"); }));
    kill(runner, SIGKILL);
    waitpid(runner, nullptr, 0);
    const std::filesystem::path process = "/proc/" + std::to_string(std::stoi(folder.Read("started")));
    const auto hasEnded = [&] {
        std::ifstream status(process / "stat"); // a dead one can wait for its parent
        std::string text{std::istreambuf_iterator<char>(status), {}};
        // In the stat file the state follows the name in parentheses, and Z marks a zombie. An
        // empty text means that the process is gone altogether.
        return text.empty() || text.find(") Z") != std::string::npos;
    };
    EXPECT_TRUE(wait(hasEnded));
}
