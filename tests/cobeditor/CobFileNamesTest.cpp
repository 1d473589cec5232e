/*
 * Checks names for files in a COB: four plain characters, then .s16 or .wav in either case, and no
 * name twice. NameRequiredFile compares with one agent's list and NameEmbeddedFile with the
 * embedded files of the document; each returns a problem, or nothing if the name will do.
 */
#include "cobeditor/CobFileNames.h"

#include "cobeditor/PumpCob.h"

TEST(CobeditorCobFileNames, HaveFourCharactersAndOneOfTwoTypes) {
    const CobDocument document = PumpCob();
    const struct {
        const wchar_t* name;
        const char* requiredTitle; // empty: the name is fine
        const char* embeddedTitle;
    } cases[] = {
        {L"CMAC.WAV", "", ""},
        {L"cmac.s16", "", ""},
        {L"cmac.spr", "Invalid filename", "Unsupported File Type"},
        {L"cma.s16", "Invalid filename", "Invalid Filename"},
        {L"cmacx.s16", "Invalid filename", "Invalid Filename"},
        {L"cma好.s16", "Invalid filename", "Invalid Filename"},
        {L"Pump.S16", "Duplicate filename", ""},
        {L"GAT2.wav", "Duplicate filename", "Duplicate Filename"},
    };
    // Case is ignored when names are compared. Pump.S16 clashes only with the agent's pump.s16,
    // GAT2.wav with both lists.
    for (const auto& each : cases) {
        CobRequiredFile required;
        CobEmbeddedFile embedded;
        const auto requiredProblem = NameRequiredFile(each.name, document.agents[0], required);
        const auto embeddedProblem = NameEmbeddedFile(each.name, document, embedded);
        EXPECT_EQ(requiredProblem ? requiredProblem->title : wxString(), each.requiredTitle) << each.name;
        EXPECT_EQ(embeddedProblem ? embeddedProblem->title : wxString(), each.embeddedTitle) << each.name;
    }
    // The name is stored as typed, capitals included.
    CobRequiredFile sound;
    NameRequiredFile("CMAC.WAV", document.agents[1], sound);
    EXPECT_EQ(sound.name, "CMAC.WAV");
    EXPECT_EQ(sound.type, CobSound);
    EXPECT_EQ(NameRequiredFile("Pump.s16", document.agents[0], sound)->text,
              "A required file called 'Pump.s16' already exists for this agent.");
}
