/*
 * An input field that hands finished lines to the session and shows older ones again. A key goes
 * first to an open completion list, then to an active argument form and last to the prompt's own
 * handling of Tab, Enter, Escape, Up and Down. The form and the history recall both replace the
 * text of the field, so the form is reset before other text is shown, and its state is kept aside
 * while the user walks through the history. A change of the text sets the height and is reported
 * through onChanged. Once the session has closed, nothing can be submitted or recalled.
 */
#include "commandline/CommandLinePrompt.h"

#include <algorithm>

#include <wx/menu.h>

#include "app/AsciiText.h"
#include "app/CommandIds.h"
#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CommandCompletion.h"
#include "commandline/CommandLineEditDialog.h"
#include "commandline/CommandLineSession.h"
#include "commandline/SlashCommands.h"
#include "editor/EditorDropTarget.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/PlainKey.h"
#include "window/PopupMenu.h"
#include "window/TextCommands.h"

namespace {

constexpr int mostLines = 8;
constexpr int borderHeight = 6;

wxString Trimmed(const wxString& text) {
    return wxString(text).Trim(true).Trim(false);
}

} // namespace

CommandLinePrompt::CommandLinePrompt(wxWindow* parent, IAppFrame& frame, CommandLineSession& session)
    : CodeField(parent, Margins::None), frame(frame), session(&session), form(*this) {
    lexer.commandLineMode = true;
    lexer.builtinSlashNames = &BuiltinCommandNames();
    // The lexer keeps a pointer into the session, so OnSessionClosing has to clear it together
    // with the session pointer.
    lexer.snippetStore = &session.Store();
    SetUseHorizontalScrollBar(false);
    SetDropTarget(new EditorDropTarget(frame, *this));
    // Keys of a shell, with which the control copies, cuts or changes lines.
    for (const int key : {'D', 'L', 'U'})
        CmdKeyClear(key, wxSTC_KEYMOD_CTRL);
    CmdKeyAssign(wxSTC_KEY_BACK, wxSTC_KEYMOD_ALT, wxSTC_CMD_DELWORDLEFT);
    Bind(wxEVT_STC_ZOOM, [this](wxStyledTextEvent& event) {
        event.Skip();
        UpdateHeight();
    });
    Bind(wxEVT_KEY_DOWN, &CommandLinePrompt::OnKey, this);
    Bind(wxEVT_CONTEXT_MENU, &CommandLinePrompt::OnContextMenu, this);
    Bind(wxEVT_STC_CHANGE, [this](wxStyledTextEvent& event) {
        event.Skip();
        // An edit by the user ends the recall, so the next Up starts from the edited line. Changes
        // made by ShowRecalled must not count as such an edit.
        if (!isRecalling) recall.Reset();
        UpdateHeight();
        if (onChanged) onChanged();
    });
}

void CommandLinePrompt::OnSessionClosing() {
    session = nullptr;
    lexer.snippetStore = nullptr;
}

void CommandLinePrompt::ApplyPromptTheme(const ThemeColors& colours) {
    ThemeColors own = colours;
    own.editorBackground = ColourOr(colours.commandLineBackground, wxSYS_COLOUR_WINDOW);
    own.editorForeground = ColourOr(colours.commandLineResult, wxSYS_COLOUR_WINDOWTEXT);
    ApplyTheme(&frame.GetSyntax(), own);
    form.ApplyTheme(colours);
    UpdateHeight();
}

// Zoom and font change the height of a line.
void CommandLinePrompt::UpdateHeight() {
    // Beyond eight lines the field scrolls instead of growing. With 12 lines of 16 pixels each the
    // height is 8 * 16 + 6 = 134.
    const int lines = std::clamp(GetLineCount(), 1, mostLines);
    const wxSize size(-1, lines * TextHeight(0) + borderHeight);
    // This runs after each change of the text, and the parent needs a new layout only when the
    // height differs.
    if (GetMinSize() == size) return;
    SetMinSize(size);
    GetParent()->Layout();
}

void CommandLinePrompt::FocusInput() {
    SetFocus();
    CallAfter([this] {
        const wxWindow* focused = FindFocus();
        // The second attempt takes the focus back only from a control in the same top-level
        // window. A dialog that has opened meanwhile keeps it, and so does another application,
        // for which FindFocus gives null.
        const bool isElsewhere =
            focused && focused != this && IsShownOnScreen() &&
            wxGetTopLevelParent(const_cast<wxWindow*>(focused)) == wxGetTopLevelParent(this);
        if (isElsewhere) SetFocus();
    });
}

void CommandLinePrompt::ShowText(const wxString& text) {
    SetCodeText(*this, text);
    SetXOffset(0); // else a short line stays as far to the left as a long one before it
    GotoPos(GetLength());
}

void CommandLinePrompt::Submit() {
    if (!session) return;
    wxString text = GetCode();
    if (form.IsActive()) {
        const auto line = form.FilledLine();
        // Without a complete line from the form nothing is sent, and both the form and the text
        // stay as they are.
        if (!line) return;
        text = *line;
        form.Reset();
    }
    ShowText("");
    // The session echoes and runs it; "exit" can hide this view.
    if (session->Submit(text) && onExit) onExit();
}

void CommandLinePrompt::ClearPrompt() {
    form.Reset();
    ShowText("");
    FocusInput();
}

void CommandLinePrompt::InsertText(const wxString& text) {
    if (text.empty()) return;
    // While the form has slots, text may enter only through them. An active form without slots is
    // given up, and the text then starts an empty prompt.
    if (form.HasSlots()) {
        form.InsertIntoSlot(text);
    } else {
        if (form.IsActive()) {
            form.Reset();
            ShowText("");
        }
        const int caret = GetCurrentPos();
        // Keeps the new text from running into the word before the caret: "bar" after "foo" gives
        // "foo bar", but after "foo " no second blank is added. PositionBefore steps back over a
        // whole character, which can take several bytes.
        const bool needsBlank =
            caret > 0 && !IsAsciiBlank(static_cast<char>(GetCharAt(PositionBefore(caret))));
        InsertAtCaret((needsBlank ? " " : "") + text);
    }
    FocusInput();
}

// Selected text stays.
void CommandLinePrompt::InsertAtCaret(const wxString& text) {
    SetEmptySelection(GetCurrentPos());
    ReplaceSelection(text);
}

void CommandLinePrompt::InsertSubstitution(const wxString& name) {
    if (form.HasSlots())
        form.InsertIntoSlot("$" + name);
    else
        InsertAtCaret("$" + name + " ");
    FocusInput();
}

void CommandLinePrompt::BeginSnippet(const SnippetEntry& snippet) {
    form.Begin(snippet.name, snippet.body);
    FocusInput();
}

void CommandLinePrompt::OnKey(wxKeyEvent& event) {
    const int key = PlainKey(event.GetKeyCode());
    const bool isTab = key == WXK_TAB && !event.ShiftDown();
    const bool isEnter = key == WXK_RETURN && !event.ShiftDown();
    if (isEnter && IsChoiceTyped(*this)) return AutoCompCancel(); // the next one sends the line
    if (AutoCompActive()) return event.Skip();                    // the list wants Tab, Enter and the arrows
    if (form.IsActive()) {
        // A substitution is completed before the form sees the key; if there is none to complete,
        // the form gets the Tab.
        if (isTab && CompleteSubstitutionInSlot()) return;
        if (form.HandleKey(event)) return;
    }
    if (isTab) {
        // Whoever types a command wants to complete a word, not to press the buttons behind the prompt.
        const bool mayLeave = GetLength() == 0 || !CurrentPreferences().tabCompletion;
        if (!CompleteWord() && mayLeave) Navigate();
        return;
    }
    if (isEnter) return Submit();
    // At most one of the three handlers runs. When it returns false the event is skipped, and the
    // control moves the caret as usual.
    const bool isDone = (key == WXK_ESCAPE && HandleEscape()) || (key == WXK_UP && RecallOlder()) ||
                        (key == WXK_DOWN && RecallNewer());
    event.Skip(!isDone);
}

bool CommandLinePrompt::CompleteSubstitutionInSlot() {
    if (!CurrentPreferences().tabCompletion || !session || !form.IsSelectionInActiveSlot()) return false;
    // Words of other kinds are turned down here, so that Tab on them still reaches the form.
    if (GetCompletionWord(this, true).kind != CompletionKind::Substitution) return false;
    return CompleteCaosCommand(this, lexer.syntax, {nullptr, lexer.snippetStore}, true);
}

// Each press takes back one layer: first the form, which gives way to the text it replaced, then
// the text, and only in an empty prompt is onEscape called.
bool CommandLinePrompt::HandleEscape() {
    if (form.IsActive()) {
        const wxString before = form.OriginalText();
        form.Reset();
        ShowText(before);
    } else if (GetLength() > 0) {
        ShowText("");
    } else if (onEscape) {
        onEscape();
    } else {
        return false;
    }
    return true;
}

bool CommandLinePrompt::RecallOlder() {
    // In a text of several lines Up moves the caret until it is in the first line; only there does
    // it recall.
    if (GetCurrentLine() > 0) return false;
    if (!session) return true;
    const bool fromForm = form.IsActive();
    const wxString start = fromForm ? "/" + form.SnippetName() : Trimmed(GetCode());
    // Has to be read before Older, which can start the recall.
    const bool isFirst = !recall.IsActive();
    const auto line = recall.Older(session->History(), start, fromForm);
    if (!line) return true;
    // Saved at the first step only and before the form is reset. Later steps start from a recalled
    // line and would overwrite the state to which RecallNewer has to return.
    if (isFirst) formBeforeRecall = fromForm ? std::optional(form.SaveState()) : std::nullopt;
    form.Reset();
    ShowRecalled(*line);
    return true;
}

bool CommandLinePrompt::RecallNewer() {
    if (GetCurrentLine() < GetLineCount() - 1) return false;
    if (!session || !recall.IsActive()) return true;
    // No line means that the user has gone past the newest one. Then the form or the text from
    // which the recall started comes back.
    const auto line = recall.Newer(session->History());
    if (line) {
        ShowRecalled(*line);
    } else if (formBeforeRecall) {
        form.RestoreState(*formBeforeRecall);
    } else {
        ShowText(wxString(recall.StartText())); // the change ends the recall
    }
    return true;
}

void CommandLinePrompt::ShowRecalled(const wxString& line) {
    // The control reports the change while ShowText is still running, so the flag need only be set
    // around this call. Without it the first recalled line would end the recall.
    isRecalling = true;
    ShowText(line);
    isRecalling = false;
}

void CommandLinePrompt::RunEditCommand(int command) {
    // With slots, cutting, pasting and selecting are confined to them, and commands other than the
    // four below do nothing.
    if (!form.HasSlots()) return RunTextCommand(command, *this);
    switch (command) {
    case CommandId::EditCut:
        return form.CutFromSlot();
    case CommandId::EditCopy:
        return Copy();
    case CommandId::EditPaste:
        return form.PasteIntoSlot();
    case CommandId::EditSelectAll:
        return form.SelectActiveSlot();
    }
}

void CommandLinePrompt::OnContextMenu(wxContextMenuEvent& event) {
    const bool hasSelection = !GetSelectionEmpty();
    const bool isForm = form.HasSlots();
    wxMenu menu;
    const auto append = [&](const char* label, int command, bool isEnabled) {
        AppendAction(menu, label, isEnabled, [this, command] { RunEditCommand(command); });
    };
    append("Cut", CommandId::EditCut, isForm ? form.CanCutFromSlot() : hasSelection);
    append("Copy", CommandId::EditCopy, hasSelection);
    append("Paste", CommandId::EditPaste, CanPaste());
    menu.AppendSeparator();
    append("Select All", CommandId::EditSelectAll, true);
    menu.AppendSeparator();
    // CallAfter opens the modal dialog only when PopupMenu has returned and the local menu is
    // gone.
    AppendAction(menu, "Open Command Editor...", !isForm,
                 [this] { CallAfter(&CommandLinePrompt::OpenEditor); });
    const bool isFromKeyboard = event.GetPosition() == wxDefaultPosition;
    PopupMenu(&menu, isFromKeyboard ? PointBelowCaret(*this) : wxDefaultPosition); // else at the pointer
}

void CommandLinePrompt::OpenEditor() {
    // Checked again because this call comes later than the menu that offered it.
    if (form.HasSlots()) return;
    CommandLineEditDialog dialog(this, frame.GetSyntax(), lexer, GetCode());
    if (dialog.ShowModal() == wxID_OK) ShowText(dialog.GetText());
    FocusInput();
}
