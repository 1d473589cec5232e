/*
 * Moves an index through a history towards older or newer lines that fit a start text, which stays
 * fixed from the first line found until the recall ends.
 */
#include "commandline/HistoryRecall.h"

#include <algorithm>

std::optional<wxString> HistoryRecall::Older(const std::vector<wxString>& history, const wxString& startText,
                                             bool isWholeWord) {
    if (!IsActive()) {
        start = startText;
        wholeWord = isWholeWord;
    }
    // When no older line fits, index stays put and the shown line remains the current one.
    for (int i = index + 1; i < static_cast<int>(history.size()); ++i) {
        const wxString& line = history[static_cast<std::size_t>(i)];
        if (!Fits(line)) continue;
        index = i;
        return line;
    }
    return {};
}

std::optional<wxString> HistoryRecall::Newer(const std::vector<wxString>& history) {
    index = std::min(index, static_cast<int>(history.size())); // another game's can be shorter
    while (--index >= 0) {
        const wxString& line = history[static_cast<std::size_t>(index)];
        if (Fits(line)) return line;
    }
    // Called with no recall active, the loop leaves index at -2; this restores -1.
    index = -1;
    return {};
}

bool HistoryRecall::Fits(const wxString& line) const {
    // For a line of one word the search gives npos, and Left then returns the whole line.
    return wholeWord ? line.Left(line.find_first_of(" \t\r\n")) == start : line.StartsWith(start);
}

void HistoryRecall::Reset() {
    *this = {};
}
