/*
 * Fills the syntax table of one game from a data file. Load empties the object, then passes the
 * content to ReadText or, when it begins with the archive header, to LoadArchive. Common headers
 * that the file did not bring are added afterwards, and the entries are classified last, once the
 * set is complete. Each early return leaves loaded unset.
 */
#include "caos/CAOSSyntax.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "caos/DataFile.h"

namespace {

// An engine's archive begins like this; every other file is text.
constexpr std::string_view archiveHeader =
    "Creatures Evolution Engine - Archived information file. zLib 1.13 compressed.\x1A\x04";

// kind|name|argument types|category|tick behaviour|description
bool ReadEntry(std::string_view line, CAOSSyntaxEntry& entry) {
    std::string_view kind, name, types, category, tick;
    // Each call takes one field off the front of line, so what is left after five is the
    // description.
    for (std::string_view* field : {&kind, &name, &types, &category, &tick})
        if (!TakeField(line, *field)) return false;
    entry.kind = SyntaxKindFromWord(kind);
    entry.name = ToLowerCopy(name);
    entry.argumentTypes = types;
    // "i i i" becomes "iii": one character for each argument.
    std::erase(entry.argumentTypes, ' ');
    entry.category = category;
    entry.tickBehaviour = tick;
    entry.description = line;
    return !name.empty();
}

// Headers that every game knows, whether its file lists them or not.
constexpr std::pair<const char*, const char*> commonHeaders[] = {
    {"scrp", "iiii"}, {"endm", ""}, {"iscr", ""}, {"rscr", ""}};

// Files are sorted: one that was cut off lacks the last of them.
constexpr const char* wordsOfEveryGame[] = {"doif", "setv", "targ", "wait"};

} // namespace

bool CAOSSyntax::HasWords() const {
    return std::ranges::all_of(wordsOfEveryGame, [this](const char* word) { return FindCommand(word); });
}

bool CAOSSyntax::Load(const wxString& path) {
    *this = CAOSSyntax();
    // Must follow the reset above, which replaces the whole object.
    FillBlockWords();

    std::string content;
    if (!ReadDataFile(path, content)) return false;
    if (!content.starts_with(archiveHeader))
        ReadText(content);
    else if (!LoadArchive(std::string_view(content).substr(archiveHeader.size()), path))
        return false;

    for (const auto& [name, types] : commonHeaders)
        if (!FindCommand(name))
            AddEntry({.name = name, .argumentTypes = types, .kind = CAOSSyntaxKind::Flow});

    // Both maps are changed in place, hence the pointers and the reference to each entry.
    for (auto* map : {&entries, &functions})
        for (auto& [name, entry] : *map)
            ClassifyEntry(entry);
    loaded = true;
    return true;
}

void CAOSSyntax::ReadText(std::string_view content) {
    for (const std::string_view line : SplitLines(content)) {
        CAOSSyntaxEntry entry;
        if (!line.starts_with('#') && ReadEntry(line, entry)) AddEntry(entry);
    }
}
