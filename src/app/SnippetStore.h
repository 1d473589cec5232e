#pragma once

#include <vector>

#include <wx/string.h>

#include "GameVersion.h"

struct SnippetEntry {
    wxString name;
    wxString body;
    bool common = false; // for all games, else for the store's game only
};

inline constexpr std::size_t longestSubstitutionName = 64;

bool IsOneLine(const wxString& text);

wxString SnippetFolderPath(const wxString& baseFolder);
wxString SubstitutionFolderPath(const wxString& baseFolder);

bool ValidateSubstitutionName(const wxString& name, wxString& error);

// Fills %1 to %9 and %* of a snippet's body; %% stands for one percent sign.
wxString ExpandSnippetArguments(const wxString& body, const std::vector<wxString>& arguments);

// The user's named one-line texts: snippets, run as "/name", and substitutions, written into commands as
// "$name". Names are compared without regard to case.
class SnippetStore {
public:
    GameVersion game = GameVersion::C3;
    wxString baseFolder;

    // Reads the entries for all games and those of `game` from below `baseFolder`.
    void Load();

    const std::vector<SnippetEntry>& Snippets() const { return snippets; }
    const std::vector<SnippetEntry>& Substitutions() const { return substitutions; }

    // Slash commands that no snippet may be named after.
    const std::vector<wxString>& BuiltinNames() const { return builtinNames; }
    void SetBuiltinNames(const std::vector<wxString>& names) { builtinNames = names; }

    // One of the game's own hides the one for all games until it is deleted.
    bool SaveSnippet(const wxString& name, const wxString& body, bool common, wxString& error);
    bool SaveSubstitution(const wxString& name, const wxString& text, bool common, wxString& error);
    // False with an empty error when no entry has the name, and with a message when the file cannot be
    // written.
    bool DeleteSnippet(const wxString& name, wxString& error);
    bool DeleteSubstitution(const wxString& name, wxString& error);

    bool ValidateSnippetName(const wxString& name, wxString& error) const;

    // The substitution with the longest name that stands at the start of the text behind a "$", or null.
    const SnippetEntry* ScanSubstitutionName(const wxString& text, std::size_t& length) const;
    wxString ExpandSubstitutions(const wxString& text) const;

    // Both make the file's folder when it is missing.
    wxString SnippetFilePath(bool common) const;
    wxString SubstitutionFilePath(bool common) const;

private:
    std::vector<SnippetEntry> snippets;
    std::vector<SnippetEntry> substitutions;
    std::vector<wxString> builtinNames;
};
