/*
 * Puts the results of a PatchCheck into words: a row for each operation and COB change, and for a
 * chosen row a preview, its details and the two versions of its script. Rows are numbered with the
 * operations first and the COB changes behind them, and the methods that take a row rely on that
 * order. FindSubject is the common way from a row to a status; where it finds none, WhyNoPreview
 * explains why. Subjects point into the check's results, so they are only good while those stay
 * unchanged.
 */
#include "patch/PatchCheckTexts.h"

#include <algorithm>

#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "caos/ClassifierNames.h"
#include "caos/ScriptLayout.h"

using namespace WorldPatch;
using namespace PatchStatus;

namespace {

using GameState = PatchCheck::GameState;
using CobState = PatchCheck::CobState;

wxString StatusText(const OperationStatus& status, bool isCob) {
    const wxString reason = DecodeCreaturesText(status.reason);
    switch (status.kind) {
    case StatusKind::WouldApply:
        return "Would apply";
    case StatusKind::Applied:
        return isCob ? "Applied to this COB" : "Applied to this world";
    case StatusKind::CannotApply:
        // Only a refusal mentions another matching operation, since it explains why this one may
        // fail without harm to the patch.
        return "Cannot apply: " + reason +
               (status.otherOperationMatches ? ". Another operation matches this script." : "");
    case StatusKind::Waiting:
        return "Waiting " + reason;
    case StatusKind::Skipped:
        return "Skipped because an earlier operation matches this script.";
    }
    return {};
}

wxString ObjectText(const ClassifierNames& names, const ScriptTuple& script) {
    const wxString species =
        wxString::FromUTF8(names.SpeciesName(script.family, script.genus, script.species));
    const wxString event = wxString::FromUTF8(names.EventName(script.event));
    // When one name is missing, the other stands alone without brackets; when both are, the text
    // is empty.
    if (species.empty() || event.empty()) return species + event;
    return species + " [" + event + "]";
}

wxString JoinLines(const wxString& first, const wxString& second) {
    return second.empty() ? first : first + "\n" + second;
}

// Empty when there is no such script.
std::string ScriptOf(const OperationStatus& status, bool before) {
    // Without a preview there is just the current script, which then serves as the one before.
    if (before) return status.hasPreview ? status.before : status.current;
    if (status.kind == StatusKind::WouldApply) return status.after;
    // For a status that neither applies nor has applied there is no patched version, so the text
    // is empty.
    return status.kind == StatusKind::Applied ? status.current : "";
}

} // namespace

// The order here is the row numbering that FindCobEdit and FindSubject undo; change them together.
std::vector<PatchRow> PatchCheckTexts::ListRows() const {
    std::vector<PatchRow> rows;
    for (std::size_t i = 0; i < patch.operations.size(); ++i)
        rows.push_back(DescribeOperation(i));
    for (std::size_t i = 0; i < patch.cobEdits.size(); ++i)
        rows.push_back(DescribeCobEdit(i));
    return rows;
}

PatchRow PatchCheckTexts::DescribeOperation(std::size_t index) const {
    // The operation's kind is the index, so these must stay in the order of OperationKind's
    // enumerators.
    constexpr const char* kinds[] = {"Edit", "Add", "Remove", ""};
    const PatchOperation& operation = patch.operations[index];
    PatchRow row{ClassifierText(operation.classifier), ObjectText(names, operation.classifier),
                 kinds[static_cast<int>(operation.kind)]};
    switch (check.gameState) {
    case GameState::OtherGame:
        row.status = "Not checked";
        break;
    case GameState::Reading:
        row.status = "Checking...";
        break;
    case GameState::Failed:
        row.status = "Couldn't read the game's script";
        break;
    case GameState::Checked:
        // The statuses have one entry for each operation only once the check is Checked; `at`
        // throws if that doesn't hold.
        row.status = StatusText(check.statuses.at(index), false);
        break;
    }
    return row;
}

PatchRow PatchCheckTexts::DescribeCobEdit(std::size_t index) const {
    // A COB change has no classifier, so the first column has a fixed text and the agent's name
    // takes the place of the object.
    PatchRow row{"Remove script", DecodeCreaturesText(patch.cobEdits[index].agentName), "Edit"};
    switch (check.cobState) {
    case CobState::NoCobLines:
        row.status = "Not checked";
        break;
    case CobState::OtherGame:
        row.status = "Not checked: only the Creatures 2 launcher applies cob lines";
        break;
    case CobState::NoFolder:
        row.status = "Couldn't read the game's Objects folder";
        break;
    case CobState::Checked:
        row.status = DescribeCobMatches(index);
        break;
    }
    return row;
}

wxString PatchCheckTexts::CobFileName(const CobMatch& match) const {
    // A match stores only the index of its record, so it has to be used with the list from the
    // same check.
    return wxString::FromUTF8(check.cobRemoveScripts[match.recordIndex].fileName);
}

// One change can match several COBs. Two of them give a text like "a.cob: Would apply; b.cob:
// Applied to this COB".
wxString PatchCheckTexts::DescribeCobMatches(std::size_t index) const {
    wxString text;
    for (const CobMatch& match : check.cobMatches.at(index))
        text += (text.empty() ? "" : "; ") + CobFileName(match) + ": " + StatusText(match.status, true);
    return text.empty() ? wxString("No COB in the Objects folder has this agent") : text;
}

wxString PatchCheckTexts::Summarise() const {
    switch (check.gameState) {
    case GameState::OtherGame:
        return "Patches are for Creatures 1 and 2. Choose one of them to check this file against the game.";
    case GameState::Reading:
        return "Reading the game's scripts...";
    case GameState::Failed:
        return "Couldn't read the game's scripts. Check that the game is running.";
    case GameState::Checked:
        return wxString("Checked against ") + GameDisplayName(check.game) + ".";
    }
    return {};
}

const CobRemoveEdit* PatchCheckTexts::FindCobEdit(int row) const {
    // With 3 operations and 2 COB changes, rows 3 and 4 give changes 0 and 1. Row 5 is past the
    // end and row -1 gives -4, so both have none. The subtraction is done in int, because an
    // unsigned one would wrap round.
    const int index = row - static_cast<int>(patch.operations.size());
    return index >= 0 && index < static_cast<int>(patch.cobEdits.size()) ? &patch.cobEdits[index] : nullptr;
}

std::optional<PatchCheckTexts::Subject> PatchCheckTexts::FindSubject(int row) const {
    if (const CobRemoveEdit* edit = FindCobEdit(row)) {
        if (check.cobState != CobState::Checked) return {};
        // The pointer goes into `cobEdits`, so its distance from the beginning is the index of the
        // change.
        const std::vector<CobMatch>& matches = check.cobMatches.at(edit - patch.cobEdits.data());
        if (matches.empty()) return {};
        // A preview has room for one COB. One that the change would still alter shows the most, so
        // it goes first; otherwise the first match is taken.
        auto match = std::ranges::find(matches, StatusKind::WouldApply,
                                       [](const CobMatch& candidate) { return candidate.status.kind; });
        if (match == matches.end()) match = matches.begin();
        // The empty classifier marks a remove script, and LayOut chooses its kind of layout by
        // that.
        return Subject{&match->status, CobFileName(*match), " (no remove script)", {}};
    }
    if (row < 0 || row >= static_cast<int>(patch.operations.size()) || check.gameState != GameState::Checked)
        return {};
    return Subject{&check.statuses.at(row), "The game's script", " (no script)",
                   patch.operations[row].classifier};
}

PatchPreview PatchCheckTexts::PreviewRow(int row) const {
    PatchPreview preview;
    const auto subject = FindSubject(row);
    if (subject)
        preview.versions = CompareVersions(*subject);
    else
        preview.message = WhyNoPreview(row);
    // A negative row means that nothing is chosen: there may be a message, but no details.
    if (row >= 0) preview.details = DescribeStatus(row, subject);
    return preview;
}

// The list shows only the beginning of a long status.
wxString PatchCheckTexts::DescribeStatus(int row, const std::optional<Subject>& subject) const {
    if (const CobRemoveEdit* edit = FindCobEdit(row)) {
        const std::size_t index = edit - patch.cobEdits.data();
        const wxString details = DescribeCobCheck(index);
        // Without the folder, the details already begin with what the status says, so the status
        // is left out.
        return check.cobState == CobState::NoFolder ? details
                                                    : JoinLines(DescribeCobEdit(index).status, details);
    }
    // COB rows were dealt with above, so a row this high is past the end of the list.
    if (row >= static_cast<int>(patch.operations.size())) return {};
    return JoinLines(DescribeOperation(row).status,
                     subject ? DecodeCreaturesText(subject->status->note) : wxString());
}

// The order of the tests matters: COB rows depend on the COB state alone, and a file without any
// changes is reported even when no row is chosen. Only then does a negative row give an empty
// text.
wxString PatchCheckTexts::WhyNoPreview(int row) const {
    if (const CobRemoveEdit* edit = FindCobEdit(row)) {
        if (check.cobState == CobState::NoFolder)
            return "Couldn't read the game's Objects folder, so there's nothing to compare.";
        if (check.cobState == CobState::Checked)
            return "No COB in the Objects folder has an agent called \"" +
                   DecodeCreaturesText(edit->agentName) + "\".";
        return "Connect to Creatures 2 to preview changes to COB remove scripts.";
    }
    if (patch.operations.empty() && patch.cobEdits.empty())
        return "This file has no edit, add, remove or cob lines.";
    if (row < 0) return {};
    if (check.gameState == GameState::Reading) return "Reading the game's scripts...";
    if (check.gameState == GameState::Failed)
        return "Couldn't read the game's scripts, so there's nothing to compare.";
    return "Connect to Creatures 1 or 2 to see what each operation changes.";
}

wxString PatchCheckTexts::DescribeCobCheck(std::size_t index) const {
    // The reason for the failure is shown here only; the row's status has just the short text.
    if (check.cobState == CobState::NoFolder)
        return "Couldn't read the game's Objects folder: " + check.objectsFolderError;
    if (check.cobState != CobState::Checked) return {};
    wxString details = "Objects folder: " + check.objectsFolder;
    for (const CobMatch& match : check.cobMatches.at(index))
        if (!match.status.note.empty())
            details += "\n" + CobFileName(match) + ": " + DecodeCreaturesText(match.status.note);
    // Unreadable files are named for every change, whether or not it has matches, since the agent
    // may be in one of them.
    wxString unreadable;
    for (const wxString& name : check.unreadableCobFiles)
        unreadable += (unreadable.empty() ? "" : ", ") + name;
    if (!unreadable.empty()) details += "\nCouldn't read " + unreadable + ".";
    return details;
}

wxString PatchCheckTexts::LayOut(const std::string& script, const Subject& subject) const {
    if (script.empty()) return {};
    const wxString text = DecodeCreaturesText(script);
    // The preferences are read at each call, so a changed setting shows the next time a script is
    // laid out.
    const ScriptLayout layout(CurrentPreferences());
    return subject.classifier ? LayOutEventScript(text, *subject.classifier, syntax, layout)
                              : LayOutScript(text, syntax, layout);
}

std::pair<TitledScript, TitledScript> PatchCheckTexts::CompareVersions(const Subject& subject) const {
    const OperationStatus& status = *subject.status;
    const auto version = [&](const wxString& title, const std::string& script) {
        // The mark goes by the script itself, not by the status: adding a script gives "The game's
        // script (no script)" on the left with no text below it.
        return TitledScript{title + (script.empty() ? subject.missingMark : ""), LayOut(script, subject)};
    };
    if (!status.hasPreview) {
        const TitledScript current = version(subject.name, status.current);
        // With nothing to compare, both sides get the same text, laid out once.
        return {current, {"Unchanged", current.text}};
    }
    // The subject's name goes to the version that is there now: the right side once the patch is
    // applied, the left side before that.
    if (status.kind == StatusKind::Applied)
        return {version("Before this patch", status.before), version(subject.name, status.after)};
    return {version(subject.name, status.before), version("After this patch", status.after)};
}

std::optional<TitledScript> PatchCheckTexts::FindScript(int row, bool before) const {
    const auto subject = FindSubject(row);
    const std::string script = subject ? ScriptOf(*subject->status, before) : "";
    // Covers a row without a subject as well as a version that doesn't exist, so a returned script
    // always has a source text.
    if (script.empty()) return {};
    const CobRemoveEdit* edit = FindCobEdit(row);
    // A row that isn't a COB change got its classifier from FindSubject, so it can be read here
    // without a test.
    const wxString name = edit ? DecodeCreaturesText(edit->agentName) + " remove script"
                               : wxString(ClassifierText(*subject->classifier));
    return TitledScript{name + (before ? " (before)" : " (patched)"), LayOut(script, *subject)};
}

// Makes the same choice as FindScript but skips the layout. Keep the two in step, so that a script
// reported here can also be fetched.
bool PatchCheckTexts::HasScript(int row, bool before) const {
    const auto subject = FindSubject(row);
    return subject && !ScriptOf(*subject->status, before).empty();
}
