/*
 * Compares the event scripts of a text with the versions they started from and generates a patch
 * operation for each. The start is the one that the editor remembers or, failing that, what the
 * game has now. A problem with one script sets the error and ends the search, so callers have to
 * check the error before they use the list. The notes are made separately from the finished list,
 * because the caller may still change its entries in between.
 */
#include "frame/ScriptPatchChanges.h"

#include "app/CreaturesText.h"
#include "caos/CAOSFormatter.h"
#include "caos/ScriptLayout.h"
#include "editor/ScriptVersions.h"
#include "frame/InjectText.h"

namespace {

// The formatter works on decoded text, so the bytes are decoded for it and encoded again. The
// result is the text that the patch has to arrive at.
std::string InOneLine(const CosScriptBlock& script) {
    std::string line;
    EncodeCreaturesText(CAOSFormatter::ToSingleLineWithEndm(DecodeCreaturesText(script.text)), line);
    return line;
}

// The document can be back at its start while the game still has what was tried out.
bool IsLikeTheGames(const ScriptPatchChange& change) {
    // If the game couldn't be read, being back at the start is enough.
    return change.generated.unchanged &&
           (!change.current || BareScript(*change.current) == BareScript(change.script.text));
}

bool HasItAlready(const ScriptPatchChange& change) {
    // Example: the start is A and the patch makes B. If the game holds B, perhaps from trying it
    // out, this is true; if it still holds A, it is false. Without a known start the game's script
    // is itself the start, and the question makes no sense.
    return change.hasKnownStart && change.current && *change.current != change.script.start &&
           *change.current == change.generated.producedScript;
}

// Adds the change, or the reason why there can be no patch.
void AddChange(ScriptPatchChange change, const ScriptOfGame& script, const ScriptVersions& versions,
               ScriptPatchChanges& changes) {
    const std::string name = ClassifierText(script.classifier);
    // A remembered start wins over the game's script, which may already contain the edits. An
    // empty text is a start as well: that of a script the game doesn't have. Only with neither of
    // the two is there nothing to compare with.
    if (const auto& start = versions.GetStart(script)) {
        change.hasKnownStart = true;
        change.script.start = *start;
    } else if (change.current) {
        change.script.start = *change.current;
    } else {
        changes.error = "Naro couldn't read the game's script " + name +
                        ", which the patch has to start from. Check that the game is running.";
        return;
    }
    change.generated = WorldPatch::GenerateOperation(change.script);
    if (!change.generated.unchanged) {
        if (!change.generated.error.empty()) {
            changes.error = "Couldn't make a patch for script " + name + ": " +
                            DecodeCreaturesText(change.generated.error) + ".";
            return;
        }
        const bool hasChanged = change.current && *change.current != change.script.start;
        // With start A and result B, a game that holds A, B or a version known to the editor gives
        // no warning. Only an unknown text does, as the patch won't take it into account.
        if (hasChanged && !HasItAlready(change) && !versions.Knows(script, *change.current))
            changes.warnings.push_back("The game's script " + name +
                                       " has changed since the editor opened it. The patch starts from "
                                       "the script as it was then.");
    }
    // Unchanged scripts are listed, too: an open patch may still hold a change that was undone in
    // the editor.
    changes.scripts.push_back(std::move(change));
}

ScriptPatchChanges Failure(const wxString& error) {
    return {.error = error};
}

// One script is named, several are counted.
void AddNote(const std::vector<std::string>& scripts, const char* one, const char* several,
             std::vector<wxString>& notes) {
    // The first format needs one %s for the name, the second one %zu for the count. An empty list
    // adds no note.
    if (scripts.size() == 1) notes.push_back(wxString::Format(one, scripts[0]));
    if (scripts.size() > 1) notes.push_back(wxString::Format(several, scripts.size()));
}

} // namespace

ScriptPatchChanges FindScriptPatchChanges(const wxString& text, GameVersion game,
                                          const ScriptVersions& versions, const ReadGameScript& read) {
    std::string bytes;
    wxString unsupported;
    if (!EncodeCreaturesText(text, bytes, &unsupported))
        return Failure(FormatUnsupportedCharsMessage(unsupported));
    const std::vector<CosScriptBlock> scripts = ScriptsToInject(bytes); // event scripts come first
    // Because of that order, a look at the first script tells whether there is an event script at
    // all.
    if (scripts.empty() || scripts[0].kind != CosScriptKind::Event)
        return Failure("Save as Patch needs an event script. Start it with \"scrp F G S E\" and end it with "
                       "\"endm\".");
    // Both would share one remembered start and give rival operations for the same script.
    if (const CosScriptBlock* repeated = FindRepeatedEventScript(scripts))
        return Failure("Event script " + ClassifierText(*repeated) +
                       " appears more than once in this editor.");

    ScriptPatchChanges changes;
    for (const CosScriptBlock& script : scripts) {
        if (script.kind != CosScriptKind::Event) {
            changes.hasOtherScripts = true;
            // Only install and remove scripts can follow, so the rest needs no look.
            break;
        }
        // The start is left empty here and filled in by AddChange.
        AddChange({.script = {script, "", InOneLine(script)}, .current = read(script)}, {game, script},
                  versions, changes);
        if (!changes.error.empty()) break;
    }
    return changes;
}

std::vector<wxString> ListPatchNotes(const ScriptPatchChanges& changes) {
    // A script can be in more than one list. Those in "there" are never in "unchecked" or
    // "fromGame", since HasItAlready needs both the game's text and a known start.
    std::vector<std::string> unchecked, there, fromGame, unchanged, added;
    for (const ScriptPatchChange& change : changes.scripts) {
        const std::string name = ClassifierText(change.script.classifier);
        const bool isUnchanged = change.generated.unchanged;
        if (!change.hasKnownStart) fromGame.push_back(name);
        if (IsLikeTheGames(change)) unchanged.push_back(name);
        // Both have to be empty: the patch starts from nothing, and the game was read and has no
        // such script. A game that couldn't be read doesn't count as lacking it.
        if (!isUnchanged && change.script.start.empty() && change.current && change.current->empty())
            added.push_back(name);
        if (!change.current) unchecked.push_back(name);
        if (!isUnchanged && HasItAlready(change)) there.push_back(name);
    }
    std::vector<wxString> notes;
    AddNote(unchecked,
            "Naro couldn't reach the game to check whether script %s has changed since the editor opened it.",
            "Naro couldn't reach the game to check whether %zu scripts have changed since the editor opened "
            "them.",
            notes);
    AddNote(there, "The game already has this change to script %s.",
            "The game already has the changes to %zu scripts.", notes);
    AddNote(fromGame, "The patch uses the game's current version of script %s as its starting point.",
            "The patch starts from the game's current version of %zu scripts.", notes);
    AddNote(unchanged, "Script %s is the same as the game's, so the patch leaves it out.",
            "%zu scripts are the same as the game's and are left out.", notes);
    AddNote(added, "The game has no script %s, so the patch adds it.",
            "The game lacks %zu of the scripts, so the patch adds them.", notes);
    if (changes.hasOtherScripts) notes.push_back("Save as Patch skips install and remove scripts.");
    return notes;
}
