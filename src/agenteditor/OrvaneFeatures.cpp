#include "agenteditor/OrvaneFeatures.h"

#include "app/AsciiText.h"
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
    return IsEditionName(file.name) || (HasEnding(file.name, {".c16", ".s16", ".blk"}) &&
                                        file.data.size() >= 4 && (file.data[0] & CobImageCodec::pngFlag));
}

bool IsEditionDependency(const AgentDependency& dependency) {
    constexpr std::uint32_t shaders = 12;
    return dependency.category == shaders || IsEditionName(dependency.name);
}

bool HasEditionScript(const AgentBlock& agent, GameVersion game, const CAOSSyntax& syntax) {
    const auto usesEdition = [&](const std::string& script) {
        CAOSChecker checker(syntax, game);
        checker.Check(script);
        return checker.usesEditionCommand;
    };
    return std::ranges::any_of(agent.scripts, usesEdition) || usesEdition(agent.removeScript);
}

} // namespace

bool UsesOrvaneFeatures(const AgentDocument& document, GameVersion game, const CAOSSyntax& syntax) {
    if (IsSeaMonkeysDocument(document)) return false;
    // The names first: to check all scripts takes much longer.
    if (std::ranges::any_of(document.files, IsEditionFile)) return true;
    for (const AgentBlock& agent : document.agents)
        if (std::ranges::any_of(agent.dependencies, IsEditionDependency)) return true;
    return IsC3Era(game) && syntax.loaded &&
           std::ranges::any_of(document.agents, [&](const AgentBlock& agent) {
               return HasEditionScript(agent, game, syntax);
           });
}

wxString ForceOrvaneExtension(const wxString& path) {
    const wxFileName name(path);
    const wxString extension = name.GetExt();
    if (extension.IsSameAs("oeagent", false)) return path;
    return name.HasExt() ? path.Left(path.length() - extension.length()) + "oeagent" : path + ".oeagent";
}
