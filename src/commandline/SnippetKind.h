#pragma once

#include <optional>

#include "app/SnippetStore.h"

// Snippets and substitutions are listed, saved and deleted alike. This says where they differ.
struct SnippetKind {
    const char* word;
    const char* command;  // that manages them
    const char* bodyWord; // in its usage
    char marker;          // in front of a name
    const std::vector<SnippetEntry>& (SnippetStore::*list)() const;
    bool (SnippetStore::*save)(const wxString& name, const wxString& body, bool common, wxString& error);
    bool (SnippetStore::*remove)(const wxString& name, wxString& error);
    wxString (SnippetStore::*filePath)(bool common) const;
    wxString (*toOneLine)(const wxString& text);

    const SnippetEntry* Find(const SnippetStore& store,
                             const wxString& name) const; // null when there is none
    // The one for all games, also when the game's own hides it.
    std::optional<SnippetEntry> FindCommon(const SnippetStore& store, const wxString& name) const;
};

extern const SnippetKind snippetKind;
extern const SnippetKind substitutionKind;

// A built-in command of the same name runs in place of the snippet.
bool IsHiddenByBuiltin(const SnippetStore& store, const wxString& snippetName);
