#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "ScriptTuple.h"

// One line that a script has written to the engine's debug output.
struct DebugLineEntry {
    wxString text{};
    ScriptTuple script{-1, -1, -1, -1}; // that wrote it
    int offset = -1;                    // of the writing statement in the script's source
    bool hasContext = false;            // the engine said where the line comes from

    bool HasScript() const { return hasContext && script != ScriptTuple{-1, -1, -1, -1}; }
};

// What an engine answers to "dbg: poll", line by line.
std::vector<DebugLineEntry> ReadDebugLines(GameVersion game, const std::string& reply);

// The newest lines of the debug output, and which of them a filtered view shows.
class DebugLog {
public:
    static constexpr std::size_t mostLines = 10'000;
    static constexpr std::size_t linesAfterTrimming = 7'500;

    // What a view has to do: its first lines go, and the text follows the rest.
    struct ViewChange {
        int linesGone = 0;
        wxString appended{};
    };
    ViewChange Add(std::vector<DebugLineEntry> lines);
    void Clear(); // the filter stays
    // The view shows only lines with this text from now on, in any case of letters.
    void SetFilter(const wxString& text);

    wxString ViewText() const;
    const DebugLineEntry* EntryAtViewLine(int line) const; // null for no line

private:
    bool PassesFilter(const DebugLineEntry& entry) const;
    std::size_t DropOldLines(); // the number of those that the view has shown or would have shown
    void ChooseViewLines();

    std::vector<DebugLineEntry> entries; // oldest first
    std::vector<std::size_t> viewLines;  // the number of the entry in each line of the view
    wxString filter;                     // lower case
};
