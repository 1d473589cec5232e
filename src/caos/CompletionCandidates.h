#pragma once

#include <string_view>
#include <vector>

#include <wx/string.h>

class CAOSSyntax;
class SnippetStore;

enum class CompletionKind : int { CaosWord = 0, SlashCommand = 1, Substitution = 2 };

// The word at the caret.
struct CompletionCandidate {
    CompletionKind kind = CompletionKind::CaosWord;
    wxString word;         // without the '/' or '$' before it; may be empty
    int wordStart = 0;     // position in the document
    wxString previousWord; // the word before the blanks that precede the word; of CAOS words only
};

// What the command line offers beside CAOS commands; either may be missing.
struct CompletionSources {
    const std::vector<wxString>* slashCommandNames = nullptr;
    const SnippetStore* snippetStore = nullptr;
};

// The word that ends at the end of a text that begins at the start of a line. Only in command-line mode do
// '/' and '$' before it have a meaning.
CompletionCandidate FindCompletionWord(std::string_view textBeforeCaret, bool commandLineMode);

// All texts that the word can be completed to, sorted, each starting where the word starts.
std::vector<wxString> FindCompletions(const CompletionCandidate& word, const CAOSSyntax* syntax,
                                      const CompletionSources& sources);
