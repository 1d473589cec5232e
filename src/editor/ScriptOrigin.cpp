/*
 * Saves, reloads and compares the text of an editor tab with the place it came from, choosing the
 * way by `kind`: a file of its own, one script in an agent or COB file, or an open document that
 * stores the text itself. For a container, `scriptKey`, `storedText` and `others` together serve
 * to find the script again after the file has changed, and Remember renews them together.
 * ToDetails and FromDetails carry an origin through a list of strings, as GameDetail and
 * TakeGameDetail do for its game.
 */
#include "editor/ScriptOrigin.h"

#include <algorithm>
#include <sstream>

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/stc/stc.h>

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/LogCollector.h"
#include "app/Preferences.h"
#include "app/ReadOnce.h"
#include "app/Utf8Text.h"
#include "caos/ScriptLayout.h"
#include "editor/CaosEditorPanel.h"
#include "editor/IScriptOwner.h"
#include "editor/Indentation.h"
#include "formats/AgentDocument.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/OwnFile.h"
#include "window/ReplaceQuestion.h"

namespace {

struct ContainerScript {
    wxString key;
    wxString text;
    OtherScripts others;
};

// The script as its file has it now. None when it is gone, or when the file cannot be read: `error` says why.
std::optional<ContainerScript> ReadContainerScript(const ScriptOrigin& origin, ReadOnce& file,
                                                   wxString& error) {
    const wxLogNull silent;
    const ContainerScriptList& list = file.Get([&] {
        ContainerScriptList read;
        ListContainerScripts(read, origin.path);
        return read;
    });
    // No result with an empty `error` means that the file could be read but the script isn't in
    // it. Callers tell the two cases apart by this.
    error = list.error;
    if (!error.empty()) return std::nullopt;
    const ContainerScriptEntry* script =
        FindScriptAgain(list, origin.scriptKey, origin.storedText, origin.others);
    // Once the script has gone, only one with the very same text is taken for it. Otherwise a new
    // script in its place would be overwritten as if it were this one.
    if (!script || (origin.hasGone && script->text != origin.storedText)) return std::nullopt;
    return ContainerScript{script->key, script->text, ListOthers(list, script->key)};
}

std::optional<ContainerScript> ReadContainerScript(const ScriptOrigin& origin, wxString& error) {
    ReadOnce file;
    return ReadContainerScript(origin, file, error);
}

// What the file has in this place. Empty scripts can be in no list.
ContainerScript ReadPlace(const wxString& path, const wxString& key) {
    const wxLogNull silent;
    ContainerScriptList list;
    ListContainerScripts(list, path);
    // Looks by key alone. A key that isn't listed gives an empty text and no failure, so an empty
    // script and a missing one look the same here.
    const auto found = std::ranges::find(list.entries, key, &ContainerScriptEntry::key);
    return {key, found == list.entries.end() ? wxString() : found->text, ListOthers(list, key)};
}

// Key, text and neighbours must come from the same reading, since the next search uses them
// together. A script that was found again is no longer gone, either.
void Remember(ScriptOrigin& origin, const ContainerScript& script) {
    origin.scriptKey = script.key;
    origin.storedText = script.text;
    origin.others = script.others;
    origin.hasGone = false;
}

// The editor holds the laid out form, `storedText` the form in the file. A container's text has to
// pass through here before it is compared with the editor or put into it.
wxString LayOutForEditor(const CaosEditorPanel& editor, const wxString& storedText) {
    return LayOutStoredScript(storedText, editor.GetSyntax(), CurrentPreferences());
}

// Line ends aside, which saving renews.
bool Shows(const CaosEditorPanel& editor, const wxString& text) {
    return ToCrLfLineEndings(GetCodeText(*editor.control)) == ToCrLfLineEndings(text);
}

// The first line, from 1 on, with a zero byte; 0 for a text. Some scripts end in one.
int FindBinaryLine(CaosEditorPanel& editor) {
    using namespace std::literals;
    const std::string text = GetCodeBytes(*editor.control);
    const std::size_t zero = text.find('\0');
    // Without a zero byte `zero` is npos, nothing is found from there, and the result is 0. Zeros
    // with only zeros and white space after them pass as well: a text that ends in a zero and a
    // line break gives 0, one with letters after the zero gives its line. The sv literal matters:
    // as a plain C string the set would end at its leading zero.
    if (text.find_first_not_of("\0 \t\r\n"sv, zero) == std::string::npos) return 0;
    return editor.control->LineFromPosition(static_cast<int>(zero)) + 1;
}

// What the user declined has no error, and needs no explanation.
bool FailWith(const wxString& beginning, wxString& error) {
    if (!error.empty()) error = beginning + error;
    return false;
}

// Whoever names an agent file in the tab of an agent's script mostly means the whole agent.
wxString WayToAgentFile(const CaosEditorPanel& editor) {
    if (editor.GetOrigin().owner)
        return "To save the whole agent or COB under this name, choose Save As in its own tab or window.";
    return "Save it as a .cos file. To pass it on, add that file to an agent (File > New Agent), or copy the "
           "text into a script of a COB (File > New COB).";
}

} // namespace

ScriptOrigin ScriptOrigin::InFile(const wxString& path) {
    ScriptOrigin origin;
    origin.kind = File;
    origin.path = path;
    return origin;
}

ScriptOrigin ScriptOrigin::InContainer(const wxString& path, const wxString& scriptKey, const wxString& text,
                                       const OtherScripts& others) {
    ScriptOrigin origin;
    origin.kind = Container;
    origin.path = path;
    origin.state = ReadFileState(path);
    origin.scriptKey = scriptKey;
    origin.storedText = text;
    origin.others = others;
    return origin;
}

ScriptOrigin ScriptOrigin::InDocument(IScriptOwner& owner) {
    ScriptOrigin origin;
    origin.kind = Owner;
    origin.owner = &owner;
    return origin;
}

NamedGame ScriptOrigin::GetIntendedGame(const CaosEditorPanel& tab) const {
    if (owner) return owner->GetIntendedGame(tab);
    // A game that has given or taken the text is the answer at once; otherwise the frame decides,
    // with `game` as a hint.
    if (kind != Container) return isInGame ? game : tab.frame->GetGameForScripts(game);
    return tab.frame->GetGameForAgents(game.version == GameVersion::None ? GameOfScriptKey(scriptKey) : game);
}

bool ScriptOrigin::MayBeFor(const CaosEditorPanel& tab, GameVersion wanted) const {
    if (owner) return owner->MayBeFor(tab, wanted);
    if (kind != Container) return true;
    const GameVersion named = GameOfScriptKey(scriptKey).version;
    // For a C1 key the path decides, for other keys the version alone.
    if (named == GameVersion::C1) return MayBeRemoverFor(path, wanted);
    return MayAgentsBeFor(named, wanted);
}

bool ScriptOrigin::IsRemoveScript(const CaosEditorPanel& tab) const {
    return owner ? owner->IsRemoveScript(tab) : kind == Container && IsRemoveScriptKey(scriptKey);
}

wxString ScriptOrigin::Describe() const {
    if (owner) return owner->OwnerPath();
    return kind == RunningEngine ? wxString("scriptorium") : path;
}

// The layout alone is no reason to change an agent or COB file: what nobody has edited stays as it is there.
bool ScriptOrigin::Save(CaosEditorPanel& editor, wxString& error) {
    editor.FinishTyping();
    switch (kind) {
    case Owner:
        return !editor.IsModified() || owner->StoreTab(editor, GetCodeText(*editor.control), error) ||
               FailWith(editor.GetCaption() + ": ", error);
    case Container:
        return SaveToContainer(editor, error) || FailWith("Failed to save to container: ", error);
    case File:
        return SaveToFile(editor, error) ||
               FailWith(wxString::Format("Failed to save file:\n%s\n\n", path), error);
    default:
        return false;
    }
}

bool ScriptOrigin::SaveToFile(CaosEditorPanel& editor, wxString& error) {
    // This check and the next come before any question to the user, and leave the file untouched.
    if (const int line = FindBinaryLine(editor))
        return Fail(error,
                    wxString::Format("%s has zero bytes, first on line %d. It seems to be no text, and "
                                     "saving would damage it.",
                                     wxFileName(path).GetFullName(), line));
    if (IsContainerName(path))
        return Fail(error, "A script alone is no agent or COB file: nothing could open it. " +
                               WayToAgentFile(editor));
    OwnFile file{path, state};
    if (!file.MayWrite(editor.frame->GetFrameWindow(), editor.GetCaption(), path)) return false;
    const auto write = [&] {
        return WriteCreaturesTextFile(path, ToCrLfLineEndings(GetCodeText(*editor.control)), error);
    };
    if (!file.Write(*editor.frame, path, write, error)) return false;
    // Reached only after a successful write. A failed or declined one keeps the old state, so the
    // next attempt starts from what this tab last knew.
    state = file.state;
    editor.frame->FollowScriptFile(path);
    return true;
}

TextOnDisk ScriptOrigin::LookAtDisk(CaosEditorPanel& editor, ReadOnce& file) {
    switch (kind) {
    case File:
        return LookAtFile(editor);
    case Container:
        return LookAtContainer(editor, file);
    case BootstrapFolder:
        return editor.frame->LookAtBootstrapFile(editor, file);
    default:
        return TextOnDisk::Other;
    }
}

TextOnDisk ScriptOrigin::LookAtFile(CaosEditorPanel& editor) {
    const wxLogNull silent;
    // Taken before the text: if the file changes between the two readings, the older state is kept
    // and the change can still be noticed. The other way round, a new state would stand for an old
    // text.
    const FileState read = ReadFileState(path);
    wxString text, error;
    if (!ReadTextFile(path, text, error)) return TextOnDisk::Other;
    // The editor may show the text with the usual indentation while the file has it without; that
    // counts as no difference.
    if (!Shows(editor, text) && !Shows(editor, WithUsualIndentation(text))) return TextOnDisk::Other;
    state = read;
    editor.SetModified(false);
    return TextOnDisk::Same;
}

// The file's own state tells too little: its other scripts may be open and saved, too.
TextOnDisk ScriptOrigin::LookAtContainer(CaosEditorPanel& editor, ReadOnce& file) {
    const FileState read = ReadFileState(path);
    wxString unreadable;
    const auto now = ReadContainerScript(*this, file, unreadable);
    if (!now) {
        // A file that can't be read tells nothing about the script, and one that was stored empty
        // may be missing from the list anyway. Neither sets `hasGone`.
        if (unreadable.empty() && !storedText.empty()) hasGone = true;
        return TextOnDisk::Gone;
    }
    const bool isSame = now->text == storedText;
    // An unmodified editor needs no comparison of its text: `isSame` answers for it, even if the
    // preferences for the layout have changed since. A modified one can match the file although
    // `storedText` doesn't, when the same text was written there by other means.
    const bool isShown = editor.IsModified() ? Shows(editor, LayOutForEditor(editor, now->text)) : isSame;
    if (!isSame && !isShown) return TextOnDisk::Other;
    Remember(*this, *now);
    // The file is as before and the editor has unsaved edits: the key and neighbours are renewed,
    // but the editor stays modified.
    if (!isShown) return TextOnDisk::Same;
    state = read;
    editor.SetModified(false);
    return TextOnDisk::Same;
}

bool ScriptOrigin::SaveToContainer(CaosEditorPanel& editor, wxString& error) {
    wxString unreadable; // the writer says it better
    const auto before = ReadContainerScript(*this, unreadable);
    // Asks only when the file's text is no longer the one this tab knows. Once the user agrees,
    // the editor's text is written even if the tab is unmodified.
    if (before && before->text != storedText &&
        !ConfirmReplacing(editor.frame->GetFrameWindow(), editor.GetCaption()))
        return false;
    // One that was saved empty is still there, unless another script has its place now.
    const auto isEmpty = [&] { return storedText.empty() && ReadPlace(path, scriptKey).text.empty(); };
    if (!before && unreadable.empty() && !isEmpty()) return Fail(error, goneFromContainer);
    if (before && before->text == storedText && !editor.IsModified()) return true;
    // The script may have been found under another key than before, and the text must go to where
    // it is now.
    if (before) scriptKey = before->key;
    const LogCollector log;
    const wxString text = GetCodeText(*editor.control);
    if (!WriteContainerScript(path, scriptKey, text, error))
        return Fail(error, error + TellUnsupportedLine(text) + log.messages);
    // Read back from the file and not taken from the editor, so that later comparisons use the
    // text as the container returns it. ReadPlace also copes with a script that was saved empty.
    Remember(*this, ReadPlace(path, scriptKey));
    state = ReadFileState(path);
    editor.frame->WatchFile(path);
    return true;
}

bool ScriptOrigin::Reload(CaosEditorPanel& editor, wxString& error) {
    switch (kind) {
    case File:
        return ReloadFile(editor, error);
    case Container:
        return ReloadContainer(editor, error);
    case None:
    case Owner:
        return Fail(error, "There's no source to reload for this tab.");
    default:
        return editor.frame->ReloadScriptFromScriptorium(editor, error);
    }
}

bool ScriptOrigin::ReloadFile(CaosEditorPanel& editor, wxString& error) {
    const wxLogNull silent;
    const FileState read = ReadFileState(path);
    wxString text;
    if (!ReadTextFile(path, text, error)) return false;
    editor.ReplaceTextPreservingView(text);
    state = read;
    editor.frame->FollowScriptFile(path);
    return true;
}

bool ScriptOrigin::ReloadContainer(CaosEditorPanel& editor, wxString& error) {
    const FileState read = ReadFileState(path);
    const auto script = ReadContainerScript(*this, error);
    if (!script)
        return Fail(error, error.empty()
                               ? wxString::Format("Reload failed: script '%s' no longer present in '%s'.",
                                                  scriptKey, path)
                               : "Reload failed: " + error);
    editor.ReplaceTextPreservingView(LayOutForEditor(editor, script->text));
    Remember(*this, *script);
    state = read;
    return true;
}

std::vector<wxString> ScriptOrigin::ToDetails(const wxString& classifier) const {
    if (kind == None || kind == Owner || kind == RunningEngine) return {};
    wxString hashes;
    for (const std::size_t hash : others)
        hashes << hash << ' ';
    // FromDetails reads these fields by position, so their order must stay and a new one can only
    // go to the end.
    return {wxString::Format("%d", static_cast<int>(kind)), path, scriptKey, storedText, classifier, hashes};
}

ScriptOrigin ScriptOrigin::FromDetails(const std::vector<wxString>& details) {
    ScriptOrigin origin;
    int kind = None;
    // Takes only the kinds that ToDetails writes, numbered 1 to 4, so renumbering the enum would
    // change what kept details mean. Anything else gives an origin of kind None. A list without
    // hashes is accepted and leaves `others` empty.
    if (details.size() < 4 || !details[0].ToInt(&kind) || kind < ScriptoriumFile || kind > Container)
        return origin;
    origin.kind = static_cast<Kind>(kind);
    origin.path = details[1];
    origin.scriptKey = details[2];
    origin.storedText = details[3];
    std::istringstream hashes(details.size() > 5 ? details[5].utf8_string() : std::string());
    for (std::size_t hash; hashes >> hash;)
        origin.others.push_back(hash);
    wxString unreadable;
    const auto now = origin.kind == Container ? ReadContainerScript(origin, unreadable) : std::nullopt;
    // Key and neighbours are renewed only if the file still has the same text. Otherwise
    // `storedText` stays the old one, so that saving notices the difference and asks first.
    if (now && now->text == origin.storedText) Remember(origin, *now);
    return origin;
}

wxString ScriptOrigin::GameDetail() const {
    if (game.version == GameVersion::None) return {};
    return wxString::Format(isInGame ? "game %d %s" : "opened for game %d %s", static_cast<int>(game.version),
                            DecodeUtf8Text(game.name));
}

void ScriptOrigin::TakeGameDetail(const wxString& detail) {
    wxString number;
    const bool wasInGame = detail.StartsWith("game ", &number);
    if (!wasInGame && !detail.StartsWith("opened for game ", &number)) return;
    wxString name;
    int read = 0;
    // Splits at the first space only, as the name may have spaces itself: "game 3 My World" gives
    // version 3, the name "My World" and a set `isInGame`. An unknown beginning or a bad number
    // leaves the origin as it was.
    if (!number.BeforeFirst(' ', &name).ToInt(&read)) return;
    game = {static_cast<GameVersion>(read), name.utf8_string()};
    isInGame = wasInGame;
}
