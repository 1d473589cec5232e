#include <algorithm>
#include <iterator>
#include <string_view>

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/stc/stc.h>

#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "platform/FileDialogs.h"
#include "safety/Recovery.h"
#include "window/IAppFrame.h"

namespace {

// Files that are no scripts; as text, the first save would damage them. The window that edits one of these
// kinds gets its files from OpenFileByExtension, in place of the message.
struct OtherKind {
    std::string_view extension;
    const char* name;
    bool hasScripts = false;
};
constexpr OtherKind otherKinds[] = {
    {"patch", "World patches"},
    {"cob", "COB files", true},
    {"rcb", "COB files", true},
    {"agent", "Agent files", true},
    {"agents", "Agent files", true},
    {"oeagent", "Agent files", true},
    {"seamonkeys", "Agent files", true},
    {"pray", "Agent files", true},
    {"oeshad", "Shaders"},
    {"glsl", "Shaders"},
    {"frag", "Shaders"},
};

constexpr char openTypes[] =
    "Creatures Files "
    "(*.cos;*.cob;*.rcb;*.agent;*.agents;*.oeagent;*.seamonkeys;*.pray;*.c2ob;*.oeshad;*.glsl;*.frag;*.patch)"
    "|*.cos;*.cob;*.rcb;*.agent;*.agents;*.oeagent;*.seamonkeys;*.pray;*.c2ob;*.oeshad;*.glsl;*.frag;*.patch"
    "|Creatures Object Scripts (*.cos)|*.cos"
    "|COB Files (*.cob;*.rcb)|*.cob;*.rcb"
    "|Agent Files (*.agent;*.agents;*.oeagent;*.pray)|*.agent;*.agents;*.oeagent;*.pray"
    "|Sea-Monkeys Agents (*.seamonkeys)|*.seamonkeys"
    "|C2 Exported Objects (*.c2ob)|*.c2ob"
    "|Shaders (*.oeshad;*.glsl;*.frag)|*.oeshad;*.glsl;*.frag"
    "|World Patches (*.patch)|*.patch"
    "|All Files (*.*)|*.*";

} // namespace

void AppController::OpenFileByExtension(const wxString& path) {
    wxFileName file(path);
    file.Normalize(wxPATH_NORM_DOTS | wxPATH_NORM_TILDE | wxPATH_NORM_ABSOLUTE);
    const wxString fullPath = file.GetFullPath();
    if (owner->FindCaosEditorByPath(fullPath)) return;

    const std::string extension = file.GetExt().Lower().utf8_string();
    if (extension == "c2ob") return OpenC2Object(fullPath);
    const auto* kind = std::ranges::find(otherKinds, extension, &OtherKind::extension);
    if (kind == std::end(otherKinds)) return OpenScriptFile(fullPath);
    owner->ReportError(wxString::Format("Failed to open: %s. %s can't be edited yet.", fullPath, kind->name));
    if (kind->hasScripts) owner->AppendError("File > Open as Scripts... opens the scripts in it.");
}

void AppController::OpenScriptFile(const wxString& path) {
    wxString text, backup;
    const FileState state = ReadFileState(path);
    const bool isRecovered = CurrentPreferences().autoRecoveryEnabled &&
                             Autosave::OfferRecoveryForFile(*owner, path, text, backup);
    // While the question stands, the program can be started again with the same file.
    if (owner->FindCaosEditorByPath(path)) return;
    if (!isRecovered) {
        const wxLogNull silent;
        wxString error;
        if (!ReadTextFile(path, text, error)) return owner->ReportError("Failed to open: " + path);
    }

    CaosEditorPanel* editor =
        owner->NewCaosScriptWithText(wxFileName(path).GetFullName(), text, -1, -1, -1, -1, true);
    editor->filePath = path;
    editor->fileState = state;
    editor->ConvertIndentation();
    editor->control->EmptyUndoBuffer();
    if (isRecovered)
        Autosave::HandOver(backup, *editor);
    else
        editor->SetModified(false);
    RecordOpenedFile(path);
}

void AppController::ChooseFilesToOpen() {
    for (const wxString& path :
         ::ChooseFilesToOpen(owner->GetFrameWindow(), {"Open File", openTypes, "", ""}))
        owner->OpenFile(path);
}
