#include "platform/RunProgram.h"

#include "support/TestFolder.h"

TEST(PlatformRunProgram, AProgramThatHangsIsEnded) {
    const TestFolder folder;
    std::string output;
    const std::vector<std::string> hang = {"-c", "echo started; sleep 600"};
    EXPECT_EQ(RunProgram("/bin/sh", hang, folder.path, output, {}, std::chrono::seconds(1)), -1);
    EXPECT_EQ(output, "started\nEnded: it took longer than 1 seconds.\n");
    EXPECT_EQ(RunProgram("/bin/echo", {"done"}, folder.path, output, {}, std::chrono::seconds(60)), 0);
    EXPECT_EQ(output, "done\n");
}
