/*
 * Cuts CAOS text into scripts and reads or removes the headers that begin them. SplitCosScripts
 * walks the tokens and feeds a CosScriptList, which closes one block whenever a header, an "endm"
 * or the end of the text comes. ReadScriptHeader decides for both the splitting and the removal
 * what counts as a header. The readers share a position that moves along the text, and a failed
 * read of a classifier leaves it where it was.
 */
#include "caos/CosScripts.h"

#include "app/AsciiText.h"
#include "caos/StatementHeads.h"
#include "caos/TokenEnds.h"

namespace {

// Collects the scripts of one text.
class CosScriptList {
public:
    void Append(std::string_view text) { open.text += text; }

    // Ends the open script, or the code outside any script, and begins the next one.
    void Begin(CosScriptBlock next) {
        open.text.resize(TrimAsciiEnd(open.text).size());
        // An event script is kept even without code, since its classifier still says something. An
        // empty install or remove block is dropped, which also disposes of the blank block that
        // the list starts with.
        if (!open.text.empty() || open.kind == CosScriptKind::Event) blocks.push_back(std::move(open));
        open = std::move(next);
        isInScript = true;
    }

    void End() {
        // A further "endm" outside a script begins no new block, so the code around it stays
        // together. The flag is cleared afterwards because Begin sets it.
        if (isInScript) Begin({});
        isInScript = false;
    }

    std::vector<CosScriptBlock> Finish() {
        Begin({});
        return std::move(blocks);
    }

private:
    std::vector<CosScriptBlock> blocks;
    CosScriptBlock open;
    bool isInScript = false;
};

// Leaves out the header of an event script, or that of another one, if it stands before all other code.
std::string WithoutHeader(std::string_view text, bool isOfEvent) {
    std::size_t end = 0;
    const std::string_view first = NextCosToken(text, end);
    // `end` stands right behind the token, so this is where the header begins. Comments before it
    // are kept: "* note", a new line and "iscr outv 1" become the comment line and "outv 1".
    const std::size_t start = end - first.size();
    const auto header = ReadScriptHeader(ToLowerCopy(first), text, end);
    if (!header || (header->kind == CosScriptKind::Event) != isOfEvent) return std::string(text);
    while (end < text.size() && IsCaosSeparator(text[end]))
        ++end;
    return std::string(text.substr(0, start)).append(text.substr(end));
}

} // namespace

std::string ScriptHeaderText(const ScriptHeader& header) {
    if (header.kind == CosScriptKind::Install) return "iscr";
    if (header.kind == CosScriptKind::Remove) return "rscr";
    return "scrp " + ClassifierText(header);
}

std::vector<CosScriptBlock> SplitCosScripts(const std::string& source) {
    const std::string_view text = source;
    CosScriptList scripts;
    // The end of the last token dealt with. Appending from here also takes the white space before
    // a token, so that code stays as written.
    std::size_t from = 0;
    for (StatementHeads tokens(text); tokens.Next(); from = tokens.End()) {
        const std::string& word = tokens.Word();
        std::size_t headerEnd = tokens.End();
        if (word == "endm") {
            scripts.End();
        } else if (const auto header = ReadScriptHeader(word, text, headerEnd)) {
            scripts.Begin({*header});
            tokens.MoveTo(headerEnd);
        } else {
            scripts.Append(text.substr(from, tokens.End() - from));
        }
    }
    return scripts.Finish();
}

std::optional<ScriptHeader> ReadScriptHeader(std::string_view word, std::string_view text, std::size_t& at) {
    if (word == "iscr") return ScriptHeader{{}, CosScriptKind::Install};
    if (word == "rscr") return ScriptHeader{{}, CosScriptKind::Remove};
    const auto classifier = word == "scrp" ? ReadScriptClassifier(text, at) : std::nullopt;
    // A "scrp" without its four numbers is no header, and SplitCosScripts then keeps the word as
    // ordinary code.
    if (!classifier) return std::nullopt;
    return ScriptHeader{*classifier, CosScriptKind::Event};
}

std::string_view NextCosToken(std::string_view text, std::size_t& at) {
    std::string_view token = NextToken(text, at);
    // A page break is a token, but white space to the scripts.
    while (!token.empty() && (token[0] == '*' || IsAsciiBlank(token[0])))
        token = NextToken(text, at);
    return token;
}

std::size_t FindClosingWord(std::string_view text) {
    std::size_t found = text.npos;
    std::size_t at = 0;
    // Each token overwrites the result, so only the last one counts. "outv 1 ENDM" gives 11 - 4 =
    // 7, while "endm outv 1" gives npos.
    for (auto token = NextCosToken(text, at); !token.empty(); token = NextCosToken(text, at))
        found = ToLowerCopy(token) == closingWord ? at - closingWord.size() : text.npos;
    return found;
}

bool IsBlankOrComment(std::string_view line) {
    line = TrimAscii(line);
    return line.empty() || line.front() == '*';
}

std::optional<ScriptTuple> ReadScriptClassifier(std::string_view text, std::size_t& at) {
    ScriptTuple classifier;
    std::size_t end = at;
    // The numbers are read with a copy of the position, and `at` moves only once all four are
    // there. Comments between them are passed over.
    for (int* number : {&classifier.family, &classifier.genus, &classifier.species, &classifier.event}) {
        const std::optional<int> value = ParseInteger(NextCosToken(text, end));
        if (!value) return {};
        *number = *value;
    }
    at = end;
    return classifier;
}

std::string WithoutScriptHeader(std::string_view text) {
    return WithoutHeader(text, true);
}

std::string WithoutSectionWord(std::string_view text) {
    return WithoutHeader(text, false);
}
