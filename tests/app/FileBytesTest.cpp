/*
 * Exercises reading and atomic saving against real files in a temporary folder, and at the end the
 * text of byte sizes. A save fills a temporary file beside the target and then renames it over the
 * target, so the tests look at both: the target must hold old or new content, and the entry count
 * shows whether anything was left behind. Checks of saving mostly compare the text from
 * ErrorOfWriting, where an empty text means success. The size limit, the signal action and logging
 * belong to the whole process, so the test that changes them puts them back.
 */
#include "app/FileBytes.h"

#include <atomic>
#include <csignal>
#include <thread>
#include <tuple>

#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <wx/log.h>

#include "app/LogCollector.h"
#include "support/TestFolder.h"

namespace fs = std::filesystem;

namespace {

struct AppFileBytes : testing::Test {
    TestFolder folder;
    wxLogNull silent;
    wxString error;

    std::string ErrorOfWriting(const std::string& name, const std::string& bytes) {
        return AtomicWriteFile(folder.Path(name), bytes, error) ? "" : error.utf8_string();
    }
};

// As on a full disk, no file can grow beyond the limit.
class FileSizeLimit {
public:
    // By default SIGXFSZ ends the process when a write passes the limit; ignored, it lets the
    // write fail with an error instead. Only the soft limit is lowered, as a process without
    // privileges could not raise the hard one again.
    explicit FileSizeLimit(rlim_t limit) : oldAction(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &oldLimit);
        const rlimit smaller{limit, oldLimit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &smaller);
    }
    // The limit goes back before the signal action; the other way round, a write in between could
    // still end the process.
    ~FileSizeLimit() {
        setrlimit(RLIMIT_FSIZE, &oldLimit);
        std::signal(SIGXFSZ, oldAction);
    }

private:
    void (*oldAction)(int);
    rlimit oldLimit{};
};

} // namespace

TEST_F(AppFileBytes, ReadsWhatWasWritten) {
    // The length is given because the bytes start with a zero, at which a plain literal would end.
    const std::string bytes("\0\xFF\r\n\x1A", 5);
    for (const std::string& content : {bytes, std::string(), std::string(100000, 'x')}) {
        EXPECT_EQ(ErrorOfWriting("a.cos", content), "");
        // Starts out filled, so that the empty content shows that reading replaces the old bytes
        // and does not append to them.
        std::vector<std::uint8_t> read{1, 2, 3};
        ASSERT_TRUE(ReadFileBytes(folder.Path("a.cos"), read, error));
        EXPECT_EQ(std::string(read.begin(), read.end()), content);
        EXPECT_EQ(folder.EntryCount(), 1u);
    }
}

TEST_F(AppFileBytes, RefusesToReadWhatIsNoFile) {
    std::vector<std::uint8_t> bytes;
    // A name that is not there, a folder, and a device that never ends: reading the last one to
    // its end would hang the test.
    for (const wxString& path : {folder.Path("missing"), folder.Path("."), wxString("/dev/zero")}) {
        EXPECT_FALSE(ReadFileBytes(path, bytes, error));
        EXPECT_EQ(error, "Failed to open file: " + path);
    }
}

TEST_F(AppFileBytes, SavesThroughLinks) {
    folder.Write("inner/real.cos", "old");
    fs::create_symlink("inner/real.cos", folder.path / "link");
    // The link's target does not exist yet; saving must create new.cos and not put a file in place
    // of the link.
    fs::create_symlink("new.cos", folder.path / "dangling");
    EXPECT_EQ(ErrorOfWriting("link", "new"), "");
    EXPECT_EQ(ErrorOfWriting("dangling", "made"), "");
    EXPECT_EQ(folder.Read("inner/real.cos"), "new");
    EXPECT_EQ(folder.Read("new.cos"), "made");
    EXPECT_TRUE(fs::is_symlink(folder.path / "link"));

    folder.Write("end", "old");
    // Builds a chain: 1 points to end, 2 to 1, and so on. Saving to 39 follows 39 links and works,
    // while 40 needs one more and is refused.
    for (int i = 1; i <= 40; ++i)
        fs::create_symlink(i == 1 ? "end" : std::to_string(i - 1), folder.path / std::to_string(i));
    EXPECT_EQ(ErrorOfWriting("39", "new"), "");
    EXPECT_EQ(folder.Read("end"), "new");
    EXPECT_EQ(ErrorOfWriting("40", "bad"), "Too many symbolic links while saving: " + (folder.Path("40")));
    EXPECT_EQ(folder.Read("end"), "new");
}

TEST_F(AppFileBytes, KeepsTheRightsOfTheReplacedFile) {
    folder.Write("private.cos", "old");
    fs::permissions(folder.path / "private.cos", fs::perms::owner_read | fs::perms::owner_write);
    // The temporary name is already taken by a file without write permission, and saving must get
    // past it. The similar name below, without "naro", belongs to the user and must stay.
    folder.Write("private.cos.naro-tmp", "left behind by a crash");
    fs::permissions(folder.path / "private.cos.naro-tmp", fs::perms::owner_read);
    folder.Write("private.cos.tmp", "the user's own");
    EXPECT_EQ(ErrorOfWriting("private.cos", "new"), "");
    EXPECT_EQ(folder.Read("private.cos"), "new");
    EXPECT_EQ(folder.Read("private.cos.tmp"), "the user's own");
    // Neither the 0400 of the leftover nor the default rights of a new file may show up here.
    EXPECT_EQ(fs::status(folder.path / "private.cos").permissions(),
              fs::perms::owner_read | fs::perms::owner_write);
}

TEST_F(AppFileBytes, WhoSharesAFileCanSaveItAgain) {
    constexpr char listName[] = "system.posix_acl_access";
    // Version 2, then tag, rights and number of each entry: user 1234 may write, too.
    constexpr std::uint32_t nobody = 0xFFFFFFFF;
    // On a little-endian machine the low half of the first number is the tag and the high half the
    // rights: 0x60002 is tag 2 with rights 6, read and write, and 1234 is its user.
    const std::uint32_t list[] = {2,      0x60001, nobody, 0x60002, 1234,  0x40004,
                                  nobody, 0x60010, nobody, 0x20,    nobody};
    const std::string path = folder.Path("shared.cos").utf8_string();
    // Without a list getxattr returns -1, which becomes an empty text, so two files without one
    // compare equal. The 100 bytes are enough for the 44 of the list above.
    const auto access = [&] {
        struct stat status {};
        stat(path.c_str(), &status);
        std::string found(100, 0);
        found.resize(static_cast<std::size_t>(
            std::max<ssize_t>(getxattr(path.c_str(), listName, found.data(), found.size()), 0)));
        return std::tuple(status.st_uid, status.st_gid, status.st_mode, found);
    };
    for (const bool hasList : {false, true})
        for (const uid_t owner : {geteuid(), uid_t{2345}}) {
            folder.Write("shared.cos", "old");
            // Only the administrator can give files away, and not every disk has such lists.
            std::ignore = chown(path.c_str(), owner, 3456);
            chmod(path.c_str(), 0664);
            if (hasList) setxattr(path.c_str(), listName, list, sizeof(list), 0);
            // Taken after the setup, so the comparison holds for whatever access the system really
            // granted, even where chown or setxattr was refused.
            const auto before = access();
            EXPECT_EQ(ErrorOfWriting("shared.cos", "new"), "");
            EXPECT_EQ(folder.Read("shared.cos"), "new");
            // For a file of another owner without a list, only the content and the entry count are
            // checked.
            if (hasList || owner == geteuid()) {
                EXPECT_EQ(access(), before);
            }
            EXPECT_EQ(folder.EntryCount(), 1u);
            // The next round must create the file anew, or it would inherit the owner and list of
            // this one.
            fs::remove(path);
        }
}

TEST_F(AppFileBytes, NobodyElseReadsAPrivateFileWhileItIsSaved) {
    folder.Write("private.cos", "old");
    fs::permissions(folder.path / "private.cos", fs::perms::owner_read | fs::perms::owner_write);
    std::atomic_bool wasOpen = false;
    {
        // Polls the temporary file for any right of group or others while the main thread saves.
        // The inner block ends the thread, by stop request and join, before wasOpen is checked. A
        // short exposure can slip between two polls, so only a failure is conclusive.
        const std::jthread others([&](const std::stop_token& stop) {
            const std::string path = folder.Path("private.cos.naro-tmp").utf8_string();
            struct stat status {};
            while (!stop.stop_requested())
                if (stat(path.c_str(), &status) == 0 && (status.st_mode & 0077)) wasOpen = true;
        });
        for (int i = 0; i < 2000; ++i)
            AtomicWriteFile(folder.Path("private.cos"), "new", error, FileFlush::Later);
    }
    EXPECT_FALSE(wasOpen);
}

TEST_F(AppFileBytes, TheLongestNameCanBeSaved) {
    // Both names have 255 bytes, the usual limit, so ".naro-tmp" with its 9 bytes only fits if the
    // name is cut. In the second, 1 + 244 + 2 + 8 bytes, a cut to 246 would fall between the two
    // bytes of the é.
    for (const std::string& name :
         {std::string(255, 'a'), "a" + std::string(244, 'b') + "\xC3\xA9.cos-lon"}) {
        EXPECT_EQ(ErrorOfWriting(name, "new"), "");
        EXPECT_EQ(folder.Read(name), "new");
    }
    EXPECT_EQ(folder.EntryCount(), 2u);
}

TEST_F(AppFileBytes, FailureLeavesTheTargetAndNothingElse) {
    // A folder with something in it cannot be replaced by renaming a file over it.
    folder.Write("folder/file", "old");
    folder.Write("protected", "old");
    fs::permissions(folder.path / "protected", fs::perms::owner_read);
    folder.Write("full", "old");

    EXPECT_EQ(ErrorOfWriting("missing/a", "new"),
              "Failed to create temp file: " + (folder.Path("missing/a.naro-tmp")));
    EXPECT_EQ(ErrorOfWriting("folder", "new"), "Failed to rename temp file to: " + (folder.Path("folder")));
    EXPECT_EQ(ErrorOfWriting("protected", "new"),
              "Failed to rename temp file to: " + (folder.Path("protected")));
    {
        // Half of the 10000 bytes fit, so the write fails after it has begun.
        const FileSizeLimit limit(5000);
        // The fixture's wxLogNull has turned logging off, and the collector would get nothing.
        const bool wasLogging = wxLog::EnableLogging(true);
        const LogCollector log;
        EXPECT_EQ(ErrorOfWriting("full", std::string(10000, 'x')),
                  "Failed to write data to temp file: " + (folder.Path("full.naro-tmp")));
        EXPECT_TRUE(log.messages.Contains("File too large")) << log.messages;
        wxLog::EnableLogging(wasLogging);
    }
    EXPECT_EQ(folder.Read("folder/file"), "old");
    EXPECT_EQ(folder.Read("protected"), "old");
    EXPECT_EQ(folder.Read("full"), "old");
    // The folder, protected and full remain, without any temporary file.
    EXPECT_EQ(folder.EntryCount(), 3u);
}

TEST_F(AppFileBytes, KillWhileSavingLeavesOldOrNewContent) {
    const std::string first(300000, 'a'), second(300000, 'b');
    folder.Write("a.cos", first);
    for (int round = 0; round < 20; ++round) {
        const pid_t child = fork();
        if (child == 0)
            for (;;) {
                AtomicWriteFile(folder.Path("a.cos"), first, error);
                AtomicWriteFile(folder.Path("a.cos"), second, error);
            }
        // Waits from 2 ms up to 15.3 ms in the last round, so that the kill hits different steps
        // of a save.
        usleep(2000 + 700 * round);
        kill(child, SIGKILL);
        // The child must be gone before the file is read, or it could still be replacing it.
        waitpid(child, nullptr, 0);
        const std::string content = folder.Read("a.cos");
        ASSERT_TRUE(content == first || content == second) << content.size();
    }
    // A killed save may leave its temporary file; the next save has to take over that name and
    // clean up.
    EXPECT_EQ(ErrorOfWriting("a.cos", "next"), "");
    EXPECT_EQ(folder.EntryCount(), 1u);
}

TEST(AppByteSize, ChoosesTheUnitBeforeItRounds) {
    // 1048575 is one byte short of 1 MB, so the unit is KB and 1023.999 rounds to 1024. TB is the
    // largest unit: 2^60 bytes are 2^20 TB.
    const std::pair<std::uint64_t, const char*> cases[] = {
        {0, "0 bytes"},    {1, "1 byte"},           {1023, "1023 bytes"},
        {1024, "1 KB"},    {1536, "1.5 KB"},        {1048575, "1024 KB"},
        {1048576, "1 MB"}, {1ULL << 50, "1024 TB"}, {1ULL << 60, "1048576 TB"},
    };
    for (const auto& [size, text] : cases)
        EXPECT_EQ(FormatByteSize(size), text);
}
