#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include <wx/panel.h>
#include <wx/timer.h>

#include "GameVersion.h"
#include "ScriptTuple.h"
#include "app/RecoveryCopy.h"
#include "caos/CAOSDiagnostic.h"
#include "caos/CAOSLexer.h"
#include "editor/BlockStructure.h"
#include "editor/EditorLookups.h"
#include "editor/HoverHelp.h"
#include "editor/NavigationViewState.h"
#include "editor/ScriptOrigin.h"
#include "editor/ScriptVersions.h"
#include "reference/DecodeTableRef.h"
#include "window/IDocument.h"

class CAOSSyntax;
class IAppFrame;
class IScriptOwner;
class ThemeColors;
class wxMenu;
class wxStyledTextCtrl;
class wxStyledTextEvent;

// The editor of one CAOS document, the same in both window layouts.
class CaosEditorPanel : public wxPanel, public IDocument {
public:
    using TextRange = std::pair<int, int>; // start and end position

    struct Word {
        std::string text; // lower case
        int start;
        int end;
    };

    struct FoldKey {
        std::string header; // the folded block's first line, its white space collapsed
        int occurrence;     // among those with the same text: 0 is the first one, -1 the last
        auto operator<=>(const FoldKey&) const = default;
    };

    struct LineSpan {
        int first;
        int end; // the line behind the last one
    };

    CaosEditorPanel(wxWindow* parent, IAppFrame* frame, CAOSSyntax& syntax, int documentId);
    ~CaosEditorPanel() override;

    // The editor that a control lies in; null when it lies in none.
    static CaosEditorPanel* Around(wxWindow* window);

    // Brings the editor's window to the front; a line of 0 or more is shown and highlighted for a moment.
    static void GoToLine(CaosEditorPanel* editor, int line);
    void HighlightLine(int line);

    // Document text.
    void LoadText(const wxString& text);
    void ReplaceTextPreservingView(const wxString& text);
    void FinishTyping(); // indents at once the line that waits for a pause
    void EditPreservingView(const std::function<void()>& edit);
    void SetModified(bool modified);
    bool IsModified() const override;
    void SetPlainTextMode(IScriptOwner& textOwner);
    std::set<FoldKey> CaptureFoldState();
    // Where lines are new, the other folds are found again from both sides of them.
    void RestoreFoldState(const std::set<FoldKey>& folds, std::optional<LineSpan> newLines = {});

    // The document, as the main window knows it.
    DocumentKind GetKind() const override { return DocumentKind::Caos; }
    wxWindow* GetPanel() override { return this; }
    wxString GetDocumentTitle() const override;
    wxString GetCaption() const override { return title; }
    bool LoadFile(const wxString& path, wxString& error) override;
    bool Recover(const AutosaveInfo& copy, wxString& error) override;
    wxString GetDocumentPath() const override;
    std::vector<DocumentFile> GetFiles() const override;
    TextOnDisk LookAtDisk(ReadOnce& file) override { return origin.LookAtDisk(*this, file); }
    wxString GetReloadSource() const override { return origin.owner ? wxString() : origin.Describe(); }
    bool HasOwner() const override { return origin.owner; }
    NamedGame GetIntendedGame() const override { return origin.GetIntendedGame(*this); }
    bool MayBeFor(GameVersion game) const override { return origin.MayBeFor(*this, game); }
    void Save(bool mayAskForFile) override;
    void SaveAs() override;
    void Reload(bool ask) override;
    void FollowFile() override;
    bool ConfirmClose() override { return SaveDocument(); }
    void CameToFront() override;
    void WindowWillClose() override { LeaveOwner(); }
    void ApplyPreferences(const ThemeColors& colours) override;
    void MarkModified() override { SetModified(true); }
    void KeepUnsavedWork() override { recoveryCopy.Keep(); }

    void KeepAfterFailedReload(); // the text counts as modified when a file had it

    void SetTitle(const wxString& newTitle); // also that of its window

    // Where the script came from and where it is saved.
    const ScriptOrigin& GetOrigin() const { return origin; }
    void SetOrigin(const ScriptOrigin& newOrigin);
    void OwnerHasGone() { origin = {}; } // nothing can be asked of it
    ScriptOrigin::Kind GetSourceKind() const { return origin.kind; }
    // The one script of the Scriptorium that the document stands for; without one, each number is -1.
    const ScriptTuple& GetScript() const { return script; }
    void SetScriptClassifier(int family, int genus, int species, int event);
    // That script as the running game has given it.
    void SetEngineBaseline(const std::string& text, const NamedGame& game);
    // The game that the script is for, whatever the window is turned to, and its words.
    GameVersion GetGameVersion() const;
    const CAOSSyntax& GetSyntax() const;
    void SetGame(const NamedGame& game) override;
    void BindToGame(const NamedGame& game); // which has the text or alone can run it
    void FollowIntendedGame();              // the text may have been read by the words of another one
    // The settings keep the game that has given or taken the scripts of a file.
    void StoreGame() const;
    // Whether the text removes an agent, though no "rscr" line says so.
    bool IsRemoveScript() const { return origin.IsRemoveScript(*this); }
    // From now on the script belongs to this file alone. An empty error means that the user said no.
    bool SaveToFile(const wxString& path, wxString& error);
    // The question before the document closes; false means that its window must stay open.
    bool SaveDocument();
    // Shows the caret's place and the origin in the status line. After the text was stored in a document that
    // is not saved yet, it says so.
    void ShowStatus();

    // Checks and marks.
    void ReadAnew(const ThemeColors& colours); // by the words of the script's game as they are now
    void RefreshAnalysis();
    void RefreshTickBoundaries();

    // What stands in the text.
    Word GetWordAt(int position);
    std::string GetCommandAt(int position); // as the reference names it
    // Empty when the finding's place has gone since the check.
    TextRange GetFindingRange(const CAOSDiagnostic& finding);

    // Commands of the Edit menu.
    void Cut();
    void Copy();
    void Paste();
    void ReformatDocument();
    void Undo();
    void Redo();
    void ConvertIndentation();
    void IndentSelectedLines(bool backwards);
    void CopyAsSingleLine();
    void SendToCommandLine();
    void CopyAsHtml();
    wxString GetHtmlDocument();

    // The menu of a right click at the position. Its commands work as long as the menu lives.
    std::unique_ptr<wxMenu> BuildContextMenu(int position);

    wxStyledTextCtrl* control = nullptr;
    CAOSLexer lexer;
    IAppFrame* const frame;

    bool plainTextMode = false;
    const int documentId;

    ScriptVersions versions;
    NavigationViewState navigationState;
    wxTimer highlightTimer; // of a line that was jumped to
    std::vector<CAOSDiagnostic> diagnostics;

private:
    // The other end of a call: "subr" and the label for a "gsub", and the other way round.
    struct LabelTarget {
        std::string keyword;
        std::string label; // empty when there is no such end
    };

    // Where the view stands around the caret.
    struct ViewPlace {
        bool caretLineShown;
        int caretRow;
        int offset;
    };

    void SetUpControl(CAOSSyntax& syntax);
    void BindEvents();

    // Each of these sections has its file, CaosEditorPanelDocument.cpp and so on.

    // Document.
    void AnalyseNewText();
    void StepOverReplacement(int number); // by an undo or a redo
    ViewPlace CaptureView();
    void RestoreView(const ViewPlace& view);

    // Saving.
    bool SaveWhereItBelongs(bool mayAskForFile, wxString& error);
    bool SaveToOrigin(wxString& error);
    wxString ChooseFileToSave(); // empty when the user cancels
    bool IsPartOf(const wxString& path) const;
    void SaveWholeFile();
    void ReportSaveFailure(const wxString& error);
    void LeaveOwner();
    wxString WriteRecoveryCopy();

    // Events.
    void OnStyleNeeded(wxStyledTextEvent& event);
    void OnUpdateUI(wxStyledTextEvent& event);
    void FollowCaret();
    void OnModified(wxStyledTextEvent& event);
    void OnSavePoint(wxStyledTextEvent& event);
    void OnMouseWheel(wxMouseEvent& event);
    void OnClickJumpToLabel(wxMouseEvent& event);

    // Typing.
    void OnCharAdded(wxStyledTextEvent& event);
    void OnKeyDown(wxKeyEvent& event);
    void OnTab(bool backwards);
    void NoteTyping(const wxStyledTextEvent& change);
    void ForgetTypedLine();
    void OnIndentTimer(wxTimerEvent& event);
    void AutoIndentLine();
    void FinishClosedBlock(); // once the caret has left its new closing word
    bool ReindentClosedBlock(int closingLine);

    // Marks. A text is that of the control, read once for all checks.
    void OnCheckTimer(wxTimerEvent& event);
    void CheckAndMark(const std::string& text);
    void DrawDiagnosticIndicators();
    void MarkTickBoundaries(const std::string& text);
    void ApplyMarkColours(const ThemeColors& colours);
    void UpdateBlockMatch();
    void OnDoubleClick(wxStyledTextEvent& event);
    void HighlightSelectedWord();
    void ClearWordHighlight();
    void OnHighlightTimer(wxTimerEvent& event);

    // Folding.
    void UpdateFolding(const std::string& text);
    void RemoveFolds();
    void CollapseMetadataHeader();
    void OnMarginClick(wxStyledTextEvent& event);
    void ToggleFoldAtCaret();
    void ToggleFold(int line);
    struct Fold {
        int line;
        FoldKey fromStart;
        FoldKey fromEnd;
    };
    std::vector<Fold> ListFolds();

    // Clipboard.
    void RefuseToReformat(int openLiteral); // its place
    void ReplaceTextKeepingCaret(const std::string& newText);
    void StepThroughHistory(const std::function<void()>& step);
    wxString GetSingleLineText();
    wxString GetSelectionHtml();

    // Navigation, between words, blocks and labels.
    std::string GetWordBefore(int position);
    std::string GetWordAfter(int position);
    const std::vector<FlowToken>& GetFlowTokens();
    std::vector<TextRange> FindMatchingBlockParts(int position);
    bool GoToMatchingBlock(int position);
    void GoToPosition(int position);
    bool GoToLabel(const LabelTarget& target, int from);
    LabelTarget FindLabelTarget(int position);
    // From a "gsub" to its "subr", and from a "subr" to the first "gsub".
    bool JumpBetweenGsubAndSubr(int position);

    // Menu of a right click.
    void OnRightDown(wxMouseEvent& event);
    void OnContextMenu(wxContextMenuEvent& event);
    void ShowContextMenu(int position, const wxPoint& point);
    void AppendValueItems(wxMenu& menu, int position);
    void AppendValueReferenceItem(wxMenu& menu, DecodeTableRef table, std::optional<int> value);
    void AppendCommandItems(wxMenu& menu, const std::string& command);
    void AppendJumpItems(wxMenu& menu, int position);
    void AppendVariableItem(wxMenu& menu, int position);
    void AppendClassifierItem(wxMenu& menu, int position);
    void AppendNameItems(wxMenu& menu, int position);
    void AppendDirectiveItem(wxMenu& menu);
    void AppendEditItems(wxMenu& menu);
    void ShowDecodedContextValue(const DecodableNumber& number);
    void LookUpContextWord(const std::string& command);
    void OpenContextWordInWiki(const std::string& command);
    void OpenDirectiveWiki();
    const char* DirectiveLanguage(); // of the "*#" lines

    wxString title;
    ScriptOrigin origin;    // whoever opens a document sets it
    bool wasStored = false; // by the user, where it belongs
    // For each replaced text, what was known of its file; once that text is back, what is known with the new
    // one. The undo steps hold the numbers, from 1 on.
    std::vector<ScriptOrigin> replacedOrigins;
    ScriptTuple script{-1, -1, -1, -1};
    wxString highlightedWord;
    int lastCaretPosition = -1;
    std::vector<FlowToken> flowTokens;
    bool flowTokensValid = false;
    HoverHelp hoverHelp{*this, *frame};
    wxTimer checkTimer;
    wxTimer indentTimer;
    int typedLine = -1;            // since the last pause
    bool closingWordTyped = false; // which begins that line
    RecoveryCopy recoveryCopy;
};
