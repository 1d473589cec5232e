/*
 * Turns the event scripts of one editor into operations of a world patch and merges them into an
 * open patch or a new one. The changes are found first, from the editor's text and the game's
 * scripts. Then come the questions: about warnings, about the patch to use and about operations it
 * already has for a script. The patch is touched only after the last answer, so cancelling leaves
 * it as it was. All steps share the list of found changes, whose entries get a new start and
 * operation when they are combined with one of the patch.
 */
#include "frame/SaveScriptAsPatch.h"

#include <algorithm>

#include <wx/choicdlg.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/utils.h>
#include <wx/weakref.h>

#include "app/BulletList.h"
#include "caos/ScriptLayout.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "frame/MenuLabels.h"
#include "frame/ScriptPatchChanges.h"
#include "patch/OperationMatcher.h"
#include "patch/PatchEditorPanel.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/TurnToGame.h"

namespace {

constexpr char caption[] = "Save as Patch";

ScriptPatchChanges FindChanges(IAppFrame& frame, CaosEditorPanel& editor) {
    const wxBusyCursor busy;
    // Has to come before the version is taken and scripts are read, or the text would be compared
    // with the scripts of another game.
    TurnToGameOf(frame, editor);
    GameConnection& connection = frame.GetGameConnection();
    bool answers = frame.EnsureChosenGame(); // a busy game is waited for once, not for each script
    // Gives none for a script that can't be read. The first silence clears the flag for all later
    // calls: if the second of three scripts gets no answer, the third comes back as none without
    // being asked for.
    const auto read = [&](const ScriptTuple& script) -> std::optional<std::string> {
        if (!answers) return {};
        const auto reply = connection.ReadScript(script.family, script.genus, script.species, script.event);
        answers = connection.HasAnswered();
        if (!reply) return {};
        return StoredScript(*reply);
    };
    return FindScriptPatchChanges(GetCodeText(*editor.control), frame.GetGameVersion(), editor.versions,
                                  read);
}

void Tell(IAppFrame& frame, const wxString& message, long icon) {
    wxMessageBox(message, caption, wxOK | icon, frame.GetFrameWindow());
}

bool ConfirmWarnings(IAppFrame& frame, const std::vector<wxString>& warnings) {
    if (warnings.empty()) return true;
    wxString text = "Before making the patch:\n";
    for (const wxString& warning : FirstItems(warnings, 10))
        text += "\n- " + warning;
    wxMessageDialog question(frame.GetFrameWindow(), text, caption, wxOK | wxCANCEL | wxICON_WARNING);
    question.SetOKCancelLabels("&Continue", "&Cancel");
    // Closing the dialog counts as Cancel and ends the save before a patch is chosen.
    return question.ShowModal() == wxID_OK;
}

// An open patch, or null for a new one. False when the user cancels.
bool ChoosePatch(IAppFrame& frame, PatchEditorPanel*& patch) {
    // Leaves the caller's null in place, which stands for a new patch.
    if (frame.GetPatchEditorCount() == 0) return true;
    std::vector<wxString> paths;
    for (int i = 0; i < frame.GetPatchEditorCount(); ++i)
        paths.push_back(frame.GetPatchEditor(i)->GetDocumentPath());
    wxArrayString choices;
    choices.push_back("New patch");
    for (int i = 0; i < frame.GetPatchEditorCount(); ++i) {
        const wxString title =
            frame.GetPatchEditor(i)->GetDocumentTitle() + FolderToTellApart(paths[i], paths);
        wxString choice = title;
        // Two patches titled "Pets" are listed as "Pets" and "Pets (2)". The first entry takes
        // part, too, so a patch titled "New patch" becomes "New patch (2)".
        for (int number = 2; choices.Index(choice) != wxNOT_FOUND; ++number)
            choice = title + wxString::Format(" (%d)", number); // in the order of their tabs
        choices.push_back(choice);
    }
    wxSingleChoiceDialog dialog(frame.GetFrameWindow(), "Choose a patch for these changes.", caption,
                                choices);
    if (dialog.ShowModal() != wxID_OK) return false;
    // Entry 0 is "New patch", so entry 3 is patch editor 2. For entry 0 this asks for editor -1
    // and relies on getting null.
    patch = frame.GetPatchEditor(dialog.GetSelection() - 1);
    return true;
}

constexpr char onlyForOtherWorlds[] =
    "The patch has this change already, but it doesn't fit the script version you started from. \"Add as "
    "Alternative\" makes it there, too.";

// wxID_YES: to replace what the patch has for the script; wxID_NO: to add another operation. The warning
// tells what a replacement would lose or lack, if anything.
int AskToReplace(IAppFrame& frame, std::size_t count, const wxString& script, const wxString& warning) {
    wxString text =
        count == 1
            ? "This patch already has an operation for script " + script +
                  ". Replace the existing operation, or add an alternative for worlds where it doesn't apply?"
            : wxString::Format("This patch already has %zu operations for script %s. Replace them with this "
                               "change, or add this change as another alternative?",
                               count, script);
    if (!warning.empty()) text += "\n\n" + warning;
    // With a warning, Enter cancels, so that nothing is dropped from the patch by a hasty key
    // press.
    const long defaultButton = warning.empty() ? wxYES_DEFAULT : wxCANCEL_DEFAULT;
    wxMessageDialog question(frame.GetFrameWindow(), text, caption,
                             wxYES_NO | wxCANCEL | wxICON_QUESTION | defaultButton);
    question.SetYesNoCancelLabels("&Replace", "&Add as Alternative", "&Cancel");
    return question.ShowModal();
}

// Points into the found scripts of the PatchSaver, so that list must not grow or shrink while one
// of these exists. Behind adds an operation and keeps those that the patch has for the script;
// InsteadOfOld replaces them.
struct PlacedChange {
    enum Place { Nowhere, Behind, InsteadOfOld };

    ScriptPatchChange* change = nullptr;
    Place place = Nowhere; // the patch stays as it is
};

// Puts the changes of one document into the patch that the user chooses.
class PatchSaver {
public:
    // Members are initialized in the order of their declaration: finding the changes turns the
    // window to the document's game, and only then is the version read. With game declared before
    // found, it could be the version of another game.
    PatchSaver(IAppFrame& frame, CaosEditorPanel& editor)
        : frame(frame), editor(&editor), found(FindChanges(frame, editor)), game(frame.GetGameVersion()) {}

    void Run() {
        if (!found.error.empty()) return Tell(frame, found.error, wxICON_ERROR);
        if (!HasAnyChange()) return TellOfNoChange();
        PatchEditorPanel* patch = nullptr;
        if (!ConfirmWarnings(frame, found.warnings) || !ChoosePatch(frame, patch)) return;
        std::vector<PlacedChange> placed;
        if (!PlaceChanges(patch, placed)) return;
        // HasAnyChange looked at all open patches. A change that is undone here but stands in
        // another patch than the chosen one leaves nothing to do.
        if (placed.empty()) return TellOfNoChange();
        // Made only now, so that cancelling a question leaves no empty patch open.
        if (!patch) patch = frame.NewPatchEditor("");
        Merge(*patch, placed);
        frame.ActivatePatchChild(patch);
        if (!std::ranges::all_of(placed, StaysOut)) ShowNotes(*patch);
    }

private:
    static bool StaysOut(const PlacedChange& placed) { return placed.place == PlacedChange::Nowhere; }

    ScriptOfGame ScriptOf(const ScriptPatchChange& change) const { return {game, change.script.classifier}; }

    // Whether the patch still does what the user has undone in this document since.
    bool IsUndone(const ScriptPatchChange& change, const PatchEditorPanel& patch) const {
        const auto old = patch.FindOperations(change.script.classifier);
        // Example: the patch turns A into B, and the user has put the document back to A. The
        // change is then "unchanged", the operation still applies to A, and B is a version that
        // the editor knows, so it was undone here. An unknown B came from elsewhere and is left
        // alone. With several operations the answer is false.
        if (!editor || !change.generated.unchanged || old.size() != 1) return false;
        const WorldPatch::MatchResult result = WorldPatch::MatchOperation(old[0], change.script.start);
        return result.state == WorldPatch::MatchState::Applicable &&
               editor->versions.Knows(ScriptOf(change), result.resultText);
    }

    // Whether the document lacks a change of the patch that the user has not undone himself.
    bool LacksChange(const ScriptPatchChange& change, const WorldPatch::PatchOperation& old) const {
        const auto version = WorldPatch::FindLeftOutVersion(old, change.script);
        // Once the editor is closed its versions can't be asked, and the change counts as lacking.
        // That only leads to a warning.
        return version && !(editor && editor->versions.HasLedToText(ScriptOf(change), *version));
    }

    // What "Replace" would lose. Empty: nothing.
    wxString FindLoss(const ScriptPatchChange& change, const std::vector<WorldPatch::PatchOperation>& old,
                      bool doesWorkOfBoth) const {
        if (!doesWorkOfBoth) // the old one is for another version, or there are several
            return "Only worlds with the script version you started from will get this change. \"Replace\" "
                   "drops what the patch does in all others.";
        if (LacksChange(change, old[0]))
            return "The script you started from lacks one of this patch's changes. \"Replace\" drops that "
                   "change. To keep it, cancel and make it here, too.";
        return "";
    }

    bool HasAnyChange() const {
        // No patch is chosen yet, so an unchanged script counts as soon as one of the open patches
        // holds what was undone here.
        return std::ranges::any_of(found.scripts, [&](const ScriptPatchChange& change) {
            if (!change.generated.unchanged) return true;
            for (int i = 0; i < frame.GetPatchEditorCount(); ++i)
                if (IsUndone(change, *frame.GetPatchEditor(i))) return true;
            return false;
        });
    }

    void TellOfNoChange() const {
        Tell(frame, "No event script changes to save as a patch.", wxICON_INFORMATION);
    }

    // Asks about each change before the first is made. False when the user cancels.
    bool PlaceChanges(const PatchEditorPanel* patch, std::vector<PlacedChange>& placed) {
        // By reference, since ChoosePlace may rewrite the entry and the placed change keeps its
        // address.
        for (ScriptPatchChange& change : found.scripts) {
            if (change.generated.unchanged && !(patch && IsUndone(change, *patch))) continue;
            const auto place = patch ? ChoosePlace(*patch, change) : PlacedChange::Behind;
            if (!place) return false;
            placed.push_back({&change, *place});
        }
        return true;
    }

    // None when the user cancels. What takes the place of a single operation does the work of both.
    std::optional<PlacedChange::Place> ChoosePlace(const PatchEditorPanel& patch, ScriptPatchChange& change) {
        const ScriptTuple& script = change.script.classifier;
        const std::vector<WorldPatch::PatchOperation> old = patch.FindOperations(script);
        if (old.empty()) return PlacedChange::Behind;
        std::optional<WorldPatch::ReworkedOperation> reworked;
        // Only a single operation can be reworked. With several, "Replace" puts the change as
        // first generated in place of them all.
        if (old.size() == 1) reworked = WorldPatch::ReworkOperation(old[0], change.script);
        // If the rework gives the very operation that the patch has, there is nothing to merge. If
        // that operation also fits the start, the user isn't even asked.
        const bool isThere = reworked && reworked->generated.operation == old[0];
        const bool fits = isThere && WorldPatch::MatchOperation(old[0], change.script.start).state !=
                                         WorldPatch::MatchState::NotApplicable;
        if (!fits) {
            const wxString warning =
                isThere ? onlyForOtherWorlds : FindLoss(change, old, reworked.has_value());
            const int answer = AskToReplace(frame, old.size(), ClassifierText(script), warning);
            // The old operation stays and the rework is dropped, so the change goes in with its
            // own start. An unchanged script has no operation to add.
            if (answer == wxID_NO)
                return change.generated.unchanged ? PlacedChange::Nowhere : PlacedChange::Behind;
            if (answer != wxID_YES) return {};
        }
        if (reworked) {
            // A start that comes from the patch is no longer the game's current version, and
            // ListPatchNotes must not call it that.
            change.hasKnownStart |= reworked->start != change.script.start;
            change.script.start = reworked->start;
            change.generated = reworked->generated;
        }
        return isThere ? PlacedChange::Nowhere : PlacedChange::InsteadOfOld;
    }

    // Up to the first that fails.
    void Merge(PatchEditorPanel& patch, std::vector<PlacedChange> placed) {
        // Stable, because MergeOperations reports only how many went in: the first ones, in the
        // order given here. The list is this method's own copy, so Run still has all of it.
        const auto added = std::ranges::stable_partition(placed, StaysOut);
        std::vector<WorldPatch::PatchChange> changes;
        for (const auto& [change, place] : added)
            changes.push_back({change->generated.operation, place == PlacedChange::InsteadOfOld});
        wxString error;
        const std::size_t merged = changes.empty() ? 0 : patch.MergeOperations(changes, error);
        if (!error.empty()) Tell(frame, error, wxICON_ERROR);
        // Keeps those that stay out and the ones merged. With five placed, three of them to merge
        // and one merged, 5 - 3 + 1 = 3 are remembered.
        placed.resize(placed.size() - changes.size() + merged);
        for (const PlacedChange& each : placed)
            Remember(each);
    }

    // The next patch from this document goes on from what this one holds.
    void Remember(const PlacedChange& placed) {
        if (!editor) return;
        const ScriptPatchChange& change = *placed.change;
        const ScriptOfGame script = ScriptOf(change);
        editor->versions.Remember(script, change.script.text);
        if (change.current) editor->versions.Remember(script, *change.current);
        // An operation added behind others leaves the start alone. One that was reworked or
        // already there moves it to the start of that operation.
        if (placed.place != PlacedChange::Behind) editor->versions.SetStart(script, change.script.start);
    }

    void ShowNotes(PatchEditorPanel& patch) const {
        wxString notes;
        // Has to follow ChoosePlace, as the notes depend on the starts and operations that it may
        // have replaced.
        for (const wxString& note : ListPatchNotes(found))
            notes += (notes.empty() ? "" : "\n") + note;
        if (!notes.empty()) patch.ShowNotes(notes);
    }

    IAppFrame& frame;
    const wxWeakRef<CaosEditorPanel> editor; // it may be closed while a question is open
    ScriptPatchChanges found;
    const GameVersion game; // that of the document, to which the window has turned
};

} // namespace

void SaveScriptAsPatch(IAppFrame& frame, CaosEditorPanel& editor) {
    // The temporary lives until Run returns, and with it the found changes that the placed ones
    // point to.
    PatchSaver(frame, editor).Run();
}
