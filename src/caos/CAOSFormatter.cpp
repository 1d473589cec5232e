#include "caos/CAOSFormatter.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "app/AsciiText.h"
#include "caos/CAOSStatements.h"
#include "caos/CAOSSyntax.h"
#include "caos/CosScripts.h"
#include "caos/LiteralLines.h"
#include "caos/StatementHeads.h"
#include "caos/TokenEnds.h"

namespace {

// Deeper blocks are not indented further: a text of nothing but openers would grow without bounds.
constexpr std::size_t deepestIndentation = 100;

struct Layout {
    std::string indentUnit;
    bool keepBlankLines;
    bool indentComments;
};

std::string IndentUnit(int width, bool useTabs) {
    return useTabs ? "\t" : std::string(std::max(width, 0), ' ');
}

struct Line {
    std::string_view text; // from the first to the last token: a blank may belong to a literal
    std::size_t end;
};

Line ReadLine(std::string_view text, std::size_t start) {
    const auto isLineOver = [&](std::size_t at) { return at == text.size() || IsLineBreak(text[at]); };
    while (!isLineOver(start) && IsCaosSeparator(text[start]))
        ++start;
    std::string_view line;
    std::size_t at = start;
    while (!isLineOver(at)) {
        if (IsCaosSeparator(text[at])) {
            ++at;
            continue;
        }
        const bool isComment = text[at] == '*';
        at = TokenEnd(text, at);
        line = text.substr(start, at - start);
        if (isComment) line = TrimAsciiEnd(line);
    }
    return {line, at};
}

// Indents the lines of a text by the blocks that stand open before them.
class LineIndenter {
public:
    // `blocks` holds the families of the blocks that are open at the start, the innermost last.
    LineIndenter(const Layout& layout, std::vector<std::string> blocks)
        : layout(layout), blocks(std::move(blocks)) {}

    std::string IndentLines(std::string_view text) {
        result.reserve(text.size() * 3 / 2);
        Line line = ReadLine(text, 0);
        for (; line.end < text.size(); line = ReadLine(text, NextLine(text, line.end)))
            WriteLine(line.text);
        WriteLine(line.text);
        if (result.ends_with('\n')) result.pop_back();
        return std::move(result);
    }

private:
    void WriteLine(std::string_view line) {
        if (line.empty()) {
            if (layout.keepBlankLines) result += '\n';
        } else if (line.starts_with('*')) {
            Write(layout.indentComments ? blocks.size() : 0, line);
        } else {
            const std::string_view word = line.substr(0, TokenEnd(line, 0));
            EndForgottenBlocks(ToLowerCopy(word));
            const BlockFamilyInfo first = CAOSSyntax::BlockFamily(word);
            const bool standsOut = (first.role == BlockRole::Middle || first.role == BlockRole::Closer) &&
                                   IsInnermost(first.family);
            Write(blocks.size() - standsOut, line);
            OpenAndCloseBlocks(line);
        }
    }

    void Write(std::size_t level, std::string_view line) {
        for (std::size_t i = 0; i < std::min(level, deepestIndentation); ++i)
            result += layout.indentUnit;
        result.append(line).append(1, '\n');
    }

    void OpenAndCloseBlocks(std::string_view code) {
        for (StatementHeads tokens(code); tokens.Next();) {
            EndForgottenBlocks(tokens.Word());
            const BlockFamilyInfo word = CAOSSyntax::BlockFamily(tokens.Word());
            if (word.role == BlockRole::Opener) blocks.push_back(word.family);
            if (word.role == BlockRole::Closer && IsInnermost(word.family)) blocks.pop_back();
        }
    }

    // Neither the header nor the end of a script stands inside a block, whatever is not finished yet.
    void EndForgottenBlocks(const std::string& word) {
        if (IsScriptHeader(word)) blocks.clear();
        if (word != "endm") return;
        const auto script = std::ranges::find(blocks, "scrp");
        if (script != blocks.end()) blocks.erase(script + 1, blocks.end());
    }

    bool IsInnermost(const std::string& family) const { return !blocks.empty() && blocks.back() == family; }

    const Layout& layout;
    std::vector<std::string> blocks;
    std::string result;
};

// Without a dictionary no command is known, and the lines stay as they are.
std::string StatementLines(std::string_view text, const CAOSSyntax& syntax, bool keepBlankLines) {
    return syntax.loaded ? SplitStatements(text, syntax, keepBlankLines) : std::string(text);
}

// Adds an "endm" to a text that has none, unless it would become part of a literal that was never closed.
void CloseScript(std::string& text) {
    const std::size_t length = text.size();
    text += "\nendm";
    std::size_t at = 0;
    std::string_view token;
    do {
        token = NextToken(text, at);
    } while (!token.empty() && (token.size() != 4 || ToLowerCopy(token) != "endm"));
    const bool isNeeded = !token.empty() && at == text.size();
    if (!isNeeded) text.resize(length);
}

} // namespace

wxString CAOSFormatter::Reformat(const wxString& text, const CAOSSyntax& syntax, int indentWidth,
                                 bool preserveBlankLines, bool indentComments, bool useTabs) {
    const std::string bytes = text.utf8_string();
    // Behind a quotation mark without its partner, the words of strings would be laid out as code.
    if (HasOpenLiteral(bytes)) return text;
    const Layout layout{IndentUnit(indentWidth, useTabs), preserveBlankLines, indentComments};
    const std::string lines = StatementLines(WithPlainBlanks(bytes), syntax, preserveBlankLines);
    return wxString::FromUTF8(LineIndenter(layout, {}).IndentLines(lines));
}

wxString CAOSFormatter::FormatScript(const wxString& text, const CAOSSyntax& syntax, int family, int genus,
                                     int species, int event, int indentWidth, bool indentComments,
                                     bool useTabs) {
    if (std::min({family, genus, species, event}) < 0)
        return Reformat(text, syntax, indentWidth, false, indentComments, useTabs);

    const Layout layout{IndentUnit(indentWidth, useTabs), false, indentComments};
    std::string lines = WithoutScriptHeader(text.utf8_string());
    const bool mayLayOut = !HasOpenLiteral(lines);
    if (mayLayOut) lines = StatementLines(lines, syntax, false);
    CloseScript(lines);
    if (mayLayOut) lines = LineIndenter(layout, {"scrp"}).IndentLines(lines);
    return wxString::Format("scrp %d %d %d %d\n", family, genus, species, event) + wxString::FromUTF8(lines);
}

wxString StripCaosComment(const wxString& line) {
    std::string bytes = line.utf8_string();
    const std::size_t end = CodeEnd(bytes);
    if (end == bytes.size()) return line;
    bytes.resize(TrimAsciiEnd(std::string_view(bytes).substr(0, end)).size());
    return wxString::FromUTF8(bytes);
}
