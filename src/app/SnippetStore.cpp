/*
 * Keeps snippets and substitutions as two lists in memory, backed by one file for all games and
 * one for each game. Saving and deleting write the file first and change the list only when that
 * worked. Validation guards what the line format and the command syntax can hold, and expansion
 * works from memory alone. `game` and `baseFolder` are read whenever a path is built, so after a
 * change to either the lists are out of date until `Load` runs.
 */
#include "app/SnippetStore.h"

#include <functional>

#include <wx/log.h>

#include "app/AsciiText.h"
#include "app/Fail.h"
#include "app/SnippetFile.h"

namespace {

wxString EntryFilePath(const wxString& folder, bool common, GameVersion game) {
    // A folder that cannot be made is no error here; it shows when writing the file in it fails.
    const wxLogNull silent;
    wxFileName::Mkdir(folder, wxS_DIR_DEFAULT, wxPATH_MKDIR_FULL);
    return folder + "/" + (common ? "common" : GameFolderName(game)) + ".txt";
}

bool IsSubstitutionCharacter(wxUniChar character) {
    // Only an ASCII character is sure to survive the cast to char, so that test has to come first.
    return character.IsAscii() && IsAsciiWordByte(static_cast<char>(character));
}

// A null body removes the name's line, as in `RewriteEntryFile`.
bool WriteEntry(const wxString& path, const wxString& name, const wxString* body, wxString& error) {
    return RewriteEntryFile(path, name, body) || Fail(error, "Could not write " + path);
}

// `pathOf` gives the file for a scope: true for all games, false for this game. That lets snippets
// and substitutions share the code.
template <class PathOf>
bool SaveEntry(std::vector<SnippetEntry>& entries, const SnippetEntry& entry, PathOf pathOf,
               wxString& error) {
    if (!WriteEntry(pathOf(entry.common), entry.name, &entry.body, error)) return false;
    // The game's own entry wins over the one for all games, which stays for the others.
    const auto known = FindEntry(entries, entry.name);
    // True when this game has its own entry of the name and the new one is meant for all games.
    // The game's line must go then, or the next `Load` would put the old text back over the new
    // one.
    const bool isHidden = entry.common && known != entries.end() && !known->common;
    if (isHidden && !WriteEntry(pathOf(false), entry.name, nullptr, error)) return false;
    UpsertEntry(entries, entry);
    return true;
}

// The list holds one entry for each name, the visible one, and its scope decides which file loses
// the line. An unknown name leaves the error empty, which tells it from a failed write.
template <class PathOf>
bool DeleteEntry(std::vector<SnippetEntry>& entries, const wxString& name, PathOf pathOf, wxString& error) {
    error.clear();
    const auto known = FindEntry(entries, name);
    if (known == entries.end() || !WriteEntry(pathOf(known->common), name, nullptr, error)) return false;
    // Deleting the game's own entry can uncover one for all games, which the list does not hold
    // and the file has to supply. After a common entry was deleted, the same lookup finds nothing,
    // and the entry leaves the list.
    if (const auto hidden = FindCommonEntry(pathOf(true), name))
        *known = *hidden;
    else
        entries.erase(known);
    return true;
}

bool IsBlank(const wxString& text) {
    return wxString(text).Trim().empty();
}

} // namespace

// A break inside a body would end its line in the file, and the rest would be read as a line of
// its own.
bool IsOneLine(const wxString& text) {
    return text.find_first_of("\r\n") == wxString::npos;
}

wxString SnippetFolderPath(const wxString& baseFolder) {
    return baseFolder + "/snippets";
}

wxString SubstitutionFolderPath(const wxString& baseFolder) {
    return baseFolder + "/substitutions";
}

bool ValidateSubstitutionName(const wxString& name, wxString& error) {
    if (name.empty()) return Fail(error, "The name cannot be empty.");
    // `ScanSubstitutionName` looks at no more than this many characters, so a longer name could
    // never match.
    if (name.length() > longestSubstitutionName)
        return Fail(error, wxString::Format("The name cannot be longer than %d characters.",
                                            static_cast<int>(longestSubstitutionName)));
    // This test holds for an empty name as well, which is why that case is refused above.
    if (!std::all_of(name.begin(), name.end(), IsSubstitutionCharacter))
        return Fail(error, "The name can only contain letters, digits, and '_'.");
    return true;
}

bool SnippetStore::ValidateSnippetName(const wxString& name, wxString& error) const {
    if (name.empty()) return Fail(error, "The name cannot be empty.");
    // A line that begins with "#" is a comment.
    std::size_t marker = name.StartsWith("#") ? 0 : name.find_first_of("\"$%/ \t\n\v\f\r");
    // The first unfit character decides the message: "a b%" is refused for its space, "a%b c" for
    // its "%". "#" counts only at the start, so "a#b" passes.
    if (marker != wxString::npos) {
        if (wxIsspace(name[marker])) return Fail(error, "The name cannot contain spaces.");
        return Fail(error,
                    wxString::Format("The name cannot contain '%c' -- the command line uses it as a marker.",
                                     name[marker]));
    }
    // The comparison ignores case, as the lookup of entries does; otherwise "Help" could be saved
    // beside a built-in "help".
    for (const wxString& builtin : builtinNames)
        if (builtin.IsSameAs(name, false))
            return Fail(error, wxString::Format("/%s is a built-in command. Choose another name.", name));
    return true;
}

void SnippetStore::Load() {
    snippets.clear();
    substitutions.clear();
    // The common file has to come first. When both files define "hi", the game's entry then
    // replaces the common one in its place in the list, with `common` false.
    for (const bool common : {true, false}) {
        LoadEntryFile(SnippetFilePath(common), common, snippets);
        LoadEntryFile(SubstitutionFilePath(common), common, substitutions);
    }
}

bool SnippetStore::SaveSnippet(const wxString& name, const wxString& body, bool common, wxString& error) {
    if (!ValidateSnippetName(name, error)) return false;
    if (IsBlank(body)) return Fail(error, "The snippet body cannot be empty.");
    if (!IsOneLine(body)) return Fail(error, "Put the snippet on one line before saving.");
    // The bound method serves as `pathOf`, so the path follows the store's current game and
    // folder.
    return SaveEntry(snippets, {name, body, common}, std::bind_front(&SnippetStore::SnippetFilePath, this),
                     error);
}

bool SnippetStore::SaveSubstitution(const wxString& name, const wxString& text, bool common,
                                    wxString& error) {
    if (!ValidateSubstitutionName(name, error)) return false;
    if (IsBlank(text)) return Fail(error, "The replacement text cannot be empty.");
    if (!IsOneLine(text)) return Fail(error, "The replacement text must be a single line.");
    return SaveEntry(substitutions, {name, text, common},
                     std::bind_front(&SnippetStore::SubstitutionFilePath, this), error);
}

bool SnippetStore::DeleteSnippet(const wxString& name, wxString& error) {
    return DeleteEntry(snippets, name, std::bind_front(&SnippetStore::SnippetFilePath, this), error);
}

bool SnippetStore::DeleteSubstitution(const wxString& name, wxString& error) {
    return DeleteEntry(substitutions, name, std::bind_front(&SnippetStore::SubstitutionFilePath, this),
                       error);
}

wxString SnippetStore::SnippetFilePath(bool common) const {
    return EntryFilePath(SnippetFolderPath(baseFolder), common, game);
}

wxString SnippetStore::SubstitutionFilePath(bool common) const {
    return EntryFilePath(SubstitutionFolderPath(baseFolder), common, game);
}

// Goes through the body once and never looks into inserted arguments, so a "%2" inside an argument
// stays as it is.
wxString ExpandSnippetArguments(const wxString& body, const std::vector<wxString>& arguments) {
    wxString result;
    for (std::size_t at = 0; at < body.length(); ++at) {
        // Zero stands for the end of the body, where a last "%" is kept as plain text.
        const wxUniChar next = at + 1 < body.length() ? body[at + 1] : wxUniChar(0);
        if (body[at] != '%') {
            result += body[at];
        } else if (next >= '1' && next <= '9') {
            // "%1" gives index 0. Only one digit counts: "%12" is the first argument followed by
            // "2". A placeholder without an argument vanishes, so "outv %1 %2" with only "5"
            // becomes "outv 5 ".
            const std::size_t index = next.GetValue() - '1';
            if (index < arguments.size()) result += arguments[index];
            ++at;
        } else if (next == '*') {
            // Comparing addresses finds the first argument, the only one without a space before
            // it. With no arguments the loop does not run, and "%*" vanishes.
            for (const wxString& argument : arguments)
                result += (&argument == &arguments[0] ? "" : " ") + argument;
            ++at;
        } else {
            // "%%" gives one "%" and skips the second. Before anything else, as in "%0" or "%x",
            // the sign stays and the next round copies the character behind it.
            result += '%';
            if (next == '%') ++at;
        }
    }
    return result;
}

// The result points into the list of substitutions, so it holds only until that list changes.
// `length` is 0 when nothing matches.
const SnippetEntry* SnippetStore::ScanSubstitutionName(const wxString& text, std::size_t& length) const {
    length = 0;
    const wxString start = text.Left(longestSubstitutionName);
    const auto end = std::find_if_not(start.begin(), start.end(), IsSubstitutionCharacter);
    const wxString run(start.begin(), end);
    const SnippetEntry* longest = nullptr;
    // Names need not fill the whole run: with "ab" and "abc" defined, "abcd" gives "abc" and
    // length 3, and the "d" stays in the text. The list is not sorted by length, so all entries
    // are tried.
    for (const SnippetEntry& entry : substitutions)
        if (entry.name.length() > length && run.Left(entry.name.length()).IsSameAs(entry.name, false)) {
            longest = &entry;
            length = entry.name.length();
        }
    return longest;
}

// An inserted body is not searched again, so a substitution that contains its own "$name" cannot
// run forever.
wxString SnippetStore::ExpandSubstitutions(const wxString& text) const {
    wxString result;
    for (std::size_t at = 0; at < text.length(); ++at) {
        if (text[at] != '$') {
            result += text[at];
            continue;
        }
        std::size_t length = 0;
        if (const SnippetEntry* entry =
                ScanSubstitutionName(text.Mid(at + 1, longestSubstitutionName), length)) {
            result += entry->body;
            // `at` stands on the "$", so this moves it to the last character of the name, and the
            // loop steps past it. In "$ab+" with "ab" defined, `at` goes from 0 to 2 and then to
            // the "+" at 3.
            at += length;
            continue;
        }
        result += '$';
        // "$$" gives one "$". An unknown "$x" stays as typed, since only the sign is handled here.
        if (text.compare(at, 2, "$$") == 0) ++at;
    }
    return result;
}
