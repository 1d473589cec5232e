#include "formats/AgentDocumentFile.h"
#include "formats/AgentTags.h"
#include "formats/DamagedBytes.h"
#include "formats/PraySource.h"
#include "formats/RawBytes.h"
#include "formats/SampleAgents.h"
#include "support/TestFolder.h"

// Damaged files give an error text or something that can be saved and read again.

namespace {

std::string TagsOf(const AgentBlock& agent) {
    TagBlock tags;
    AgentToTags(agent, tags);
    return Text(WriteTagBlock(tags));
}

// Uncompressed, so that the damage reaches the tags.
std::string PlainFile() {
    return "PRAY" + PlainChunk("DSAG", "Pump", TagsOf(PumpAgent())) +
           PlainChunk("EGGS", "Eggs", TagsOf(EggAgent())) + PlainChunk("FILE", "a.wav", "RIFF");
}

std::string PackedFile() {
    return "PRAY" + PackedChunk("DSAG", "Pump", TagsOf(PumpAgent())) +
           PackedChunk("FILE", "a.wav", std::string(500, 'a'));
}

std::string Source() {
    PraySourceDocument document;
    for (const AgentBlock& agent : {PumpAgent(), EggAgent()}) {
        document.blocks.push_back({AgentTypeCode(agent.type), agent.chunkName, {}});
        AgentToTags(agent, document.blocks.back().tags);
    }
    return WritePraySource(document) + "(- \"x\" -) inline FILE \"a\" \"b\" # end\n";
}

void ForgetLoadedBytes(AgentDocument& document) {
    for (AgentBlock& agent : document.agents) {
        agent.rawChunkValid = false;
        agent.rawChunkData.clear();
        agent.rawChunkCompressed.clear();
    }
}

} // namespace

TEST(FormatsDamagedAgentFiles, AreRefusedOrLoaded) {
    const TestFolder folder;
    const std::vector<std::uint8_t> files[] = {Bytes(PlainFile()), Bytes(PackedFile())};
    ForEachDamage([&](unsigned seed) {
        DamagedBytes damage(seed);
        const std::vector<std::uint8_t> file = damage.Damage(files[damage.Below(2)]);
        AgentDocument document;
        wxString error;
        std::vector<std::uint8_t> saved;
        if (!LoadAgentDocument(folder.Write("damaged.agents", Text(file)), document, error)) {
            EXPECT_FALSE(error.empty());
            return;
        }
        ForgetLoadedBytes(document);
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
        const std::string text = WritePraySource(document);
        EXPECT_TRUE(ParsePraySource(text, document, error)) << error;
        EXPECT_EQ(WritePraySource(document), text);
    });
}
