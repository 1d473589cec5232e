/*
 * Brings files from disk into an agent document. ImportAgentFiles hands each path to an Importer,
 * which stores it as a bundled file or cuts it into an install and a removal part with
 * CutAtRemoveScript. Install parts go into the agent at once, while removals are collected and
 * merged by AddRemovals after the last file, because the merge compares them with all scripts of
 * the agent. Failures are gathered as messages and don't stop the other files.
 */
#include "agenteditor/AgentFileImport.h"

#include <span>

#include <wx/log.h>
#include <wx/textbuf.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentNodes.h"
#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "caos/RemovalSection.h"
#include "caos/ScriptRanges.h"

namespace {

// With one line end. Empty when there is nothing but white space.
std::string JoinLines(std::span<const std::string_view> lines) {
    std::string script;
    for (const std::string_view line : lines)
        script.append(line) += '\n';
    // For nothing but white space the search gives npos, and npos + 1 is 0, so everything is
    // erased. Otherwise "a\n\n" ends up as "a\n".
    script.erase(script.find_last_not_of("\t\n ") + 1);
    return script.empty() ? script : script + '\n';
}

// On failure the error names the characters that can't be encoded.
bool EncodeOrExplain(const wxString& text, std::string& bytes, wxString& error) {
    wxString unsupported;
    return EncodeCreaturesText(text, bytes, &unsupported) ||
           Fail(error, FormatUnsupportedCharsMessage(unsupported));
}

// A line of a removal, such as "scrx 2 21 30000 9", cut at the type of agents that it names.
struct RemovalLine {
    // The parts are views into the line and hold only as long as its text. In the example "scrx"
    // is the start, the numbers 2 21 30000 are the type and 9 is in the end.
    std::string_view start;
    std::string_view type;
    std::string_view end;
};

RemovalLine ReadRemovalLine(std::string_view line) {
    std::size_t at = 0;
    const std::string command = ToLowerCopy(NextCosToken(line, at));
    // Lines with other commands, or with fewer than three numbers, come back whole as the start.
    // Their empty type tells callers that they name no agents.
    if (command != "enum" && command != "scrx") return {line, {}, {}};
    const std::size_t start = at;
    for (int number = 0; number < 3; ++number)
        if (!ParseInteger(NextCosToken(line, at))) return {line, {}, {}};
    return {line.substr(0, start), line.substr(start, at - start), line.substr(at)};
}

// Whether the removal has all lines of the older one, in their order. When all scripts are new, a type that
// none of them names can have become another one: the agents got new numbers.
bool HoldsLinesOf(std::string_view older, std::string_view removal, const std::vector<std::string>& scripts,
                  bool areAllNew) {
    const std::vector<std::string_view> lines = SplitLines(removal);
    // Moves only forward, which is what demands the order: older lines A, B are held by A, X, B
    // but not by B, A.
    auto next = lines.begin();
    return std::ranges::all_of(SplitLines(older), [&](std::string_view olderLine) {
        const auto [start, type, end] = ReadRemovalLine(olderLine);
        const bool isOutdated =
            areAllNew && !type.empty() && std::ranges::none_of(scripts, [&](const std::string& script) {
                return script.find(type) != script.npos;
            });
        // An outdated "scrx 2 21 30000 9" is also matched by "scrx 2 21 40000 9", since only the
        // type differs. Any other line has to be there unchanged.
        next = std::find_if(next, lines.end(), [&](std::string_view line) {
            const RemovalLine newer = ReadRemovalLine(line);
            return line == olderLine || (isOutdated && newer.start == start && newer.end == end);
        });
        if (next == lines.end()) return false;
        // Past the match, so that one line can't stand for two older ones.
        ++next;
        return true;
    });
}

// Among those of other files, and only as whole lines.
bool HoldsPart(const std::string& script, const std::string& part) {
    // The line end put before both lets a part match at the very start but never in the middle of
    // a line. Parts from JoinLines end with a line end, so their last line has to match whole,
    // too.
    return ("\n" + script).find("\n" + part) != std::string::npos;
}

void AddMissingParts(std::string& script, const std::vector<std::string>& parts) {
    // Looks in the script as it has grown so far: a part given twice in a row goes in once.
    for (const std::string& part : parts)
        if (!HoldsPart(script, part)) AppendToScript(script, part);
}

class Importer {
public:
    Importer(AgentDocument& document, int scriptAgent) : document(document), scriptAgent(scriptAgent) {
        const AgentBlock* agent = ItemAt(document.agents, scriptAgent);
        // Has to be read before the first Add, which can give the agent its first script.
        result.hadScripts = agent && !agent->scripts.empty();
    }

    void Add(const wxString& path, bool isScript) {
        const wxString name = wxFileName(path).GetFullName();
        if (isScript && !ItemAt(document.agents, scriptAgent)) {
            ReportMissingAgent();
            return;
        }
        std::vector<std::uint8_t> bytes;
        wxString error;
        // The first step that fails ends the chain and leaves its reason in `error`.
        const bool isAdded = ReadFileBytes(path, bytes, error) &&
                             (isScript ? AddScript(bytes, error) : AddFile(name, std::move(bytes), error));
        if (!isAdded) result.failures.push_back(name + ": " + error);
    }

    // Call it once, after the last Add. The :: in it picks the free function over this method of
    // the same name.
    void AddRemovals() {
        if (result.removals.empty()) return;
        // In range, because removals are only collected after Add has found the agent.
        AgentBlock& agent = document.agents[static_cast<std::size_t>(scriptAgent)];
        const std::string before = agent.removeScript;
        ::AddRemovals(agent.removeScript, result.removals, agent.scripts, !result.hadScripts);
        // With nothing new the list is emptied, so the caller sees no removals to pass on to an
        // open tab.
        if (agent.removeScript == before) return result.removals.clear();
        agent.hasRemoveScript = true;
    }

    AgentImport result;

private:
    // Once, however many scripts there are.
    void ReportMissingAgent() {
        // exchange returns the old value: false the first time, true from then on.
        if (std::exchange(hasReportedAgent, true)) return;
        result.failures.push_back("Add an agent block to this document before adding scripts.");
    }

    bool AddFile(const wxString& name, std::vector<std::uint8_t> bytes, wxString& error) {
        BundledFile file;
        // Encoded before anything is stored, so a refused name leaves the document as it was.
        if (!EncodeOrExplain(name, file.name, error)) return false;
        file.compressed = true;
        file.data = std::move(bytes);
        document.files.push_back(std::move(file));
        const int position = static_cast<int>(document.files.size()) - 1;
        // Needs the position of a file that is already in the document, hence after push_back.
        AddFileToDependencies(document, position);
        result.last = {AgentNode::File, 0, position};
        return true;
    }

    bool AddScript(const std::vector<std::uint8_t>& bytes, wxString& error) {
        std::string text;
        // Unix line ends, as the code after this cuts and compares lines at "\n".
        const wxString decoded = wxTextBuffer::Translate(DecodeTextFileBytes(bytes), wxTextFileType_Unix);
        if (!EncodeOrExplain(decoded, text, error)) return false;
        AgentScripts scripts = CutAtRemoveScript(text);
        if (scripts.install.empty() && scripts.removal.empty())
            return Fail(error, "no script content was found");

        AgentBlock& agent = document.agents[static_cast<std::size_t>(scriptAgent)];
        // Holds for a file with nothing but a removal; an install part replaces it below.
        result.last = {AgentNode::RemoveScript, scriptAgent};
        if (!scripts.install.empty()) {
            agent.scripts.push_back(std::move(scripts.install));
            result.last = {AgentNode::InstallScript, scriptAgent, static_cast<int>(agent.scripts.size()) - 1};
        }
        // Not merged yet: scripts from later files can still name the agents that it removes.
        if (!scripts.removal.empty()) result.removals.push_back(std::move(scripts.removal));
        return true;
    }

    AgentDocument& document;
    const int scriptAgent;
    bool hasReportedAgent = false;
};

} // namespace

// Takes the extension without its dot and in any case, so "WAV" gives 1. Whatever the table lacks,
// an empty extension included, counts as an image.
std::uint32_t DependencyCategoryFromExtension(const wxString& extension) {
    constexpr std::uint32_t images = 2;
    static const std::map<wxString, std::uint32_t> categories{
        {"wav", 1},      {"mng", 1},   {"ogg", 1},         {"gen", 3},       {"gno", 3},      {"att", 4},
        {"blk", 6},      {"blk32", 6}, {"catal", 7},       {"catalogue", 7}, {"agent", 11},   {"agents", 11},
        {"oeagent", 11}, {"pray", 11}, {"seamonkeys", 11}, {"oeshad", 12},   {"creature", 10}};
    const auto found = categories.find(extension.Lower());
    return found == categories.end() ? images : found->second;
}

AgentScripts CutAtRemoveScript(const std::string& fileText) {
    const std::string text = WithScriptsAboveRemoval(fileText);
    // The lines are views into `text`, which must stay unchanged until JoinLines has copied them.
    std::vector<std::string_view> lines = SplitLines(text);
    const std::vector<ScriptRange> ranges = FindScriptRanges(text);
    const auto removal = std::ranges::find_if(
        ranges, [](const ScriptRange& range) { return range.header.kind == CosScriptKind::Remove; });
    if (removal == ranges.end()) return {JoinLines(lines), ""};

    // Code can follow the header in its line.
    const auto header = lines.begin() + removal->firstLine;
    std::size_t afterWord = 0;
    NextCosToken(*header, afterWord);
    // "rscr enum 2 21 30000" keeps "enum 2 21 30000". When nothing follows the word, the search
    // gives npos, min turns that into the whole length, and the emptied line is erased below.
    header->remove_prefix(std::min(header->find_first_not_of("\t ,", afterWord), header->size()));
    const auto code = header->empty() ? lines.erase(header) : header;

    // Comments right above the header belong to the removal.
    auto first = code;
    // The test for begin comes first, as first[-1] is only valid behind it.
    while (first != lines.begin() && IsBlankOrComment(first[-1]))
        --first;
    // Blank lines passed on the way up are dropped from the top of the removal.
    const auto start = std::find_if(first, lines.end(), [](auto line) { return !TrimAscii(line).empty(); });
    return {JoinLines({lines.begin(), first}), JoinLines({start, lines.end()})};
}

void AppendToScript(std::string& script, const std::string& part) {
    // Both searches come before the erase, since they give positions in the unchanged script.
    const std::size_t end = FindClosingWord(script);
    const std::vector<ScriptRange> ranges = FindScriptRanges(script);
    const bool endsInEvent = !ranges.empty() && ranges.back().header.kind == CosScriptKind::Event;
    // The word that closes an event script at the end has to stay, or the part would become code
    // of that event.
    if (end != script.npos && !endsInEvent) script.erase(end, closingWord.size());
    if (!script.empty() && !script.ends_with('\n')) script += '\n';
    script += part;
}

// With lines A, B in the remove script, removals A, B, C replace it, so nothing is doubled.
// Removals A, C lack B, so they are appended instead: A, B, A, C.
void AddRemovals(std::string& removeScript, const std::vector<std::string>& removals,
                 const std::vector<std::string>& scripts, bool areAllNew) {
    std::string together;
    AddMissingParts(together, removals);
    if (HoldsLinesOf(removeScript, together, scripts, areAllNew))
        removeScript = together;
    else
        AddMissingParts(removeScript, removals);
}

// For a line "enum 2 21 30000" it is true when a removed script has these numbers in its text and
// no staying one has. One such line is enough.
bool RemovesAgentsOnlyOf(const std::vector<std::string_view>& removed,
                         const std::vector<std::string_view>& staying, const std::string& removeScript) {
    if (staying.empty()) return false; // newer versions can follow
    return std::ranges::any_of(SplitLines(removeScript), [&](std::string_view line) {
        const std::string_view type = ReadRemovalLine(line).type;
        const auto hasType = [&](std::string_view script) { return script.find(type) != script.npos; };
        return !type.empty() && std::ranges::any_of(removed, hasType) &&
               std::ranges::none_of(staying, hasType);
    });
}

int AgentForScripts(const AgentDocument& document, const std::optional<NodeKey>& current, int lastShown) {
    const auto hasScripts = [](const AgentBlock& agent) { return agent.type != AgentType::EGGS; };
    const bool isInAgent = current && IsInsideAgent(current->kind);
    // When the current row is in no agent, lastShown simply gets tried twice. An egg layer in
    // either place is passed over, and the search below starts from the first agent.
    for (const int position : {isInAgent ? current->agent : lastShown, lastShown})
        if (const AgentBlock* agent = ItemAt(document.agents, position); agent && hasScripts(*agent))
            return position;
    const auto found = std::ranges::find_if(document.agents, hasScripts);
    return found == document.agents.end() ? -1 : static_cast<int>(found - document.agents.begin());
}

AgentImport ImportAgentFiles(AgentDocument& document, const std::vector<wxString>& paths, int scriptAgent,
                             bool allAreScripts) {
    const wxLogNull silent; // the report tells what failed
    Importer importer(document, scriptAgent);
    for (const wxString& path : paths)
        importer.Add(path, allAreScripts || wxFileName(path).GetExt().IsSameAs("cos", false));
    importer.AddRemovals();
    // The result is a member, so it would be copied without the explicit move.
    return std::move(importer.result);
}
