#include "caos/CosScripts.h"

#include <optional>
#include <string_view>

#include "app/AsciiText.h"
#include "caos/TokenEnds.h"

namespace {

bool IsSeparator(char c) {
    return IsAsciiBlank(c) || c == ',';
}

std::size_t SkipSeparators(std::string_view text, std::size_t at) {
    while (at < text.size() && IsSeparator(text[at]))
        ++at;
    return at;
}

// The next token that is no comment, empty at the end of the text. `at` moves behind it.
std::string_view NextCosToken(std::string_view text, std::size_t& at) {
    for (at = SkipSeparators(text, at); at < text.size() && text[at] == '*';)
        at = SkipSeparators(text, CommentEnd(text, at));
    const std::size_t start = at;
    if (at < text.size()) at = TokenEnd(text, at);
    return text.substr(start, at - start);
}

// The block that the four numbers behind "scrp" open; `at` moves behind them. None when they aren't numbers.
std::optional<CosScriptBlock> ReadEventHeader(std::string_view text, std::size_t& at) {
    CosScriptBlock block{CosScriptKind::Event};
    std::size_t end = at;
    for (int* number : {&block.family, &block.genus, &block.species, &block.event}) {
        const std::optional<int> value = ParseInteger(NextCosToken(text, end));
        if (!value) return {};
        *number = *value;
    }
    at = end;
    return block;
}

// Collects the scripts of one text.
class CosScriptList {
public:
    void Append(std::string_view text) { open.text += text; }

    // Ends the open script, or the code outside any script, and begins the next one.
    void Begin(CosScriptBlock next) {
        while (!open.text.empty() && IsAsciiBlank(open.text.back()))
            open.text.pop_back();
        if (!open.text.empty() || open.kind == CosScriptKind::Event) blocks.push_back(std::move(open));
        open = std::move(next);
        isInScript = true;
    }

    void End() {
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

} // namespace

std::vector<CosScriptBlock> SplitCosScripts(const std::string& source) {
    const std::string_view text = source;
    CosScriptList scripts;
    std::size_t from = 0;
    for (std::size_t start; (start = SkipSeparators(text, from)) < text.size();) {
        std::size_t end = TokenEnd(text, start);

        const std::string word = ToLowerCopy(text.substr(start, end - start));
        if (word == "endm") {
            scripts.End();
        } else if (word == "iscr") {
            scripts.Begin({});
        } else if (word == "rscr") {
            scripts.Begin({CosScriptKind::Remove});
        } else if (auto block = word == "scrp" ? ReadEventHeader(text, end) : std::nullopt) {
            scripts.Begin(std::move(*block));
        } else {
            scripts.Append(text.substr(from, end - from));
        }
        from = end;
    }
    return scripts.Finish();
}

wxString ToCrLfLineEndings(const wxString& text) {
    wxString result = text;
    result.Replace("\r\n", "\n");
    result.Replace("\r", "\n");
    result.Replace("\n", "\r\n");
    return result;
}
