#include "editor/CaosEditorPanel.h"

#include <algorithm>

#include <wx/filename.h>
#include <wx/msgdlg.h>

#include "app/CreaturesText.h"
#include "app/LogCollector.h"
#include "app/Preferences.h"
#include "app/ProductInfo.h"
#include "editor/IScriptOwner.h"
#include "formats/ContainerScripts.h"
#include "platform/FileDialogs.h"
#include "safety/Autosave.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/ReplaceQuestion.h"

namespace {

// What the container file holds now; empty when the script is gone.
wxString ReadContainerScript(const wxString& path, const wxString& key) {
    const wxLogNull silent;
    ContainerScriptList list;
    ListContainerScripts(list, path);
    const auto script = std::ranges::find(list.entries, key, &ContainerScriptEntry::key);
    return script == list.entries.end() ? wxString() : script->text;
}

} // namespace

CaosEditorPanel::SourceKind CaosEditorPanel::GetSourceKind() const {
    if (owner || !containerPath.empty() || !filePath.empty()) return AnyOther;
    if (!bootstrapPath.empty()) return BootstrapFolder;
    if (!scriptoriumFilePath.empty()) return ScriptoriumFile;
    return family >= 0 ? RunningEngine : AnyOther;
}

wxString CaosEditorPanel::GetSourceKey() const {
    if (owner) return {};
    for (const wxString& path : {filePath, bootstrapPath, containerPath})
        if (!path.empty()) return path;
    return family >= 0 ? "scriptorium" : "";
}

wxString CaosEditorPanel::GetSourceDescription() const {
    for (const wxString& path :
         {filePath, owner ? owner->OwnerPath() : wxString(), bootstrapPath, containerPath})
        if (!path.empty()) return path;
    return family >= 0 ? "scriptorium" : "";
}

void CaosEditorPanel::SetScriptClassifier(int newFamily, int newGenus, int newSpecies, int newEvent) {
    if (std::tie(family, genus, species, event) != std::tie(newFamily, newGenus, newSpecies, newEvent)) {
        fetchedText.clear();
        fetchedTextValid = false;
    }
    family = newFamily;
    genus = newGenus;
    species = newSpecies;
    event = newEvent;
}

void CaosEditorPanel::SetEngineBaseline(const std::string& text, GameVersion version) {
    fetchedText = text;
    fetchedGameVersion = version;
    fetchedTextValid = true;
}

void CaosEditorPanel::DetachFromContainer() {
    if (owner) std::exchange(owner, nullptr)->TabClosed(*this);
    containerPath.clear();
    containerScriptKey.clear();
    containerScriptText.clear();
    bootstrapPath.clear();
    scriptoriumFilePath.clear();
}

void CaosEditorPanel::OnAutosaveTimer(wxTimerEvent&) {
    if (!CurrentPreferences().autoRecoveryEnabled || !IsModified()) return;
    const wxString base =
        filePath.empty() ? Autosave::PathForUntitled(documentId) : Autosave::PathForDocument(filePath);
    if (!Autosave::Write(base, GetCodeText(*control), filePath, title)) return;
    if (autosavePath != base) RemoveAutosaveCopy();
    autosavePath = base;
}

void CaosEditorPanel::RemoveAutosaveCopy() {
    if (autosavePath.empty()) return;
    Autosave::Remove(autosavePath);
    autosavePath.clear();
}

wxString CaosEditorPanel::ChooseFileToSave() {
    return ::ChooseFileToSave(
        frame->GetFrameWindow(),
        {"Save CAOS Script", "CAOS Scripts (*.cos)|*.cos|All Files (*.*)|*.*", "", title});
}

bool CaosEditorPanel::SaveToFile(const wxString& path, wxString& error) {
    const std::optional<FileState> known = path == filePath ? fileState : std::nullopt;
    if (!MayReplaceFile(frame->GetFrameWindow(), title, path, known)) return false;
    const LogCollector log;
    if (!WriteCreaturesTextFile(path, ToCrLfLineEndings(GetCodeText(*control)), error)) {
        error += log.messages;
        return false;
    }
    frame->WatchFile(path);
    filePath = path;
    fileState = ReadFileState(path);
    MarkSaved();
    return true;
}

bool CaosEditorPanel::SaveToContainer(wxString& error) {
    if (!owner || !owner->StoreTab(*this, GetCodeText(*control), error)) return false;
    MarkSaved();
    return true;
}

bool CaosEditorPanel::SaveToContainerFile(wxString& error) {
    const wxString stored = ReadContainerScript(containerPath, containerScriptKey);
    if (!stored.empty() && stored != containerScriptText && !ConfirmReplacing(frame->GetFrameWindow(), title))
        return false;
    const LogCollector log;
    if (!WriteContainerScript(containerPath, containerScriptKey, GetCodeText(*control), error)) {
        error += log.messages;
        return false;
    }
    containerScriptText = ReadContainerScript(containerPath, containerScriptKey);
    frame->WatchFile(containerPath);
    MarkSaved();
    return true;
}

bool CaosEditorPanel::SaveDocument() {
    if (!IsModified()) return true;
    wxMessageDialog question(frame->GetFrameWindow(), wxString::Format("Save changes to '%s'?", title),
                             ProductInfo::shortTitle, wxYES_NO | wxCANCEL | wxICON_QUESTION);
    const int answer = question.ShowModal();
    if (answer == wxID_NO) return true;
    return answer == wxID_YES && SaveToOrigin();
}

// Where a document of several origins is saved: the document that owns it, then a container, then a bootstrap
// folder, then a file of its own.
bool CaosEditorPanel::SaveToOrigin() {
    wxString error;
    const auto report = [&](const wxString& message, const wxString& caption = "Error") {
        wxMessageBox(message, caption, wxOK | wxICON_ERROR, frame->GetFrameWindow());
        return false;
    };
    if (owner) return SaveToContainer(error) || report(title + ": " + error, "Save Failed");
    if (!containerPath.empty())
        return SaveToContainerFile(error) ||
               (!error.empty() && report("Failed to save script to container: " + error));
    if (!bootstrapPath.empty())
        return frame->SaveScriptToScriptorium(*this, error) ||
               report("Failed to save script back to bootstrap file.\n\n" + error);

    wxString path = filePath;
    if (path.empty()) path = ChooseFileToSave();
    if (path.empty()) return false;
    if (!SaveToFile(path, error))
        return !error.empty() && report(wxString::Format("Failed to save file.\n\n%s", error));
    title = wxFileName(filePath).GetFullName();
    frame->SetDocumentTitle(this, title);
    return true;
}
