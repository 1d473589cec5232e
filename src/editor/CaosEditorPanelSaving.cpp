/*
 * Loads, saves, reloads and recovers the text of an editor, and keeps track of where it belongs
 * and which game it is for. All of this hangs on origin: its kind decides whether a save goes to a
 * file, a container, the bootstrap folder or an owner, and it carries the state of the file on
 * disk. Changes of origin go through SetOrigin where the game has to be carried over and the
 * syntax to follow. A save replaces origin only once the writing has succeeded.
 */
#include "editor/CaosEditorPanel.h"

#include <algorithm>
#include <iterator>

#include <wx/filename.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/Autosave.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "app/Preferences.h"
#include "app/ProductInfo.h"
#include "app/ReadOnce.h"
#include "app/SameFile.h"
#include "app/ThemeColors.h"
#include "app/Utf8Text.h"
#include "editor/IScriptOwner.h"
#include "platform/FileDialogs.h"
#include "window/CodeText.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"
#include "window/MayClose.h"

wxString CaosEditorPanel::GetDocumentTitle() const {
    return (IsModified() ? wxString::FromUTF8("• ") : wxString()) + title;
}

wxString CaosEditorPanel::GetDocumentPath() const {
    // Other kinds may have a path as well, but that file is not this document; GetFiles names it
    // all the same.
    return origin.kind == ScriptOrigin::File ? origin.path : wxString();
}

std::vector<DocumentFile> CaosEditorPanel::GetFiles() const {
    if (origin.path.empty()) return {};
    return {{origin.path, origin.state}};
}

void CaosEditorPanel::SetTitle(const wxString& newTitle) {
    title = newTitle;
    frame->SetDocumentTitle(this, title);
}

// A script that moves keeps its game.
void CaosEditorPanel::SetOrigin(const ScriptOrigin& newOrigin) {
    // Has to be read before origin is replaced, as both branches ask the old one.
    const NamedGame game = origin.BelongsToDocument() ? GetIntendedGame() : origin.game;
    const bool wasInGame = origin.isInGame;
    origin = newOrigin;
    // Only a new origin that names no game takes over the old one, together with whether that game
    // has had the script.
    if (!origin.BelongsToDocument() && origin.game.version == GameVersion::None) {
        origin.game = game;
        origin.isInGame = wasInGame;
    }
    if (origin.owner) recoveryCopy.Saved(); // the owner's copy has the text
    FollowIntendedGame();
}

// A file that no game has had is for the one that runs when it is opened. What takes its place counts, too.
void CaosEditorPanel::StoreGame() const {
    if (origin.kind != ScriptOrigin::File) return;
    Preferences& preferences = CurrentPreferences();
    const NamedGame known = preferences.GetGameOfScript(origin.path);
    // A file without a stored game stays without one until isInGame is set; after that each change
    // is stored.
    if (!origin.isInGame && known.version == GameVersion::None) return;
    preferences.SetGameOfScript(origin.path, origin.game);
    // Preferences are written out only if version or name differ, so saving a script again costs
    // no second write.
    if (known.version != origin.game.version || known.name != origin.game.name) preferences.Save();
}

GameVersion CaosEditorPanel::GetGameVersion() const {
    return GetVersionOr(frame->GetGameVersion());
}

const CAOSSyntax& CaosEditorPanel::GetSyntax() const {
    return frame->GetSyntax(GetGameVersion());
}

void CaosEditorPanel::SetGame(const NamedGame& game) {
    if (origin.owner) return origin.owner->SetGame(*this, game);
    // Compared before the assignment below: another game has not had this script yet.
    if (!game.IsSameAs(origin.game)) origin.isInGame = false;
    origin.game = game;
    if (IsModified()) recoveryCopy.Changed(); // it names the game
}

void CaosEditorPanel::BindToGame(const NamedGame& game) {
    origin.isInGame = true;
    // A script that belongs to a document leaves origin.game alone; here it only notes that a game
    // has had it.
    if (!origin.BelongsToDocument()) origin.game = game;
    if (!origin.owner && IsModified()) recoveryCopy.Changed(); // it tells what the game has had
    StoreGame();
    FollowIntendedGame();
}

// Its agent may have got another type meanwhile.
void CaosEditorPanel::CameToFront() {
    FollowIntendedGame();
    ShowStatus();
}

void CaosEditorPanel::FollowIntendedGame() {
    // Compares addresses, so the text is read anew only when the game leads to another syntax
    // object. Plain text has no syntax to follow.
    if (!plainTextMode && lexer.syntax != &GetSyntax()) ReadAnew(CurrentThemeColors());
}

void CaosEditorPanel::SetScriptClassifier(int family, int genus, int species, int event) {
    script = {family, genus, species, event};
    // A script that has no other home is that of the running game.
    if (origin.kind == ScriptOrigin::None || origin.kind == ScriptOrigin::RunningEngine)
        origin.kind = family >= 0 ? ScriptOrigin::RunningEngine : ScriptOrigin::None;
}

void CaosEditorPanel::SetEngineBaseline(const std::string& text, const NamedGame& game) {
    // The text is filed under the current classifier, so SetScriptClassifier has to come first.
    versions.ScriptFetched({game.version, script}, text);
    BindToGame(game);
}

bool CaosEditorPanel::LoadFile(const wxString& path, wxString& error) {
    const wxLogNull silent;
    // Taken before the text is read: if the file changes in between, the older state makes that
    // show up as a change instead of hiding it.
    const FileState state = ReadFileState(path);
    wxString text;
    // Nothing of the editor has been touched yet, so a failure leaves the open script as it was.
    if (!ReadTextFile(path, text, error)) return false;
    SetTitle(wxFileName(path).GetFullName());
    ScriptOrigin file = ScriptOrigin::InFile(path);
    file.state = state;
    file.game = CurrentPreferences().GetGameOfScript(path);
    file.isInGame = file.game.version != GameVersion::None;
    SetOrigin(file);
    LoadText(text);
    // Comes before the undo buffer is emptied, or the first undo would take the conversion back.
    ConvertIndentation();
    control->EmptyUndoBuffer();
    return true;
}

wxString CaosEditorPanel::WriteRecoveryCopy() {
    const wxString path = GetDocumentPath();
    const wxString base = recoveryCopy.PlaceFor(path.empty() ? Autosave::PathForUntitled(documentId)
                                                             : Autosave::PathForDocument(path));
    // The order matters, as Recover goes by position: the details of the origin come first, those
    // of the versions behind them, and the game last.
    std::vector<wxString> details = origin.ToDetails(ClassifierText(script));
    std::ranges::move(versions.ToDetails(), std::back_inserter(details));
    if (const wxString game = origin.GameDetail(); !game.empty()) details.push_back(game);
    const wxString text = GetCodeText(*control);
    // An empty result tells the caller that no copy was written.
    return Autosave::Write(base, text, path, title, details, origin.state) ? base : wxString();
}

bool CaosEditorPanel::Recover(const AutosaveInfo& copy, wxString& error) {
    const wxLogNull silent;
    std::vector<std::uint8_t> text;
    if (!ReadFileBytes(Autosave::ContentPath(copy.basePath), text, error)) return false;
    SetTitle(copy.title);
    ScriptOrigin recovered = copy.documentPath.empty() ? ScriptOrigin::FromDetails(copy.details)
                                                       : ScriptOrigin::InFile(copy.documentPath);
    if (!recovered.path.empty()) recovered.state = copy.fileState;
    for (const wxString& detail : copy.details)
        versions.TakeDetail(detail);
    // Only the last detail can be the game, since WriteRecoveryCopy adds it at the end.
    if (!copy.details.empty()) recovered.TakeGameDetail(copy.details.back());
    // Must precede SetScriptClassifier, which looks at the kind of the origin and may change it.
    SetOrigin(recovered);
    // Copies of a script that is part of a file name its classifier behind four details of that file.
    int numbers[4];
    // All four numbers must be there: "2 13 4 1" sets the classifier, while "2 13 4" gives only
    // three and is passed over.
    if (copy.details.size() > 4 && std::sscanf(copy.details[4].utf8_str(), "%d %d %d %d", &numbers[0],
                                               &numbers[1], &numbers[2], &numbers[3]) == 4)
        SetScriptClassifier(numbers[0], numbers[1], numbers[2], numbers[3]);
    LoadText(DecodeMarkedText(text));
    // LoadText comes first; the recovered text then counts as unsaved, since it stands only in the
    // copy.
    SetModified(true);
    recoveryCopy.TakeOver(copy.basePath);
    return true;
}

// Starts beside the file that the script comes from.
wxString CaosEditorPanel::ChooseFileToSave() {
    const wxString home = origin.owner ? origin.owner->OwnerPath() : origin.path;
    return ::ChooseFileToSave(frame->GetFrameWindow(),
                              {"Save CAOS Script", "CAOS Scripts (*.cos)|*.cos|All Files (*.*)|*.*",
                               wxFileName(home).GetPath(), title});
}

void CaosEditorPanel::Save(bool mayAskForFile) {
    wxString error;
    // False with an empty error means that nothing failed, for example because the user closed the
    // file dialog, so there is nothing to report.
    if (SaveWhereItBelongs(mayAskForFile, error) || error.empty()) return;
    const bool isInsideAFile =
        origin.kind == ScriptOrigin::Container || origin.kind == ScriptOrigin::BootstrapFolder;
    isInsideAFile ? frame->ReportError(error) : ReportSaveFailure(error);
}

void CaosEditorPanel::SaveAs() {
    const wxString path = ChooseFileToSave();
    if (path.empty()) return;
    // Choosing the very file that contains this script saves that file as a whole instead of
    // overwriting it with one script.
    if (IsPartOf(path)) return SaveWholeFile();
    wxString error;
    if (!SaveToFile(path, error)) ReportSaveFailure(error);
}

bool CaosEditorPanel::IsPartOf(const wxString& path) const {
    return origin.CanSave() && origin.kind != ScriptOrigin::File && IsSameFile(path, origin.Describe());
}

// The script alone would take the place of all that stands beside it.
void CaosEditorPanel::SaveWholeFile() {
    if (!origin.owner) return Save(false);
    // Only the document that owns this tab is saved, and without asking for a file. If none owns
    // it, nothing happens.
    for (IDocument* document : DocumentsOf<IDocument>(*frame))
        if (document->OwnsTab(this)) return document->Save(false);
}

bool CaosEditorPanel::SaveWhereItBelongs(bool mayAskForFile, wxString& error) {
    if (origin.CanSave()) {
        // Tried first. A script whose origin cannot save goes on to the bootstrap folder, if the
        // frame is in that mode, and then to a file of the user's choice.
        if (!SaveToOrigin(error)) return false;
        SetModified(false);
        wasStored = true;
        if (frame->GetFrontCaosEditor() == this) ShowStatus();
        return true;
    }
    // Once the frame has taken the script, the modified mark tells whether it was saved, and no
    // file dialog follows.
    if (frame->IsScriptoriumBootstrapMode() && frame->SaveBootstrapScript(*this)) return !IsModified();
    const wxString path = mayAskForFile ? ChooseFileToSave() : wxString();
    return !path.empty() && SaveToFile(path, error);
}

bool CaosEditorPanel::SaveToOrigin(wxString& error) {
    // An indentation that still waits for its timer is applied now, so that it gets into the saved
    // text and does not change it afterwards.
    FinishTyping();
    if (origin.kind == ScriptOrigin::BootstrapFolder) return frame->SaveScriptToScriptorium(*this, error);
    // Saving works on a copy, so a failure leaves origin as it was.
    ScriptOrigin target = origin;
    if (!target.Save(*this, error)) return false;
    origin = target;
    StoreGame();
    return true;
}

bool CaosEditorPanel::SaveToFile(const wxString& path, wxString& error) {
    ScriptOrigin target = ScriptOrigin::InFile(path);
    // For the same file the state known so far is kept; a different path starts with a fresh one.
    if (IsSameFile(path, GetDocumentPath())) target.state = origin.state;
    if (!target.Save(*this, error)) return false;
    // Remembered because SetOrigin replaces the origin that names it. The owner hears of it only
    // after the tab has its new home.
    IScriptOwner* owner = origin.owner;
    ReadOnce container;
    // Needs the old origin and the modified mark, so it is worked out before both change. It is
    // true only for unsaved changes to a script that its document still has on disk.
    const bool leavesDocument =
        origin.BelongsToDocument() && IsModified() && origin.LookAtDisk(*this, container) != TextOnDisk::Gone;
    const wxString document = wxFileName(origin.Describe()).GetFullName();
    SetOrigin(target);
    StoreGame();
    if (owner) owner->TabClosed(*this);
    SetModified(false);
    SetTitle(wxFileName(path).GetFullName());
    if (leavesDocument) // many mean the whole agent by Save As
        frame->ReportError(wxString::Format("%s is a file of its own now. %s keeps the script as it was.",
                                            title, document.empty() ? "Its document" : document));
    if (frame->GetFrontCaosEditor() == this) ShowStatus();
    return true;
}

void CaosEditorPanel::ReportSaveFailure(const wxString& error) {
    if (!error.empty()) wxMessageBox(error, "Save Failed", wxOK | wxICON_ERROR, frame->GetFrameWindow());
}

bool CaosEditorPanel::SaveDocument() {
    if (!IsModified()) return true;
    wxMessageDialog question(frame->GetFrameWindow(),
                             CloseQuestion(*this, wxString::Format("Save changes to '%s'?", title)),
                             ProductInfo::shortTitle, wxYES_NO | wxCANCEL | wxICON_QUESTION);
    const int answer = question.ShowModal();
    // No lets the caller go on without saving; Cancel, or closing the question, returns false and
    // stops it.
    if (answer != wxID_YES) return answer == wxID_NO;
    wxString error;
    // If the user then closes the file dialog, error stays empty: no message appears, but the
    // answer is still false.
    if (SaveWhereItBelongs(true, error)) return true;
    ReportSaveFailure(error);
    return false;
}

void CaosEditorPanel::Reload(bool ask) {
    const wxString source = GetReloadSource();
    // Without unsaved changes, or without a source to name, the reload goes ahead unasked.
    if (ask && !source.empty() && IsModified()) {
        const wxString question =
            wxString::Format("'%s' has unsaved changes. Reload from %s and discard changes?", title, source);
        if (wxMessageBox(question, "Reload", wxYES_NO | wxICON_QUESTION, frame->GetFrameWindow()) != wxYES)
            return;
    }
    wxString error;
    if (origin.Reload(*this, error)) return;
    KeepAfterFailedReload();
    frame->ReportError(error);
}

void CaosEditorPanel::FollowFile() {
    Reload(false);
    if (!IsModified()) control->EmptyUndoBuffer(); // after a failure it would count as saved
}

// What is open may be all that is left of the text. An exported file that nobody has written since still has
// it: the Scriptorium only shows something else.
void CaosEditorPanel::KeepAfterFailedReload() {
    const bool isExported = origin.kind == ScriptOrigin::ScriptoriumFile;
    // Marking the text as modified makes closing ask about it. An origin without a path is left as
    // it is.
    if (!origin.path.empty() && !(isExported && origin.state == ReadFileState(origin.path))) MarkModified();
}

void CaosEditorPanel::LeaveOwner() {
    // origin is emptied before the owner is called, so the owner already finds this editor without
    // one.
    if (origin.owner) std::exchange(origin, {}).owner->TabClosed(*this);
}
