/*
 * Answers questions about words from the dictionary and keeps each answer in a map, so that a
 * repeated word costs one lookup there. The map's elements stay in place when it grows, so a
 * returned reference remains good as long as the WordLookup lives.
 */
#include "caos/WordLookup.h"

const WordFacts& WordLookup::Find(std::string_view name) {
    static const WordFacts noName;
    // Literals and the empty name share one blank answer and never fill the map.
    if (name.empty() || std::string_view("\"'[{").find(name.front()) != name.npos) return noName;
    if (const auto found = known.find(name); found != known.end()) return found->second;
    return known
        .try_emplace(std::string(name),
                     WordFacts{syntax.FindCommand(name), syntax.FindFunction(name), syntax.FindAny(name),
                               syntax.IsMultiWordPrefix(name), CAOSSyntax::BlockFamily(name)})
        .first->second;
}

const WordFacts& WordLookup::Find(std::string_view prefix, std::string_view word) {
    phrase.assign(prefix).append(1, ' ').append(word);
    return Find(phrase);
}

std::string_view WordLookup::FirstWord(std::string_view word) {
    // Without a colon npos + 1 is 0, so the prefix is empty, its kind is Unknown and the whole
    // word comes back.
    const std::string_view prefix = word.substr(0, word.find(':') + 1);
    return Find(prefix).Kind() == CAOSSyntaxKind::Prefix ? prefix : word;
}
