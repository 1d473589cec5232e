#pragma once

#include <functional>

#include "commandline/CommandLineSession.h"
#include "commandline/SnippetManagerRequest.h"
#include "window/ToolPanel.h"

class CommandLinePrompt;
class CommandLineTranscript;
class SnippetSidecar;
class wxButton;
class wxSearchCtrl;
class wxSplitterWindow;

// The console for the running game: the transcript, the prompt and, when the user wants it, the saved
// snippets. Several of them show the same session.
class CommandLinePanel : public ToolPanel, private CommandLineObserver {
public:
    CommandLinePanel(wxWindow* parent, IAppFrame& frame);
    ~CommandLinePanel() override;

    // The panel to whose prompt this belongs; null when it is no prompt.
    static CommandLinePanel* WithPrompt(wxWindow* control);

    void ApplyTheme(const ThemeColors& colours) override;
    void SetFontSize(int zoom) override;
    void ApplyPreferences() override;
    void OnGameDataLoaded(); // the words of the language may be others

    void InsertText(const wxString& text);
    void FocusInput();
    void ScrollToEnd();
    CommandLinePrompt& GetPrompt() { return *prompt; }

    std::function<void()> onEscape; // pressed in an empty prompt
    std::function<void()> onExit;   // "exit" was entered

private:
    void OnLineAdded(const TranscriptLine& line) override;
    void OnTranscriptCleared() override;
    void OnStoreChanged() override;
    void OnSessionClosing() override;

    wxSizer* MakeTopRow();
    wxPanel* MakePromptArea();
    wxButton* MakeButton(wxWindow* parent, const wxString& label, const wxString& toolTip,
                         const std::function<void()>& action, long style = 0);
    void ConnectPrompt();
    void ConnectSidecar();
    void ToggleSidecar();
    void UpdateButtons();
    void ClearTranscript();
    void ShowTranscript();

    IAppFrame& frame;
    CommandLineSession* session; // null once it has gone
    wxSearchCtrl* filter = nullptr;
    wxButton* sidecarToggle = nullptr;
    wxSplitterWindow* splitter = nullptr;
    wxPanel* promptArea = nullptr;
    CommandLineTranscript* transcript = nullptr;
    CommandLinePrompt* prompt = nullptr;
    wxButton* clearPrompt = nullptr;
    wxButton* send = nullptr;
    SnippetSidecar* sidecar = nullptr;
};
