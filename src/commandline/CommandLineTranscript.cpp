/*
 * Shows transcript lines in a read-only text control, coloured by their kind. ShowLines builds the
 * whole text anew and Append adds one line; both go through Write, which applies the filter and
 * cuts the text when it grows too long. SetFilter only stores the filter, so the caller has to
 * show the lines again when it returns true. After a change of size a timer keeps the end in view
 * until the wrapping has settled.
 */
#include "commandline/CommandLineTranscript.h"

#include <algorithm>
#include <utility>

#include <wx/menu.h>
#include <wx/wupdlock.h>

#include "app/ThemeColors.h"
#include "commandline/CommandLineSession.h"
#include "platform/TextPainting.h"
#include "window/OutputText.h"
#include "window/PopupMenu.h"

namespace {

constexpr long mostCharacters = 400'000;
constexpr long surplus = 80'000;  // removed at once
constexpr int wrappingPause = 50; // milliseconds

const char* PrefixOf(LineKind kind) {
    if (kind == LineKind::Input) return "> ";
    return kind == LineKind::Sent ? "-> " : "";
}

} // namespace

CommandLineTranscript::CommandLineTranscript(wxWindow* parent)
    : wxTextCtrl(parent, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                 wxTE_MULTILINE | wxTE_READONLY | wxTE_RICH2 | wxTE_NOHIDESEL) {
    PaintAnewWhenScrolled(*this);
    Bind(wxEVT_CONTEXT_MENU, &CommandLineTranscript::OnContextMenu, this);
    Bind(wxEVT_SIZE, &CommandLineTranscript::OnSize, this);
    // The toolkit comes to such a call once it has wrapped all lines.
    endTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { CallAfter(&CommandLineTranscript::FollowWrapping); });
}

void CommandLineTranscript::ApplyTheme(const ThemeColors& colours) {
    background = ColourOr(colours.commandLineBackground, wxSYS_COLOUR_WINDOW);
    const wxColour foreground = ColourOr(colours.commandLineResult, wxSYS_COLOUR_WINDOWTEXT);
    // The order has to match LineKind, whose value is the index in Write. Colours that are not set
    // fall back to that of replies.
    const wxColour own[] = {colours.commandLineInput, colours.commandLineExpansion, foreground,
                            colours.commandLineError, colours.commandLineInfo};
    for (std::size_t kind = 0; kind < std::size(own); ++kind)
        lineColours[kind] = own[kind].IsOk() ? own[kind] : foreground;
    SetBackgroundColour(background);
    SetForegroundColour(foreground);
}

bool CommandLineTranscript::SetFilter(const wxString& text) {
    // PassesFilter compares in lower case, so " Foo " is kept as "foo". A filter of blanks becomes
    // empty and lets everything pass.
    const wxString newFilter = wxString(text).Trim(true).Trim(false).Lower();
    if (newFilter == filter) return false;
    filter = newFilter;
    return true;
}

void CommandLineTranscript::ShowLines(const std::vector<TranscriptLine>& lines) {
    // Writing what would be removed again takes seconds.
    auto first = lines.end();
    // Walks back from the newest line until those that pass hold enough characters. Of three lines
    // with 300,000 each, the last two are written. Lines that fail the filter count nothing, so a
    // narrow filter reaches further back.
    for (std::size_t length = 0; first != lines.begin() && length < mostCharacters;)
        if (PassesFilter(*--first)) length += first->text.length();
    {
        // The block ends the freeze before the scrolling below.
        const wxWindowUpdateLocker frozen(this);
        RemoveOutput(*this, GetLastPosition());
        for (; first != lines.end(); ++first)
            Write(*first);
    }
    ScrollToEnd();
}

void CommandLineTranscript::Append(const TranscriptLine& line) {
    Write(line);
    ScrollToEnd();
}

bool CommandLineTranscript::PassesFilter(const TranscriptLine& line) const {
    return filter.empty() || line.text.Lower().Contains(filter);
}

void CommandLineTranscript::Write(const TranscriptLine& line) {
    if (!PassesFilter(line)) return;
    SetDefaultStyle(wxTextAttr(lineColours[static_cast<std::size_t>(line.kind)], background));
    AppendText(PrefixOf(line.kind) + ToOutputText(line.text) + "\n");
    const long excess = GetLastPosition() - mostCharacters;
    // Rounds the excess up to whole portions: 1 character too many removes 80,000, and 80,001
    // remove 160,000. The next lines can then be added without another removal.
    if (excess > 0) RemoveOutput(*this, (excess + surplus - 1) / surplus * surplus);
}

// A prompt that grows takes its height from here, and beside the snippets the lines wrap anew.
void CommandLineTranscript::OnSize(wxSizeEvent& event) {
    event.Skip();
    const wxSize before = std::exchange(size, GetClientSize());
    const int lost = std::max(0, before.y - size.y);
    // The end was in view before if no more text lies below than the height just lost: a view that
    // shrinks from 300 to 280 allows 20 pixels. While the timer runs the end counts as shown,
    // though wrapping may have moved it.
    const bool showedEnd = endTimer.IsRunning() || HeightBelowView(*this) <= lost;
    // A user who has scrolled up is left there, and a view that only became taller needs no
    // following.
    if (!showedEnd || (lost == 0 && size.x == before.x)) return;
    // Forgets the last measurement, so that the first tick does not take an old height for a
    // settled one.
    height = 0;
    endTimer.Start(wrappingPause);
}

// Long texts are wrapped piece by piece, and each piece moves the end.
void CommandLineTranscript::FollowWrapping() {
    ScrollToEnd();
    const int now = GetScrollRange(wxVERTICAL);
    // Two ticks in a row with the same height mean that the wrapping is through.
    if (std::exchange(height, now) == now) endTimer.Stop();
}

void CommandLineTranscript::ScrollToEnd() {
    ShowPosition(GetLastPosition());
}

void CommandLineTranscript::OnContextMenu(wxContextMenuEvent&) {
    wxMenu menu;
    AppendAction(menu, "Copy", CanCopy(), [this] { Copy(); });
    AppendAction(menu, "Select All", true, [this] {
        SelectAll();
        SetFocus(); // Ctrl+C comes next
    });
    menu.AppendSeparator();
    AppendAction(menu, "Clear", true, onClear);
    PopupMenu(&menu);
}
