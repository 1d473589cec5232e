#pragma once

#include <optional>
#include <vector>

#include <wx/string.h>

// Steps through the earlier lines that begin like the text from which the user set out.
class HistoryRecall {
public:
    bool IsActive() const { return index >= 0; }
    const wxString& StartText() const { return start; }

    // With a whole word, the first word of a line must be the same. None when no line fits.
    std::optional<wxString> Older(const std::vector<wxString>& history, const wxString& startText,
                                  bool isWholeWord);
    // None at the way's end: the recall is over then.
    std::optional<wxString> Newer(const std::vector<wxString>& history);
    void Reset();

private:
    bool Fits(const wxString& line) const;

    int index = -1; // of the shown line; the newest is 0
    wxString start;
    bool wholeWord = false;
};
