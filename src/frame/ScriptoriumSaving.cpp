/*
 * Carries script text between editors and the place the Scriptorium had it from: back into a
 * bootstrap file, into one as a new script, or afresh into the editor. An editor's ScriptOrigin
 * holds the path, the file state and the text last known to be stored, and that text is what tells
 * a foreign change on disk from the user's own edits. Saving or reloading a bootstrap script
 * therefore renews the origin. Bootstrap scripts reload at once, others through a callback that
 * has to find its editor again.
 */
#include "frame/ScriptoriumSaving.h"

#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "app/Fail.h"
#include "app/ReadOnce.h"
#include "caos/ClassifierNames.h"
#include "editor/CaosEditorPanel.h"
#include "editor/FetchedScript.h"
#include "panes/BootstrapFile.h"
#include "panes/ScriptBlocks.h"
#include "panes/ScriptoriumPanel.h"
#include "platform/FileDialogs.h"
#include "window/CodeText.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"
#include "window/ReplaceQuestion.h"

namespace {

// The editor, unless it has gone or shows another script by now.
CaosEditorPanel* FindEditor(IAppFrame& frame, const CaosEditorPanel* wanted, const ScriptTuple& script) {
    // `wanted` may point to an editor that is already destroyed, so it is only compared and not
    // dereferenced. The script is compared too, as the same address can belong to an editor with
    // another script by now.
    for (CaosEditorPanel* editor : DocumentsOf<CaosEditorPanel>(frame))
        if (editor == wanted && editor->GetScript() == script) return editor;
    return nullptr;
}

// Why the Scriptorium cannot give this script anew; empty when it can.
wxString RefusalToReload(const ScriptoriumPanel* panel, const CaosEditorPanel& editor) {
    const wxString& file = editor.GetOrigin().path;
    if (!panel) return "Cannot reload: scriptorium panel unavailable.";
    const OfflineScripts& store = panel->GetOfflineScripts();
    if (editor.GetSourceKind() == ScriptOrigin::RunningEngine)
        return store.source == ScriptoriumSource::Engine
                   ? ""
                   : "Cannot reload: the Scriptorium is not showing the running game.";
    // The path has to match as well: another scriptorium file can hold a different script under
    // the same numbers.
    if (store.source == ScriptoriumSource::File && store.path == file) return "";
    return "Cannot reload: the Scriptorium is not showing this script's scriptorium file (" + file + ").";
}

// A bootstrap script knows its file. The Scriptorium may show another source by now.
bool ReloadBootstrapScript(IAppFrame& frame, CaosEditorPanel& editor, wxString& error) {
    ScriptOrigin origin = editor.GetOrigin();
    // The state is read before the text. If the file changes between the two, the recorded state
    // is older than the text and not newer, so that the change is not hidden.
    origin.state = ReadFileState(origin.path);
    origin.storedText = wxString::FromUTF8(ReadBootstrapScript(origin.path, editor.GetScript()));
    // An empty text counts as not found. The editor keeps its text and its origin then.
    if (origin.storedText.empty())
        return Fail(error, wxString::Format("Reload failed: bootstrap script %s not found in '%s'.",
                                            ClassifierText(editor.GetScript()), origin.path));
    editor.ReplaceTextPreservingView(origin.storedText);
    editor.SetOrigin(origin);
    frame.FollowScriptFile(origin.path);
    return true;
}

} // namespace

// The file's own state tells too little: its other scripts may be open and saved, too.
TextOnDisk LookAtBootstrapFile(CaosEditorPanel& editor, ReadOnce& file) {
    ScriptOrigin origin = editor.GetOrigin();
    origin.state = ReadFileState(origin.path);
    const std::string now =
        FindBootstrapScript(file.Get([&] { return ReadBootstrapScripts(origin.path); }), editor.GetScript());
    if (now.empty()) return TextOnDisk::Gone;
    // Say the stored text is A and the editor holds B. If the file has A, only the user has
    // changed something: Same. If it has C, somebody else has: Other. If it has B, the edits are
    // on disk already, so B becomes the stored text below and the editor counts as unmodified.
    if (now != GetCodeBytes(*editor.control))
        return HasOtherText(now, origin.storedText.utf8_string()) ? TextOnDisk::Other : TextOnDisk::Same;
    origin.storedText = wxString::FromUTF8(now);
    editor.SetOrigin(origin);
    editor.SetModified(false);
    return TextOnDisk::Same;
}

bool SaveBootstrapChanges(IAppFrame& frame, CaosEditorPanel& editor, wxString& error) {
    ReadOnce file;
    // Only a foreign change leads to the question. When the user declines, `error` stays as it
    // was, which sets this apart from a failed save.
    if (LookAtBootstrapFile(editor, file) == TextOnDisk::Other &&
        !ConfirmReplacing(frame.GetFrameWindow(), editor.GetCaption()))
        return false;
    ScriptOrigin origin = editor.GetOrigin();
    const std::string text = GetCodeBytes(*editor.control);
    if (!SaveScriptToBootstrap(editor.GetScript(), origin.path, text, origin.storedText.utf8_string(), error))
        return Fail(error, "Failed to save script back to bootstrap file: " + error);
    frame.WatchFile(origin.path);
    // Read after the write, which has changed the state. The stored text is taken from the very
    // bytes that were written.
    origin.state = ReadFileState(origin.path);
    origin.storedText = wxString::FromUTF8(text);
    editor.SetOrigin(origin);
    frame.FollowScriptFile(origin.path);
    return true;
}

bool SaveNewBootstrapScript(IAppFrame& frame, CaosEditorPanel& editor) {
    // False is returned only before anything is asked or told. True merely says that the matter
    // was dealt with here, also after a cancel or an error; just the last return has saved the
    // script.
    if (!IsC3Era(editor.GetGameVersion())) return false; // the older games have no such folder
    ScriptoriumPanel* panel = frame.GetScriptoriumPanel();
    const auto script = ReadOnlyScript(GetCodeBytes(*editor.control));
    if (!panel || panel->GetSource() != ScriptoriumSource::Bootstrap || !script) return false;
    // Looks through all scripts the panel has loaded, not only those of one file, and does so
    // before the user has to choose a file.
    if (panel->GetOfflineScripts().scripts.contains(script->script)) {
        frame.ReportError("Not saved: the bootstrap already has script " + ClassifierText(script->script) +
                          ". Use Save As.");
        return true;
    }
    const wxString file = ChooseFileToSave(
        frame.GetFrameWindow(),
        {wxString::Format("Save Bootstrap Script '%s' to File", editor.GetCaption()),
         "CAOS Scripts (*.cos)|*.cos|All Files (*.*)|*.*", panel->GetOfflineScripts().path, "", true});
    if (file.empty()) return true;
    const auto [family, genus, species, event] = script->script;
    wxString error;
    if (!panel->AddScriptToBootstrap(*script, file, error)) {
        wxMessageBox("Could not add script " + ClassifierText(script->script) + ".\n" + error,
                     "Save Bootstrap Script", wxOK | wxICON_ERROR, frame.GetFrameWindow());
        return true;
    }
    // Asked for after the script was added, when the panel can know where it belongs.
    editor.SetOrigin(panel->OriginOf(script->script));
    editor.SetScriptClassifier(family, genus, species, event);
    editor.SetTitle(frame.GetClassifierNames().ScriptTitle(script->script));
    editor.SetModified(false);
    if (frame.GetFrontCaosEditor() == &editor) editor.ShowStatus();
    frame.FollowScriptFile(file);
    return true;
}

bool ReloadFromScriptorium(IAppFrame& frame, CaosEditorPanel& editor, wxString& error) {
    if (editor.GetSourceKind() == ScriptOrigin::BootstrapFolder)
        return ReloadBootstrapScript(frame, editor, error);
    ScriptoriumPanel* panel = frame.GetScriptoriumPanel();
    error = RefusalToReload(panel, editor);
    if (!error.empty()) return false;
    const ScriptTuple script = editor.GetScript();
    // The answer can come after the user has typed on or closed the tab. So the callback keeps
    // copies of the script and of the text as it was, and uses the editor's address only for
    // finding it.
    const auto receive = [=, &frame, wanted = &editor, before = GetCodeBytes(*editor.control)](
                             const wxString& text, bool found, const std::string& engineBytes) {
        CaosEditorPanel* open = FindEditor(frame, wanted, script);
        if (!found) {
            // The failure is reported even when the editor has gone; only the editor's own
            // handling is left out.
            if (open) open->KeepAfterFailedReload();
            return frame.ReportError("Couldn't reload the script from the scriptorium.");
        }
        if (!open) return;
        // Edits made while waiting win over the fetched text.
        if (GetCodeBytes(*open->control) != before)
            return frame.ReportError(wxString::Format(
                "Kept your edits to '%s' because the script changed during reload.", open->GetCaption()));
        // Bytes from the engine take their own way into the editor. Without them the formatted
        // text is used, and the origin comes from the panel.
        if (!engineBytes.empty()) return ReloadFetchedScript(*open, engineBytes);
        open->ReplaceTextPreservingView(text);
        open->SetModified(false);
        open->SetOrigin(panel->OriginOf(script));
    };
    panel->FetchFormattedScriptAsync(script, receive);
    return true;
}
