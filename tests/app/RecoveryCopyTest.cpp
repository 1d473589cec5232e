/*
 * Checks when a recovery copy is written, kept and removed, with real timers and real files. The
 * fixture plays the document: Change counts a change and reports it, and the first callback writes
 * the copy and notes which change it holds. Tests then wait beyond the delay or call Saved, Keep
 * and TakeOver, and look for the copy on disk.
 */
#include "app/RecoveryCopy.h"

#include <gtest/gtest.h>

#include <sys/syscall.h>
#include <unistd.h>

#include <wx/filename.h>

#include "app/Autosave.h"
#include "app/Preferences.h"
#include "support/Waiting.h"

namespace {

constexpr int afterTheDelay = 3300;
int flushes = 0;

// A document that counts its changes, and whose copy holds that number.
class AppRecoveryCopy : public testing::Test {
protected:
    AppRecoveryCopy() { SetCurrentPreferences(&preferences); }
    ~AppRecoveryCopy() override {
        // The copy goes first, while the preferences are still set and before its folder is
        // removed.
        copy.reset();
        wxFileName::Rmdir(Autosave::Folder(), wxPATH_RMDIR_RECURSIVE);
        SetCurrentPreferences(nullptr);
    }

    void Change() {
        ++changes;
        copy->Changed();
    }
    bool HasCopy() const {
        AutosaveInfo info;
        return Autosave::ReadInfo(base, info);
    }

    Preferences preferences;
    wxString base = Autosave::PathForUntitled(1);
    int changes = 0;
    int copied = 0;
    bool diskIsFull = false;
    std::vector<wxString> messages;
    std::unique_ptr<RecoveryCopy> copy = std::make_unique<RecoveryCopy>(
        [this] {
            // An empty path tells RecoveryCopy that writing failed.
            if (diskIsFull || !Autosave::Write(base, "text", "", "")) return wxString();
            copied = changes;
            return base;
        },
        [this](const wxString& message) { messages.push_back(message); });
};

} // namespace

// In place of the system's own, also for the toolkit.
extern "C" int fsync(int file) {
    // Counts flushes and then makes the system call directly, as calling fsync here would only
    // call this function again.
    ++flushes;
    return static_cast<int>(syscall(SYS_fsync, file));
}

TEST_F(AppRecoveryCopy, FollowsWhileTheUserGoesOnTyping) {
    // 66 changes, 50 ms apart: a delay that started anew with each change would never run out.
    for (int i = 0; i < afterTheDelay / 50; ++i) {
        Change();
        Wait(50);
    }
    EXPECT_TRUE(HasCopy());
    EXPECT_GT(copied, 0);
    copy->Saved();
    EXPECT_FALSE(HasCopy());
    // A copy still pending from before the save would appear by now.
    Wait(afterTheDelay);
    EXPECT_FALSE(HasCopy());
}

TEST_F(AppRecoveryCopy, AFailureIsToldOnceAndTriedAgain) {
    diskIsFull = true;
    Change();
    Wait(2 * afterTheDelay);
    EXPECT_EQ(messages.size(), 1u);
    diskIsFull = false;
    EXPECT_TRUE(WaitUntil([this] { return HasCopy(); }));
    EXPECT_EQ(messages.size(), 1u);
}

TEST_F(AppRecoveryCopy, GoesWithItsDocumentUnlessTheProgramEnds) {
    const wxString earlier = Autosave::PathForUntitled(2);
    Autosave::Write(earlier, "text", "", "");
    copy->TakeOver(earlier);
    // Keep must write the copy even with automatic recovery turned off.
    preferences.autoRecoveryEnabled = false;
    Change();
    copy->Keep();
    EXPECT_EQ(copied, 1);
    AutosaveInfo info;
    EXPECT_FALSE(Autosave::ReadInfo(earlier, info)); // the new copy stands in its place
    copy.reset();
    EXPECT_TRUE(HasCopy());

    copy = std::make_unique<RecoveryCopy>([] { return wxString(); }, nullptr);
    copy->TakeOver(base);
    // Without Keep, destroying the object removes the copy it took over.
    copy.reset();
    EXPECT_FALSE(HasCopy());
}

TEST_F(AppRecoveryCopy, OnlyTheOneThatReplacesRecoveredWorkWaitsForTheDisk) {
    const wxString recovered = Autosave::PathForUntitled(2);
    Autosave::Write(recovered, "text", "", "");
    copy->TakeOver(recovered);
    flushes = 0;
    Change();
    ASSERT_TRUE(WaitUntil([this] { return HasCopy(); }));
    EXPECT_EQ(flushes, 2); // text and description
    copy->Saved();
    Change();
    copy->Keep();
    EXPECT_TRUE(HasCopy());
    // After Saved there is no recovered work left to protect, so the new copy adds no flushes.
    EXPECT_EQ(flushes, 2);
}
