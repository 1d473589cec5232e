/*
 * Reads a list of command names, one to a line, and sets the tick behaviour of the syntax entries
 * by it. When the file cannot be read, the entries stay unchanged.
 */
#include "caos/TickBehavior.h"

#include "app/AsciiText.h"
#include "caos/CAOSSyntax.h"
#include "caos/DataFile.h"

bool TickBehavior::Load(CAOSSyntax& syntax, const wxString& path) {
    std::string content;
    if (!ReadDataFile(path, content)) return false;
    std::set<std::string> waitingCommands;
    for (std::string_view line : SplitLines(content)) {
        // In a line of nothing but blanks the search gives npos, and npos + 1 is 0, so the line
        // becomes empty.
        line = line.substr(0, line.find_last_not_of(" \r") + 1);
        if (!line.empty() && !line.starts_with('#')) waitingCommands.insert(ToLowerCopy(line));
    }
    for (auto& [name, entry] : syntax.entries)
        if (entry.kind == CAOSSyntaxKind::Command || entry.kind == CAOSSyntaxKind::Flow)
            entry.tickBehaviour = waitingCommands.contains(name) ? "next" : "same";
    return true;
}
