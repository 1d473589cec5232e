/*
 * Keeps the newest lines of one game in memory and mirrors them to a text file with one escaped
 * line per entry. Load has to come first, as it sets the path and decides whether Add may write;
 * Add then rewrites the whole file through Save. A file in the older, unescaped form is read and
 * replaced by one in the new form.
 */
#include "commandline/CommandHistory.h"

#include <wx/filename.h>
#include <wx/log.h>

#include "app/AsciiText.h"
#include "app/FileBytes.h"
#include "app/Utf8Text.h"

namespace {

constexpr std::size_t mostLines = 1000;

std::string Escaped(const std::string& line) {
    std::string escaped;
    for (const char c : line) {
        if (c == '\\')
            escaped += "\\\\";
        else if (c == '\r')
            escaped += "\\r";
        else if (c == '\n')
            escaped += "\\n";
        else
            escaped += c;
    }
    return escaped;
}

// A backslash before any other character stays.
std::string Unescaped(std::string_view line) {
    std::string text;
    for (std::size_t i = 0; i < line.size(); ++i) {
        // Pairs are taken from the left, so in two backslashes and an "n" the first backslash uses
        // up the second, and the "n" stays a letter instead of becoming a line feed.
        const char next = line[i] == '\\' && i + 1 < line.size() ? line[i + 1] : '\0';
        if (next != '\\' && next != 'r' && next != 'n') {
            text += line[i];
            continue;
        }
        text += next == 'r' ? '\r' : next == 'n' ? '\n' : '\\';
        ++i;
    }
    return text;
}

bool ReadHistory(const wxString& path, bool isEscaped, std::vector<wxString>& lines) {
    std::vector<std::uint8_t> bytes;
    wxString error;
    if (!ReadFileBytes(path, bytes, error)) return false;
    const std::string text = DecodeMarkedText(bytes).utf8_string();
    for (const std::string_view line : SplitLines(text)) {
        // The newest lines stand first, so the limit cuts off the oldest.
        if (lines.size() == mostLines) break;
        if (!line.empty())
            lines.push_back(wxString::FromUTF8(isEscaped ? Unescaped(line) : std::string(line)));
    }
    return true;
}

} // namespace

void CommandHistory::Load(const wxString& baseFolder, GameVersion game) {
    const wxLogNull silent;
    const wxString base = baseFolder + "/history/" + GameFolderName(game);
    const wxString olderPath = base + ".txt";
    path = base + ".history";
    lines.clear();
    mayWrite = true;
    if (wxFileExists(path)) {
        // After a failed read nothing may be written, or the next Add would replace the unread
        // lines with its single one.
        mayWrite = ReadHistory(path, true, lines);
    } else if (wxFileExists(olderPath)) {
        mayWrite = ReadHistory(olderPath, false, lines);
        // The old file goes only after the new one is written, so a failed save loses no lines.
        if (mayWrite && Save()) wxRemoveFile(olderPath);
    }
}

void CommandHistory::Add(const wxString& line) {
    // Only the newest line is compared; the same line further back stays and is added again.
    if (!lines.empty() && lines.front() == line) return;
    lines.insert(lines.begin(), line);
    if (lines.size() > mostLines) lines.resize(mostLines);
    if (mayWrite) Save();
}

bool CommandHistory::Save() const {
    std::string text;
    for (const wxString& line : lines)
        text += Escaped(line.utf8_string()) + "\r\n";
    const wxLogNull silent;
    wxFileName::Mkdir(wxFileName(path).GetPath(), wxS_DIR_DEFAULT, wxPATH_MKDIR_FULL);
    wxString error;
    return AtomicWriteFile(path, text, error);
}
