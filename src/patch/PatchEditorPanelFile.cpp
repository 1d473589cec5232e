/*
 * Moves the patch between the panel and the disk, and asks the user before work is lost or a
 * doubtful patch is written. Save, ChooseFileAndSave and ConfirmClose first commit the shown page
 * and then call SaveTo, which asks its questions through MaySaveAs and writes patchText. Loading
 * replaces patchText and the form, then clears the modified flag. The recovery copy takes another
 * way: it holds text that was not committed and fields that can't be stored, and Recover puts both
 * back where they can be edited.
 */
#include <wx/filename.h>
#include <wx/log.h>
#include <wx/msgdlg.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>

#include "app/Autosave.h"
#include "app/BulletList.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "app/Utf8Text.h"
#include "caos/ClassifierNames.h"
#include "patch/PatchEditorPanel.h"
#include "patch/PatchFolder.h"
#include "platform/FileDialogs.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/MayClose.h"
#include "window/ReloadFromDisk.h"

using namespace WorldPatch;

namespace {

// Of the patch that was opened or saved last, in any editor: the next new one most likely belongs there, too.
wxString lastPatchFolder;

} // namespace

bool PatchEditorPanel::LoadFile(const wxString& path, wxString& error) {
    const wxLogNull silent;
    // Read before the bytes: if the file changes in between, the older state is kept and does not
    // pass for that of the new content.
    const FileState state = ReadFileState(path);
    std::vector<std::uint8_t> bytes;
    // Up to here nothing in the panel has changed, so a file that can't be read leaves the open
    // patch as it was.
    if (!ReadFileBytes(path, bytes, error)) return false;
    file = {path, state};
    NameAfterFile();
    LoadText({bytes.begin(), bytes.end()});
    // LoadText refills only the form, so a text page in view would go on showing the old content.
    if (ShowsTextPage()) LoadTextPage();
    SetModified(false);
    return true;
}

// Needs file.path to be set. The new title reaches the frame only through SetModified, which the
// callers run afterwards.
void PatchEditorPanel::NameAfterFile() {
    const wxFileName name(file.path);
    title = name.GetFullName();
    lastPatchFolder = name.GetPath();
}

// As UTF-8, so that it also holds what the user has typed but the games can't store.
wxString PatchEditorPanel::WriteRecoveryCopy() {
    const wxString base = recovery.PlaceFor(Autosave::PathFor(RecoveryKind::Patch, file.path, number));
    // Takes the editor's own text on the text page, because patchText lacks what was typed since
    // the last commit.
    const wxString text = ShowsTextPage() ? GetCodeText(*textEditor) : DecodeCreaturesText(patchText);
    std::vector<wxString> fields;
    // Without problems patchText already holds the fields. Recover relies on this order and on the
    // count of three.
    if (!fieldProblems.empty())
        for (const wxTextCtrl* field : {titleText, descriptionText, requiresText})
            fields.push_back(field->GetValue());
    // An empty result tells that the copy could not be written.
    return Autosave::Write(base, text, file.path, title, fields, file.state) ? base : wxString();
}

bool PatchEditorPanel::Recover(const AutosaveInfo& copy, wxString& error) {
    const wxLogNull silent;
    std::vector<std::uint8_t> bytes;
    if (!ReadFileBytes(Autosave::ContentPath(copy.basePath), bytes, error)) return false;
    const wxString text = DecodeUtf8Text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    file = {copy.documentPath, copy.fileState};
    title = copy.title;
    // Text that the encoding can hold goes into the form; other text fits only on the text page.
    if (std::string stored; EncodeCreaturesText(text, stored)) {
        LoadText(stored);
        // SetValue sends text events, unlike ChangeValue in LoadText. OnFormEdited must already be
        // bound, as it then finds the field problems again.
        if (copy.details.size() == 3) {
            titleText->SetValue(copy.details[0]);
            descriptionText->SetValue(copy.details[1]);
            requiresText->SetValue(copy.details[2]);
        }
    } else {
        // The page is shown first, because ShowPage loads it from patchText and would overwrite
        // the recovered text.
        ShowPage(true);
        SetCodeText(*textEditor, text);
    }
    recovery.TakeOver(copy.basePath);
    SetModified(true);
    return true;
}

TextOnDisk PatchEditorPanel::LookAtDisk(ReadOnce&) {
    const wxLogNull silent;
    const FileState state = ReadFileState(file.path);
    std::vector<std::uint8_t> bytes;
    wxString error;
    // The file is read first, since the comparison behind it needs the bytes. A file that can't be
    // read counts as different, and so do a field that can't be stored and text not yet committed.
    const bool isOther = !ReadFileBytes(file.path, bytes, error) ||
                         std::string(bytes.begin(), bytes.end()) != patchText || !fieldProblems.empty() ||
                         (ShowsTextPage() && GetCodeText(*textEditor) != DecodeCreaturesText(patchText));
    if (isOther) return TextOnDisk::Other;
    // The content is equal even if the file was written anew, so its present state is taken over
    // and nothing is left to save.
    file.state = state;
    SetModified(false);
    return TextOnDisk::Same;
}

void PatchEditorPanel::Reload(bool ask) {
    ReloadFromDisk(frame, *this, "patch", ask);
}

bool PatchEditorPanel::ConfirmClose() {
    if (!modified) return true;
    wxMessageDialog question(this, CloseQuestion(*this, "Save changes to " + title + " before closing?"),
                             "Patch Editor", wxYES_NO | wxCANCEL | wxICON_QUESTION);
    question.SetYesNoLabels("&Save", "&Don't Save");
    const int answer = question.ShowModal();
    // Only No lets the panel close without saving. Cancel, or closing the dialog, gives false.
    if (answer != wxID_YES) return answer == wxID_NO;
    // From here on the panel closes only if the save succeeds, so a cancelled file dialog also
    // keeps it open.
    if (file.path.empty()) return ChooseFileAndSave();
    return CommitPage() && SaveTo(file.path);
}

// An untitled patch is left unsaved when no question may be asked.
void PatchEditorPanel::Save(bool mayAskForFile) {
    if (!file.path.empty()) {
        if (CommitPage()) SaveTo(file.path);
    } else if (mayAskForFile) {
        ChooseFileAndSave();
    }
}

bool PatchEditorPanel::ChooseFileAndSave() {
    // Comes before the dialog, because the proposed name is made from the committed title and
    // operations.
    if (!CommitPage()) return false;
    const wxFileName current(file.path);
    // A new patch starts in the folder used last, which is empty until a patch was opened or
    // saved.
    const wxString folder = file.path.empty() ? lastPatchFolder : current.GetPath();
    const wxString name = file.path.empty() ? ProposeFileName(folder) : current.GetFullName();
    const wxString path =
        ChooseFileToSave(this, {"Save Patch As", "World Patches (*.patch)|*.patch", folder, name});
    return !path.empty() && SaveTo(path);
}

// By the patch's title, else by what it changes.
wxString PatchEditorPanel::ProposeFileName(const wxString& folder) const {
    // Each source is tried only if those before it gave no name. A patch without title, operations
    // and cob edits becomes "patch.patch", with a number and "_" in front in a World Patches
    // folder.
    wxString base = PatchFileNameBase(DecodeCreaturesText(patch.header.title));
    if (base.empty() && !patch.operations.empty()) {
        const ScriptTuple& script = patch.operations[0].classifier;
        base = PatchFileNameBase(wxString::FromUTF8(
            frame.GetClassifierNames().SpeciesName(script.family, script.genus, script.species)));
    }
    if (base.empty() && !patch.cobEdits.empty())
        base = PatchFileNameBase(DecodeCreaturesText(patch.cobEdits[0].agentName));
    if (base.empty()) base = "patch";
    if (IsWorldPatchesFolder(folder)) base = NextPatchNumber(ListPatchFolder(folder)) + "_" + base;
    return base + ".patch";
}

// Writes patchText as it is, so the page must be committed before. A refusal or an error leaves
// the patch modified.
bool PatchEditorPanel::SaveTo(const wxString& path) {
    if (!MaySaveAs(path)) return false;
    wxString error;
    if (!file.Write(
            frame, path, [&] { return AtomicWriteFile(path, patchText, error); }, error)) {
        wxMessageBox("Couldn't save the patch: " + error, "Patch Editor", wxOK | wxICON_ERROR, this);
        return false;
    }
    // The name comes first, because SetModified passes the title on to the frame.
    NameAfterFile();
    SetModified(false);
    return true;
}

// Asks up to three things in turn, and the first refusal ends the save. The order among patches is
// checked only in a World Patches folder.
bool PatchEditorPanel::MaySaveAs(const wxString& path) {
    if (!patch.problems.empty()) {
        std::vector<wxString> problems;
        for (const std::string& problem : patch.problems)
            problems.push_back(DecodeCreaturesText(problem));
        if (!AskToSaveAnyway("The launcher will skip this patch because it contains errors.", problems, ""))
            return false;
    }
    const wxFileName target(path);
    if (IsWorldPatchesFolder(target.GetPath())) {
        // Until a check of the game has succeeded, CheckOrder gets an empty set of scripts.
        const bool isChecked = check->gameState == PatchCheck::GameState::Checked;
        std::vector<wxString> messages;
        for (const std::string& message : PatchStatus::CheckOrder(
                 target.GetFullName().utf8_string(), patch, ListPatchFolder(target.GetPath()),
                 isChecked ? check->scripts : PatchStatus::GameScripts()))
            messages.push_back(wxString::FromUTF8(message));
        if (!messages.empty() && !AskToSaveAnyway("In this World Patches folder:", messages, "- "))
            return false;
    }
    return file.MayWrite(this, title, path);
}

bool PatchEditorPanel::AskToSaveAnyway(const wxString& heading, const std::vector<wxString>& reasons,
                                       const char* mark) {
    wxString text = heading + "\n";
    for (const wxString& reason : FirstItems(reasons, 10))
        text += "\n" + (mark + reason);
    // No is the default button, so pressing Enter by habit does not save.
    wxMessageDialog question(this, text + "\n\nSave it anyway?", "Patch Editor",
                             wxYES_NO | wxNO_DEFAULT | wxICON_WARNING);
    question.SetYesNoLabels("&Save Anyway", "&Cancel");
    return question.ShowModal() == wxID_YES;
}
