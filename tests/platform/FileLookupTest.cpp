/*
 * Checks that a path is found whatever the case of its letters and comes back as spelled on disk.
 * Some names differ only in case, so the file system must tell them apart.
 */
#include "platform/FileLookup.h"

#include "support/TestFolder.h"

TEST(PlatformFileLookup, FindsNamesInAnyCase) {
    const TestFolder folder;
    folder.Write("Bootstrap/001 World/a.cos", "");
    folder.Write("bootstrap/010 Rooms/b.cos", "");
    folder.Write("Caos.Syntax", "");
    folder.Write("caos.syntax", "");

    // An exact name comes first. "Bootstrap" matches exactly but has no "010 Rooms", so the search
    // must go on in "bootstrap".
    const std::pair<const char*, const char*> cases[] = {
        {"caos.syntax", "caos.syntax"},
        {"CAOS.SYNTAX", "Caos.Syntax"},
        {"BOOTSTRAP\\001 world\\A.COS", "Bootstrap/001 World/a.cos"},
        {"Bootstrap/010 rooms/b.cos", "bootstrap/010 Rooms/b.cos"},
        {"/bootstrap//010 rooms/", "bootstrap/010 Rooms"},
    };
    for (const auto& [asked, found] : cases)
        EXPECT_EQ(FindPathIgnoringCase(folder.path.string(), asked), folder.Path(found));
    EXPECT_EQ(FindPathIgnoringCase(folder.path.string(), "bootstrap/c.cos"), "");
    EXPECT_EQ(FindPathIgnoringCase(folder.Path("missing"), "a"), "");
}
