/*
 * Loads and replaces the document's text and keeps the view steady meanwhile. A replacement can be
 * undone: its undo step carries a number under which the earlier knowledge of the file is kept,
 * and StepOverReplacement exchanges the two whenever that step is undone or redone. Edits that
 * must not make the view jump run inside EditPreservingView, which measures the scroll position
 * from the caret's line.
 */
#include "editor/CaosEditorPanel.h"

#include <algorithm>

#include <wx/stc/stc.h>
#include <wx/wupdlock.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CodeTheme.h"
#include "editor/IScriptOwner.h"
#include "editor/TextReplacement.h"
#include "window/CodeText.h"

void CaosEditorPanel::LoadText(const wxString& text) {
    LoadFileText(*control, text);
    AnalyseNewText();
    if (CurrentPreferences().collapseMetadataOnOpen) CollapseMetadataHeader();
}

// At once, not after the pause that follows typing.
void CaosEditorPanel::AnalyseNewText() {
    ForgetTypedLine();
    checkTimer.Stop();
    RefreshAnalysis();
}

void CaosEditorPanel::ReplaceTextPreservingView(const wxString& text) {
    struct Place {
        int line;
        int column;
        std::string lineText;
    };
    const auto placeOf = [&](int position) {
        const int line = control->LineFromPosition(position);
        return Place{line, position - control->PositionFromLine(line), GetCodeLine(*control, line)};
    };
    // Positions mean nothing in the new text, so line, column and the line's own text are kept to
    // find the place again.
    const Place caret = placeOf(control->GetCurrentPos());
    const Place anchor = placeOf(control->GetAnchor());
    const std::string newText = text.utf8_string();
    const auto mapped = [&](const Place& place) {
        return MapPositionToNewText(newText, place.line, place.column, place.lineText);
    };
    const LinePosition newCaret = mapped(caret);
    versions.TextReplaced();

    EditPreservingView([&] {
        const bool hasSelection = !control->GetSelectionEmpty();
        const std::set<FoldKey> folds = CaptureFoldState();
        {
            const UndoStep step(*control);
            SetFileText(*control, text);
            replacedOrigins.push_back(origin);
            // The first replacement gets number 1 and lies at index 0. An undo or redo reports the
            // number as a container change, which the event mask in SetUpControl lets through.
            control->AddUndoAction(static_cast<int>(replacedOrigins.size()), 0);
        }
        // The new text counts as unmodified, though undo can still bring the old one back.
        control->SetSavePoint();
        AnalyseNewText();
        RestoreFoldState(folds);
        SelectBetween(*control, hasSelection ? mapped(anchor).position : newCaret.position,
                      newCaret.position);
    });
    if (newCaret.line != caret.line) HighlightLine(newCaret.line);
}

// A text that comes back doesn't have what its file has got since: saving has to ask. After "Save As" it is
// another file.
void CaosEditorPanel::StepOverReplacement(int number) {
    if (number == 0) return; // that of MarkTextModified
    ScriptOrigin& other = replacedOrigins.at(static_cast<std::size_t>(number) - 1);
    if (other.path != origin.path) return;
    // Swapping serves both directions: an undo leaves the newer state in the slot, and the redo
    // fetches it from there.
    std::swap(origin.state, other.state);
    std::swap(origin.storedText, other.storedText);
}

void CaosEditorPanel::EditPreservingView(const std::function<void()>& edit) {
    const ViewPlace view = CaptureView();
    const wxWindowUpdateLocker freeze(control);
    edit();
    RestoreView(view);
}

CaosEditorPanel::ViewPlace CaosEditorPanel::CaptureView() {
    const int line = control->GetCurrentLine();
    return {control->GetLineVisible(line), control->VisibleFromDocLine(line) - control->GetFirstVisibleLine(),
            control->GetXOffset()};
}

void CaosEditorPanel::RestoreView(const ViewPlace& view) {
    const int line = control->GetCurrentLine();
    // Comes first, since opening a fold changes the numbers of the visible lines below it.
    if (view.caretLineShown) control->EnsureVisible(line);
    control->SetFirstVisibleLine(std::max(0, control->VisibleFromDocLine(line) - view.caretRow));
    control->SetXOffset(view.offset);
}

bool CaosEditorPanel::IsModified() const {
    return control->GetModify();
}

void CaosEditorPanel::SetModified(bool modified) {
    if (!modified) return control->SetSavePoint();
    MarkTextModified(*control);
    ForgetTypedLine();
}

void CaosEditorPanel::SetPlainTextMode(IScriptOwner& textOwner) {
    origin = ScriptOrigin::InDocument(textOwner);
    // From now on ReformatDocument returns at once and Paste inserts text without reformatting.
    plainTextMode = true;
    RemoveFolds();
    RefreshAnalysis(); // takes the marks away
    ApplyPlainTextTheme(control, CurrentThemeColors());
}
