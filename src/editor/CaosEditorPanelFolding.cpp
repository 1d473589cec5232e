#include "editor/CaosEditorPanel.h"

#include <wx/stc/stc.h>

#include "app/AsciiText.h"
#include "editor/FoldLevels.h"
#include "editor/TextReplacement.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

static_assert(foldLevelBase == wxSTC_FOLDLEVELBASE && foldHeaderFlag == wxSTC_FOLDLEVELHEADERFLAG);

namespace {

bool BeginsFold(wxStyledTextCtrl& control, int line) {
    return control.GetFoldLevel(line) & foldHeaderFlag;
}

// An edit can take the header away from hidden lines. No click would bring them back.
void ShowLinesOutsideFolds(wxStyledTextCtrl& control) {
    if (control.GetAllLinesVisible()) return;
    std::optional<int> closedLevel; // of the closed fold around the line
    for (int line = 0; line < control.GetLineCount(); ++line) {
        const int level = control.GetFoldLevel(line) & wxSTC_FOLDLEVELNUMBERMASK;
        if (closedLevel && level > *closedLevel) continue;
        closedLevel.reset();
        if (!control.GetLineVisible(line)) control.ShowLines(line, line);
        if (BeginsFold(control, line) && !control.GetFoldExpanded(line)) closedLevel = level;
    }
}

// Opens from the outside in: the caret would leave for a hidden line that opens.
void OpenFoldsAround(wxStyledTextCtrl& control, int line) {
    const int fold = control.GetFoldParent(line);
    if (fold < 0) return;
    OpenFoldsAround(control, fold);
    if (!control.GetFoldExpanded(fold)) control.FoldLine(fold, wxSTC_FOLDACTION_EXPAND);
}

} // namespace

void CaosEditorPanel::UpdateFolding(const std::string& text) {
    if (plainTextMode) return;
    const int caret = control->GetCurrentPos();
    const int anchor = control->GetAnchor();
    const ViewPlace view = CaptureView();
    int line = 0;
    for (const int level : ComputeFoldLevels(text, GetSyntax()))
        control->SetFoldLevel(line++, level);
    // Where two blocks have become one, the control opens the first and may take the caret there.
    if (control->GetCurrentPos() != caret) {
        SelectBetween(*control, anchor, caret);
        RestoreView(view);
    }
    ShowLinesOutsideFolds(*control);
    // A new line below the first one of a closed fold shows without the rest of its block.
    OpenFoldsAround(*control, control->GetCurrentLine());
}

void CaosEditorPanel::RemoveFolds() {
    control->FoldAll(wxSTC_FOLDACTION_EXPAND);
    for (int line = 0; line < control->GetLineCount(); ++line)
        control->SetFoldLevel(line, foldLevelBase);
}

void CaosEditorPanel::CollapseMetadataHeader() {
    if (plainTextMode) return;
    for (int line = 0; line < control->GetLineCount(); ++line) {
        const std::string text = GetCodeLine(*control, line);
        const std::string_view trimmed = TrimAscii(text);
        if (!trimmed.empty() && trimmed.front() != '*') return;
        if (trimmed.starts_with("*#") && BeginsFold(*control, line)) {
            control->FoldLine(line, wxSTC_FOLDACTION_CONTRACT);
            return;
        }
    }
}

// Only the fold margin reports clicks.
void CaosEditorPanel::OnMarginClick(wxStyledTextEvent& event) {
    const int line = control->LineFromPosition(event.GetPosition());
    if (BeginsFold(*control, line)) ToggleFold(line);
}

// The block that begins in the caret's line, or else the one around it.
void CaosEditorPanel::ToggleFoldAtCaret() {
    const int line = control->GetCurrentLine();
    ToggleFold(BeginsFold(*control, line) ? line : control->GetFoldParent(line));
}

// The caret leaves a fold that closes: what is typed there would not be seen.
void CaosEditorPanel::ToggleFold(int line) {
    if (line < 0) return;
    control->ToggleFold(line);
    if (!control->GetLineVisible(control->GetCurrentLine())) control->GotoLine(line);
}

std::vector<CaosEditorPanel::Fold> CaosEditorPanel::ListFolds() {
    std::vector<Fold> folds;
    std::map<std::string, int> occurrences;
    for (int line = 0; line < control->GetLineCount(); ++line) {
        if (!BeginsFold(*control, line)) continue;
        const std::string header = CollapseWhitespace(GetCodeLine(*control, line));
        folds.push_back({line, {header, occurrences[header]++}, {header, 0}});
    }
    for (Fold& fold : folds)
        fold.fromEnd.occurrence = fold.fromStart.occurrence - occurrences[fold.fromStart.header];
    return folds;
}

std::set<CaosEditorPanel::FoldKey> CaosEditorPanel::CaptureFoldState() {
    std::set<FoldKey> folds;
    if (control->ContractedFoldNext(0) < 0) return folds;
    for (const Fold& fold : ListFolds())
        if (!control->GetFoldExpanded(fold.line)) folds.insert({fold.fromStart, fold.fromEnd});
    return folds;
}

void CaosEditorPanel::RestoreFoldState(const std::set<FoldKey>& folds, std::optional<int> changedLine) {
    if (folds.empty()) return;
    for (const Fold& fold : ListFolds()) {
        const bool isBehindChange = changedLine && fold.line >= *changedLine;
        if (folds.contains(isBehindChange ? fold.fromEnd : fold.fromStart))
            control->FoldLine(fold.line, wxSTC_FOLDACTION_CONTRACT);
    }
}
