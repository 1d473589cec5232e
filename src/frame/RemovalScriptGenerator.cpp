#include "frame/RemovalScriptGenerator.h"

#include <set>
#include <string_view>
#include <vector>

#include "ScriptTuple.h"
#include "app/AsciiText.h"
#include "caos/CAOSSyntax.h"
#include "caos/CAOSTokens.h"
#include "caos/CosScripts.h"
#include "caos/RemovalSection.h"

namespace {

constexpr int creatureFamily = 4;
constexpr int firstOwnSpecies = 1000; // the games' own agents have lower numbers

// The agents that some code makes.
struct MadeAgents {
    std::set<ScriptTuple> types; // with event 0
    bool hasUnknownTypes = false;
};

// What a file puts into the game.
struct Installed {
    MadeAgents byInstalling;
    MadeAgents byEvents;
    std::set<ScriptTuple> events;
};

// Notes each command that makes an agent, such as "new: simp 2 15 1000".
void AddMadeAgents(const std::string& code, const CAOSSyntax& syntax, MadeAgents& made) {
    static const std::set<std::string> creatureWords{"crea", "crag", "gene"};
    std::vector<CAOSToken> tokens = Tokenize(code);
    std::erase_if(tokens, [](const CAOSToken& token) { return token.IsTrivia(); });
    for (std::size_t i = 0; i + 4 < tokens.size(); ++i) {
        const std::string kind = ToLowerCopy(tokens[i + 1].text);
        if (ToLowerCopy(tokens[i].text) != "new:" || creatureWords.contains(kind)) continue;
        const auto family = ParseInteger(tokens[i + 2].text);
        const auto genus = ParseInteger(tokens[i + 3].text);
        const auto species = ParseInteger(tokens[i + 4].text);
        if (syntax.FindClassifierCommand("new: " + kind) && family && genus && species)
            made.types.insert({*family, *genus, *species, 0});
        else
            made.hasUnknownTypes = true;
    }
}

void AddInstalled(const std::string& text, const CAOSSyntax& syntax, Installed& installed) {
    for (const CosScriptBlock& script : SplitCosScripts(text)) {
        if (script.kind == CosScriptKind::Install) AddMadeAgents(script.text, syntax, installed.byInstalling);
        if (script.kind != CosScriptKind::Event) continue;
        AddMadeAgents(script.text, syntax, installed.byEvents);
        installed.events.insert(script);
    }
}

// The types whose agents came with the file. Event scripts alone can be a change to the game's own agents.
std::set<ScriptTuple> InstalledTypes(const Installed& installed) {
    std::set<ScriptTuple> types = installed.byInstalling.types;
    for (const ScriptTuple& event : installed.events) {
        const ScriptTuple type{event.family, event.genus, event.species, 0};
        if (type.species >= firstOwnSpecies || installed.byEvents.types.contains(type) ||
            installed.byInstalling.hasUnknownTypes)
            types.insert(type);
    }
    // A 0 stands for any agent and family 4 for all creatures.
    std::erase_if(types, [](const ScriptTuple& type) {
        return type.family == 0 || type.genus == 0 || type.species == 0 || type.family == creatureFamily;
    });
    return types;
}

std::string Numbers(const ScriptTuple& agent) {
    return std::to_string(agent.family) + ' ' + std::to_string(agent.genus) + ' ' +
           std::to_string(agent.species);
}

// An empty line stands between the other scripts and the removal section.
std::string Separator(std::string_view fileText) {
    if (fileText.empty() || fileText == "\n" || fileText.ends_with("\n\n")) return {};
    return fileText.ends_with('\n') ? "\n" : "\n\n";
}

} // namespace

std::string GenerateRemovalCode(const std::vector<std::string>& texts, const CAOSSyntax& syntax,
                                int indentWidth) {
    Installed installed;
    for (const std::string& text : texts)
        AddInstalled(text, syntax, installed);

    std::string code;
    const std::string indent(static_cast<std::size_t>(indentWidth), ' ');
    for (const ScriptTuple& agent : InstalledTypes(installed))
        code += "enum " + Numbers(agent) + "\n" + indent + "kill targ\nnext\n";
    for (const ScriptTuple& event : installed.events)
        code += "scrx " + ClassifierText(event) + '\n';
    return code;
}

std::optional<RemovalScript> GenerateRemovalScript(const std::string& fileText, const CAOSSyntax& syntax,
                                                   int indentWidth) {
    const std::string code = GenerateRemovalCode({fileText}, syntax, indentWidth);
    if (code.empty()) return {};
    const std::string ordered = WithScriptsAboveRemoval(fileText);
    const auto old = FindRemovalSection(ordered);
    const std::string above = old ? ordered.substr(0, *old) : fileText + Separator(fileText);
    const std::size_t start =
        ordered == fileText ? old.value_or(fileText.size()) : PlaceForNewScript(fileText);
    return RemovalScript{start, above.substr(start) + "rscr\n" + code, above.size()};
}
