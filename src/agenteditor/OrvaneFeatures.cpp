/*
 * Looks for the first thing in an agent document that only the Orvane Edition can use, and puts
 * the edition's extension on a path. The search goes from the cheap to the costly: the bundled
 * files by name and first byte, then the dependencies of each agent, then a check of the scripts.
 * It stops at the first hit and returns a phrase such as: the file "x.s32".
 */
#include "agenteditor/OrvaneFeatures.h"

#include "agenteditor/AgentNodes.h"
#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "caos/CAOSChecker.h"
#include "caos/CAOSSyntax.h"
#include "formats/ImagePixels.h"

namespace {

bool HasEnding(const std::string& name, std::initializer_list<const char*> endings) {
    const std::string lower = ToLowerCopy(name);
    return std::ranges::any_of(endings, [&](const char* ending) { return lower.ends_with(ending); });
}

bool IsEditionName(const std::string& name) {
    return HasEnding(name, {".s32", ".blk32", ".oeshad"});
}

// The older formats can hold pictures that only the edition reads.
bool IsEditionFile(const BundledFile& file) {
    // The size is tested before the first byte is read, so that an empty or cut file counts as one
    // without the flag.
    return IsEditionName(file.name) || (HasEnding(file.name, {".c16", ".s16", ".blk"}) &&
                                        file.data.size() >= 4 && (file.data[0] & CobImageCodec::pngFlag));
}

bool IsEditionDependency(const AgentDependency& dependency) {
    constexpr std::uint32_t shaders = 12;
    return dependency.category == shaders || IsEditionName(dependency.name);
}

wxString Quote(const wxString& name) {
    return '"' + name + '"';
}

wxString FindEditionScript(const AgentDocument& document, GameVersion game, const CAOSSyntax& syntax) {
    constexpr std::size_t longest = 60;
    CAOSChecker checker(syntax, game);
    for (const NodeKey& key : ListAgentScripts(document)) {
        // ListAgentScripts has to give keys that FindAgentScript can find, because the result is
        // used without a test for null.
        checker.Check(*FindAgentScript(document, key));
        const wxString feature = DecodeCreaturesText(checker.editionFeature);
        if (feature.empty()) continue;
        return (feature.length() > longest ? feature.Left(longest) + "..." : feature) + " in " +
               Quote(AgentScriptTitle(document, key));
    }
    return {};
}

} // namespace

wxString FindOrvaneFeature(const AgentDocument& document, GameVersion game, const CAOSSyntax& syntax) {
    if (IsSeaMonkeysDocument(document)) return {};
    // The names first: to check all scripts takes much longer.
    for (const BundledFile& file : document.files)
        if (IsEditionFile(file)) return "the file " + Quote(DecodeCreaturesText(file.name));
    for (const AgentBlock& agent : document.agents)
        for (const AgentDependency& dependency : agent.dependencies)
            if (IsEditionDependency(dependency))
                return "the dependency " + Quote(DecodeCreaturesText(dependency.name));
    // In other games, or without loaded syntax, the scripts are not looked at, and the answer is
    // empty.
    return IsC3Era(game) && syntax.loaded ? FindEditionScript(document, game, syntax) : wxString();
}

wxString ForceOrvaneExtension(const wxString& path) {
    const wxFileName name(path);
    const wxString extension = name.GetExt();
    if (extension.IsSameAs("oeagent", false)) return path;
    // The dot stays in place: "a.agents" becomes "a.oeagent", and a bare "a" gets dot and
    // extension.
    return name.HasExt() ? path.Left(path.length() - extension.length()) + "oeagent" : path + ".oeagent";
}
