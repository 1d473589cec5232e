/*
 * Describes the two kinds of entry as tables of words and pointers to SnippetStore members, so
 * that the same code can serve both. Find searches the list that the kind's pointer selects, and
 * FindCommon looks in the file for all games instead. Other code tells the kinds apart by the
 * address of these two constants, so a copy of one would not be recognised.
 */
#include "commandline/SnippetKind.h"

#include <algorithm>

#include "app/SnippetFile.h"
#include "commandline/SnippetText.h"

namespace {

// Joined as they are, the first comment of several lines would swallow the rest.
wxString ReplacementToOneLine(const wxString& text) {
    // A single line is only trimmed, so a replacement keeps its inner text as typed.
    return IsOneLine(text) ? wxString(text).Trim(true).Trim(false) : SnippetToOneLine(text);
}

} // namespace

constinit const SnippetKind snippetKind{"snippet",
                                        "snip",
                                        "caos",
                                        '/',
                                        &SnippetStore::Snippets,
                                        &SnippetStore::SaveSnippet,
                                        &SnippetStore::DeleteSnippet,
                                        &SnippetStore::SnippetFilePath,
                                        SnippetToOneLine};
constinit const SnippetKind substitutionKind{"substitution",
                                             "sub",
                                             "text",
                                             '$',
                                             &SnippetStore::Substitutions,
                                             &SnippetStore::SaveSubstitution,
                                             &SnippetStore::DeleteSubstitution,
                                             &SnippetStore::SubstitutionFilePath,
                                             ReplacementToOneLine};

const SnippetEntry* SnippetKind::Find(const SnippetStore& store, const wxString& name) const {
    const std::vector<SnippetEntry>& entries = (store.*list)();
    const auto found = std::ranges::find_if(
        entries, [&](const SnippetEntry& entry) { return entry.name.IsSameAs(name, false); });
    // The pointer leads into the list itself and must not be used once that list has changed.
    return found == entries.end() ? nullptr : &*found;
}

std::optional<SnippetEntry> SnippetKind::FindCommon(const SnippetStore& store, const wxString& name) const {
    // The true asks for the file of the entries for all games.
    return FindCommonEntry((store.*filePath)(true), name);
}

bool IsHiddenByBuiltin(const SnippetStore& store, const wxString& snippetName) {
    return std::ranges::any_of(store.BuiltinNames(),
                               [&](const wxString& builtin) { return snippetName.IsSameAs(builtin, false); });
}
