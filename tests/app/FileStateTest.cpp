/*
 * Reads a file a hundred times while another thread keeps moving its modification time forward by
 * a second; as the content stays the same, the states must compare equal to the first one.
 */
#include "app/FileState.h"

#include <thread>

#include "support/TestFolder.h"

TEST(AppFileState, TheTimeMayChangeWhileAFileIsRead) {
    TestFolder folder;
    const wxString path = folder.Write("big.agent", std::string(2000000, 'a'));
    const FileState before = ReadFileState(path);
    const std::jthread cloud([&](const std::stop_token& stop) {
        for (auto time = std::filesystem::last_write_time(folder.path / "big.agent"); !stop.stop_requested();)
            std::filesystem::last_write_time(folder.path / "big.agent", time += std::chrono::seconds(1));
    });
    for (int i = 0; i < 100; ++i)
        EXPECT_EQ(ReadFileState(path), before);
}
