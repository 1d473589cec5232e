/*
 * Checks named shared memory, mutexes and events as several processes and threads see them.
 * Ownership is the thread that runs through the tests: a name is taken while its owner lives, and
 * it becomes free when the owner lets go or dies. Child processes made with fork play the other
 * program, and those that stand for a crash are killed outright. The names contain the process id,
 * so that test runs at the same time do not meet.
 */
#include "platform/NamedObjects.h"

#include <csignal>

#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/ProcessInfo.h"

using namespace platform;

namespace {

// Runs `work` in a process of its own, which then ends without any tidying.
void RunAndDie(const std::function<void()>& work) {
    const pid_t child = fork();
    if (child == 0) {
        work();
        // SIGKILL lets no destructor or exit handler run, so whatever the child held is left as a
        // crash would leave it.
        kill(getpid(), SIGKILL);
    }
    // Reaping the child here makes sure that it is really gone before the caller looks at what it
    // left.
    waitpid(child, nullptr, 0);
}

// The slash, percent sign and space test that a name may hold characters that are awkward in a
// file name. In process 42, "memory" becomes "memory/100% 42".
std::string OwnName(const char* name) {
    return std::string(name) + "/100% " + std::to_string(getpid());
}

} // namespace

TEST(PlatformNamedObjects, OpenFindsOnlyWhatALivingProgramOwns) {
    const std::string name = OwnName("memory");
    EXPECT_EQ(SharedMemory::Open(name, SharedMemory::Access::Read), nullptr);
    auto made = SharedMemory::Create(name, 100);
    ASSERT_NE(made, nullptr);
    EXPECT_EQ(SharedMemory::Create(name, 100), nullptr) << "the name is taken";

    // Index 99 is the last of the 100 bytes, so the whole size has to be mapped in both views.
    made->Data()[99] = std::byte{7};
    auto opened = SharedMemory::Open(name, SharedMemory::Access::ReadWrite);
    ASSERT_NE(opened, nullptr);
    EXPECT_EQ(opened->Size(), 100u);
    EXPECT_EQ(opened->Data()[99], std::byte{7});

    // The name goes with its owner, although `opened` keeps its mapping. The memory made next
    // under the same name is new and zeroed, while the old view still reads 7.
    made.reset();
    EXPECT_EQ(SharedMemory::Open(name, SharedMemory::Access::Read), nullptr);
    made = SharedMemory::Create(name, 100);
    ASSERT_NE(made, nullptr) << "who still has the old one open does not matter";
    EXPECT_EQ(made->Data()[99], std::byte{0});
    EXPECT_EQ(opened->Data()[99], std::byte{7});
}

TEST(PlatformNamedObjects, WhatACrashLeavesBehindCountsAsMissing) {
    const std::string name = OwnName("crash");
    // release() gives up the smart pointer without destroying the object, so the child dies as its
    // owner.
    RunAndDie([&] { SharedMemory::Create(name, 10).release(); });
    EXPECT_EQ(SharedMemory::Open(name, SharedMemory::Access::Read), nullptr);
    RunAndDie([&] { SharedMemory::Create(name, 10).release(); });
    EXPECT_NE(SharedMemory::Create(name, 10), nullptr);
}

TEST(PlatformNamedObjects, MutexPassesOnWhenItsOwnerDies) {
    const auto mutex = NamedMutex::Create(OwnName("mutex"));
    ASSERT_NE(mutex, nullptr);
    // The mutex was made before the fork, so the child locks the very same one and dies without
    // unlocking it.
    RunAndDie([&] { mutex->Lock(0); });
    EXPECT_TRUE(mutex->Lock(0));

    // Starts as true, so that the check below passes only if the thread really ran and was
    // refused.
    bool lockedElsewhere = true;
    std::thread([&] { lockedElsewhere = mutex->Lock(20); }).join();
    EXPECT_FALSE(lockedElsewhere);
    mutex->Unlock();
}

TEST(PlatformNamedObjects, EventLetsOneWaiterPass) {
    const auto event = NamedEvent::Create(OwnName("event"));
    ASSERT_NE(event, nullptr);
    const auto same = NamedEvent::Open(OwnName("event"));
    event->Set();
    // A second Set before anyone waits adds nothing: one Wait passes and the next one times out.
    event->Set();
    EXPECT_TRUE(same->Wait(0));
    EXPECT_FALSE(same->Wait(10));
    event->Set();
    same->Reset();
    EXPECT_FALSE(event->Wait(0));
}

TEST(PlatformNamedObjects, WaitEndsWithTheOtherProcess) {
    const auto event = NamedEvent::Create(OwnName("wait"));
    ASSERT_NE(event, nullptr);
    EXPECT_EQ(WaitForEventOrProcessExit(*event, getpid(), 60), WaitEnd::TimedOut);

    // The child is not waited for, so that it stays behind as a zombie.
    const pid_t child = fork();
    if (child == 0) {
        usleep(20000);
        _exit(0);
    }
    EXPECT_EQ(WaitForEventOrProcessExit(*event, child, 5000), WaitEnd::ProcessEnded);
    EXPECT_FALSE(IsProcessRunning(child));
    // The process has ended and the event is set, and then the event wins.
    event->Set();
    EXPECT_EQ(WaitForEventOrProcessExit(*event, child, 5000), WaitEnd::EventSet) << "its last act counts";
    waitpid(child, nullptr, 0);
}

TEST(PlatformNamedObjects, OnlyTheUsersOwnFilesAreOpened) {
    if (geteuid() != 0) GTEST_SKIP() << "only root can give a file away";
    const std::string name = "given " + std::to_string(getpid());
    const auto made = NamedMutex::Create(name);
    ASSERT_NE(NamedMutex::Open(name), nullptr);
    // This name has no slash or percent sign, so the file in /dev/shm bears it unchanged.
    const std::string file = "/dev/shm/" + name;
    ASSERT_EQ(chown(file.c_str(), 12345, 0), 0);
    EXPECT_EQ(NamedMutex::Open(name), nullptr);
    ASSERT_EQ(chown(file.c_str(), 0, 0), 0);
    // The owner is right again here, so it is the write permission for others that makes Open
    // refuse.
    ASSERT_EQ(chmod(file.c_str(), 0666), 0);
    EXPECT_EQ(NamedMutex::Open(name), nullptr);
}
