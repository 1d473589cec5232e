/*
 * Works out how a word can go on from plain text alone, without touching a control.
 * FindCompletionWord takes the line up to the caret and tells by what stands before the last word
 * whether a CAOS word, a slash command or a substitution is being typed. FindCompletions then
 * gathers names for that kind: those of commands and snippets are filtered one by one, CAOS names
 * are looked up by prefix in the dictionary. A missing source adds no names.
 */
#include "caos/CompletionCandidates.h"

#include <algorithm>
#include <string>

#include "app/AsciiText.h"
#include "app/SnippetStore.h"
#include "caos/CAOSSyntax.h"

namespace {

bool IsWordByte(char byte) {
    return IsAsciiWordByte(byte) || byte == ':';
}

bool IsBlank(char byte) {
    return byte == ' ' || byte == '\t';
}

// Where the run of such bytes begins that ends at `end`.
std::size_t RunStart(std::string_view text, std::size_t end, bool (*belongs)(char)) {
    while (end > 0 && belongs(text[end - 1]))
        --end;
    return end;
}

void SortAndDropDuplicates(std::vector<wxString>& names) {
    std::ranges::sort(names);
    names.erase(std::unique(names.begin(), names.end()), names.end());
}

std::vector<wxString> NamesOf(const std::vector<SnippetEntry>& entries) {
    std::vector<wxString> names;
    for (const SnippetEntry& entry : entries)
        names.push_back(entry.name);
    return names;
}

std::vector<wxString> SlashNames(const CompletionSources& sources) {
    std::vector<wxString> names;
    if (sources.slashCommandNames) names = *sources.slashCommandNames;
    if (!sources.snippetStore) return names;
    for (const wxString& name : NamesOf(sources.snippetStore->Snippets())) {
        const auto isName = [&](const wxString& builtin) { return name.CmpNoCase(builtin) == 0; };
        // A snippet that shares its name with a built-in one, in whatever case, is not added.
        if (std::ranges::none_of(sources.snippetStore->BuiltinNames(), isName)) names.push_back(name);
    }
    return names;
}

// An empty word keeps the whole list. Otherwise a name must be longer than the word: "he" keeps
// "Help", but "help" does not, as nothing is left to complete.
std::vector<wxString> NamesThatExtend(const wxString& word, std::vector<wxString> names) {
    std::erase_if(names, [&](const wxString& name) {
        return !word.empty() &&
               (name.length() <= word.length() || name.Left(word.length()).CmpNoCase(word) != 0);
    });
    SortAndDropDuplicates(names);
    return names;
}

// A name of several words is completed one word at a time.
std::string_view UpToNextWord(std::string_view name, std::size_t typed) {
    // Blanks behind the typed part are skipped first, or the cut would fall right there. Of "new:
    // simp", 3 typed bytes give "new:" and 4 give the whole name.
    return name.substr(0, name.find(' ', name.find_first_not_of(' ', typed)));
}

std::vector<wxString> CaosNames(const CompletionCandidate& word, const CAOSSyntax& syntax) {
    if (word.word.empty()) return {};
    std::string previous;
    // With "new:" as the prefix and "s" typed, the search is for "new: s". The 5 bytes of
    // `previous` are cut off again below, so "new: simp" is offered as "simp", which fits where
    // the word starts.
    if (!word.previousWord.empty() && syntax.IsMultiWordPrefix(word.previousWord.utf8_string()))
        previous = word.previousWord.utf8_string() + ' ';
    const std::string typed = ToLowerCopy(previous + word.word.utf8_string());

    std::vector<wxString> names;
    // upper_bound passes over a name that is typed in full. Names with the same beginning stand
    // together in the sorted set, so the loop can stop at the first that differs.
    for (auto name = syntax.allNames.upper_bound(typed);
         name != syntax.allNames.end() && name->starts_with(typed); ++name) {
        const std::string_view completion = UpToNextWord(*name, typed.size()).substr(previous.size());
        names.push_back(wxString::FromUTF8(completion.data(), completion.size()));
    }
    SortAndDropDuplicates(names);
    return names;
}

} // namespace

CompletionCandidate FindCompletionWord(std::string_view text, bool commandLineMode) {
    const auto make = [&](CompletionKind kind, std::size_t start, std::string_view previous = {}) {
        return CompletionCandidate{kind, wxString::FromUTF8(text.data() + start, text.size() - start),
                                   static_cast<int>(start),
                                   wxString::FromUTF8(previous.data(), previous.size())};
    };
    const std::size_t start = RunStart(text, text.size(), IsWordByte);
    if (commandLineMode) {
        if (start > 0 && text[start - 1] == '$') return make(CompletionKind::Substitution, start);
        // Names of snippets may hold more than the letters of CAOS words.
        const std::size_t run = RunStart(text, text.size(), [](char byte) { return !IsBlank(byte); });
        if (run < text.size() && text[run] == '/') return make(CompletionKind::SlashCommand, run + 1);
        // Reached by "x/ab", where the run begins with "x" but a slash stands right before the
        // word.
        if (start > 0 && text[start - 1] == '/') return make(CompletionKind::SlashCommand, start);
    }
    const std::size_t blanks = RunStart(text, start, IsBlank);
    // Without a blank in between, whatever stands before the word is not taken as its previous
    // word.
    if (blanks == start) return make(CompletionKind::CaosWord, start);
    const std::size_t previous = RunStart(text, blanks, IsWordByte);
    return make(CompletionKind::CaosWord, start, text.substr(previous, blanks - previous));
}

std::vector<wxString> FindCompletions(const CompletionCandidate& word, const CAOSSyntax* syntax,
                                      const CompletionSources& sources) {
    switch (word.kind) {
    case CompletionKind::Substitution:
        if (!sources.snippetStore) return {};
        return NamesThatExtend(word.word, NamesOf(sources.snippetStore->Substitutions()));
    case CompletionKind::SlashCommand:
        return NamesThatExtend(word.word, SlashNames(sources));
    default:
        return syntax ? CaosNames(word, *syntax) : std::vector<wxString>();
    }
}
