/*
 * Looks up files that an agent requires, first inside the document and then on disk, and compares
 * both the bytes and the path that come back. The game is never connected here, so the folders can
 * be found only from the place of the COB.
 */
#include "cobeditor/RequiredFileLookup.h"

#include "cobeditor/PumpCob.h"
#include "connection/GameConnection.h"
#include "formats/RawBytes.h"
#include "support/TestFolder.h"

TEST(CobeditorRequiredFileLookup, LooksIntoTheDocumentAndAroundIt) {
    const TestFolder folder;
    folder.Write("Game/Images/PUMP.S16", "images");
    folder.Write("Game/Sounds/gate.wav", "sounds");
    folder.Write("Game/Objects/Mine/near.s16", "beside");
    folder.Write("Game/Objects/images/deep.s16", "deeper");
    // This file lies above the game folder, where names with ".." would lead if they were
    // followed.
    folder.Write("secret.s16", "secret");
    const wxString cob = folder.Path("Game/Objects/Mine/pump.cob");
    const CobDocument document = PumpCob();
    GameConnection game;

    const struct {
        const char* name;
        const char* content; // empty: not found
        const char* path;
    } cases[] = {
        {"GAT2.WAV", "RIFF", ""},
        {"sub\\gat2.wav", "RIFF", ""},
        {"near.s16", "beside", "Game/Objects/Mine/near.s16"},
        {"deep.s16", "deeper", "Game/Objects/images/deep.s16"},
        {"pump.s16", "images", "Game/Images/PUMP.S16"},
        {"gate.wav", "sounds", "Game/Sounds/gate.wav"},
        {"../../../secret.s16", "", ""},
        {"..\\..\\..\\secret.s16", "", ""},
        {"..", "", ""},
        {"", "", ""},
    };
    for (const auto& each : cases) {
        const auto found = FindRequiredFile(each.name, document, cob, game);
        EXPECT_EQ(found ? Text(found->data) : "", each.content) << each.name;
        EXPECT_EQ(found ? found->path : wxString(), *each.path ? folder.Path(each.path) : wxString());
    }
    // Without a COB path there is no folder to search, but embedded files are still found.
    EXPECT_TRUE(FindRequiredFile("gat2.wav", document, "", game));
    EXPECT_FALSE(FindRequiredFile("near.s16", document, "", game));
}
