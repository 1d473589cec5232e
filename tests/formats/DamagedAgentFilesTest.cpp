/*
 * Feeds seeded damage to the binary agent file reader and to the PRAY source reader, and accepts
 * two outcomes: a refusal with an error text, or a document that survives a round trip. What loads
 * is written, read back and written again, and the two written forms must be equal. The damaged
 * input itself is not the yardstick, since the writer need not lay things out as the input did. A
 * round's input depends on its seed alone, so a failing round can be repeated.
 */
#include "formats/AgentDocumentFile.h"
#include "formats/AgentTags.h"
#include "formats/DamagedBytes.h"
#include "formats/PraySource.h"
#include "formats/RawBytes.h"
#include "formats/SampleAgents.h"
#include "support/TestFolder.h"

// Damaged files give an error text or something that can be saved and read again.

namespace {

// Damage to a whole file mostly breaks its frame, so some files have an unbroken frame around damaged tags.
std::vector<std::uint8_t> DamagedFile(DamagedBytes& damage) {
    // The statics are built in the first round and shared by the later ones. Damage takes its
    // bytes by value, so they stay whole.
    static const std::string pump = TagsOf(PumpAgent());
    static const std::string eggs = TagsOf(EggAgent());
    static const std::string plain = "PRAY" + PlainChunk("DSAG", "Pump", pump) +
                                     PlainChunk("EGGS", "Eggs", eggs) + PlainChunk("FILE", "a.wav", "RIFF");
    static const std::string packed =
        "PRAY" + PackedChunk("DSAG", "Pump", pump) + PackedChunk("FILE", "a.wav", std::string(500, 'a'));
    // This draw comes before those of the damage, so a new case would change what a given seed
    // yields.
    switch (damage.Below(4)) {
    case 0:
        return damage.Damage(Bytes(plain));
    case 1:
        return damage.Damage(Bytes(packed));
    case 2:
        return Bytes("PRAY" + PlainChunk("DSAG", "Pump", Text(damage.Damage(Bytes(pump)))));
    default:
        return Bytes("PRAY" + PackedChunk("EGGS", "Eggs", Text(damage.Damage(Bytes(eggs)))));
    }
}

std::string Source() {
    PraySourceDocument document;
    for (const AgentBlock& agent : {PumpAgent(), EggAgent()}) {
        document.blocks.push_back({AgentTypeCode(agent.type), agent.chunkName, {}});
        AgentToTags(agent, document.blocks.back().tags);
    }
    return WritePraySource(document) + "(- \"x\" -) inline FILE \"a\" \"b\" # end\n";
}

} // namespace

TEST(FormatsDamagedAgentFiles, AreRefusedOrLoaded) {
    ForEachDamage([&](unsigned seed) {
        const TestFolder folder;
        DamagedBytes damage(seed);
        const std::string file = Text(DamagedFile(damage));
        AgentDocument document;
        wxString error;
        std::vector<std::uint8_t> saved;
        if (!LoadAgentDocument(folder.Write("damaged.agents", file), document, error)) {
            EXPECT_FALSE(error.empty());
            return;
        }
        // The second save below does not empty rawChunk, so the comparison also covers agents just
        // as the load left them.
        for (AgentBlock& agent : document.agents)
            agent.rawChunk = {};
        if (!SerializeAgentDocument(document, saved, error)) {
            EXPECT_FALSE(error.empty());
            return;
        }
        std::vector<std::uint8_t> savedAgain;
        EXPECT_TRUE(LoadAgentDocument(folder.Write("saved.agents", Text(saved)), document, error)) << error;
        EXPECT_TRUE(SerializeAgentDocument(document, savedAgain, error)) << error;
        EXPECT_EQ(saved, savedAgain);
    });
}

TEST(FormatsDamagedAgentFiles, SourceTextsAreRefusedOrRead) {
    const std::vector<std::uint8_t> source = Bytes(Source());
    ForEachDamage([&](unsigned seed) {
        PraySourceDocument document;
        wxString error;
        if (!ParsePraySource(Text(DamagedBytes(seed).Damage(source)), document, error)) {
            EXPECT_TRUE(error.StartsWith("PRAY source line ")) << error;
            return;
        }
        // The damaged text may be laid out differently, so the comparison starts from the writer's
        // own first result.
        const std::string text = WritePraySource(document);
        EXPECT_TRUE(ParsePraySource(text, document, error)) << error;
        EXPECT_EQ(WritePraySource(document), text);
    });
}
