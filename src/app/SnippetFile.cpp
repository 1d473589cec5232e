/*
 * Reads and rewrites text files that hold one entry a line. Loading merges into the caller's list,
 * so a file that is loaded later overrides an earlier one. Rewriting reads the file afresh,
 * changes just the lines of one name and writes the whole text back. Both sides split lines in the
 * same way, but rewriting also recognises a name that has no body.
 */
#include "app/SnippetFile.h"

#include <algorithm>

#include <wx/log.h>

#include "app/FileBytes.h"
#include "app/Utf8Text.h"

namespace {

constexpr char whitespace[] = " \t\n\v\f\r";

// The ending stays with its line, so that rewriting a file with mixed line breaks keeps them in
// the lines it does not touch.
struct Line {
    wxString text;
    wxString ending;
};

std::vector<Line> SplitLines(const wxString& text) {
    std::vector<Line> lines;
    for (std::size_t at = 0; at < text.length();) {
        // A last line without a break gives npos here, which the minimum turns into the end of the
        // text.
        const std::size_t end = std::min(text.find_first_of("\r\n", at), text.length());
        // "a\r\nb" gives end 1 and next 3; a lone "\r" or "\n" takes one character. At the end of
        // the text the limit keeps `next` from passing it.
        const std::size_t next = std::min(end + (text.compare(end, 2, "\r\n") == 0 ? 2 : 1), text.length());
        lines.push_back({text.substr(at, end - at), text.substr(end, next - end)});
        at = next;
    }
    return lines;
}

bool ReadLines(const wxString& path, std::vector<Line>& lines) {
    const wxLogNull silent;
    std::vector<std::uint8_t> bytes;
    wxString error;
    if (!ReadFileBytes(path, bytes, error)) return false;
    lines = SplitLines(DecodeMarkedText(bytes));
    return true;
}

wxString Trimmed(const wxString& text) {
    return wxString(text).Trim(true).Trim(false);
}

// " hi  outv 1 " gives the name "hi" and the body "outv 1". When this returns false, `name` and
// `body` are left as they were.
bool ParseEntryLine(const wxString& line, wxString& name, wxString& body) {
    const wxString text = Trimmed(line);
    const std::size_t end = text.find_first_of(whitespace);
    if (end == wxString::npos || text.StartsWith("#")) return false;
    name = text.Left(end);
    body = text.Mid(end).Trim(false);
    return true;
}

// The name that a line stands for, also when no body follows it; empty for comments.
wxString KeyOf(const wxString& line) {
    // Loading skips a bare name, but rewriting must find it, so that saving fills that line
    // instead of adding another.
    wxString name, body;
    if (ParseEntryLine(line, name, body)) return name;
    const wxString rest = Trimmed(line);
    return rest.StartsWith("#") ? wxString() : rest;
}

} // namespace

void LoadEntryFile(const wxString& path, bool common, std::vector<SnippetEntry>& entries) {
    std::vector<Line> lines;
    if (!wxFileExists(path) || !ReadLines(path, lines)) return;
    SnippetEntry entry{{}, {}, common};
    for (const Line& line : lines)
        if (ParseEntryLine(line.text, entry.name, entry.body)) UpsertEntry(entries, entry);
}

std::optional<SnippetEntry> FindCommonEntry(const wxString& path, const wxString& name) {
    std::vector<SnippetEntry> entries;
    LoadEntryFile(path, true, entries);
    const auto found = FindEntry(entries, name);
    return found == entries.end() ? std::nullopt : std::optional(*found);
}

std::vector<SnippetEntry>::iterator FindEntry(std::vector<SnippetEntry>& entries, const wxString& name) {
    return std::ranges::find_if(entries,
                                [&](const SnippetEntry& entry) { return entry.name.IsSameAs(name, false); });
}

void UpsertEntry(std::vector<SnippetEntry>& entries, const SnippetEntry& entry) {
    const auto known = FindEntry(entries, entry.name);
    if (known == entries.end())
        entries.push_back(entry);
    else
        *known = entry;
}

bool RewriteEntryFile(const wxString& path, const wxString& name, const wxString* body) {
    std::vector<Line> lines;
    const bool exists = wxFileExists(path);
    // Going on without the old lines would replace the file by the new entry alone.
    if (exists && !ReadLines(path, lines)) return false;
    if (!exists && !body) return true;

    wxString text;
    // Without a body nothing is left to write: each line of the name is dropped and none is added.
    bool written = !body;
    for (const Line& line : lines) {
        if (!KeyOf(line.text).IsSameAs(name, false)) {
            text += line.text + line.ending;
        } else if (!written) {
            // The first line of the name takes the new body, and later ones go, since the last
            // would win on loading. Saving "a" as "9" turns "a 1", "b 2", "A 3" into "a 9", "b 2".
            text += name + " " + *body + line.ending;
            written = true;
        }
    }
    if (!written) {
        // Without this break the new entry would become part of the last line.
        if (!lines.empty() && lines.back().ending.empty()) text += "\r\n";
        text += name + " " + *body + "\r\n";
    }
    const wxLogNull silent;
    wxString error;
    return AtomicWriteFile(path, text.utf8_string(), error);
}
