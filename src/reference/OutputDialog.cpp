/*
 * The common part of the small windows that make a piece of code. A derived window builds the
 * content and supplies OutputText; the buttons made here copy that text or put it into the front
 * script editor. Each insertion is remembered with its document and place, so that a further
 * Insert right behind it replaces the text instead of adding a second one.
 */
#include "reference/OutputDialog.h"

#include <wx/button.h>
#include <wx/frame.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/stc/stc.h>

#include "app/ThemeColors.h"
#include "editor/CaosEditorPanel.h"
#include "platform/WindowPlace.h"
#include "window/Clipboard.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/WindowHelpers.h"

namespace {

// Behind the indentation, which a pause can change.
int CaretInLine(wxStyledTextCtrl& control) {
    return control.GetCurrentPos() - control.GetLineIndentPosition(control.GetCurrentLine());
}

} // namespace

// The label reads game, which works because game is declared before it and so is set first. The
// derived constructor must set a sizer, as FitToContent uses it without a test once the window is
// on display.
OutputDialog::OutputDialog(IAppFrame& appFrame, const wxString& title)
    : wxDialog(appFrame.GetFrameWindow(), wxID_ANY, title, wxDefaultPosition, wxDefaultSize,
               wxDEFAULT_DIALOG_STYLE | wxRESIZE_BORDER | wxSTAY_ON_TOP),
      game(appFrame.GetGameInFront().version),
      gameLabel(new wxStaticText(this, wxID_ANY, GameDisplayName(game))), appFrame(appFrame) {
    HideWhenClosed(*this);
    // Only then the toolkit knows how much of the window its border takes. Later the size is the user's.
    CallWhenOnDisplay(*this, [this] { FitToContent(); });
    CallWhenBorderChanges(*this, [this] {
        // The exchange returns the old flag, so only the first change of the border fits the size.
        if (!std::exchange(hasBorder, true)) FitToContent();
    });
}

void OutputDialog::SetGame(GameVersion version) {
    game = version;
    gameLabel->SetLabel(GameDisplayName(game));
}

void OutputDialog::ApplyTheme(const ThemeColors& colours) {
    SetBackgroundColour(colours.panelBackground);
    SetForegroundColour(colours.panelForeground);
    gameLabel->SetForegroundColour(wxSystemSettings::GetColour(wxSYS_COLOUR_GRAYTEXT));
    Refresh();
}

void OutputDialog::AddButtons(wxSizer& row) {
    auto* copy = new wxButton(this, wxID_ANY, "Copy");
    auto* insert = new wxButton(this, wxID_ANY, "Insert");
    copy->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { CopyToClipboard(OutputText()); });
    insert->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { InsertOutput(); });
    row.Add(copy, InRow(*this, 5));
    row.Add(insert, InRow(*this));
}

void OutputDialog::FitToContent() {
    SetClientSize(GetSizer()->ComputeFittingClientSize(this));
    Layout();
}

void OutputDialog::UseFixedWidthFont(wxWindow& part) {
    wxFont font = part.GetFont();
    // Only the family changes; the part keeps its size and weight.
    font.SetFamily(wxFONTFAMILY_TELETYPE);
    part.SetFont(font);
}

void OutputDialog::InsertOutput() {
    const std::string text = OutputText().utf8_string();
    const CaosEditorPanel* editor = appFrame.GetFrontCaosEditor();
    // Leaves the last insertion remembered.
    if (!editor || text.empty()) return;
    wxStyledTextCtrl& code = *editor->control;
    if (IsBehindInserted(*editor)) {
        // The user has corrected it.
        const int caret = code.GetCurrentPos();
        // Positions in the control count bytes, as does the size of the UTF-8 text. With the caret
        // at 120 and 20 bytes inserted last, the target is 100 to 120.
        code.SetTargetRange(caret - static_cast<int>(inserted.text.size()), caret);
        code.ReplaceTargetRaw(text.data(), static_cast<int>(text.size()));
        // The target now spans the new text: 26 bytes from 100 end at 126. The caret goes there,
        // so that the next Insert can replace this text in turn.
        const int end = code.GetTargetEnd();
        SelectBetween(code, end, end);
    } else {
        code.ReplaceSelectionRaw(text.c_str());
    }
    // Taken after the insertion, so for text of several lines this is the line where it ends.
    inserted = {editor->documentId, code.GetCurrentLine(), CaretInLine(code), text};
    code.SetFocus();
}

bool OutputDialog::IsBehindInserted(const CaosEditorPanel& editor) const {
    wxStyledTextCtrl& code = *editor.control;
    // The place is compared as well as the text, since the same words can stand elsewhere in the
    // script. The text shows whether it was edited since. The bytes before the caret are fetched
    // last, only when all else agrees.
    return editor.documentId == inserted.documentId && code.GetSelectionEmpty() &&
           code.GetCurrentLine() == inserted.line && CaretInLine(code) == inserted.end &&
           GetCodeBytes(code, 0, code.GetCurrentPos()).ends_with(inserted.text);
}
