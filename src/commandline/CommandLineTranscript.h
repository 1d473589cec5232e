#pragma once

#include <functional>

#include <wx/textctrl.h>
#include <wx/timer.h>

class ThemeColors;
struct TranscriptLine;

// The lines that were typed, sent and answered; with a filter, those that hold its text.
class CommandLineTranscript : public wxTextCtrl {
public:
    explicit CommandLineTranscript(wxWindow* parent);

    void ApplyTheme(const ThemeColors& colours);
    bool SetFilter(const wxString& text); // false when it is the same
    void ShowLines(const std::vector<TranscriptLine>& lines);
    void Append(const TranscriptLine& line);
    void ScrollToEnd();

    std::function<void()> onClear; // chosen in the context menu

private:
    bool PassesFilter(const TranscriptLine& line) const;
    void Write(const TranscriptLine& line);
    void OnSize(wxSizeEvent& event);
    void FollowWrapping();
    void OnContextMenu(wxContextMenuEvent& event);

    wxString filter; // in lower case
    wxSize size;
    int height = 0;   // of the whole text
    wxTimer endTimer; // runs while the lines wrap anew and the last one is to stay in view
    wxColour background;
    wxColour lineColours[5]; // by LineKind
};
