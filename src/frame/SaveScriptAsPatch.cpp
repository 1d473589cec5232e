#include "frame/SaveScriptAsPatch.h"

#include <wx/choicdlg.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "caos/ScriptLayout.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "frame/ScriptPatchChanges.h"
#include "patch/PatchEditorPanel.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/TurnToGame.h"

namespace {

constexpr char caption[] = "Save as Patch";

ScriptPatchChanges FindChanges(IAppFrame& frame, CaosEditorPanel& editor) {
    const wxBusyCursor busy;
    TurnToGameOf(frame, editor);
    const bool isConnected = frame.EnsureChosenGame();
    std::optional<OpenedScript> opened;
    if (const auto& fetched = editor.GetEngineText(); fetched && fetched->game == frame.GetGameVersion())
        opened = {editor.GetScript(), StoredScript(fetched->bytes)};
    const auto read = [&](const ScriptTuple& script) -> std::optional<std::string> {
        if (!isConnected) return {};
        const auto reply =
            frame.GetGameConnection().ReadScript(script.family, script.genus, script.species, script.event);
        if (!reply) return {};
        return StoredScript(*reply);
    };
    return FindScriptPatchChanges(GetCodeText(*editor.control), opened, read);
}

void Tell(IAppFrame& frame, const wxString& message, long icon) {
    wxMessageBox(message, caption, wxOK | icon, frame.GetFrameWindow());
}

bool ConfirmWarnings(IAppFrame& frame, const std::vector<wxString>& warnings) {
    if (warnings.empty()) return true;
    wxString text = "Before making the patch:\n";
    for (const wxString& warning : warnings)
        text += "\n- " + warning;
    wxMessageDialog question(frame.GetFrameWindow(), text, caption, wxOK | wxCANCEL | wxICON_WARNING);
    question.SetOKCancelLabels("&Continue", "&Cancel");
    return question.ShowModal() == wxID_OK;
}

// An open patch, or null for a new one. False when the user cancels.
bool ChoosePatch(IAppFrame& frame, PatchEditorPanel*& patch) {
    if (frame.GetPatchEditorCount() == 0) return true;
    wxArrayString choices;
    choices.push_back("New patch");
    for (int i = 0; i < frame.GetPatchEditorCount(); ++i) {
        const wxString title = frame.GetPatchEditor(i)->GetDocumentTitle();
        wxString choice = title;
        for (int number = 2; choices.Index(choice) != wxNOT_FOUND; ++number)
            choice = title + wxString::Format(" (%d)", number); // in the order of their tabs
        choices.push_back(choice);
    }
    wxSingleChoiceDialog dialog(frame.GetFrameWindow(), "Choose a patch for these changes.", caption,
                                choices);
    if (dialog.ShowModal() != wxID_OK) return false;
    patch = frame.GetPatchEditor(dialog.GetSelection() - 1);
    return true;
}

// wxID_YES: to replace what the patch has for the script; wxID_NO: to add another operation.
int AskToReplace(IAppFrame& frame, std::size_t count, const wxString& script) {
    const wxString text =
        count == 1
            ? "This patch already has an operation for script " + script +
                  ". Replace the existing operation, or add an alternative for worlds where it doesn't apply?"
            : wxString::Format("This patch already has %zu operations for script %s. Replace them with this "
                               "change, or add this change as another alternative?",
                               count, script);
    wxMessageDialog question(frame.GetFrameWindow(), text, caption, wxYES_NO | wxCANCEL | wxICON_QUESTION);
    question.SetYesNoCancelLabels("&Replace", "&Add as Alternative", "&Cancel");
    return question.ShowModal();
}

// Asks about each change before the first is made. Empty when the user cancels.
std::vector<WorldPatch::PatchChange>
ChooseReplacements(IAppFrame& frame, const PatchEditorPanel* patch,
                   const std::vector<WorldPatch::PatchOperation>& operations) {
    std::vector<WorldPatch::PatchChange> chosen;
    for (const WorldPatch::PatchOperation& operation : operations) {
        const std::size_t count = patch ? patch->CountOperations(operation.classifier) : 0;
        const int answer =
            count == 0 ? wxID_NO : AskToReplace(frame, count, ClassifierText(operation.classifier));
        if (answer != wxID_YES && answer != wxID_NO) return {};
        chosen.push_back({operation, answer == wxID_YES});
    }
    return chosen;
}

} // namespace

void SaveScriptAsPatch(IAppFrame& frame, CaosEditorPanel& editor) {
    const ScriptPatchChanges found = FindChanges(frame, editor);
    if (!found.error.empty()) return Tell(frame, found.error, wxICON_ERROR);
    if (found.operations.empty())
        return Tell(frame, "No event script changes to save as a patch.", wxICON_INFORMATION);

    PatchEditorPanel* patch = nullptr;
    if (!ConfirmWarnings(frame, found.warnings) || !ChoosePatch(frame, patch)) return;
    const std::vector<WorldPatch::PatchChange> changes = ChooseReplacements(frame, patch, found.operations);
    if (changes.empty()) return;
    if (!patch) patch = frame.NewPatchEditor("");
    if (wxString error; !patch->MergeOperations(changes, error)) Tell(frame, error, wxICON_ERROR);
    frame.ActivatePatchChild(patch);

    wxString notes;
    for (const wxString& note : found.notes)
        notes += (notes.empty() ? "" : "\n") + note;
    if (!notes.empty()) patch->ShowNotes(notes);
}
