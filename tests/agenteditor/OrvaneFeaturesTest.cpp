/*
 * Looks for the first thing in an agent document that ties it to Orvane: a stored file, a
 * dependency or a command in a script. The three builders each make a document with one such
 * candidate, and FindOrvaneFeature must describe it or return an empty text. The last test covers
 * the file extension such documents are saved with.
 */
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
    // The dependency belongs to the second agent, so the search has to go past the first, which is
    // empty.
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
    // Makes shin an edition command in both places of the syntax: the flag of its entry and the
    // set of edition commands.
    CAOSSyntaxEntry shine;
    shine.name = "shin";
    shine.kind = CAOSSyntaxKind::Command;
    shine.isEditionCommand = true;
    syntax.AddEntry(shine);
    syntax.editionCommands.insert("C shin");

    // The same kind of file is reported for other agents, but not when the agent's type is MONK.
    AgentDocument monkey = WithFile("x.s32");
    monkey.agents[0].type = AgentType::MONK;
    // These are 6 + 54 = 60 characters. The script below adds three more, and the result must stop
    // after the 60 and continue with dots.
    const std::string cutOff = "snde \"" + std::string(54, 'x');
    const struct {
        AgentDocument document;
        wxString feature; // empty: any game can use it
        GameVersion game = GameVersion::C3;
    } cases[] = {
        {WithFile("x.s3"), ""},
        {WithFile("s32"), ""},
        {WithFile("ICON.S32"), "the file \"ICON.S32\""},
        {WithFile("back.BLK32"), "the file \"back.BLK32\""},
        {WithFile("a.oeshad"), "the file \"a.oeshad\""},
        {WithFile("png.c16", "\5abc"), "the file \"png.c16\""},
        {WithFile("common.c16", "\1abc"), ""},
        {WithFile("cut off.blk", "\5ab"), ""},
        {WithDependency("a", 12), "the dependency \"a\""},
        {WithDependency("a.s32", 2), "the dependency \"a.s32\""},
        {WithDependency("a.c16", 2), ""},
        {monkey, ""},
        {WithScript("inst shin shin", false), "shin in \"Pump - Script 2\""},
        {WithScript("inst snde \"boing\"", true), "snde \"boing\" in \"Pump - Remove Script\""},
        {WithScript((cutOff + "yz\"").c_str(), false), cutOff + "... in \"Pump - Script 2\""},
        {WithScript("shin", false), "", GameVersion::C2},
        {WithScript("inst", false), ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FindOrvaneFeature(c.document, c.game, syntax), c.feature);
}

// Replaces only a last .agent or .agents and otherwise appends. Dots in folder names don't count,
// nor does the one that starts the name in /a/.agent. An extension that already fits stays as
// typed, even in capitals, and double slashes are kept.
TEST(AgenteditorOrvaneFeatures, HaveAnExtension) {
    const std::pair<const char*, const char*> cases[] = {
        {"/a.b/c.agent", "/a.b/c.oeagent"},  {"/a.b/report", "/a.b/report.oeagent"},
        {"x.OEAGENT", "x.OEAGENT"},          {"/a/.agent", "/a/.agent.oeagent"},
        {"/a/b.c.agents", "/a/b.c.oeagent"}, {"/a//x.agent", "/a//x.oeagent"}};
    for (const auto& [path, expected] : cases)
        EXPECT_EQ(ForceOrvaneExtension(path), expected);
}
