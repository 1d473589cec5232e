#pragma once

#include <optional>
#include <vector>

#include "app/SnippetStore.h"

// A file of named one-line texts. Each entry is a line "name body"; other lines are comments, which stay.

// Names are compared without regard to case; the last entry of a name counts. A missing file has no entries.
void LoadEntryFile(const wxString& path, bool common, std::vector<SnippetEntry>& entries);
// The entry of that name in the file for all games.
std::optional<SnippetEntry> FindCommonEntry(const wxString& path, const wxString& name);
std::vector<SnippetEntry>::iterator FindEntry(std::vector<SnippetEntry>& entries, const wxString& name);
void UpsertEntry(std::vector<SnippetEntry>& entries, const SnippetEntry& entry);

// Replaces or adds the line of a name, or removes it when there is no body.
bool RewriteEntryFile(const wxString& path, const wxString& name, const wxString* body);
