/*
 * Lets the user edit a command in a larger field and hands the result back through GetText once
 * the dialog has ended with OK. Done and Ctrl+Enter accept the text. Cancel, Escape and the close
 * box share one handler, which passes its event on, and so lets the dialog close, only when
 * MayDropChanges agrees. That check and Reformat both rely on LayOutSnippet.
 */
#include "commandline/CommandLineEditDialog.h"

#include <wx/button.h>
#include <wx/msgdlg.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "app/ThemeColors.h"
#include "commandline/SnippetText.h"
#include "window/CodeField.h"
#include "window/CodeText.h"
#include "window/PlainKey.h"

// The syntax is kept as a reference and must outlive the dialog, since Reformat and MayDropChanges
// use it later; the original text is kept as a copy.
CommandLineEditDialog::CommandLineEditDialog(wxWindow* parent, const CAOSSyntax& syntax,
                                             const CAOSLexer& lexer, const wxString& text)
    : wxDialog(parent, wxID_ANY, "Edit Command", wxDefaultPosition, wxDefaultSize,
               wxCAPTION | wxSYSTEM_MENU | wxCLOSE_BOX | wxMINIMIZE_BOX | wxRESIZE_BORDER),
      syntax(syntax), original(text),
      editor(new CodeField(this, CodeField::Margins::Shown, FromDIP(wxSize(620, 420)))) {
    editor->lexer = lexer;
    editor->ApplyTheme(&syntax, CurrentThemeColors());
    editor->SetWrapMode(wxSTC_WRAP_WORD);
    editor->SetCode(text);

    auto* hint = new wxStaticText(
        this, wxID_ANY, "Press Ctrl+Enter or click Done to return the edited command to the prompt.");
    hint->SetForegroundColour(wxSystemSettings::GetColour(wxSYS_COLOUR_GRAYTEXT));
    // Wrapped to the editor's width before the sizer is fitted, so that a long hint can't widen
    // the dialog.
    hint->Wrap(FromDIP(620));

    const int border = FromDIP(8);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(editor, 1, wxEXPAND | wxALL, border);
    sizer->Add(hint, 0, wxLEFT | wxRIGHT, border);
    sizer->Add(MakeButtonRow(), 0, wxEXPAND | wxALL, border);
    SetSizerAndFit(sizer);
    Centre();

    editor->Bind(wxEVT_KEY_DOWN, &CommandLineEditDialog::OnEditorKey, this);
    Bind(wxEVT_CHAR_HOOK, &CommandLineEditDialog::OnCharHook, this);
    // Escape and the close box press this button, too.
    Bind(
        wxEVT_BUTTON, [this](wxCommandEvent& event) { event.Skip(MayDropChanges()); }, wxID_CANCEL);
    editor->SetFocus();
    editor->GotoPos(editor->GetLength());
}

wxSizer* CommandLineEditDialog::MakeButtonRow() {
    auto* reformat = new wxButton(this, wxID_ANY, "Reformat");
    reformat->SetToolTip("Format the command as indented CAOS.");
    reformat->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { Reformat(); });
    auto* done = new wxButton(this, wxID_OK, "Done");
    done->SetDefault();

    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(reformat);
    row->AddStretchSpacer();
    row->Add(new wxButton(this, wxID_CANCEL, "Cancel"), 0, wxRIGHT, FromDIP(6));
    row->Add(done);
    return row;
}

wxString CommandLineEditDialog::GetText() {
    return editor->GetCode();
}

void CommandLineEditDialog::Reformat() {
    const wxString text = GetText();
    const wxString formatted = LayOutSnippet(text, syntax);
    // Text that is laid out already is not set again, so the caret stays where it was.
    if (formatted == text) return;
    SetCodeText(*editor, formatted);
    editor->GotoPos(editor->GetLength());
}

// What "Reformat" has done to it is no loss.
bool CommandLineEditDialog::MayDropChanges() {
    // Both texts go through the same layout, so a difference that it evens out raises no question.
    // Otherwise No is the default answer, and a hasty Enter keeps the dialog open.
    if (LayOutSnippet(GetText(), syntax) == LayOutSnippet(original, syntax)) return true;
    return wxMessageBox("Discard your changes to this command?", "Edit Command",
                        wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION, this) == wxYES;
}

void CommandLineEditDialog::OnEditorKey(wxKeyEvent& event) {
    const bool isEnter = PlainKey(event.GetKeyCode()) == WXK_RETURN;
    // EndModal needs a dialog shown with ShowModal. While the completion list is open, the key
    // goes on to the editor instead.
    if (isEnter && event.ControlDown() && !editor->AutoCompActive()) return EndModal(wxID_OK);
    event.Skip();
}

// The dialog takes Escape before the list does, and would drop the text.
void CommandLineEditDialog::OnCharHook(wxKeyEvent& event) {
    // The event is not skipped, so this Escape closes just the list and the next one can reach
    // Cancel.
    if (event.GetKeyCode() == WXK_ESCAPE && editor->AutoCompActive()) return editor->AutoCompCancel();
    event.Skip();
}
