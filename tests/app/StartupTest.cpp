/*
 * Runs the program as separate processes in a temporary home and judges them from outside, by exit
 * status, by the log their main window writes and by the files they leave. Start spawns a process,
 * LogReaches polls the log until it is ready for the next event, and WaitForEnd reaps it.
 * Environment variables and ignored signals are set in the test process before Start, because the
 * child inherits them. In the log, a file from a process's own command line stands as typed, one
 * handed over by a later start with its full path.
 */
#include <chrono>
#include <csignal>
#include <filesystem>

#include <gtest/gtest.h>

#include <spawn.h>
#include <sys/wait.h>

#include "platform/InstanceLock.h"
#include "support/TemporaryHome.h"

namespace {

using namespace std::chrono_literals;

// Starts the program with a main window that writes down which files it opens.
class AppStartup : public testing::Test {
protected:
    // Kills what a test left running, also after a failed ASSERT. SIGKILL ends even a process
    // halted by SIGSTOP, and waitpid clears it away before home is destroyed.
    ~AppStartup() override {
        for (const pid_t process : running)
            kill(process, SIGKILL), waitpid(process, nullptr, 0);
    }

    // Takes the arguments by value, since argv needs writable char pointers; the strings and
    // program outlive the spawn call, so the pointers stay valid.
    pid_t Start(std::vector<std::string> arguments) {
        std::string program = STARTUP_PROGRAM;
        std::vector<char*> pointers{program.data()};
        for (std::string& argument : arguments)
            pointers.push_back(argument.data());
        pointers.push_back(nullptr);
        pid_t process = 0;
        EXPECT_EQ(posix_spawn(&process, program.c_str(), nullptr, nullptr, pointers.data(), environ), 0);
        running.insert(process);
        return process;
    }
    // The status with which the process ended; -1 when it still runs after twenty seconds.
    int WaitForEnd(pid_t process) {
        // waitpid returns 0 and leaves status alone while the child runs, so -1 survives until the
        // process is reaped.
        int status = -1;
        const auto end = std::chrono::steady_clock::now() + 20s;
        while (std::chrono::steady_clock::now() < end && waitpid(process, &status, WNOHANG) == 0)
            std::this_thread::sleep_for(20ms);
        // A reaped id may be given to a new process, so it must leave the set; one that timed out
        // stays for the destructor.
        if (status != -1) running.erase(process);
        return status;
    }
    std::string Log() const { return home.Read("log"); }
    bool LogReaches(const std::string& text) const {
        const auto end = std::chrono::steady_clock::now() + 20s;
        while (std::chrono::steady_clock::now() < end && Log().find(text) == std::string::npos)
            std::this_thread::sleep_for(20ms);
        return Log().find(text) != std::string::npos;
    }

    TemporaryHome home;
    std::set<pid_t> running;
};

} // namespace

TEST_F(AppStartup, LaterStartsHandTheirFilesOver) {
    // Two starts at once: whoever is first opens all files in one window.
    const std::string here = std::filesystem::current_path().string();
    const pid_t first = Start({"a.cos"});
    const pid_t second = Start({"sub/../b.cos", "c d.cos"});
    ASSERT_TRUE(LogReaches("a.cos\n") && LogReaches("b.cos\n") && LogReaches("c d.cos\n")) << Log();
    EXPECT_EQ(Log().find("window"), Log().rfind("window")) << Log();

    EXPECT_EQ(WaitForEnd(Start({})), 0);
    EXPECT_EQ(WaitForEnd(Start({"end.cos"})), 0);
    EXPECT_EQ(WaitForEnd(first), 0);
    EXPECT_EQ(WaitForEnd(second), 0);
    EXPECT_TRUE(LogReaches(here + "/end.cos\n"));
}

TEST_F(AppStartup, FilesAreOpenedWhenTheOtherInstanceIsAboutToEnd) {
    home.Write("config/Naro/lock", "");
    InstanceLock other;
    ASSERT_TRUE(other.Take(home.Path("config/Naro/lock")));
    const pid_t process = Start({"end.cos"});
    // Lets the process meet the held lock first; after the release it must open its file itself.
    std::this_thread::sleep_for(1s);
    other.Release();
    EXPECT_EQ(WaitForEnd(process), 0);
    EXPECT_EQ(Log(), "window\nend.cos\n");
}

TEST_F(AppStartup, FilesOpenWhileTheOtherInstanceStandsStill) {
    const pid_t first = Start({"a.cos"});
    ASSERT_TRUE(LogReaches("a.cos\n"));
    // A stopped process keeps its lock but can't answer, so later starts have to open windows of
    // their own.
    kill(first, SIGSTOP);
    for (int start = 0; start < 2; ++start)
        EXPECT_EQ(WaitForEnd(Start({"end.cos"})), 0);
    EXPECT_EQ(Log(), "window\na.cos\nwindow\nend.cos\nwindow\nend.cos\n");
    home.Write("log", "");
    Start({});
    EXPECT_TRUE(LogReaches("window\n"));
    kill(first, SIGCONT);
    EXPECT_EQ(WaitForEnd(Start({"end.cos"})), 0);
    EXPECT_EQ(WaitForEnd(first), 0);
}

TEST_F(AppStartup, OpensFilesOfAnyNameWithoutALanguage) {
    for (const char* variable : {"LANG", "LC_ALL", "LC_CTYPE"})
        unsetenv(variable);
    // The literal is split because \x9F would otherwise take the e as a further hex digit.
    EXPECT_EQ(WaitForEnd(Start({"Gr\xC3\xBC\xC3\x9F"
                                "end.cos"})),
              0);
    EXPECT_EQ(Log(), "window\nGr\xC3\xBC\xC3\x9F"
                     "end.cos\n");
}

// 0xFC is not valid UTF-8. The log is searched for the rest of the name, which leaves open how
// that byte is written.
TEST_F(AppStartup, OpensFilesWhoseNamesAreNoUtf8) {
    const pid_t first = Start({"M\xfchle.cos"});
    ASSERT_TRUE(LogReaches("hle.cos\n"));
    EXPECT_EQ(WaitForEnd(Start({"M\xfchle end.cos"})), 0);
    EXPECT_EQ(WaitForEnd(first), 0);
    EXPECT_TRUE(LogReaches("hle end.cos\n"));
}

TEST_F(AppStartup, KnowsItsNamesOnATurkishSystem) {
    const std::string folder = home.Path("locales").utf8_string();
    const std::string make =
        "mkdir '" + folder + "' && localedef -i tr_TR -f UTF-8 '" + folder + "/tr_TR.UTF-8'";
    if (std::system(make.c_str()) != 0) GTEST_SKIP() << "this system can't make a Turkish locale";
    setenv("LOCPATH", (folder + ":/usr/lib/locale").c_str(), 1);
    for (const char* variable : {"LC_ALL", "LANG"}) {
        home.Write("log", "");
        // LC_ALL outranks LC_CTYPE, which outranks LANG, so all three are cleared to let one
        // variable decide per round.
        for (const char* other : {"LANG", "LC_ALL", "LC_CTYPE"})
            unsetenv(other);
        setenv(variable, "tr_TR.UTF-8", 1);
        EXPECT_EQ(WaitForEnd(Start({"ID end.cos"})), 0);
        EXPECT_TRUE(Log().ends_with("ID end.cos\nid\n")) << Log();
    }
}

// The first window's destructor takes 1.5 seconds, and the second start falls into that time.
TEST_F(AppStartup, NoFileGoesToAWindowThatHasClosed) {
    const pid_t first = Start({"slow end.cos"});
    ASSERT_TRUE(LogReaches("slow end.cos\n"));
    EXPECT_EQ(WaitForEnd(Start({"end.cos"})), 0);
    EXPECT_EQ(Log(), "window\nslow end.cos\nwindow\nend.cos\n");
    EXPECT_EQ(WaitForEnd(first), 0);
}

TEST_F(AppStartup, KeepsUnsavedWorkWhenItIsToldToEnd) {
    for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
        home.Write("log", "");
        const pid_t process = Start({"a.cos"});
        ASSERT_TRUE(LogReaches("a.cos\n"));
        kill(process, signal);
        // After keeping its work the process has to die of the signal itself, not exit with a
        // status of its own.
        const int status = WaitForEnd(process);
        EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == signal) << status;
        EXPECT_EQ(Log(), "window\na.cos\nkept\n");
    }
    home.Write("log", "");
    WaitForEnd(Start({"lost.cos"})); // the session ends with its display
    EXPECT_EQ(Log(), "window\nlost.cos\nkept\n");
}

TEST_F(AppStartup, GoesOnWithoutItsTerminalWhenAskedTo) {
    // An ignored signal stays ignored across exec, so the setting is needed just around Start.
    std::signal(SIGHUP, SIG_IGN); // as nohup does
    const pid_t process = Start({"a.cos"});
    std::signal(SIGHUP, SIG_DFL);
    ASSERT_TRUE(LogReaches("a.cos\n"));
    kill(process, SIGHUP);
    EXPECT_EQ(WaitForEnd(Start({"end.cos"})), 0);
    EXPECT_EQ(WaitForEnd(process), 0);
    EXPECT_EQ(Log().find("kept"), std::string::npos);
}

TEST_F(AppStartup, FilesOpenWhereNoSocketCanStand) {
    // The part below home is already 26 + 80 = 106 characters long. A Unix socket path on Linux
    // has room for 108 bytes, so with home's own path in front it no longer fits.
    const std::string folder = home.Path("a folder with a long name/" + std::string(80, 'x')).utf8_string();
    setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    const pid_t first = Start({"a.cos"});
    ASSERT_TRUE(LogReaches("a.cos\n"));
    EXPECT_EQ(WaitForEnd(Start({"end.cos"})), 0);
    EXPECT_EQ(Log(), "window\na.cos\nwindow\nend.cos\n");
    kill(first, SIGTERM);
}

TEST_F(AppStartup, SettingsFullOfNonsenseDoNotStopIt) {
    std::string settings;
    // Repeatable junk: the low byte of i * 7919 / 8, so i = 1 gives 989, or 0xDD, and i = 0 a NUL.
    // The largest product, about 396 million, fits an int.
    for (int i = 0; i < 50000; ++i)
        settings += static_cast<char>(i * 7919 >> 3);
    settings += "\n[General]\nTheme=blue\nLayoutMode=99999999999\n[Editor]\nFontSize=-7\n[[[\n=";
    home.Write("config/Naro/dovodiro.ini", settings);
    const pid_t process = Start({"end.cos"});
    EXPECT_EQ(WaitForEnd(process), 0);
    EXPECT_EQ(Log(), "window\nend.cos\n");
}

TEST_F(AppStartup, CrashesLeaveAReportAndNothingInTheWay) {
    const auto report = home.path / "Naro DOVO Diro_crash.txt";
    for (const auto& [file, signal] : {std::pair("crash.cos", SIGSEGV), std::pair("throw.cos", SIGABRT)}) {
        const int status = WaitForEnd(Start({file}));
        EXPECT_TRUE(status != -1 && WIFSIGNALED(status) && WTERMSIG(status) == signal) << file << status;
        EXPECT_TRUE(std::filesystem::remove(report)) << file;
        // A search can also find a window that goes at once.
        const char* message = "timeout 10 sh -c \"until xdotool search --name 'Naro DOVO Diro Crash' "
                              "windowkill; do sleep 0.1; done\"";
        EXPECT_EQ(std::system(message), 0) << file;
    }
    const pid_t next = Start({"a.cos"});
    EXPECT_TRUE(LogReaches("a.cos\n"));
    Start({"end.cos"});
    EXPECT_EQ(WaitForEnd(next), 0) << Log();
}

TEST_F(AppStartup, StartsAnewWithDefaultSettings) {
    const wxString settings = home.Write("config/Naro/dovodiro.ini", "[General]\nTheme=1\n");
    EXPECT_EQ(WaitForEnd(Start({"reset.cos"})), 0);
    EXPECT_FALSE(wxFileExists(settings));
    EXPECT_TRUE(LogReaches("window\nreset.cos\nwindow\n")) << Log();
    // The new window belongs to a process that Start did not spawn and the destructor can't kill,
    // so a file has to close it.
    Start({"end.cos"});
    EXPECT_TRUE(LogReaches("end.cos\n")) << Log();
}
