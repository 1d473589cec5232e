#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ScriptTuple.h"

// The lines of world patches, read as the launcher reads them.
namespace WorldPatch {

// The text without blanks, tabs and line ends around it.
std::string_view Trim(std::string_view text);
std::string FirstWordLower(std::string_view line);

// The four numbers behind the line's first word. What follows them does not matter.
std::optional<ScriptTuple> ParseClassifier(std::string_view line);
// All words behind the first ones as numbers, which stop at the ends of 32 bits. None when a word is no
// number.
std::optional<std::vector<int>> ReadNumbers(std::string_view line, int wordsToSkip);

struct PatchLine {
    std::string_view text; // trimmed
    std::size_t begin = 0; // in the whole text
    std::size_t end = 0;   // behind the line feed
};

std::vector<PatchLine> SplitPatchLines(std::string_view text);
// The lines that are neither blank nor comments.
std::vector<PatchLine> SplitBodyLines(std::string_view text);

// The text of a line that begins with '-' or '+' and a blank.
std::optional<std::string> MarkedText(std::string_view line, char marker);

// How a problem quotes the line that it is about.
std::string ProblemPrefix(std::string_view line);

// Body lines of which each construct takes its own.
class BodyLines {
public:
    explicit BodyLines(std::string_view text) : lines(SplitBodyLines(text)) {}

    bool AtEnd() const { return next == lines.size(); }
    const PatchLine& Take() { return lines[next++]; }
    // The text of the next line, which stays; empty at the end.
    std::string_view Peek() const { return AtEnd() ? std::string_view() : lines[next].text; }
    std::size_t EndOfLastTaken() const { return next == 0 ? 0 : lines[next - 1].end; }

private:
    std::vector<PatchLine> lines;
    std::size_t next = 0;
};

// Scripts stand in one line, their statements separated by commas.
void AppendScriptLine(std::string& script, std::string_view line);
bool IsEndmLine(std::string_view line);
// The pieces between the commas that stand outside square brackets, exactly as they are.
std::vector<std::string> SplitAtCommas(std::string_view script);

// 1 for a word that opens a block of code, -1 for one that closes it, else 0.
int BlockDepthChange(std::string_view lowerWord);

// "\r\n" when the text's first line ends so, else "\n".
std::string DetectLineEnding(std::string_view text);
std::string ConvertLineEndings(const std::string& text, const std::string& lineEnding);

} // namespace WorldPatch
