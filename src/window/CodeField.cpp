/*
 * Sets up a styled text control for CAOS code and connects it to its own lexer. The control asks
 * for colours through an event that the lexer answers, and Tab goes through OnKey to CompleteWord
 * before the control may have it.
 */
#include "window/CodeField.h"

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CodeTheme.h"
#include "caos/CommandCompletion.h"
#include "window/CodeText.h"
#include "window/DroppedText.h"

CodeField::CodeField(wxWindow* parent, Margins margins, const wxSize& size)
    : wxStyledTextCtrl(parent, wxID_ANY, wxDefaultPosition, size), margins(margins) {
    SetUpCodeView(*this);
    SetUpCompletionList(*this);
    CopyDroppedText(*this);
    SetEOLMode(wxSTC_EOL_LF);
    Bind(wxEVT_STC_STYLENEEDED, [this](wxStyledTextEvent& event) { lexer.Style(this, event.GetPosition()); });
    Bind(wxEVT_STC_ZOOM, [this](wxStyledTextEvent&) {
        if (this->margins == Margins::Shown) FitLineNumberMargin(*this);
    });
    Bind(wxEVT_KEY_DOWN, &CodeField::OnKey, this);
    Bind(wxEVT_MOUSEWHEEL,
         [](wxMouseEvent& event) { event.Skip(!event.ControlDown()); }); // no zoom of its own
}

CodeField::~CodeField() {
    // The control must not ask a half-destroyed lexer anything.
    SetEvtHandlerEnabled(false);
    SetLexer(wxSTC_LEX_NULL);
}

void CodeField::ApplyTheme(const CAOSSyntax* syntax, const ThemeColors& colours) {
    ApplyEditorTheme(lexer, this, syntax, colours);
    SetSelBackground(true, colours.editorSelectionBg);
    // With margins shown, the condition fails at once and they keep their widths.
    for (int margin = 0; margins == Margins::None && margin < GetMarginCount(); ++margin) {
        SetMarginWidth(margin, 0);
        SetMarginSensitive(margin, false);
    }
    Recolour();
}

void CodeField::Recolour() {
    // The -1 stands for the end of the text.
    Colourise(0, -1);
}

bool CodeField::CompleteWord() {
    if (GetReadOnly() || !CurrentPreferences().tabCompletion) return false;
    // Either pointer being set marks the field as the command line.
    const bool isForCommandLine = lexer.builtinSlashNames || lexer.snippetStore;
    return CompleteCaosCommand(this, lexer.syntax, {lexer.builtinSlashNames, lexer.snippetStore},
                               isForCommandLine);
}

wxString CodeField::GetCode() {
    return GetCodeText(*this);
}

void CodeField::SetCode(const wxString& code) {
    SetCodeText(*this, code);
    // Otherwise an undo would bring back the text from before.
    EmptyUndoBuffer();
}

void CodeField::OnKey(wxKeyEvent& event) {
    const bool isTab = event.GetKeyCode() == WXK_TAB && !event.HasAnyModifiers();
    // Skip(true) leaves the key to the control. Tab is kept from it only when it has no modifier,
    // no list is open and CompleteWord did something; an open list needs Tab for itself.
    event.Skip(!isTab || AutoCompActive() || !CompleteWord());
}
