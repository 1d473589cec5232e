#pragma once

#include <functional>

#include "commandline/CommandLineArgumentForm.h"
#include "commandline/HistoryRecall.h"
#include "window/CodeField.h"

class CommandLineSession;
class IAppFrame;
struct SnippetEntry;

// Where the user types commands. It completes words, recalls earlier lines and asks for a snippet's
// arguments.
class CommandLinePrompt : public CodeField {
public:
    CommandLinePrompt(wxWindow* parent, IAppFrame& frame, CommandLineSession& session);
    void OnSessionClosing();

    void ApplyPromptTheme(const ThemeColors& colours);
    // Takes the focus now and once more when the events of a window change are through.
    void FocusInput();

    void Submit();
    void ClearPrompt();
    void InsertText(const wxString& text);
    void InsertSubstitution(const wxString& name);
    void BeginSnippet(const SnippetEntry& snippet);
    void RunEditCommand(int command); // of the Edit menu

    std::function<void()> onChanged; // its text, and perhaps its height
    std::function<void()> onEscape;  // pressed in an empty prompt
    std::function<void()> onExit;    // the user wants to close the command line

private:
    void OnKey(wxKeyEvent& event);
    bool CompleteSubstitutionInSlot();
    bool HandleEscape();
    bool RecallOlder();
    bool RecallNewer();
    void ShowRecalled(const wxString& line);
    void OnContextMenu(wxContextMenuEvent& event);
    void OpenEditor();
    void InsertAtCaret(const wxString& text);
    void ShowText(const wxString& text); // with the caret at the end
    void UpdateHeight();

    IAppFrame& frame;
    CommandLineSession* session; // null once it has gone
    CommandLineArgumentForm form;
    HistoryRecall recall;
    bool isRecalling = false;
    std::optional<ArgumentFormState> formBeforeRecall;
};
