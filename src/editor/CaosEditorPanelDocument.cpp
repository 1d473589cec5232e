#include "editor/CaosEditorPanel.h"

#include <algorithm>

#include <wx/stc/stc.h>
#include <wx/wupdlock.h>

#include "app/AsciiText.h"
#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CodeTheme.h"
#include "editor/FoldLevels.h"
#include "editor/IScriptOwner.h"
#include "editor/TextReplacement.h"
#include "window/CodeText.h"

namespace {

std::string LineText(wxStyledTextCtrl& control, int line) {
    return GetCodeBytes(control, control.PositionFromLine(line), control.GetLineEndPosition(line));
}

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

void CaosEditorPanel::CollapseMetadataHeader() {
    if (plainTextMode) return;
    for (int line = 0; line < control->GetLineCount(); ++line) {
        const std::string text = LineText(*control, line);
        const std::string_view trimmed = TrimAscii(text);
        if (!trimmed.empty() && trimmed.front() != '*') return;
        if (trimmed.starts_with("*#") && control->GetFoldLevel(line) & foldHeaderFlag) {
            control->FoldLine(line, wxSTC_FOLDACTION_CONTRACT);
            return;
        }
    }
}

void CaosEditorPanel::ReplaceTextPreservingView(const wxString& text) {
    struct Place {
        int line;
        int column;
        std::string lineText;
    };
    const auto placeOf = [&](int position) {
        const int line = control->LineFromPosition(position);
        return Place{line, position - control->PositionFromLine(line), LineText(*control, line)};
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
    const int oldLine = control->GetCurrentLine();
    const bool wasShown = control->GetLineVisible(oldLine);
    const int rowInView = control->VisibleFromDocLine(oldLine) - control->GetFirstVisibleLine();
    const int offset = control->GetXOffset();

    const wxWindowUpdateLocker freeze(control);
    edit();
    const int newLine = control->GetCurrentLine();
    if (wasShown) control->EnsureVisible(newLine);
    control->SetFirstVisibleLine(std::max(0, control->VisibleFromDocLine(newLine) - rowInView));
    control->SetXOffset(offset);
}

void CaosEditorPanel::VisitFolds(const std::function<void(int line, const FoldKey& key)>& visit) {
    std::map<std::string, int> occurrences;
    for (int line = 0; line < control->GetLineCount(); ++line) {
        if (!(control->GetFoldLevel(line) & foldHeaderFlag)) continue;
        const std::string header = CollapseWhitespace(LineText(*control, line));
        visit(line, {header, occurrences[header]++});
    }
}

std::set<CaosEditorPanel::FoldKey> CaosEditorPanel::CaptureFoldState() {
    std::set<FoldKey> folds;
    if (control->ContractedFoldNext(0) < 0) return folds;
    VisitFolds([&](int line, const FoldKey& key) {
        if (!control->GetFoldExpanded(line)) folds.insert(key);
    });
    return folds;
}

void CaosEditorPanel::RestoreFoldState(const std::set<FoldKey>& folds) {
    if (folds.empty()) return;
    VisitFolds([&](int line, const FoldKey& key) {
        if (folds.contains(key)) control->FoldLine(line, wxSTC_FOLDACTION_CONTRACT);
    });
}

bool CaosEditorPanel::IsModified() const {
    return control->GetModify();
}

void CaosEditorPanel::SetModified(bool modified) {
    if (!modified) {
        MarkSaved();
        return;
    }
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

void CaosEditorPanel::MarkSaved() {
    control->SetSavePoint();
    autosaveTimer.Stop();
    RemoveAutosaveCopy();
}

void CaosEditorPanel::SetPlainTextMode(IScriptOwner& textOwner) {
    owner = &textOwner;
    plainTextMode = true;
    control->FoldAll(wxSTC_FOLDACTION_EXPAND);
    for (int line = 0; line < control->GetLineCount(); ++line)
        control->SetFoldLevel(line, foldLevelBase);
    RefreshAnalysis(); // takes the marks away
    ApplyPlainTextTheme(control, CurrentThemeColors());
}
