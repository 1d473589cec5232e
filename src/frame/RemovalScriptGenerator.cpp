#include "frame/RemovalScriptGenerator.h"

#include <map>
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
    std::map<ScriptTuple, MadeAgents> byEvents; // by the type that has the event scripts
    std::set<ScriptTuple> events;
};

// Follows some code and notes the type of each agent that it makes. "new: simp 2 15 1000" names the type; in
// the older games the agent gets it afterwards, by "setv clas 34407424" or "setv cls2 2 13 4". There the
// owner of an event script can become another type, too, as a seed that grows does.
class MadeAgentsReader {
public:
    MadeAgentsReader(const CosScriptBlock& script, const CAOSSyntax& syntax, MadeAgents& made)
        : syntax(syntax), made(made), hasOwner(script.kind == CosScriptKind::Event) {
        for (const CAOSToken& token : Tokenize(script.text))
            if (!token.IsTrivia()) words.push_back(ToLowerCopy(token.text));
    }

    void Read() {
        static const std::set<std::string> otherTargets{"enum", "esee", "etch", "escn", "rtar", "star"};
        for (std::size_t i = 0; i + 1 < words.size(); ++i) {
            if (words[i] == "new:")
                ReadNew(i + 1);
            else if (otherTargets.contains(words[i]))
                getsTypeLater = false;
            else if (words[i] == "next" || words[i] == "nscn" ||
                     (words[i] == "targ" && words[i + 1] == "ownr"))
                getsTypeLater |= hasOwner;
            else if (words[i] == "subr")
                getsTypeLater = true; // whatever it is called for
            else if (getsTypeLater && (words[i + 1] == "clas" || words[i + 1] == "cls2"))
                ReadChangeOfType(i);
        }
    }

private:
    void ReadNew(std::size_t kind) {
        const std::string& word = words[kind];
        if (word == "part" || word == "gene") return; // no agents
        const bool isCreature = word == "crea" || word == "crag";
        const bool namesType = syntax.FindClassifierCommand("new: " + word);
        getsTypeLater = !isCreature && !namesType;
        if (!isCreature && namesType) AddType(NumberAt(kind + 1), NumberAt(kind + 2), NumberAt(kind + 3));
    }

    void ReadChangeOfType(std::size_t command) {
        const CAOSSyntaxEntry* entry = syntax.FindCommand(words[command]);
        if (words[command] != "setv") {
            made.hasUnknownTypes |= entry && entry->argumentTypes.starts_with('v'); // such as "addv clas 256"
        } else if (words[command + 1] == "cls2") {
            AddType(NumberAt(command + 2), NumberAt(command + 3), NumberAt(command + 4));
        } else {
            const auto packed = NumberAt(command + 2);
            const auto byteOf = [&](int shift) {
                return packed ? std::optional(*packed >> shift & 0xFF) : std::nullopt;
            };
            AddType(byteOf(24), byteOf(16), byteOf(8));
        }
    }

    std::optional<int> NumberAt(std::size_t i) const {
        return i < words.size() ? ParseInteger(words[i]) : std::nullopt;
    }

    void AddType(std::optional<int> family, std::optional<int> genus, std::optional<int> species) {
        if (family && genus && species)
            made.types.insert({*family, *genus, *species, 0});
        else
            made.hasUnknownTypes = true;
    }

    const CAOSSyntax& syntax;
    MadeAgents& made;
    const bool hasOwner;
    std::vector<std::string> words;
    bool getsTypeLater = hasOwner; // the agent in targ: the owner or the one that was made last
};

void AddInstalled(const std::string& text, const CAOSSyntax& syntax, Installed& installed) {
    for (const CosScriptBlock& script : SplitCosScripts(text)) {
        if (script.kind == CosScriptKind::Remove) continue;
        const bool isEvent = script.kind == CosScriptKind::Event;
        if (isEvent) installed.events.insert(script);
        MadeAgents& made = isEvent ? installed.byEvents[{script.family, script.genus, script.species, 0}]
                                   : installed.byInstalling;
        MadeAgentsReader(script, syntax, made).Read();
    }
}

// With the agents that its event scripts make, if they have event scripts, too.
void AddType(const ScriptTuple& type, const Installed& installed, std::set<ScriptTuple>& types) {
    const auto events = installed.byEvents.find(type);
    if (!types.insert(type).second || events == installed.byEvents.end()) return;
    for (const ScriptTuple& made : events->second.types)
        if (installed.byEvents.contains(made)) AddType(made, installed, types);
}

// The types whose agents came with the file. Event scripts alone can be a change to the game's own agents.
std::set<ScriptTuple> InstalledTypes(const Installed& installed) {
    std::set<ScriptTuple> types;
    for (const ScriptTuple& type : installed.byInstalling.types)
        AddType(type, installed, types);
    for (const auto& [type, unused] : installed.byEvents)
        if (type.species >= firstOwnSpecies || installed.byInstalling.hasUnknownTypes)
            AddType(type, installed, types);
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
