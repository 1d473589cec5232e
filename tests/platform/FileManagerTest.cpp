/*
 * Checks that pages, files and folders reach the desktop as meant, with DesktopStub noting what is
 * opened.
 */
#include "platform/FileManager.h"

#include "support/DesktopStub.h"

TEST(PlatformFileManager, HandsOverWhatIsToBeOpened) {
    const DesktopStub desktop;
    EXPECT_TRUE(OpenWebPage("https://example.org/?a=\"b c\"&d;$(e)"));
    EXPECT_EQ(desktop.WaitForOpened(), "https://example.org/?a=\"b c\"&d;$(e)\n");
    // A name that starts like an option is handed over as a full path.
    EXPECT_TRUE(OpenFileOrFolder("--a b"));
    EXPECT_EQ(desktop.WaitForOpened(), wxGetCwd() + "/--a b\n");
    RevealFile("/games/My World/a.cos");
    EXPECT_EQ(desktop.WaitForOpened(), "/games/My World\n");
}

TEST(PlatformFileManager, SaysWhenThereIsNoDesktop) {
    const std::string path = getenv("PATH");
    // With no programs in the path, nothing can open the page.
    setenv("PATH", "/nowhere", 1);
    EXPECT_FALSE(OpenWebPage("https://example.org"));
    setenv("PATH", path.c_str(), 1);
}
