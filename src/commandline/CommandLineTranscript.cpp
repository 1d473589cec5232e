#include "commandline/CommandLineTranscript.h"

#include <wx/menu.h>
#include <wx/wupdlock.h>

#include "app/ThemeColors.h"
#include "commandline/CommandLineSession.h"
#include "window/OutputText.h"
#include "window/PopupMenu.h"

namespace {

constexpr long mostCharacters = 400'000;
constexpr long surplus = 80'000; // removed at once

const char* PrefixOf(LineKind kind) {
    if (kind == LineKind::Input) return "> ";
    return kind == LineKind::Sent ? "-> " : "";
}

} // namespace

CommandLineTranscript::CommandLineTranscript(wxWindow* parent)
    : wxTextCtrl(parent, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                 wxTE_MULTILINE | wxTE_READONLY | wxTE_RICH2 | wxTE_NOHIDESEL) {
    Bind(wxEVT_CONTEXT_MENU, &CommandLineTranscript::OnContextMenu, this);
}

void CommandLineTranscript::ApplyTheme(const ThemeColors& colours) {
    background = ColourOr(colours.commandLineBackground, wxSYS_COLOUR_WINDOW);
    const wxColour foreground = ColourOr(colours.commandLineResult, wxSYS_COLOUR_WINDOWTEXT);
    const wxColour own[] = {colours.commandLineInput, colours.commandLineExpansion, foreground,
                            colours.commandLineError, colours.commandLineInfo};
    for (std::size_t kind = 0; kind < std::size(own); ++kind)
        lineColours[kind] = own[kind].IsOk() ? own[kind] : foreground;
    SetBackgroundColour(background);
    SetForegroundColour(foreground);
}

bool CommandLineTranscript::SetFilter(const wxString& text) {
    const wxString newFilter = wxString(text).Trim(true).Trim(false).Lower();
    if (newFilter == filter) return false;
    filter = newFilter;
    return true;
}

void CommandLineTranscript::ShowLines(const std::vector<TranscriptLine>& lines) {
    {
        const wxWindowUpdateLocker frozen(this);
        RemoveOutput(*this, GetLastPosition());
        for (const TranscriptLine& line : lines)
            Write(line);
    }
    ScrollToEnd();
}

void CommandLineTranscript::Append(const TranscriptLine& line) {
    Write(line);
    ScrollToEnd();
}

void CommandLineTranscript::Write(const TranscriptLine& line) {
    if (!filter.empty() && !line.text.Lower().Contains(filter)) return;
    SetDefaultStyle(wxTextAttr(lineColours[static_cast<std::size_t>(line.kind)], background));
    AppendText(PrefixOf(line.kind) + ToOutputText(line.text) + "\n");
    if (GetLastPosition() > mostCharacters) RemoveOutput(*this, surplus);
}

void CommandLineTranscript::ScrollToEnd() {
    ShowPosition(GetLastPosition());
}

void CommandLineTranscript::OnContextMenu(wxContextMenuEvent&) {
    wxMenu menu;
    AppendAction(menu, "Copy", CanCopy(), [this] { Copy(); });
    AppendAction(menu, "Select All", true, [this] { SelectAll(); });
    menu.AppendSeparator();
    AppendAction(menu, "Clear", true, onClear);
    PopupMenu(&menu);
}
