/*
 * Turns the text of a script file into the pieces that a running game is sent, and into the labels
 * and counts shown for them. ScriptsToInject cuts and orders the scripts, FindRepeatedEventScript
 * looks through that list for a classifier used twice, and TextToInject words one script for the
 * version of the game. SplitScriptAtScrpLine works apart from these, on a single text that it cuts
 * around its header.
 */
#include "frame/InjectText.h"

#include <algorithm>
#include <string_view>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "caos/CAOSFormatter.h"
#include "caos/StatementHeads.h"

namespace {

int InjectOrder(const CosScriptBlock& script) {
    if (script.kind == CosScriptKind::Event) return 0;
    return script.kind == CosScriptKind::Install ? 1 : 2;
}

// The code alone, as the older games take it.
std::string OneLine(const std::string& code) {
    std::string line;
    EncodeCreaturesText(CAOSFormatter::ToSingleLine(DecodeCreaturesText(code)), line);
    return line;
}

// The code that follows the four numbers in the line of the header.
std::string_view CodeBehindHeader(std::string_view line) {
    // Five words, as "scrp" itself counts: "scrp 2 15 1000 9 stop" leaves "stop".
    std::size_t position = 0;
    for (int word = 0; word < 5; ++word)
        NextCosToken(line, position);
    return TrimAscii(line.substr(position));
}

} // namespace

bool HasScriptHeader(const std::string& text) {
    for (StatementHeads tokens(text); tokens.Next();)
        if (IsScriptHeader(tokens.Word())) return true;
    return false;
}

std::vector<CosScriptBlock> ScriptsToInject(const std::string& text) {
    std::vector<CosScriptBlock> scripts = SplitCosScripts(text);
    // An event script without code stays in the list; TextToInject still makes a "scrp" and "endm"
    // of it.
    std::erase_if(scripts, [](const CosScriptBlock& script) {
        return script.kind != CosScriptKind::Event && OneLine(script.text).empty();
    });
    // The sort is stable, so scripts of one kind keep their order in the file.
    std::ranges::stable_sort(scripts, {}, InjectOrder);
    return scripts;
}

const CosScriptBlock* FindRepeatedEventScript(const std::vector<CosScriptBlock>& scripts) {
    for (auto script = scripts.begin(); script != scripts.end(); ++script) {
        if (script->kind != CosScriptKind::Event) continue;
        const bool isRepeated = std::any_of(script + 1, scripts.end(), [&](const CosScriptBlock& later) {
            // Seen as its base, a script is compared by classifier alone; two with different code
            // still count as repeated.
            const ScriptTuple& classifier = later;
            return later.kind == CosScriptKind::Event && classifier == *script;
        });
        if (isRepeated) return &*script;
    }
    return nullptr;
}

std::string ScriptLabel(const CosScriptBlock& script) {
    if (script.kind == CosScriptKind::Event) return "Event " + ClassifierText(script);
    return script.kind == CosScriptKind::Install ? "Install" : "Remove";
}

std::string TextToInject(const CosScriptBlock& script, GameVersion version) {
    const bool isEvent = script.kind == CosScriptKind::Event;
    if (IsC3Era(version))
        return isEvent ? "scrp " + ClassifierText(script) + "\n" + script.text + "\nendm" : script.text;
    const std::string code = OneLine(script.text);
    if (!isEvent) return code;
    // Gives "scrp 2 15 1000 9 code,endm", or "scrp 2 15 1000 9 endm" without code.
    return "scrp " + ClassifierText(script) + (code.empty() ? " endm" : " " + code + ",endm");
}

void FormatInjectSummary(wxString& text, int count, const wxString& noun) {
    if (count <= 0) return;
    if (!text.empty()) text += ", ";
    text += wxString::Format("%d %s%s", count, noun, count == 1 ? "" : "s");
}

int SplitScriptAtScrpLine(const wxString& text, wxString& before, wxString& body, wxString* after) {
    const std::string bytes = text.utf8_string();
    const std::string_view all = bytes;
    // The lines are views into `bytes`, which startOf relies on to get offsets by subtracting
    // pointers.
    const std::vector<CodeLine> lines = ReadCodeLines(all);
    const auto header = std::ranges::find(lines, "scrp", &CodeLine::head);
    if (header == lines.end()) return -1;
    const auto startOf = [&](const CodeLine& line) {
        return static_cast<std::size_t>(line.text.data() - all.data());
    };
    // Without a line break find() gives npos; the minimum then makes this the size of the text,
    // and the body behind the header line is empty.
    const std::size_t bodyStart = std::min(all.find('\n', startOf(*header)), all.size() - 1) + 1;
    // Searched from the end, so the last line that begins with "endm" closes the script. Without
    // one, the body runs to the end of the text.
    const auto endm = std::find_if(lines.rbegin(), std::make_reverse_iterator(header),
                                   [](const CodeLine& line) { return line.head == "endm"; });
    const std::size_t end = endm == std::make_reverse_iterator(header) ? all.size() : startOf(*endm);

    std::string code(CodeBehindHeader(header->text));
    if (!code.empty()) code += '\n';
    code += all.substr(bodyStart, end - bodyStart);
    // If nothing but line breaks is there, npos + 1 is 0 and all of it goes.
    code.erase(code.find_last_not_of("\r\n") + 1);

    before = wxString::FromUTF8(std::string(TrimAsciiEnd(all.substr(0, startOf(*header)))));
    body = wxString::FromUTF8(code);
    if (after) {
        std::string_view rest = all.substr(end);
        TakeWord(rest);
        *after = wxString::FromUTF8(std::string(rest));
    }
    return header->number;
}
