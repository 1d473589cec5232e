#pragma once

#include <functional>

#include "commandline/CommandLineSession.h"
#include "commandline/SnippetManagerRequest.h"
#include "window/PopupFrame.h"

class SnippetPage;
struct SnippetKind;
class wxNotebook;

// Where the user lists, edits and deletes the snippets and substitutions of the command line.
class SnippetManagerFrame : public PopupFrame, private CommandLineObserver {
public:
    SnippetManagerFrame(wxWindow* parent, IAppFrame& frame);
    ~SnippetManagerFrame() override;

    void ApplyTheme(const ThemeColors& colours) override;
    void Follow(SnippetManagerRequest request, const wxString& text);
    // Asks about changes that are not saved. False when the user wants to go on with them.
    bool ConfirmDiscardChanges();

    std::function<void()> onClosing; // it is still shown

private:
    enum Page : std::size_t { Snippets, Substitutions };

    void AddPage(const SnippetKind& kind, const wxString& title);
    void ShowPage(Page page);
    void NewEntryFromText(Page page, const wxString& text);
    void UpdateTitle();
    void OnClose(wxCloseEvent& event);
    void OnStoreChanged() override;
    void OnSessionClosing() override;

    IAppFrame& frame;
    CommandLineSession* session; // null once it has gone
    wxNotebook* notebook;
    std::vector<SnippetPage*> pages;
};
