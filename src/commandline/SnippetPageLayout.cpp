/*
 * Builds the controls of a SnippetPage: a splitter with the list and its buttons on one side and
 * the editor on the other. The kind decides whether the body is a code editor with a list of
 * substitutions below it or a single text field, and the one that is not made stays null, which
 * the rest of the class tests. Handlers pass the user's actions on to the methods that edit
 * entries. The lists are still empty after construction and are filled when ApplyTheme or
 * OnStoreChanged runs.
 */
#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/listctrl.h>
#include <wx/sizer.h>
#include <wx/splitter.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "commandline/CommandLineSession.h"
#include "commandline/SnippetKind.h"
#include "commandline/SnippetPage.h"
#include "window/CodeField.h"
#include "window/WindowHelpers.h"

namespace {

constexpr int helpWidth = 580;

// The texts that differ between the page for snippets and the one for substitutions.
struct HelpTexts {
    const char* nameToolTip;
    const char* help;
    const char* example;
};

constexpr HelpTexts snippetHelp{"Typed as /name at the start of a command line.",
                                "Use %1 through %9 to insert individual arguments, %* to insert all "
                                "arguments, and %% to insert a percent "
                                "sign.",
                                "Snippet ject contains:\n"
                                "    targ norn chem %1 %2\n"
                                "Running /ject 160 0.1 expands to:\n"
                                "    targ norn chem 160 0.1"};
constexpr HelpTexts substitutionHelp{"Typed as $name anywhere on the command line, and inside snippets.",
                                     "Use $name to insert saved text into a command or snippet.",
                                     "A substitution named \"$norn\" with the value \"4 1 0\"\n"
                                     ">outv totl $norn\n"
                                     "Output: outv totl 4 1 0"};

} // namespace

// game takes its value from listedGame, which works because listedGame is declared before it.
SnippetPage::SnippetPage(wxWindow* parent, IAppFrame& frame, CommandLineSession& session,
                         const SnippetKind& kind)
    : wxPanel(parent), frame(frame), session(&session), kind(kind), listedGame(session.Game()),
      game(listedGame) {
    auto* splitter = new wxSplitterWindow(this, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                                          wxSP_LIVE_UPDATE | wxSP_3DSASH);
    splitter->SetMinimumPaneSize(FromDIP(200));
    wxPanel* listPane = MakeListPane(splitter);
    splitter->SplitVertically(listPane, MakeEditorPane(splitter), FromDIP(320));
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(splitter, 1, wxEXPAND);
    SetSizer(sizer);
    // Comes last, because it sets the fields, the list and the buttons, which must all exist by
    // then.
    BeginNewEntry("");
}

bool SnippetPage::IsForSnippets() const {
    // Compares addresses, so the page must be given snippetKind itself and not a copy.
    return &kind == &snippetKind;
}

wxListCtrl* SnippetPage::MakeEntryList(wxWindow* parent, const wxString& bodyTitle, int bodyWidth) {
    auto* made =
        new wxListCtrl(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxLC_REPORT | wxLC_SINGLE_SEL);
    // FillList writes to these columns by number: 0 name, 1 scope, 2 body.
    made->AppendColumn("Name", wxLIST_FORMAT_LEFT, TextWidth(*this, 110));
    made->AppendColumn("Scope", wxLIST_FORMAT_LEFT, TextWidth(*this, 70));
    made->AppendColumn(bodyTitle, wxLIST_FORMAT_LEFT, TextWidth(*this, bodyWidth));
    return made;
}

wxPanel* SnippetPage::MakeListPane(wxWindow* parent) {
    auto* pane = new wxPanel(parent);
    list = MakeEntryList(pane, IsForSnippets() ? "Snippet" : "Replacement", 240);
    // The name is read at once and captured by value, since the row can hold another entry by the
    // time OnEntrySelected runs.
    list->Bind(wxEVT_LIST_ITEM_SELECTED, [this](wxListEvent& event) {
        event.Skip();
        // Questions and new items must wait until the list is through with this.
        if (!isSelecting)
            CallAfter([this, name = list->GetItemText(event.GetIndex())] { OnEntrySelected(name); });
    });
    auto* newButton = new wxButton(pane, wxID_ANY, "New");
    newButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ChooseNew(); });
    deleteButton = new wxButton(pane, wxID_ANY, "Delete");
    deleteButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ChooseDelete(); });

    const int border = FromDIP(4);
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(newButton);
    row->Add(deleteButton, 0, wxLEFT, border);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(list, 1, wxEXPAND | wxALL, border);
    sizer->Add(row, 0, wxLEFT | wxRIGHT | wxBOTTOM, border);
    pane->SetSizer(sizer);
    return pane;
}

wxPanel* SnippetPage::MakeEditorPane(wxWindow* parent) {
    auto* pane = new wxPanel(parent);
    const int border = FromDIP(6);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(MakeFields(pane), 0, wxEXPAND | wxALL, border);
    // Hidden until ShowMessage has something to say, which then lays out the pane again.
    message = new wxStaticText(pane, wxID_ANY, "");
    message->Hide();
    sizer->Add(message, 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM, border);
    // The stretching part keeps the help and the buttons at the bottom on either page.
    if (IsForSnippets())
        AddBodyEditor(pane, *sizer);
    else
        sizer->AddStretchSpacer();
    AddHelp(pane, *sizer);

    revertButton = new wxButton(pane, wxID_ANY, "Revert");
    revertButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ChooseRevert(); });
    saveButton = new wxButton(pane, wxID_ANY, "Save");
    saveButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { SaveEntry(); });
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->AddStretchSpacer();
    row->Add(revertButton, 0, wxRIGHT, border);
    row->Add(saveButton);
    sizer->Add(row, 0, wxEXPAND | wxALL, border);
    pane->SetSizer(sizer);
    return pane;
}

wxSizer* SnippetPage::MakeFields(wxWindow* parent) {
    // Without wxTE_PROCESS_ENTER the field would not send the event that moves the focus to the
    // body.
    nameField = new wxTextCtrl(parent, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxTE_PROCESS_ENTER);
    nameField->SetToolTip((IsForSnippets() ? snippetHelp : substitutionHelp).nameToolTip);
    // ChangeValue sends no such event, so the page can fill in the name without marking it.
    nameField->Bind(wxEVT_TEXT, [this](wxCommandEvent&) { MarkModified(); });
    nameField->Bind(wxEVT_TEXT_ENTER, [this](wxCommandEvent&) {
        (bodyEditor ? static_cast<wxWindow*>(bodyEditor) : replacement)->SetFocus();
    });
    allGames = new wxCheckBox(parent, wxID_ANY, "Available in all games");
    allGames->SetToolTip(
        "Use the same entry in every game. Check that its CAOS works in each game you use it with.");
    allGames->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) { MarkModified(); });
    auto* nameRow = new wxBoxSizer(wxHORIZONTAL);
    nameRow->Add(nameField, 1, wxALIGN_CENTER_VERTICAL);
    nameRow->Add(allGames, 0, wxALIGN_CENTER_VERTICAL | wxLEFT, FromDIP(8));

    // The fields of both pages stand in one line.
    auto* label = new wxStaticText(parent, wxID_ANY, "Name:");
    // If "Replacement:" is 80 pixels wide and "Name:" 40, the label grows by 40, so that the first
    // column is equally wide on both pages.
    const int difference = label->GetTextExtent("Replacement:").x - label->GetTextExtent("Name:").x;
    label->SetMinSize(wxSize(label->GetBestSize().x + difference, -1));

    auto* grid = new wxFlexGridSizer(2, FromDIP(wxSize(4, 6)));
    // The second column takes the spare width, so the fields grow and the labels do not.
    grid->AddGrowableCol(1);
    grid->Add(label, 0, wxALIGN_CENTER_VERTICAL);
    grid->Add(nameRow, 1, wxEXPAND);
    // The body of a snippet gets its own editor in AddBodyEditor, so replacement stays null.
    if (IsForSnippets()) return grid;

    replacement = new wxTextCtrl(parent, wxID_ANY);
    replacement->Bind(wxEVT_TEXT, [this](wxCommandEvent&) { MarkModified(); });
    grid->Add(new wxStaticText(parent, wxID_ANY, "Replacement:"), 0, wxALIGN_CENTER_VERTICAL);
    grid->Add(replacement, 1, wxEXPAND);
    return grid;
}

void SnippetPage::AddBodyEditor(wxWindow* parent, wxBoxSizer& sizer) {
    bodyEditor = new CodeField(parent, CodeField::Margins::Shown);
    // The lexer keeps this pointer, so OnSessionClosing has to clear it.
    bodyEditor->lexer.snippetStore = &session->Store();
    // The editor also sends this when the page fills it; MarkModified ignores it while isLoading
    // is set. Skip lets other handlers see the event.
    bodyEditor->Bind(wxEVT_STC_CHANGE, [this](wxStyledTextEvent& event) {
        event.Skip();
        MarkModified();
    });
    sizer.Add(bodyEditor, 1, wxEXPAND | wxLEFT | wxRIGHT, FromDIP(6));

    substitutions = MakeEntryList(parent, "Replacement", 320);
    substitutions->SetMinSize(FromDIP(wxSize(-1, 130)));
    substitutions->SetToolTip("Double-click a substitution to put $name into the snippet above");
    substitutions->Bind(wxEVT_LIST_ITEM_ACTIVATED, [this](wxListEvent& event) {
        // The item text already has the marker in front, as FillList put it there.
        InsertSubstitution(substitutions->GetItemText(event.GetIndex()));
    });
    sizer.Add(substitutions, 0, wxEXPAND | wxLEFT | wxRIGHT | wxTOP, FromDIP(8));
}

void SnippetPage::AddHelp(wxWindow* parent, wxBoxSizer& sizer) {
    const HelpTexts& texts = IsForSnippets() ? snippetHelp : substitutionHelp;
    auto* help = new wxStaticText(parent, wxID_ANY, texts.help);
    // Wrap breaks the text at a fixed width, scaled for the display, so the help does not follow
    // the width of the pane.
    help->Wrap(FromDIP(helpWidth));
    auto* example = new wxStaticText(parent, wxID_ANY, texts.example);
    wxFont font = example->GetFont();
    // A fixed-width font keeps the indentation of the example even.
    font.SetFamily(wxFONTFAMILY_TELETYPE);
    example->SetFont(font);
    sizer.Add(help, 0, wxLEFT | wxRIGHT | wxTOP, FromDIP(8));
    sizer.Add(example, 0, wxLEFT | wxRIGHT | wxTOP, FromDIP(4));
}
