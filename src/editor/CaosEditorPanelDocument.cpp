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

namespace {

// New lines end as the first one does: an agent's files keep their line ends.
void SetWholeText(wxStyledTextCtrl& control, const wxString& text) {
    SetCodeText(control, text);
    const bool endsWithCrLf = control.GetCharAt(control.GetLineEndPosition(0)) == '\r';
    control.SetEOLMode(endsWithCrLf ? wxSTC_EOL_CRLF : wxSTC_EOL_LF);
}

} // namespace

void CaosEditorPanel::LoadText(const wxString& text) {
    SetWholeText(*control, text);
    control->EmptyUndoBuffer();
    control->SetSavePoint();
    control->GotoPos(0);
    AnalyseNewText();
    if (CurrentPreferences().collapseMetadataOnOpen) CollapseMetadataHeader();
}

// At once, not after the pause that follows typing.
void CaosEditorPanel::AnalyseNewText() {
    indentTimer.Stop();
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
    const Place caret = placeOf(control->GetCurrentPos());
    const Place anchor = placeOf(control->GetAnchor());
    const std::string newText = text.utf8_string();
    const auto mapped = [&](const Place& place) {
        return MapPositionToNewText(newText, place.line, place.column, place.lineText);
    };
    const LinePosition newCaret = mapped(caret);

    EditPreservingView([&] {
        const bool hasSelection = !control->GetSelectionEmpty();
        const std::set<FoldKey> folds = CaptureFoldState();
        SetWholeText(*control, text);
        control->SetSavePoint();
        AnalyseNewText();
        RestoreFoldState(folds);
        control->SetCurrentPos(newCaret.position);
        control->SetAnchor(hasSelection ? mapped(anchor).position : newCaret.position);
    });
    if (newCaret.line != caret.line) HighlightLine(newCaret.line);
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
    if (view.caretLineShown) control->EnsureVisible(line);
    control->SetFirstVisibleLine(std::max(0, control->VisibleFromDocLine(line) - view.caretRow));
    control->SetXOffset(view.offset);
}

bool CaosEditorPanel::IsModified() const {
    return control->GetModify();
}

void CaosEditorPanel::SetModified(bool modified) {
    if (!modified) return control->SetSavePoint();
    if (IsModified()) return;
    const int caret = control->GetCurrentPos();
    const int anchor = control->GetAnchor();
    const int firstLine = control->GetFirstVisibleLine();
    // A saved state that is undone and then written over is out of reach: no undo brings it back.
    control->InsertText(0, " ");
    control->SetSavePoint();
    control->Undo();
    control->AddUndoAction(0, 0);
    indentTimer.Stop();
    control->SetCurrentPos(caret);
    control->SetAnchor(anchor);
    control->SetFirstVisibleLine(firstLine);
}

void CaosEditorPanel::SetPlainTextMode(IScriptOwner& textOwner) {
    origin = ScriptOrigin::InDocument(textOwner);
    plainTextMode = true;
    RemoveFolds();
    RefreshAnalysis(); // takes the marks away
    ApplyPlainTextTheme(control, CurrentThemeColors());
}
