#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "caos/CAOSSyntax.h"

// What a dictionary says of one name.
struct WordFacts {
    const CAOSSyntaxEntry* command = nullptr; // the entry of any kind
    const CAOSSyntaxEntry* function = nullptr;
    const CAOSSyntaxEntry* stringFunction = nullptr; // for where a string is expected
    bool beginsLongerName = false;
    BlockFamilyInfo block;

    CAOSSyntaxKind Kind() const { return command ? command->kind : CAOSSyntaxKind::Unknown; }
};

// Asks a dictionary about the words of one text and remembers the answers, because texts repeat their words.
// It must not outlive a load of the dictionary.
class WordLookup {
public:
    explicit WordLookup(const CAOSSyntax& syntax) : syntax(syntax) {}

    const WordFacts& Find(std::string_view name);
    const WordFacts& Find(std::string_view prefix, std::string_view word);

    // The part of a word that is a word of its own: "new:" of "new:simp".
    std::string_view FirstWord(std::string_view word);

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    const CAOSSyntax& syntax;
    std::unordered_map<std::string, WordFacts, Hash, std::equal_to<>> known;
    std::string phrase;
};
