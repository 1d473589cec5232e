/*
 * Crashes child processes on purpose and reads the report that the handler left behind.
 * EXPECT_EXIT runs each crash in a process of its own and checks the signal that ended it; the
 * file in the home folder outlives that process, so the parent can read it. Each report must be
 * read before the next crash, since they all use the same file.
 */
#include "app/CrashReport.h"

#include <csignal>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include <gtest/gtest.h>

namespace {

// Volatile, so the compiler can't work out the null address or the division in advance; both have
// to happen at run time.
volatile int zero = 0;

int Recurse(int depth) {
    volatile char room[4096];
    room[0] = static_cast<char>(depth);
    // Adding to the result after the call keeps this from being a plain tail call that could
    // become a loop. Each level thus needs its 4096 bytes, and the stack runs out long before
    // depth could turn negative.
    return depth < 0 ? 0 : Recurse(depth + 1) + room[0];
}

std::string Report() {
    std::ifstream file(std::string(std::getenv("HOME")) + "/Test_crash.txt");
    std::stringstream text;
    text << file.rdbuf();
    return text.str();
}

} // namespace

TEST(AppCrashReport, SaysWhatHappenedOnAnyThread) {
    // Installs the handler on one thread and crashes on another, as the handler must serve the
    // whole process.
    const auto onThread = [](void (*crash)()) {
        InstallCrashHandler("Test", "1.2");
        std::thread(crash).join();
    };
    EXPECT_EXIT(onThread([] { *reinterpret_cast<volatile int*>(std::uintptr_t(zero)) = 1; }),
                testing::KilledBySignal(SIGSEGV), "");
    const std::string report = Report();
    // The position must be 0: the report starts with exactly this text.
    EXPECT_EQ(report.find("=== Test Crash Report ===\nVersion: 1.2\n\n"
                          "Exception: Access Violation (0xC0000005)\nAddress: 0x"),
              0u)
        << report;
    EXPECT_NE(report.find("\nOperation: Write\nTarget: 0x00000000\nModule: /"), std::string::npos) << report;
    EXPECT_NE(report.find("\n=== Call Stack ===\n#0  0x"), std::string::npos) << report;
    EXPECT_NE(report.find("\n=== End of Report ===\n"), std::string::npos) << report;

    EXPECT_EXIT(onThread([] { zero = 7 / zero; }), testing::KilledBySignal(SIGFPE), "");
    EXPECT_NE(Report().find("Exception: Integer Divide by Zero (0xC0000094)\n"), std::string::npos);
    // An exception that leaves a thread's function ends in std::terminate, which aborts.
    EXPECT_EXIT(onThread([] { throw std::runtime_error("lost"); }), testing::KilledBySignal(SIGABRT), "");
    EXPECT_NE(Report().find("Exception: Unknown ("), std::string::npos);
}

// A handler that ran on the overflowing stack would have no room left, so this report can be
// written only if the handler has a stack of its own.
TEST(AppCrashReport, HasRoomToReportAFullStack) {
    const auto overflow = [] {
        InstallCrashHandler("Test", "1.2");
        zero = Recurse(0);
    };
    EXPECT_EXIT(overflow(), testing::KilledBySignal(SIGSEGV), "");
    EXPECT_NE(Report().find("Exception: Stack Overflow (0xC00000FD)\n"), std::string::npos) << Report();
}
