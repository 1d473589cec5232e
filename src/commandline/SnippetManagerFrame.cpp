/*
 * Holds a notebook with one SnippetPage per kind of entry and passes requests, themes and session
 * events on to the pages. It observes the command line session from construction until it is
 * destroyed or the session closes, whichever comes first. Before text is replaced or the window
 * closes, the pages are asked about unsaved changes.
 */
#include "commandline/SnippetManagerFrame.h"

#include <algorithm>

#include <wx/notebook.h>
#include <wx/sizer.h>

#include "commandline/SnippetKind.h"
#include "commandline/SnippetPage.h"
#include "commandline/SnippetText.h"
#include "window/IAppFrame.h"

SnippetManagerFrame::SnippetManagerFrame(wxWindow* parent, IAppFrame& frame)
    : PopupFrame(parent, "Command Line Snippets", wxSize(940, 640)), frame(frame),
      session(frame.GetCommandLineSession()), notebook(new wxNotebook(panel, wxID_ANY)) {
    // The order must match the Page enum, whose values index both the notebook and pages.
    AddPage(snippetKind, "Snippets");
    AddPage(substitutionKind, "Substitutions");
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(notebook, 1, wxEXPAND);
    panel->SetSizer(sizer);
    Bind(wxEVT_CLOSE_WINDOW, &SnippetManagerFrame::OnClose, this);
    session->AddObserver(this);
    UpdateTitle();
}

SnippetManagerFrame::~SnippetManagerFrame() {
    // A session that has closed is null here and must not be touched.
    if (session) session->RemoveObserver(this);
}

void SnippetManagerFrame::AddPage(const SnippetKind& kind, const wxString& title) {
    auto* page = new SnippetPage(notebook, frame, *session, kind);
    const std::size_t index = pages.size();
    page->onAsking = [this, index] {
        // ChangeSelection sends no page events, unlike SetSelection.
        notebook->ChangeSelection(index);
        Show();
        Raise();
    };
    notebook->AddPage(page, title);
    pages.push_back(page);
}

void SnippetManagerFrame::ApplyTheme(const ThemeColors& colours) {
    PopupFrame::ApplyTheme(colours);
    for (SnippetPage* page : pages)
        page->ApplyTheme(colours);
}

void SnippetManagerFrame::Follow(SnippetManagerRequest request, const wxString& text) {
    switch (request) {
    case SnippetManagerRequest::ShowSnippets:
        return ShowPage(Snippets);
    case SnippetManagerRequest::ShowSubstitutions:
        return ShowPage(Substitutions);
    case SnippetManagerRequest::NewSnippet:
        return NewEntryFromText(Snippets, LayOutSnippet(text, frame.GetSyntax()));
    case SnippetManagerRequest::NewSubstitution:
        return NewEntryFromText(Substitutions, text);
    }
}

void SnippetManagerFrame::ShowPage(Page page) {
    notebook->ChangeSelection(page);
    pages[page]->FocusStart();
}

void SnippetManagerFrame::NewEntryFromText(Page page, const wxString& text) {
    notebook->ChangeSelection(page);
    // On Cancel the page keeps its text, and the given text is not used.
    if (!pages[page]->ConfirmDiscardChanges()) return;
    pages[page]->BeginNewEntry(text);
    pages[page]->FocusName();
}

bool SnippetManagerFrame::ConfirmDiscardChanges() {
    // all_of stops at the first page where the user cancels, so a later one is not asked.
    return std::ranges::all_of(pages, [](SnippetPage* page) { return page->ConfirmDiscardChanges(); });
}

void SnippetManagerFrame::OnClose(wxCloseEvent& event) {
    // A close that cannot be vetoed asks nothing and drops the changes.
    if (event.CanVeto() && !ConfirmDiscardChanges()) return event.Veto();
    // Changes that the user gave up must not be asked about again when the window is next shown.
    for (SnippetPage* page : pages)
        page->DropChanges();
    if (onClosing) onClosing();
    event.Skip(); // it hides
}

void SnippetManagerFrame::UpdateTitle() {
    SetTitle(wxString("Command Line Snippets - ") + GameShortName(session->Game()));
}

void SnippetManagerFrame::OnStoreChanged() {
    for (SnippetPage* page : pages)
        page->OnStoreChanged();
    UpdateTitle();
}

void SnippetManagerFrame::OnSessionClosing() {
    session = nullptr;
    for (SnippetPage* page : pages)
        page->OnSessionClosing();
}
