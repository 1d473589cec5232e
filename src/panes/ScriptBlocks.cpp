/*
 * Cuts a text into its event scripts, with the comments above them and their byte offsets.
 * ReadScriptBlocks hands the lines to a BlockReader, which is either between scripts and gathers
 * comments, or inside one and gathers its body. A block is stored when its closing word turns up,
 * so a script still open at the end of the text is dropped. ScriptWithHeader goes the other way
 * and builds text from the parts.
 */
#include "panes/ScriptBlocks.h"

#include "app/AsciiText.h"
#include "caos/CosScripts.h"

namespace {

// The classifier on a "scrp" line; `at` moves behind it.
std::optional<ScriptTuple> ReadScrpLine(std::string_view line, std::size_t& at) {
    if (ToLowerCopy(NextCosToken(line, at)) != "scrp") return {};
    return ReadScriptClassifier(line, at);
}

// Reads the lines of a text one after another.
class BlockReader {
public:
    void ReadLine(std::string_view line, std::size_t start, std::size_t next) {
        while (line.ends_with('\r')) // several after two conversions; the editor would give back one less
            line.remove_suffix(1);
        if (isInScript)
            ReadScriptLine(line, start);
        else
            ReadOuterLine(line, start, next);
    }

    std::vector<ScriptBlock> blocks;

private:
    void ReadScriptLine(std::string_view line, std::size_t start) {
        const std::size_t closing = FindClosingWord(line);
        if (closing == line.npos) return AddToBody(line);
        // Code in front of "endm" in the same line still belongs to the body.
        if (const std::string_view code = TrimAsciiEnd(line.substr(0, closing)); !code.empty())
            AddToBody(code);
        const std::size_t end = closing + closingWord.size();
        // Blanks behind "endm" belong to the script, other text does not. For a line that starts
        // at 100, "endm" with two blanks ends at 106, but "endm * x" at 104.
        open.end = start + (TrimAscii(line.substr(end)).empty() ? line.size() : end);
        blocks.push_back(std::move(open));
        Restart();
    }

    void AddToBody(std::string_view line) {
        // An empty body is no sign of the first line, as that line can be blank: a blank line and
        // "a" have to give "\na".
        if (!isFirstLine) open.body += '\n';
        open.body += line;
        isFirstLine = false;
    }

    void ReadOuterLine(std::string_view line, std::size_t start, std::size_t next) {
        const std::string_view code = TrimAscii(line);
        if (code.starts_with('*')) {
            if (comments.empty()) open.headerStart = start;
            // Blank lines are held back until another comment follows, so those right above the
            // "scrp" line stay out. "* a", a blank line and "* b" give "* a\n\n* b\n".
            comments.append(blankLines, '\n').append(line) += '\n';
            blankLines = 0;
        } else if (code.empty()) {
            blankLines += !comments.empty();
        } else if (!BeginScript(line, start, next)) {
            // Code between scripts parts the comments above it from the next script.
            Restart();
        }
    }

    bool BeginScript(std::string_view line, std::size_t start, std::size_t next) {
        std::size_t at = 0;
        const auto script = ReadScrpLine(line, at);
        if (!script) return false;
        open.script = *script;
        if (comments.empty()) open.headerStart = start;
        // Without the last line feed; with no comments there is nothing to take off.
        open.header = comments.substr(0, comments.size() - !comments.empty());
        open.start = start;
        open.bodyStart = next;
        // Has to be set before the rest of the line is read: an "endm" there calls Restart, which
        // clears it again.
        isInScript = true;
        const std::string_view rest = TrimAscii(line.substr(at));
        if (std::size_t behind = at; NextCosToken(line, behind).empty()) {
            open.remark = rest;
        } else {
            open.bodyStart = start + at;
            // The rest has lost its leading blanks, so its own offset is passed on to keep the end
            // of the block right.
            ReadScriptLine(rest, start + line.find(rest, at));
        }
        return true;
    }

    void Restart() {
        open = {};
        comments.clear();
        blankLines = 0;
        isInScript = false;
        isFirstLine = true;
    }

    ScriptBlock open;
    std::string comments; // those above the next script so far
    std::size_t blankLines = 0;
    bool isInScript = false;
    bool isFirstLine = true;
};

} // namespace

std::optional<ScriptTuple> ReadScrpLine(std::string_view line) {
    std::size_t at = 0;
    return ReadScrpLine(line, at);
}

std::vector<ScriptBlock> ReadScriptBlocks(std::string_view text) {
    BlockReader reader;
    for (std::size_t start = 0; start < text.size();) {
        // The last line can lack a line feed. In "ab\ncd" the second line ends at 5, and the next
        // start stays at 5, too, which ends the loop.
        const std::size_t end = std::min(text.find('\n', start), text.size());
        const std::size_t next = std::min(end + 1, text.size());
        reader.ReadLine(text.substr(start, end - start), start, next);
        start = next;
    }
    return std::move(reader.blocks);
}

std::string ScriptWithHeader(const ScriptTuple& script, const std::string& header, const std::string& body) {
    return (header.empty() ? "" : header + "\n") + "scrp " + ClassifierText(script) + "\n" + body +
           "\nendm\n";
}

std::optional<ScriptBlock> ReadOnlyScript(std::string_view text) {
    const std::vector<ScriptBlock> blocks = ReadScriptBlocks(text);
    // Even a comment behind "endm" counts as something else, since the block ends before it.
    if (blocks.size() != 1 || !TrimAscii(text.substr(blocks.front().end)).empty()) return {};
    for (const std::string_view line : SplitLines(text.substr(0, blocks.front().start)))
        if (const std::string_view code = TrimAscii(line); !code.empty() && code.front() != '*') return {};
    return blocks.front();
}
