#include "frame/RemovalScriptGenerator.h"

#include <set>
#include <string_view>
#include <vector>

#include "ScriptTuple.h"
#include "app/AsciiText.h"
#include "caos/CAOSSyntax.h"
#include "caos/CAOSTokens.h"
#include "caos/CosScripts.h"
#include "caos/StatementHeads.h"

namespace {

constexpr int creatureFamily = 4;

// What a file puts into the game.
struct Installed {
    std::set<ScriptTuple> agents; // with event 0
    std::set<ScriptTuple> events;

    // A 0 stands for any agent and family 4 for all creatures: none of them came with the file.
    void AddAgent(int family, int genus, int species) {
        if (family != 0 && genus != 0 && species != 0 && family != creatureFamily)
            agents.insert({family, genus, species, 0});
    }
};

// Notes each command that makes an agent of a given classifier, such as "new: simp 2 15 1000".
void AddMadeAgents(const std::string& code, const CAOSSyntax& syntax, Installed& installed) {
    std::vector<CAOSToken> tokens = Tokenize(code);
    std::erase_if(tokens, [](const CAOSToken& token) { return token.IsTrivia(); });
    for (std::size_t i = 0; i + 4 < tokens.size(); ++i) {
        if (ToLowerCopy(tokens[i].text) != "new:") continue;
        if (!syntax.FindClassifierCommand("new: " + tokens[i + 1].text)) continue;
        const auto family = ParseInteger(tokens[i + 2].text);
        const auto genus = ParseInteger(tokens[i + 3].text);
        const auto species = ParseInteger(tokens[i + 4].text);
        if (family && genus && species) installed.AddAgent(*family, *genus, *species);
    }
}

void AddInstalled(const std::string& text, const CAOSSyntax& syntax, Installed& installed) {
    for (const CosScriptBlock& script : SplitCosScripts(text)) {
        if (script.kind == CosScriptKind::Install) AddMadeAgents(script.text, syntax, installed);
        if (script.kind != CosScriptKind::Event) continue;
        installed.AddAgent(script.family, script.genus, script.species);
        installed.events.insert(script);
    }
}

std::string Numbers(const ScriptTuple& agent) {
    return std::to_string(agent.family) + ' ' + std::to_string(agent.genus) + ' ' +
           std::to_string(agent.species);
}

// Where the removal section of a file begins.
std::optional<std::size_t> FindRemovalSection(std::string_view fileText) {
    for (const CodeLine& line : ReadCodeLines(fileText)) {
        if (line.head != "rscr") continue;
        return static_cast<std::size_t>(line.text.data() - fileText.data()) + line.headEnd - line.head.size();
    }
    return {};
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
    for (const ScriptTuple& agent : installed.agents)
        code += "enum " + Numbers(agent) + "\n" + indent + "kill targ\nnext\n";
    for (const ScriptTuple& event : installed.events)
        code += "scrx " + ClassifierText(event) + '\n';
    return code;
}

std::optional<RemovalScript> GenerateRemovalScript(const std::string& fileText, const CAOSSyntax& syntax,
                                                   int indentWidth) {
    const std::string code = GenerateRemovalCode({fileText}, syntax, indentWidth);
    if (code.empty()) return {};
    const std::string section = "rscr\n" + code;
    if (const auto start = FindRemovalSection(fileText)) return RemovalScript{*start, section};
    return RemovalScript{fileText.size(), Separator(fileText) + section};
}
