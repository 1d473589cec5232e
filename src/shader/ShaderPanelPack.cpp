/*
 * Builds the shader in the editor into a pack and hands that pack on: to the folder of a running
 * game, to a file, or into an injectable agent. The build runs on a worker thread, and its result
 * comes back to the UI thread through CallAfter, where TakeBuild stores the pack beside the source
 * bytes it was made from. UsePack compares those bytes with the editor to tell whether the pack
 * still fits. The code that installs, saves or exports reads `pack` as it stands, so it relies on
 * a good build having come first.
 */
#include <wx/filename.h>
#include <wx/stc/stc.h>

#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "app/LogCollector.h"
#include "app/ProductInfo.h"
#include "app/SameFile.h"
#include "connection/GameConnection.h"
#include "formats/PrayFile.h"
#include "platform/FileDialogs.h"
#include "platform/FileLookup.h"
#include "shader/ShaderAgent.h"
#include "shader/ShaderBuild.h"
#include "shader/ShaderPanel.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

wxString DescribeFailure(ShaderBuildFailure kind) {
    switch (kind) {
    case ShaderBuildFailure::ShaderErrors:
        return "The shader has errors:";
    case ShaderBuildFailure::Unavailable:
        return "Shaders can't be compiled on this computer.";
    // Other kinds count as internal errors; without a support address the text ends after its
    // first sentence.
    default:
        break;
    }
    const wxString address = ProductInfo::supportAddress;
    return "Naro encountered an internal error while building the shader." +
           (address.empty() ? address : " Please report it to " + address + ".");
}

// The file to write for a shader. A game for Windows may have it in another case, and would go on reading
// that one.
wxString PathInGame(const wxString& folder, const wxString& name) {
    const wxString existing = FindPathIgnoringCase(folder, name);
    return existing.empty() ? folder + "/" + name : existing;
}

} // namespace

// While a build runs, a further request is dropped together with its `whenBuilt`.
void ShaderPanel::Compile(std::function<void()> whenBuilt) {
    if (compiling) return;
    // A read-only control ignores ClearAll, so the lock has to go first.
    diagnosticsView->SetReadOnly(false);
    diagnosticsView->ClearAll();
    AppendMessage("Compiling...");

    const ShaderTools tools = FindShaderTools();
    if (const wxString missing = tools.MissingTools(); !missing.empty()) {
        // With an empty pack, UsePack can't take an older build for the current one.
        pack.clear();
        AppendMessage(
            "Shader compilation is unavailable because Naro couldn't find the required compiler tools.");
        AppendMessage("Missing: " + missing +
                      ". Put them into the PATH or into the folder \"shadertools\" beside the program.");
        return;
    }
    // The source is copied here, on the UI thread, so the worker never touches the editor.
    // Assigning to a std::jthread asks the former thread to stop and joins it.
    build = std::jthread([this, tools, whenBuilt = std::move(whenBuilt),
                          source = GetCodeBytes(*sourceEditor)](const std::stop_token& stop) {
        const ShaderBuildResult result = BuildShaderPack(source, tools, stop);
        CallAfter([this, source, result, whenBuilt] {
            TakeBuild(source, result);
            if (result.ok && whenBuilt) whenBuilt();
        });
    });
    // Setting this after the start is early enough: TakeBuild, which clears it, waits in the event
    // queue until this method has returned.
    compiling = true;
}

void ShaderPanel::TakeBuild(const std::string& source, const ShaderBuildResult& result) {
    compiling = false;
    pack = result.pack;
    compiledSource = source;
    if (result.ok) return AppendMessage(wxString::Format("Compiled OK: %zu bytes.", pack.size()));
    AppendMessage(DescribeFailure(result.kind));
    // Each text is a copy, since Trim changes it; one of nothing but white space is left out.
    for (wxString text : {result.message, result.diagnostics})
        if (!text.Trim().empty()) AppendMessage(text);
    diagnosticsView->GotoPos(0); // the first error is the useful one
}

// Runs `use` at once when the pack is current, else after a build that succeeds. It never runs
// when the build fails, a tool is missing or another build is under way.
void ShaderPanel::UsePack(std::function<void()> use) {
    // Compares bytes, so one added space makes the pack stale, and taking it out again makes it
    // current.
    const bool isCurrent = !pack.empty() && GetCodeBytes(*sourceEditor) == compiledSource;
    isCurrent ? use() : Compile(std::move(use));
}

bool ShaderPanel::CanInstall() const {
    return frame.GetGameConnection().IsOpen() && IsC3Era(frame.GetGameVersion());
}

// A pack can hold the only copy of its source, and each new shader begins with the same name.
bool ShaderPanel::MayInstallTo(const wxString& path) {
    const wxFileName opened(documentPath);
    // With `glow.frag` open and the shader named `glow`, `glow.oeshad` counts as its own output.
    // An opened .oeshad file is left to the other tests, as it may be the pack that holds the only
    // source.
    const bool isItsSource =
        opened.GetExt().Lower() != "oeshad" && opened.GetName().Lower() == GetShaderName();
    return path == installedPath || IsSameFile(documentPath, path) || isItsSource ||
           MayReplaceExisting(this, path);
}

void ShaderPanel::InstallToGame() {
    if (!CanInstall())
        return AppendMessage("Connect to Creatures 3, Docking Station, Creatures Village, or Sea-Monkeys to "
                             "install the shader.");
    std::string ignored;
    wxString error;
    // Only the check matters here: the name is about to become a file name, and the game must be
    // able to use it.
    if (!EncodeShaderName(GetShaderName(), ignored, error)) return AppendMessage(error);
    const wxString folder = wxString::FromUTF8(frame.GetGameConnection().ShadersDirectory());
    if (folder.empty())
        return AppendMessage("Could not resolve the game's Shaders directory from machine.cfg.");

    const wxString path = PathInGame(folder, GetShaderName() + ".oeshad");
    if (!MayInstallTo(path)) return;

    // Has to exist before the folder and the file are written, so that what they log can join the
    // error message.
    const LogCollector log;
    if (!wxDirExists(folder)) wxMkdir(folder); // when this fails, so does the next step
    if (!AtomicWriteFile(path, pack, error))
        return AppendMessage("Could not write " + path + ": " + error + log.messages);
    // Set only after a successful write, so that the next install to this path goes ahead without
    // the check for replacing.
    installedPath = path;
    AppendMessage("Wrote " + path);
    ReloadShadersInGame();
}

void ShaderPanel::ReloadShadersInGame() {
    GameConnection& game = frame.GetGameConnection();
    std::string reply;
    int resultCode = 0;
    // The file is already in place, so a failure from here on concerns only the reload.
    if (!game.Execute("dbg: shdr", reply, resultCode))
        return AppendMessage(
            "Saved the shader to the game's Shaders folder. Naro couldn't contact the game to "
            "reload it.");
    if (game.ReplyReportsError(resultCode, reply))
        return AppendMessage(wxString::Format("Installed, but reloading in-game reported error %d: %s",
                                              resultCode, DecodeCreaturesText(reply)));
    const wxString name = GetShaderName();
    AppendMessage(wxString::Format(
        "Installed '%s' and reloaded in-game. Agents using shdr \"%s\" now show the update.", name, name));
}

void ShaderPanel::SavePack() {
    const wxString name = GetShaderName();
    const wxString path = ChooseFileToSave(this, {"Save shader pack", "Shader packs (*.oeshad)|*.oeshad", "",
                                                  (name.empty() ? "shader" : name) + ".oeshad"});
    if (path.empty()) return;
    const LogCollector log;
    wxString error;
    const bool saved = AtomicWriteFile(path, pack, error);
    AppendMessage(saved ? "Saved pack: " + path : "Save failed: " + error + log.messages);
}

void ShaderPanel::ExportAgent() {
    const wxString name = GetShaderName();
    std::string encoded;
    wxString error;
    if (!EncodeShaderName(name, encoded, error)) return AppendMessage(error);
    // Made before the dialog opens, so the agent holds the pack as it was when the export began.
    const std::vector<PrayChunk> agent = MakeShaderAgent(encoded, pack);
    const wxString path = ChooseFileToSave(
        this, {"Export injectable agent", "Agent bundles (*.agents)|*.agents", "", name + ".agents"});
    if (path.empty()) return;
    const auto write = [&] { return SavePrayFile(path, agent, error); };
    if (!OwnFile().Write(frame, path, write, error)) return AppendMessage("Export failed: " + error);
    AppendMessage("Exported agent: " + path);
    AppendMessage("Inject it in-game (My Agents) to install " + name + ".oeshad into Shaders/.");
}
