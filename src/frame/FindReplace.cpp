#include "frame/FindReplace.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/stattext.h>
#include <wx/stc/stc.h>
#include <wx/wupdlock.h>

#include "editor/CaosEditorPanel.h"
#include "platform/KeyboardFocus.h"
#include "platform/WindowPlace.h"
#include "window/CodeText.h"
#include "window/DialogsInFront.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"

namespace {

// The find dialog and the text control give these options the same values.
constexpr int searchFlags = wxFR_WHOLEWORD | wxFR_MATCHCASE;
static_assert(searchFlags == (wxSTC_FIND_WHOLEWORD | wxSTC_FIND_MATCHCASE));

// The control itself takes only A to Z in either case.
bool SearchInEitherCase(wxStyledTextCtrl& control, const wxString& text, int start, int end) {
    const bool forward = start <= end;
    const int first = std::min(start, end);
    const wxString searched = control.GetTextRange(first, std::max(start, end)).Lower();
    const wxString wanted = text.Lower();
    std::size_t at = forward ? searched.find(wanted) : searched.rfind(wanted);
    while (at != wxString::npos) {
        const int from = control.PositionRelative(first, static_cast<int>(at));
        const int to = control.PositionRelative(from, static_cast<int>(wanted.length()));
        control.SetTargetRange(from, to);
        // It may have to be a whole word.
        if (control.SearchInTarget(control.GetTextRange(from, to)) >= 0) return true;
        if (!forward && at == 0) break;
        at = forward ? searched.find(wanted, at + 1) : searched.rfind(wanted, at - 1);
    }
    return false;
}

bool SearchBetween(wxStyledTextCtrl& control, const wxString& text, int start, int end) {
    if (text.IsAscii() || control.GetSearchFlags() & wxSTC_FIND_MATCHCASE) {
        control.SetTargetRange(start, end);
        return control.SearchInTarget(text) >= 0;
    }
    // Nearby first: the next of many matches is mostly there, and the rest of a long text takes long.
    for (int length = 1000; length < std::abs(end - start); length *= 2) {
        const int near =
            start <= end ? control.PositionAfter(start + length) : control.PositionBefore(start - length);
        if (SearchInEitherCase(control, text, start, near)) return true;
    }
    return SearchInEitherCase(control, text, start, end);
}

// Replace only leads to a match that is not selected yet.
bool ChangesText(wxStyledTextCtrl& control, const wxFindDialogEvent& event) {
    if (event.GetEventType() != wxEVT_FIND_REPLACE) return event.GetEventType() == wxEVT_FIND_REPLACE_ALL;
    const wxString text = WithLineEndsOf(control, event.GetFindString());
    return control.GetSelectedText().IsSameAs(text, event.GetFlags() & wxFR_MATCHCASE);
}

// The corners of the text's window where the dialog may stand, the usual one first.
std::vector<wxRect> DialogPlaces(const wxStyledTextCtrl& control, const wxSize& dialog) {
    const wxRect text(control.ClientToScreen(wxPoint()), control.GetClientSize());
    const int right = text.GetRight() + 1 - dialog.x;
    const int bottom = text.GetBottom() + 1 - dialog.y;
    return {{{right, text.y}, dialog},
            {{right, bottom}, dialog},
            {{text.x, text.y}, dialog},
            {{text.x, bottom}, dialog}};
}

// On the screen.
wxRect SelectionPlace(wxStyledTextCtrl& control) {
    const wxPoint start = control.PointFromPosition(control.GetSelectionStart());
    const wxPoint end = control.PointFromPosition(control.GetSelectionEnd());
    return {control.ClientToScreen(start),
            wxSize(end.x - start.x, control.TextHeight(control.GetCurrentLine()))};
}

// The toolkit gives them all the same width, which is too small for "Replace with:".
void ShowWholeLabels(wxWindow& dialog) {
    for (wxWindow* child : dialog.GetChildren())
        if (auto* label = dynamic_cast<wxStaticText*>(child)) label->SetMinSize(label->GetBestSize());
    dialog.Fit();
}

} // namespace

FindReplace::~FindReplace() {
    delete dialog;
}

void FindReplace::BindDialogEvents(wxEvtHandler& handler) {
    for (const auto& type :
         {wxEVT_FIND, wxEVT_FIND_NEXT, wxEVT_FIND_REPLACE, wxEVT_FIND_REPLACE_ALL, wxEVT_FIND_CLOSE})
        handler.Bind(type, &FindReplace::OnDialogEvent, this);
}

void FindReplace::OpenDialog(bool replace) {
    if (dialog) dialog->Close(); // sends what was typed
    const CaosEditorPanel* editor = frame.GetActiveCaosEditor();
    targetId = editor ? editor->documentId : -1;
    dialog = new wxFindReplaceDialog(frame.GetFrameWindow(), &data, replace ? "Replace" : "Find",
                                     (replace ? wxFR_REPLACEDIALOG : 0) |
                                         (DoesAnythingStayOnTop() ? wxSTAY_ON_TOP : 0));
    dialog->Bind(wxEVT_ACTIVATE, [this](wxActivateEvent& event) {
        event.Skip();
        if (!event.GetActive()) hasSearched = false; // the user goes on elsewhere
    });
    ShowWholeLabels(*dialog);
    if (editor) {
        dialog->Move(DialogPlaces(*editor->control, dialog->GetSize()).front().GetPosition());
        KeepPlaceWhenShown(*dialog);
    }
    dialog->Show();
}

void FindReplace::FindAgain() {
    CaosEditorPanel* editor = frame.GetActiveCaosEditor();
    if (editor && !data.GetFindString().empty())
        FindNext(*editor->control, WithLineEndsOf(*editor->control, data.GetFindString()),
                 data.GetFlags() & searchFlags, true);
}

void FindReplace::FindNext(wxStyledTextCtrl& control, const wxString& text, int flags, bool forward) {
    const int caret = control.GetCurrentPos();
    const int length = control.GetLength();
    control.SetSearchFlags(flags);
    // The second search covers the whole text: the caret may stand within the only match.
    const bool found =
        forward ? SearchBetween(control, text, caret, length) || SearchBetween(control, text, 0, length)
                : SearchBetween(control, text, std::max(caret - 1, 0), 0) ||
                      SearchBetween(control, text, length, 0);
    if (!found) {
        ShowResult(wxString::Format("'%s' not found.", text), "Find");
        return;
    }
    ShowRange(control, control.GetTargetStart(), control.GetTargetEnd());
    UncoverMatch(control);
}

void FindReplace::UncoverMatch(wxStyledTextCtrl& control) {
    const wxRect match = SelectionPlace(control);
    if (!dialog || !dialog->GetScreenRect().Intersects(match)) return;
    const std::vector<wxRect> places = DialogPlaces(control, dialog->GetSize());
    const auto free =
        std::ranges::find_if(places, [&](const wxRect& place) { return !place.Intersects(match); });
    if (free != places.end()) dialog->Move(free->GetPosition());
}

CaosEditorPanel* FindReplace::DialogTarget() {
    for (CaosEditorPanel* editor : DocumentsOf<CaosEditorPanel>(frame))
        if (editor->documentId == targetId) return editor;
    CaosEditorPanel* editor = frame.GetFrontCaosEditor();
    targetId = editor ? editor->documentId : -1;
    return editor;
}

void FindReplace::OnDialogEvent(wxFindDialogEvent& event) {
    const bool isReplaceWindow = dialog && dialog->HasFlag(wxFR_REPLACEDIALOG);
    // The toolkit keeps the replacement only once it was used.
    if (isReplaceWindow) data.SetReplaceString(event.GetReplaceString());
    if (event.GetEventType() == wxEVT_FIND_CLOSE) return CloseDialog();
    // Find leads back to its script, but no text is replaced that the user doesn't see.
    if (const CaosEditorPanel* front = isReplaceWindow ? frame.GetFrontCaosEditor() : nullptr)
        targetId = front->documentId;
    CaosEditorPanel* editor = event.GetFindString().empty() ? nullptr : DialogTarget();
    if (!editor) return;
    const bool isInSight = editor == frame.GetFrontCaosEditor(); // else the first press only shows it
    if (editor != frame.GetActiveCaosEditor()) BringToFront(*editor);
    if (isInSight || !ChangesText(*editor->control, event)) Search(*editor->control, event);
    hasSearched = dialog != nullptr; // only now: a message has taken the keyboard from the dialog
}

// The script takes the keyboard, and the next Enter, meant for the dialog, would replace the match.
void FindReplace::BringToFront(CaosEditorPanel& editor) {
    if (dialog) HoldKeyboard(*dialog);
    frame.ActivateCaosChild(&editor);
    if (dialog) dialog->Raise();
}

// Whoever has searched goes on at the match, wherever the keyboard was before.
void FindReplace::CloseDialog() {
    CaosEditorPanel* editor = hasSearched ? DialogTarget() : nullptr;
    if (editor) {
        frame.ActivateCaosChild(editor);
        editor->control->SetFocus();
    }
    if (dialog) dialog->Destroy();
    dialog = nullptr;
    hasSearched = false;
    targetId = -1;
}

void FindReplace::Search(wxStyledTextCtrl& control, const wxFindDialogEvent& event) {
    const wxString text = WithLineEndsOf(control, event.GetFindString());
    const wxString replacement = WithLineEndsOf(control, event.GetReplaceString());
    const int flags = event.GetFlags() & searchFlags;
    if (event.GetEventType() == wxEVT_FIND_REPLACE_ALL) return ReplaceAll(control, text, replacement, flags);
    const bool forward = event.GetFlags() & wxFR_DOWN;
    if (ChangesText(control, event)) {
        const int start = control.GetSelectionStart();
        control.ReplaceSelection(replacement);
        if (!forward) control.SetEmptySelection(start); // the new text may contain the old one
    }
    FindNext(control, text, flags, forward);
}

void FindReplace::ReplaceAll(wxStyledTextCtrl& control, const wxString& text, const wxString& replacement,
                             int flags) {
    int count = 0;
    {
        const wxWindowUpdateLocker frozen(&control);
        const UndoStep step(control);
        control.SetSearchFlags(flags);
        for (int start = 0; SearchBetween(control, text, start, control.GetLength()); ++count) {
            control.ReplaceTarget(replacement);
            start = control.GetTargetEnd();
        }
    }
    ShowResult(wxString::Format("Replaced %d occurrences.", count), "Replace All");
}

// Who searches with the dialog corrects the text there: closing the message gives the keyboard to its parent.
void FindReplace::ShowResult(const wxString& text, const wxString& caption) {
    const bool isInDialog = dialog && dialog->IsActive();
    wxWindow* parent = isInDialog ? static_cast<wxWindow*>(dialog) : frame.GetFrameWindow();
    wxMessageBox(text, caption, wxOK | wxICON_INFORMATION, parent);
}
