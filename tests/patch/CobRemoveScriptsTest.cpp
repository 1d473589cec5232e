/*
 * Checks how the remove scripts of agents are collected from a folder of COB files, and how the
 * Objects folder of an installed Creatures 2 is found through a Wine registry. The first two tests
 * write sample files into a temporary folder and compare records and unreadable names. The last
 * builds a small Wine prefix there and rewrites its system.reg for each lookup.
 */
#include "patch/CobRemoveScripts.h"

#include "formats/SampleCobs.h"
#include "support/TestFolder.h"

namespace {

std::string Names(const std::vector<CobRemoveScript>& records) {
    std::string names;
    for (const CobRemoveScript& record : records)
        names += record.fileName + ":" + record.agentName + ":" + record.removeScript + " ";
    return names;
}

} // namespace

TEST(PatchCobRemoveScripts, ReadsTheAgentsOfAFolder) {
    const TestFolder folder;
    // A file block lies between the two agents, so the reader has to step over it to reach Ball.
    const std::string cob = "cob2" + CobAgentBlock("Pump") + cobFile + CobAgentBlock("Ball");
    folder.Write("b.COB", cob);
    folder.Write("a.cob", "cob2" + CobAgentBlock("First"));
    folder.Write("c.txt", cob);
    folder.Write("old.cob", C1Cob());
    folder.Write("none.cob", "cob2");
    // Lacks its last byte. Although Pump is complete in it, the file is reported as unreadable and
    // gives no record at all.
    folder.Write("broken.cob", cob.substr(0, cob.size() - 1));
    std::vector<CobRemoveScript> records;
    std::vector<wxString> unreadable;
    wxString error;
    ASSERT_TRUE(ReadCobRemoveScripts(folder.path.string(), records, unreadable, error));
    // Files come in the order of their names and agents in the order of their file. The extension
    // matches in either case; c.txt is passed over, and old.cob and none.cob give neither records
    // nor complaints.
    EXPECT_EQ(Names(records), "a.cob:First:rscr b.COB:Pump:rscr b.COB:Ball:rscr ");
    EXPECT_EQ(unreadable, std::vector<wxString>{"broken.cob"});

    EXPECT_FALSE(ReadCobRemoveScripts(folder.path.string() + "/none", records, unreadable, error));
    EXPECT_EQ(error, "Couldn't open " + folder.path.string() + "/none.");
    // The records of the successful call above must not survive a failed one.
    EXPECT_TRUE(records.empty());
}

TEST(PatchCobRemoveScripts, FilesThatAreCutOffGiveNothing) {
    const TestFolder folder;
    const std::string first = "cob2" + CobAgentBlock("Pump"), cob = first + CobAgentBlock("Ball");
    // Cuts the file at each length from the bare "cob2" up to one byte short of the whole.
    for (std::size_t length = 4; length < cob.size(); ++length)
        folder.Write(std::to_string(length) + ".cob", cob.substr(0, length));
    std::vector<CobRemoveScript> records;
    std::vector<wxString> unreadable;
    wxString error;
    ASSERT_TRUE(ReadCobRemoveScripts(folder.path.string(), records, unreadable, error));
    EXPECT_EQ(Names(records), std::to_string(first.size()) + ".cob:Pump:rscr ");
    EXPECT_EQ(unreadable.size(),
              cob.size() - 4 - 2); // without the empty file and the one that ends behind Pump
}

TEST(PatchCobRemoveScripts, FindsTheObjectsOfTheInstalledGame) {
    const TestFolder folder;
    // The lookup takes its prefix from the environment, which belongs to the whole process, so the
    // variable is removed again at the end.
    setenv("WINEPREFIX", folder.path.c_str(), 1);
    std::filesystem::create_directories(folder.path / "dosdevices");
    std::filesystem::create_directories(folder.path / "drive_c/Games/Albia/objects");
    // The link's target is relative to dosdevices, the folder that holds the link.
    std::filesystem::create_directory_symlink("../drive_c", folder.path / "dosdevices/c:");
    const auto find = [&](const std::string& registry) {
        folder.Write("system.reg", registry);
        wxString error;
        const wxString found = FindCreatures2Objects(error);
        // Gives the folder or else the error, so that one comparison covers both outcomes.
        return (found.empty() ? error : found).utf8_string();
    };
    const std::string first = "[Software\\\\Wow6432Node\\\\Gameware Development\\\\Creatures 2\\\\1.0] 1\n";
    const std::string second = "[Software\\\\CyberLife Technology\\\\Creatures 2\\\\1.0] 1\n"
                               "\"Main Directory\"=\"C:\\\\Games\\\\Albia\"\n";
    // The expected paths are canonical, as the temporary folder may itself be reached through a
    // link.
    const std::string games = std::filesystem::canonical(folder.path / "drive_c/Games").string();
    EXPECT_EQ(find(""), "Creatures 2's install key isn't in the registry.");
    EXPECT_EQ(find(second), games + "/Albia/objects");
    // The first key that exists decides, even if it has no directory and a later key has one.
    EXPECT_EQ(find(first + second), "Creatures 2's install key has no Main Directory.");
    // The doubled backslashes stand for single ones in the registry file; the one at the end of
    // the path must not lead to a doubled separator.
    EXPECT_EQ(find(first + "\"Main Directory\"=\"C:\\\\Games\\\\Albia\\\\\"\n"), games + "/Albia/objects");
    EXPECT_EQ(find(first + "\"Main Directory\"=\"C:\\\\Games\"\n"), games + "/Objects doesn't exist.");
    unsetenv("WINEPREFIX");
}
