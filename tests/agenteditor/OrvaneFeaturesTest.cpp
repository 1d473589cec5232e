#include "agenteditor/OrvaneFeatures.h"

#include "formats/SampleAgents.h"
#include "support/SmallSyntax.h"

namespace {

AgentDocument WithFile(const char* name, const char* bytes = "") {
    AgentDocument document;
    document.agents = {PumpAgent()};
    document.files = {{name, false, Bytes(bytes)}};
    return document;
}

AgentDocument WithDependency(const char* name, std::uint32_t category) {
    AgentDocument document;
    document.agents = {{}, {}};
    document.agents[1].dependencies = {{name, category}};
    return document;
}

AgentDocument WithScript(const char* script, bool isRemoval) {
    AgentDocument document;
    document.agents = {PumpAgent()};
    (isRemoval ? document.agents[0].removeScript : document.agents[0].scripts[1]) = script;
    return document;
}

} // namespace

TEST(AgenteditorOrvaneFeatures, AreFoundInNamesAndScripts) {
    CAOSSyntax syntax = SmallSyntax();
    CAOSSyntaxEntry shine;
    shine.name = "shin";
    shine.kind = CAOSSyntaxKind::Command;
    shine.isEditionCommand = true;
    syntax.AddEntry(shine);
    syntax.editionCommands.insert("C shin");

    AgentDocument monkey = WithFile("x.s32");
    monkey.agents[0].type = AgentType::MONK;
    const struct {
        const char* what;
        AgentDocument document;
        bool expected;
        GameVersion game = GameVersion::C3;
    } cases[] = {
        {"nothing special", WithFile("x.s3"), false},
        {"only an ending", WithFile("s32"), false},
        {"sprite", WithFile("ICON.S32"), true},
        {"background", WithFile("back.BLK32"), true},
        {"shader", WithFile("a.oeshad"), true},
        {"png pictures", WithFile("a.c16", "\5abc"), true},
        {"common pictures", WithFile("a.c16", "\1abc"), false},
        {"cut off", WithFile("a.blk", "\5ab"), false},
        {"shader elsewhere", WithDependency("a", 12), true},
        {"sprite elsewhere", WithDependency("a.s32", 2), true},
        {"common dependency", WithDependency("a.c16", 2), false},
        {"Sea-Monkeys", monkey, false},
        {"install script", WithScript("shin", false), true},
        {"remove script", WithScript("inst shin", true), true},
        {"other game", WithScript("shin", false), false, GameVersion::C2},
        {"common script", WithScript("inst", false), false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(UsesOrvaneFeatures(c.document, c.game, syntax), c.expected) << c.what;
}

TEST(AgenteditorOrvaneFeatures, HaveAnExtension) {
    const std::pair<const char*, const char*> cases[] = {
        {"/a.b/c.agent", "/a.b/c.oeagent"},  {"/a.b/report", "/a.b/report.oeagent"},
        {"x.OEAGENT", "x.OEAGENT"},          {"/a/.agent", "/a/.agent.oeagent"},
        {"/a/b.c.agents", "/a/b.c.oeagent"}, {"/a//x.agent", "/a//x.oeagent"}};
    for (const auto& [path, expected] : cases)
        EXPECT_EQ(ForceOrvaneExtension(path), expected);
}
