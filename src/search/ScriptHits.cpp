/*
 * Finds the lines of a script that contain a text or name a classifier, and compares hits for
 * sorting. MatchText and MatchClassifier return functions that own what they search for, so they
 * can outlive the call that made them; each takes one script and returns its hits in line order.
 * The text search gives at most one hit for a line. The classifier search splits each line into
 * tokens and gives a hit for each command whose numbers fit.
 */
#include "search/ScriptHits.h"

#include <algorithm>
#include <compare>
#include <optional>

#include <wx/string.h>

#include "app/AsciiText.h"
#include "caos/CAOSSyntax.h"
#include "caos/CosScripts.h"

namespace {

ScriptHit MakeHit(const ScriptTuple& script, std::size_t lineIndex, std::string_view line) {
    return {script, static_cast<int>(lineIndex + 1), std::string(TrimAscii(line))};
}

std::string ToLowerText(const std::string& text) {
    // Few scripts have other letters, and the rest is searched in a moment.
    const bool isAscii =
        std::ranges::all_of(text, [](char c) { return static_cast<unsigned char>(c) < 0x80; });
    // Bytes above 0x7F are parts of longer UTF-8 characters and cannot be lowered one by one, so
    // such a text goes through wxString.
    return isAscii ? ToLowerCopy(text) : wxString::FromUTF8(text).Lower().utf8_string();
}

int CompareIgnoringCase(const std::string& a, const std::string& b) {
    const auto order = std::lexicographical_compare_three_way(
        a.begin(), a.end(), b.begin(), b.end(),
        [](char first, char second) { return ToLowerAscii(first) <=> ToLowerAscii(second); });
    return order < 0 ? -1 : static_cast<int>(order > 0);
}

std::vector<std::string_view> TokensOf(std::string_view line) {
    std::vector<std::string_view> tokens;
    std::size_t end = 0;
    // Each call moves `end` past the token it returns, and an empty token marks the end of the
    // line. The tokens are views into `line`, which must outlive them.
    for (auto token = NextCosToken(line, end); !token.empty(); token = NextCosToken(line, end))
        tokens.push_back(token);
    return tokens;
}

class ClassifierSearch {
public:
    ClassifierSearch(const SpeciesKey& wanted, bool includeWildcards, const CAOSSyntax& syntax)
        : wanted(wanted), includeWildcards(includeWildcards), syntax(syntax) {}

    std::vector<ScriptHit> Search(const CachedScript& script) const {
        const auto lines = SplitLines(script.text);
        std::vector<ScriptHit> hits;
        for (std::size_t index = 0; index < lines.size(); ++index)
            for (const Reference& reference : ReferencesIn(lines[index])) {
                // A line with two fitting commands gives two hits with the same line number and
                // context.
                hits.push_back(MakeHit(script.script, index, lines[index]));
                hits.back().command = ToUpperCopy(reference.name);
                hits.back().isDefinition = reference.command->isScriptHeader;
            }
        return hits;
    }

private:
    struct Reference {
        std::string name;
        const CAOSSyntaxEntry* command;
        std::size_t arguments; // the token after the name
    };

    std::vector<Reference> ReferencesIn(std::string_view line) const {
        const auto tokens = TokensOf(line);
        std::vector<Reference> found;
        for (std::size_t at = 0; at < tokens.size();) {
            const auto reference = ReferenceAt(tokens, at++);
            if (!reference) continue;
            // Goes on behind the arguments, so that they are not tried as names. With the name at
            // 0, its arguments at 1 and a count of 3, the next token looked at is 4.
            at = reference->arguments + static_cast<std::size_t>(reference->command->classifierArgumentCount);
            found.push_back(*reference);
        }
        return found;
    }

    // Few numbers are the wanted ones, so they are looked at before the dictionary is.
    std::optional<Reference> ReferenceAt(const std::vector<std::string_view>& tokens, std::size_t at) const {
        const bool isAfterWord = IsWanted(tokens, at + 1), isAfterTwoWords = IsWanted(tokens, at + 2);
        if (!isAfterWord && !isAfterTwoWords) return {};
        // The token at + 1 exists, because one of the two tests above has found three numbers at
        // or behind it.
        const std::string word = ToLowerCopy(tokens[at]), twoWords = word + ' ' + ToLowerCopy(tokens[at + 1]);
        // A command of two words goes before one that is only its first word. If the numbers
        // behind the two words do not fit, there is no reference, and the shorter name is not
        // tried.
        if (const auto* command = syntax.FindClassifierCommand(twoWords))
            return isAfterTwoWords ? std::optional(Reference{twoWords, command, at + 2}) : std::nullopt;
        const auto* command = syntax.FindClassifierCommand(word);
        return isAfterWord && command ? std::optional(Reference{word, command, at + 1}) : std::nullopt;
    }

    bool IsWanted(const std::vector<std::string_view>& tokens, std::size_t at) const {
        // Needs three tokens from `at` on: of five tokens, the last possible start is 2. The test
        // comes first because it guards the indexing.
        return at + 3 <= tokens.size() && Matches(tokens[at], wanted.family) &&
               Matches(tokens[at + 1], wanted.genus) && Matches(tokens[at + 2], wanted.species);
    }

    bool Matches(std::string_view token, int number) const {
        // A token that is not an integer, such as a variable, matches nothing, not even with
        // wildcards.
        const auto value = ParseInteger(token);
        // A wildcard works both ways: a 0 in the script fits any wanted number, and a wanted 0
        // fits any number in the script. Without wildcards 0 fits only 0.
        return value && (*value == number || (includeWildcards && (*value == 0 || number == 0)));
    }

    const SpeciesKey wanted;
    const bool includeWildcards;
    const CAOSSyntax& syntax;
};

} // namespace

ScriptMatcher MatchText(const std::string& text, bool isCaseSensitive) {
    return [=, wanted = isCaseSensitive ? text : ToLowerText(text)](const CachedScript& script) {
        std::vector<ScriptHit> hits;
        const std::string searched = isCaseSensitive ? script.text : ToLowerText(script.text);
        // One search through the whole text spares most of the work for scripts without a hit,
        // which are not split into lines.
        if (searched.find(wanted) == searched.npos) return hits;
        // The hits show the original lines, while the lowered ones are searched. Lowering keeps
        // the line breaks, so the same index means the same line in both.
        const auto lines = SplitLines(script.text), searchedLines = SplitLines(searched);
        for (std::size_t index = 0; index < lines.size(); ++index)
            if (searchedLines[index].find(wanted) != std::string_view::npos)
                hits.push_back(MakeHit(script.script, index, lines[index]));
        return hits;
    };
}

ScriptMatcher MatchClassifier(const SpeciesKey& classifier, bool includeWildcards,
                              std::shared_ptr<const CAOSSyntax> syntax) {
    // The function holds a share of the syntax, which keeps it alive for the reference inside
    // ClassifierSearch.
    return [=](const CachedScript& script) {
        return ClassifierSearch(classifier, includeWildcards, *syntax).Search(script);
    };
}

int CompareHits(const ScriptHit& a, const ScriptHit& b, HitColumn column) {
    // Gives -1, 0 or 1 and needs only `<`, so it serves for numbers and species keys alike.
    const auto compare = [](const auto& first, const auto& second) {
        return first < second ? -1 : static_cast<int>(second < first);
    };
    switch (column) {
    case HitColumn::Classifier:
        return compare(SpeciesOf(a.script), SpeciesOf(b.script));
    case HitColumn::Event:
        return compare(a.script.event, b.script.event);
    case HitColumn::Line:
        return compare(a.line, b.line);
    case HitColumn::Command:
        return CompareIgnoringCase(a.command, b.command);
    case HitColumn::Context:
        return CompareIgnoringCase(a.context, b.context);
    }
    return 0;
}
