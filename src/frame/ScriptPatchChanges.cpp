#include "frame/ScriptPatchChanges.h"

#include "app/CreaturesText.h"
#include "caos/CAOSFormatter.h"
#include "caos/ScriptLayout.h"
#include "caos/TokenEnds.h"
#include "frame/InjectText.h"
#include "patch/OperationGenerator.h"

namespace {

class ChangeFinder {
public:
    ChangeFinder(const std::optional<OpenedScript>& opened, const ReadGameScript& read)
        : opened(opened), read(read) {}

    ScriptPatchChanges changes;

    // False when the script stops the whole patch.
    bool Add(const CosScriptBlock& script) {
        const std::string name = ClassifierText(script);
        const std::optional<std::string> current = read(script);
        const bool isOpened = opened && opened->classifier == script;
        if (!isOpened && !current) {
            changes.error = "Naro couldn't read the game's script " + name +
                            ", which the patch has to start from. Check that the game is running.";
            return false;
        }
        if (!isOpened)
            fromGame.push_back(name);
        else if (!current)
            Note("Naro couldn't reach the game to check whether script " + name +
                 " has changed since the editor opened it.");

        const std::string& start = isOpened ? opened->text : *current;
        const WorldPatch::GeneratedOperation generated = Generate(script, start);
        if (generated.unchanged) {
            unchanged.push_back(name);
            return true;
        }
        if (!generated.error.empty()) {
            changes.error = "Couldn't make a patch for script " + name + ": " +
                            DecodeCreaturesText(generated.error) + ".";
            return false;
        }
        if (isOpened && current && *current != start) {
            if (generated.producedScript == *current)
                Note("The game already has this change to script " + name + ".");
            else
                changes.warnings.push_back("The game's script " + name +
                                           " has changed since the editor opened it. The patch starts from "
                                           "the script as it was then.");
        }
        if (start.empty()) added.push_back(name);
        changes.operations.push_back(generated.operation);
        return true;
    }

    void Note(const wxString& note) { changes.notes.push_back(note); }

    // One script is named, several are counted.
    void NoteStartingPoints() {
        if (fromGame.size() == 1)
            Note("The patch uses the game's current version of script " + fromGame[0] +
                 " as its starting point.");
        else if (!fromGame.empty())
            Note(wxString::Format("The patch starts from the game's current version of %zu scripts.",
                                  fromGame.size()));
        if (unchanged.size() == 1)
            Note("Script " + unchanged[0] + " is the same as the game's, so the patch leaves it out.");
        else if (!unchanged.empty())
            Note(wxString::Format("%zu scripts are the same as the game's and are left out.",
                                  unchanged.size()));
        if (added.size() == 1)
            Note("The game has no script " + added[0] + ", so the patch adds it.");
        else if (!added.empty())
            Note(
                wxString::Format("The game lacks %zu of the scripts, so the patch adds them.", added.size()));
    }

private:
    static WorldPatch::GeneratedOperation Generate(const CosScriptBlock& script, const std::string& start) {
        std::string edited;
        EncodeCreaturesText(CAOSFormatter::ToSingleLineWithEndm(DecodeCreaturesText(script.text)), edited);
        if (start.empty()) return WorldPatch::GenerateAdd(script, edited);
        KeepEnd(start, edited);
        return WorldPatch::GenerateEdit(script, start, edited);
    }

    // The editor's text does not tell how the game writes the "endm", such as " ENDM" or "endm,".
    static void KeepEnd(const std::string& start, std::string& edited) {
        const std::size_t oldEndm = FindEndm(start), newEndm = FindEndm(edited);
        if (oldEndm == start.npos || newEndm == edited.npos) return;
        const auto codeEnd = [](const std::string& script, std::size_t end) {
            while (end > 0 && IsCaosSeparator(script[end - 1]))
                --end;
            return end;
        };
        const std::size_t oldCode = codeEnd(start, oldEndm), newCode = codeEnd(edited, newEndm);
        const bool bothHaveCode = oldCode > 0 && newCode > 0;
        edited.replace(bothHaveCode ? newCode : newEndm, edited.npos, start,
                       bothHaveCode ? oldCode : oldEndm);
    }

    const std::optional<OpenedScript>& opened;
    const ReadGameScript& read;
    std::vector<std::string> fromGame, unchanged, added; // the scripts' names
};

ScriptPatchChanges Failure(const wxString& error) {
    return {.error = error};
}

} // namespace

ScriptPatchChanges FindScriptPatchChanges(const wxString& text, const std::optional<OpenedScript>& opened,
                                          const ReadGameScript& read) {
    std::string bytes;
    wxString unsupported;
    if (!EncodeCreaturesText(text, bytes, &unsupported))
        return Failure(FormatUnsupportedCharsMessage(unsupported));
    const std::vector<CosScriptBlock> scripts = ScriptsToInject(bytes); // event scripts come first
    if (scripts.empty() || scripts[0].kind != CosScriptKind::Event)
        return Failure("Save as Patch needs an event script. Start it with \"scrp F G S E\" and end it with "
                       "\"endm\".");
    if (const CosScriptBlock* repeated = FindRepeatedEventScript(scripts))
        return Failure("Event script " + ClassifierText(*repeated) +
                       " appears more than once in this editor.");

    ChangeFinder finder(opened, read);
    for (const CosScriptBlock& script : scripts)
        if (script.kind == CosScriptKind::Event && !finder.Add(script)) return finder.changes;
    finder.NoteStartingPoints();
    if (scripts.back().kind != CosScriptKind::Event)
        finder.Note("Save as Patch skips install and remove scripts.");
    return finder.changes;
}
