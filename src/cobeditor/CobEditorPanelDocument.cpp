/*
 * Moves a COB between disk and editor, and says for which game its texts are. Reading replaces the
 * document and remembers its scripts in fileScripts as the state last read or written. Saving and
 * the recovery copy start from CopyWithTabTexts, which adds the unsaved tab texts to a copy, so
 * the document itself changes only once a save has succeeded.
 */
#include <wx/filename.h>
#include <wx/log.h>

#include "app/Autosave.h"
#include "app/CreaturesText.h"
#include "cobeditor/CobDocumentEdits.h"
#include "cobeditor/CobEditorPanel.h"
#include "formats/CobReader.h"
#include "formats/CobWriter.h"
#include "formats/ContainerScripts.h"
#include "platform/FileDialogs.h"
#include "window/IAppFrame.h"

void CobEditorPanel::NewDocument(CobGame game) {
    document = NewCobDocument(game);
    fileScripts.clear();
    RebuildTree();
    UnsavedWorkChanged();
}

bool CobEditorPanel::ReadFile(const wxString& path, wxString& error) {
    CobDocument read;
    // Reads into a separate document, so that a failure leaves the open one as it was.
    if (!ReadCob(path, read, error)) return false;
    document = std::move(read);
    fileScripts = CollectCobScripts(document);
    return true;
}

// Writes the document alone; texts that stand only in tabs are not in it.
bool CobEditorPanel::Serialize(std::vector<std::uint8_t>& bytes, wxString& error) {
    return WriteCob(document, bytes, error);
}

// A Creatures 2 document is always for C2. For the other kind the chosen removerGame counts only
// while MayBeFor accepts it for this document; otherwise the answer is C1.
NamedGame CobEditorPanel::GetGameOfText(const NodeKey&) const {
    if (document.game != CobGame::Creatures1) return GameVersion::C2;
    return MayBeFor(removerGame) ? removerGame : GameVersion::C1;
}

bool CobEditorPanel::MayTextBeFor(const NodeKey&, GameVersion game) const {
    return document.game == CobGame::Creatures1 && MayBeRemoverFor(file.path, game);
}

void CobEditorPanel::SetGameOfText(const NodeKey&, const NamedGame& game) {
    removerGame = game.version;
    RefreshPage();
}

const CAOSSyntax& CobEditorPanel::GetSyntax() const {
    return frame.GetSyntax(GetVersionOr(frame.GetGameVersion()));
}

wxString CobEditorPanel::GetDocumentTitle() const {
    return (IsModified() ? "*" : "") + GetFileName("Untitled COB");
}

// The document itself gets the text of a tab only when that is saved: the user can still drop it.
bool CobEditorPanel::CopyWithTabTexts(CobDocument& copy, wxString& error) const {
    copy = document;
    // When a text can't be stored, a second try puts it into the copy with the unsupported
    // characters replaced. The result is still false, and `reason` keeps the message of the first
    // try, since the second writes to `ignored`.
    const auto store = [&](const NodeKey& key, const wxString& text, wxString& reason) {
        if (StoreCobText(copy, fileScripts, key, text, GetSyntax(), reason)) return true;
        wxString ignored;
        StoreCobText(copy, fileScripts, key, ReplaceUnsupportedChars(text), GetSyntax(), ignored);
        return false;
    };
    return tabs.StoreUnsaved(store, error);
}

// Returns the path of the copy, or an empty string if it could not be written. Nothing is shown to
// the user, as wxLogNull also silences the messages of wxWidgets.
wxString CobEditorPanel::WriteRecoveryCopy() {
    const wxLogNull silent;
    wxString error;
    CobDocument current;
    CopyWithTabTexts(current, error); // what the games cannot store must not keep all else out
    std::vector<std::uint8_t> bytes;
    if (!WriteCob(current, bytes, error)) return {};
    const wxString base = recovery.PlaceFor(Autosave::PathFor(RecoveryKind::Cob, file.path, number));
    const char* kind = document.game == CobGame::Creatures1 ? "C1" : "C2";
    const wxString title = GetFileName("Untitled COB");
    return Autosave::WriteBinary(base, bytes, file.path, title, kind, {}, file.state) ? base : wxString();
}

bool CobEditorPanel::WriteFile(const wxString& path, bool, wxString& error) {
    CobDocument current;
    // The copy is written first and becomes the document only after that worked, so a failed save
    // leaves the document and the unsaved tabs as they were.
    if (!CopyWithTabTexts(current, error) || !MayWriteTo(path)) return false;
    if (!file.Write(
            frame, path, [&] { return SaveCob(path, current, error); }, error))
        return false;
    document = std::move(current);
    // Both lists are made against the scripts as they were before this save, so they must be ready
    // before fileScripts is replaced.
    const std::vector<NodeKey> withOthers = ListScriptsWithOthers(document, fileScripts);
    const std::vector<NodeKey> withoutHeader = ListScriptsWithoutHeader(document, fileScripts);
    fileScripts = CollectSavedScripts(document, fileScripts);
    WasSaved();
    RefreshPage();
    // These are only hints: the file has been written by now, and the save counts as a success.
    for (const NodeKey& key : withOthers) {
        frame.AppendError(wxString::Format("'%s' holds several scripts.", GetTabTitle(key)));
        frame.ReportError("The game takes only the first. Move each of the others to a script of its own.");
    }
    for (const NodeKey& key : withoutHeader) {
        frame.AppendError(wxString::Format("'%s' has no \"scrp\" line.", GetTabTitle(key)));
        frame.ReportError("Begin it with one such as \"scrp 2 7 60 1\": family, genus, species, event.");
    }
    return true;
}

bool CobEditorPanel::ChooseFileAndSave(bool isClosing) {
    // A document without a path gets "Untitled.cob" proposed, except when closing, where the name
    // starts out empty.
    const wxFileName proposal(file.path.empty() && !isClosing ? wxString("Untitled.cob") : file.path);
    const wxString path =
        ChooseFileToSave(frame.GetFrameWindow(), {isClosing ? "Save COB" : "Save COB As",
                                                  "COB Files (*.cob;*.rcb)|*.cob;*.rcb|All Files (*.*)|*.*",
                                                  proposal.GetPath(), proposal.GetFullName()});
    wxString error;
    // Cancelling the dialog gives false without an error message, as SaveAs and ReportSaved are
    // then not called.
    return !path.empty() && ReportSaved(SaveAs(path, error), error);
}

wxString CobEditorPanel::GetCloseQuestion() const {
    return wxString::Format("Save changes to '%s'?", GetFileName("Untitled COB"));
}
