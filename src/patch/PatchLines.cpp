#include "patch/PatchLines.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>
#include <sstream>

#include "app/AsciiText.h"

namespace WorldPatch {

std::string_view Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    const std::size_t first = text.find_first_not_of(blanks);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::string FirstWordLower(std::string_view line) {
    return ToLowerCopy(TakeWord(line));
}

std::optional<ScriptTuple> ParseClassifier(std::string_view line) {
    TakeWord(line);
    // The launcher reads them with a stream, which takes "4x" as 4.
    std::istringstream stream{std::string(line)};
    stream.imbue(std::locale::classic());
    ScriptTuple numbers;
    if (stream >> numbers.family >> numbers.genus >> numbers.species >> numbers.event) return numbers;
    return {};
}

std::optional<std::vector<int>> ReadNumbers(std::string_view line, int wordsToSkip) {
    for (; wordsToSkip > 0; --wordsToSkip)
        TakeWord(line);
    std::vector<int> numbers;
    for (std::string word(TakeWord(line)); !word.empty(); word = TakeWord(line)) {
        char* end = nullptr;
        const long long number = std::strtoll(word.c_str(), &end, 10);
        if (end != word.c_str() + word.size()) return {};
        using Limits = std::numeric_limits<int>;
        numbers.push_back(static_cast<int>(std::clamp<long long>(number, Limits::min(), Limits::max())));
    }
    return numbers;
}

std::vector<PatchLine> SplitPatchLines(std::string_view text) {
    std::vector<PatchLine> lines;
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = std::min(text.find('\n', begin), text.size() - 1) + 1;
        lines.push_back({Trim(text.substr(begin, end - begin)), begin, end});
        begin = end;
    }
    return lines;
}

std::vector<PatchLine> SplitBodyLines(std::string_view text) {
    std::vector<PatchLine> lines = SplitPatchLines(text);
    std::erase_if(lines, [](const PatchLine& line) { return line.text.empty() || line.text[0] == '*'; });
    return lines;
}

std::optional<std::string> MarkedText(std::string_view line, char marker) {
    if (line.size() < 2 || line[0] != marker || line[1] != ' ') return {};
    return std::string(line.substr(2));
}

std::string ProblemPrefix(std::string_view line) {
    return "line \"" + std::string(line.substr(0, 40)) + "\": ";
}

void AppendScriptLine(std::string& script, std::string_view line) {
    if (!script.empty()) script += ',';
    script += Trim(line);
}

bool IsEndmLine(std::string_view line) {
    const std::string_view text = Trim(line);
    return text == "endm" || (text.size() >= 6 && text.ends_with(",endm"));
}

std::vector<std::string> SplitAtCommas(std::string_view script) {
    std::vector<std::string> pieces(1);
    bool inBrackets = false;
    for (const char c : script) {
        if (c == '[') inBrackets = true;
        if (c == ']') inBrackets = false;
        if (c == ',' && !inBrackets)
            pieces.emplace_back();
        else
            pieces.back() += c;
    }
    return pieces;
}

int BlockDepthChange(std::string_view lowerWord) {
    constexpr std::array openers{"doif", "loop", "reps", "enum", "esee",
                                 "etar", "etch", "ermn", "escn", "subr"};
    constexpr std::array closers{"endi", "untl", "ever", "repe", "next", "nscn", "retn"};
    if (std::ranges::find(openers, lowerWord) != openers.end()) return 1;
    return std::ranges::find(closers, lowerWord) != closers.end() ? -1 : 0;
}

std::string DetectLineEnding(std::string_view text) {
    const std::size_t lineFeed = text.find('\n');
    const bool hasReturn = lineFeed != text.npos && lineFeed > 0 && text[lineFeed - 1] == '\r';
    return hasReturn ? "\r\n" : "\n";
}

std::string ConvertLineEndings(const std::string& text, const std::string& lineEnding) {
    std::string converted;
    for (const char c : text)
        if (c == '\n')
            converted += lineEnding;
        else
            converted += c;
    return converted;
}

} // namespace WorldPatch
