/*
 * Lays out the command line's transcript, prompt, filter and snippet sidecar and links them to a
 * session. The session keeps the transcript and the snippet store; its notices arrive in the
 * observer methods at the end, which update the controls. What the user does goes the other way,
 * through callbacks set while the controls are built and connected. The session pointer becomes
 * null when the session closes, and code that can run after that has to check it.
 */
#include "commandline/CommandLinePanel.h"

#include <wx/button.h>
#include <wx/sizer.h>
#include <wx/srchctrl.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "commandline/CommandLinePrompt.h"
#include "commandline/CommandLineTranscript.h"
#include "commandline/SnippetSidecar.h"
#include "platform/KeyboardFocus.h"
#include "window/IAppFrame.h"
#include "window/OutputText.h"
#include "window/Splitter.h"

namespace {

constexpr int sidecarWidth = 210;

} // namespace

CommandLinePanel::CommandLinePanel(wxWindow* parent, IAppFrame& frame)
    : ToolPanel(parent), frame(frame), session(frame.GetCommandLineSession()) {
    // The splitter comes first because the prompt area and the sidecar are created as its
    // children.
    splitter = new Splitter(this, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxSP_LIVE_UPDATE | wxSP_3DSASH);
    splitter->SetMinimumPaneSize(FromDIP(150));
    splitter->SetSashGravity(1); // a wider window has more room for the output
    promptArea = MakePromptArea();
    sidecar = new SnippetSidecar(splitter);
    // Until the splitter has it as a pane, a visible sidecar would lie over the prompt area.
    sidecar->Hide();
    splitter->Initialize(promptArea);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(MakeTopRow(), 0, wxEXPAND);
    sizer->Add(splitter, 1, wxEXPAND);
    SetSizer(sizer);

    ConnectPrompt();
    ConnectSidecar();
    KeepTabKeyInside(*this); // once too often, and it would change the script beside it
    // Registered only now, when all controls exist that a notice from the session would touch.
    session->AddObserver(this);
    sidecar->Refill(session->Store());
    // The qualified name rules out a virtual call from the constructor. By way of ApplyTheme this
    // also shows the lines that the session already holds.
    CommandLinePanel::ApplyPreferences();
    UpdateButtons();
}

CommandLinePanel::~CommandLinePanel() {
    // After OnSessionClosing the pointer is null, and there is nothing left to sign off from.
    if (session) session->RemoveObserver(this);
}

// Finds the panel around a prompt by climbing from parent to parent: prompt area, splitter, panel.
// Any other control gives null, and so does a null pointer, because the cast yields null for it.
CommandLinePanel* CommandLinePanel::WithPrompt(wxWindow* control) {
    if (!dynamic_cast<CommandLinePrompt*>(control)) return nullptr;
    for (wxWindow* window = control->GetParent(); window; window = window->GetParent())
        if (auto* panel = dynamic_cast<CommandLinePanel*>(window)) return panel;
    return nullptr;
}

wxButton* CommandLinePanel::MakeButton(wxWindow* parent, const wxString& label, const wxString& toolTip,
                                       const std::function<void()>& action, long style) {
    auto* button = new wxButton(parent, wxID_ANY, label, wxDefaultPosition, wxDefaultSize, style);
    if (!toolTip.empty()) button->SetToolTip(toolTip);
    // The lambda keeps its own copy of the action, so the caller may pass a temporary.
    button->Bind(wxEVT_BUTTON, [action](wxCommandEvent&) { action(); });
    return button;
}

wxSizer* CommandLinePanel::MakeTopRow() {
    filter = new wxSearchCtrl(this, wxID_ANY, "", wxDefaultPosition, FromDIP(wxSize(170, -1)));
    filter->SetDescriptiveText("Filter");
    filter->ShowCancelButton(true);
    filter->SetToolTip("Show output lines containing this text. Clear the filter to show all output.");
    filter->Bind(wxEVT_TEXT, [this](wxCommandEvent&) {
        // The lines are written again only when SetFilter returns true.
        if (transcript->SetFilter(filter->GetValue())) ShowTranscript();
    });
    // Clear sends a text event, so the handler above brings the hidden lines back.
    filter->Bind(wxEVT_SEARCHCTRL_CANCEL_BTN, [this](wxCommandEvent&) { filter->Clear(); });
    sidecarToggle = MakeButton(
        this, wxString::FromUTF8("«"), "Show or hide saved snippets and substitutions",
        [this] { ToggleSidecar(); }, wxBU_EXACTFIT);

    const int border = FromDIP(2);
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(MakeButton(this, "Clear", "", [this] { ClearTranscript(); }), 0, wxALL, border);
    row->Add(filter, 0, wxALL | wxALIGN_CENTER_VERTICAL, border);
    row->AddStretchSpacer();
    row->Add(sidecarToggle, 0, wxEXPAND | wxALL, border);
    return row;
}

wxPanel* CommandLinePanel::MakePromptArea() {
    auto* area =
        new wxPanel(splitter, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxNO_BORDER);
    transcript = new CommandLineTranscript(area);
    transcript->onClear = [this] { ClearTranscript(); };
    // The prompt takes the session by reference, so the session must exist when the panel is
    // built.
    prompt = new CommandLinePrompt(area, frame, *session);
    clearPrompt = MakeButton(area, "Clear", "Clear the prompt", [this] { prompt->ClearPrompt(); });
    send = MakeButton(area, "Send", "Run the current command (Enter)", [this] {
        prompt->Submit();
        // The click has given the keyboard to the button; this returns it to the prompt for the
        // next command.
        prompt->FocusInput();
    });

    const int border = FromDIP(2);
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(prompt, 1, wxEXPAND);
    row->Add(clearPrompt, 0, wxLEFT | wxALIGN_BOTTOM, border);
    row->Add(send, 0, wxLEFT | wxALIGN_BOTTOM, border);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(transcript, 1, wxEXPAND | wxALL, border);
    sizer->Add(row, 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM, border);
    area->SetSizer(sizer);
    // In a narrow pane the prompt needs their room; the Enter key runs commands, too.
    area->Bind(wxEVT_SIZE, [this, area](wxSizeEvent& event) {
        event.Skip(); // the layout follows
        // The limit grows with the display's scale: where FromDIP multiplies by 1.5 it is 390
        // pixels, and an area of 380 hides both buttons.
        const bool haveRoom = event.GetSize().x >= area->FromDIP(260);
        clearPrompt->Show(haveRoom);
        send->Show(haveRoom);
    });
    return area;
}

void CommandLinePanel::ConnectPrompt() {
    prompt->onChanged = [this] { UpdateButtons(); };
    // Looks at the panel's own callback only when the event comes, so an owner can set it after
    // construction or leave it empty.
    prompt->onExit = [this] {
        if (onExit) onExit();
    };
    prompt->onEscape = [this] {
        if (onEscape) onEscape();
    };
}

void CommandLinePanel::ConnectSidecar() {
    sidecar->onSnippet = [this](const SnippetEntry& snippet) { prompt->BeginSnippet(snippet); };
    sidecar->onSubstitution = [this](const SnippetEntry& entry) { prompt->InsertSubstitution(entry.name); };
    sidecar->onManager = [this](SnippetManagerRequest request) {
        FocusInput(); // it has the keyboard again when the manager closes
        const bool isNew =
            request == SnippetManagerRequest::NewSnippet || request == SnippetManagerRequest::NewSubstitution;
        // A new snippet or substitution starts from the text now in the prompt; other requests
        // pass an empty string.
        frame.ShowSnippetManager(request, isNew ? prompt->GetCode() : wxString());
    };
}

void CommandLinePanel::ToggleSidecar() {
    if (splitter->IsSplit())
        splitter->Unsplit(sidecar);
    else
        splitter->SplitVertically(promptArea, sidecar, -FromDIP(sidecarWidth));
    // Read after the switch, so the label shows the new state.
    sidecarToggle->SetLabel(wxString::FromUTF8(splitter->IsSplit() ? "»" : "«"));
    FocusInput();
}

void CommandLinePanel::UpdateButtons() {
    const wxString text = prompt->GetCode();
    clearPrompt->Enable(!text.empty());
    // Trim changes the string it is called on, hence the copy. A prompt of three blanks can be
    // cleared but not sent.
    send->Enable(!wxString(text).Trim().empty());
}

void CommandLinePanel::ApplyTheme(const ThemeColors& colours) {
    SetBackgroundColour(colours.panelBackground);
    promptArea->SetBackgroundColour(colours.panelBackground);
    sidecar->ApplyTheme(colours);
    prompt->ApplyPromptTheme(colours);
    transcript->ApplyTheme(colours);
    // Writes the lines again so that they appear in the new colours.
    ShowTranscript();
    Refresh();
}

void CommandLinePanel::SetFontSize(int zoom) {
    const Preferences& preferences = CurrentPreferences();
    const wxFont font =
        preferences.commandLineUseEditorFont
            ? OutputFont(zoom)
            : OutputFont(preferences.commandLineFontName, preferences.commandLineFontSize, zoom);
    // Showing the whole transcript again is costly, so it happens only when the font really
    // differs. The prompt gets its zoom in either case.
    if (font != transcript->GetFont()) {
        transcript->SetFont(font);
        ShowTranscript(); // the whole text has taken one colour
    }
    prompt->SetZoom(zoom);
}

void CommandLinePanel::ApplyPreferences() {
    ApplyTheme(CurrentThemeColors()); // with it comes the font of the prompt
    ToolPanel::ApplyPreferences();
}

void CommandLinePanel::OnGameDataLoaded() {
    prompt->Recolour();
}

void CommandLinePanel::InsertText(const wxString& text) {
    prompt->InsertText(text);
}

void CommandLinePanel::FocusInput() {
    prompt->FocusInput();
}

void CommandLinePanel::ScrollToEnd() {
    transcript->ScrollToEnd();
}

void CommandLinePanel::ClearTranscript() {
    // Only the session's lines are cleared here; the view is emptied in OnTranscriptCleared.
    if (session) session->ClearTranscript();
    FocusInput();
}

void CommandLinePanel::ShowTranscript() {
    // Replaces the whole view from the session's lines, whereas OnLineAdded appends just one.
    // Without a session the view stays as it is, so a late change of theme does no harm.
    if (session) transcript->ShowLines(session->Transcript());
}

void CommandLinePanel::OnLineAdded(const TranscriptLine& line) {
    transcript->Append(line);
}

void CommandLinePanel::OnTranscriptCleared() {
    transcript->ShowLines({});
}

void CommandLinePanel::OnStoreChanged() {
    // Uses the session unchecked, so this must not be called once OnSessionClosing has run.
    sidecar->Refill(session->Store());
    prompt->Recolour();
}

void CommandLinePanel::OnSessionClosing() {
    // Set to null first, so that anything the next two calls set off in this panel already finds
    // no session.
    session = nullptr;
    prompt->OnSessionClosing();
    sidecar->OnSessionClosing();
}
