/*
 * Describes in one table which kinds of files can be opened, and makes the documents for them. An
 * extension leads to its entry through FindDocumentType, and the same entries supply the filters
 * of the open dialog. LoadDocument has the frame add a panel made by the entry's function and
 * filled by the caller; NewDocument goes the same way with nothing to fill in.
 */
#include "frame/DocumentTypes.h"

#include <algorithm>

#include <wx/arrstr.h>

#include "agenteditor/AgentEditorPanel.h"
#include "app/CommandIds.h"
#include "cobeditor/CobEditorPanel.h"
#include "editor/CaosEditorPanel.h"
#include "formats/ContainerScripts.h"
#include "patch/PatchEditorPanel.h"
#include "shader/ShaderPanel.h"
#include "window/IAppFrame.h"
#include "window/TurnToGame.h"

namespace {

// The script editor takes a pointer to the frame and also its syntax, so it can't use the template
// below.
IDocument* MakeScriptEditor(wxWindow* parent, IAppFrame& frame, int number) {
    return new CaosEditorPanel(parent, &frame, frame.GetSyntax(), number);
}

// Serves each panel whose constructor takes the parent, the frame and the number, and gives it the
// signature that the table's make field expects.
template <typename Panel>
IDocument* Make(wxWindow* parent, IAppFrame& frame, int number) {
    return new Panel(parent, frame, number);
}

void NewAgent(IAppFrame& frame) {
    TurnToGameOfOpened(frame, *frame.NewAgentEditor(""));
}

void NewCob(IAppFrame& frame) {
    // Every version other than C1 gets a Creatures 2 COB, GameVersion::None included.
    const bool isCreatures1 = frame.GetGameVersion() == GameVersion::C1;
    frame.NewCobEditor("")->NewDocument(isCreatures1 ? CobGame::Creatures1 : CobGame::Creatures2);
}

// The order matters: the first entry is the fallback for unknown extensions, and the first of
// several entries of one kind is the one for new documents, so the shader pack stands before the
// shader source. Extensions are separated by semicolons, have no dot and must be in lower case,
// because the search lowers only the extension it is asked for. An entry without a make function
// is not for LoadDocument.
const DocumentType types[] = {
    {.kind = DocumentKind::Caos,
     .extensions = "cos",
     .fileTypes = "Creatures Object Scripts (*.cos)|*.cos",
     .make = MakeScriptEditor,
     .newCommand = CommandId::FileNew,
     .createNew = [](IAppFrame& frame) { frame.NewCaosScript("", true); },
     .recovery = {.copies = RecoveryKind::Script,
                  .startCaption = "Recover Unsaved Document",
                  .openCaption = "Recover Unsaved Changes"}},
    {.kind = DocumentKind::Cob,
     .extensions = cobExtensions,
     .fileTypes = "COB Files (*.cob;*.rcb)|*.cob;*.rcb",
     .make = Make<CobEditorPanel>,
     .openFailure = "Failed to open COB '%s': %s",
     .newCommand = CommandId::FileNewCob,
     .createNew = NewCob,
     .recovery = {.copies = RecoveryKind::Cob,
                  .noun = "COB ",
                  .startCaption = "Recover Unsaved COB",
                  .openCaption = "Recover Unsaved COB"}},
    {.kind = DocumentKind::Agent,
     .extensions = agentExtensions,
     .fileTypes = "Agent Files (*.agent;*.agents;*.oeagent;*.pray)|*.agent;*.agents;*.oeagent;*.pray"
                  "|Sea-Monkeys Agents (*.seamonkeys)|*.seamonkeys",
     .make = Make<AgentEditorPanel>,
     .openFailure = "Failed to open agent '%s': %s",
     .newCommand = CommandId::FileNewAgent,
     .createNew = NewAgent,
     .recovery = {.copies = RecoveryKind::Agent,
                  .noun = "agent ",
                  .startCaption = "Recover Unsaved Agent",
                  .openCaption = "Recover Unsaved agent"}},
    // Each becomes a new script: AppController::OpenC2Object.
    {.kind = DocumentKind::None, .extensions = "c2ob", .fileTypes = "C2 Exported Objects (*.c2ob)|*.c2ob"},
    {.kind = DocumentKind::Shader,
     .extensions = "oeshad",
     .fileTypes = "Shaders (*.oeshad;*.glsl;*.frag)|*.oeshad;*.glsl;*.frag",
     .make = Make<ShaderPanel>,
     .openFailure = "Failed to open shader pack '%s'. %s",
     .newCommand = CommandId::FileNewShader,
     .createNew = [](IAppFrame& frame) { frame.NewShaderEditor(); },
     .recovery = {.copies = RecoveryKind::Shader,
                  .noun = "shader ",
                  .startCaption = "Recover Unsaved Shader",
                  .openCaption = "Recover Unsaved Shader"}},
    {.kind = DocumentKind::Shader,
     .extensions = "glsl;frag",
     .fileTypes = "", // listed with the packs
     .make = Make<ShaderPanel>,
     .openFailure = "Failed to open shader source '%s'. %s",
     .recovery = {.copies = RecoveryKind::Shader,
                  .noun = "shader ",
                  .openCaption = "Recover Unsaved Shader"}},
    {.kind = DocumentKind::Patch,
     .extensions = "patch",
     .fileTypes = "World Patches (*.patch)|*.patch",
     .make = Make<PatchEditorPanel>,
     .openFailure = "Failed to open patch '%s': %s",
     .recovery = {.copies = RecoveryKind::Patch,
                  .noun = "patch ",
                  .startCaption = "Recover Unsaved Patch",
                  .openCaption = "Recover Unsaved Patch"}},
};

} // namespace

// The view stays valid throughout, as the table is static.
std::span<const DocumentType> DocumentTypes() {
    return types;
}

const DocumentType& FindDocumentType(const wxString& extension) {
    const auto type = std::ranges::find_if(types, [&](const DocumentType& candidate) {
        // The extension comes without its dot: "FRAG" is lowered and finds the entry for shader
        // sources, while an unknown one ends up with scripts.
        return wxSplit(candidate.extensions, ';').Index(extension.Lower()) != wxNOT_FOUND;
    });
    return type == std::end(types) ? types[0] : *type;
}

wxString OpenableFileTypes() {
    wxString patterns, single;
    for (const DocumentType& type : types) {
        // Only the first pattern lacks the semicolon: "cos" gives "*.cos", and "glsl;frag" later
        // adds ";*.glsl;*.frag".
        for (const wxString& extension : wxSplit(type.extensions, ';'))
            patterns += (patterns.empty() ? "*." : ";*.") + extension;
        // An entry with empty file types still counts in the first filter but gets none of its
        // own; the bar alone would break the pairs of description and pattern.
        if (*type.fileTypes) single += wxString(type.fileTypes) + "|";
    }
    // The patterns appear twice, once in the description that the user reads and once as the
    // filter that is applied.
    return "Creatures Files (" + patterns + ")|" + patterns + "|" + single + "All Files (*.*)|*.*";
}

IDocument* NewDocument(IAppFrame& frame, DocumentKind kind, const wxString& title) {
    // The result is used without a check, so the kind must be one that the table has with a make
    // function.
    const DocumentType& type = *std::ranges::find(types, kind, &DocumentType::kind);
    // Nothing is loaded, so the filling just reports success and the document stays as its panel
    // was made.
    IDocument* document = LoadDocument(frame, type, [](IDocument&) { return true; });
    if (document && !title.empty()) frame.SetDocumentTitle(document->GetPanel(), title);
    return document;
}

IDocument* LoadDocument(IAppFrame& frame, const DocumentType& type,
                        const std::function<bool(IDocument&)>& fill) {
    // Passed to the frame, which supplies the parent and the number. It holds references to the
    // arguments, so it must not be kept beyond this call.
    const auto make = [&](wxWindow* parent, int number) {
        IDocument* document = type.make(parent, frame, number);
        if (fill(*document)) return document;
        // A failed filling takes the panel down again through Destroy, the way wxWidgets disposes
        // of windows, and the frame gets null instead of a document.
        document->GetPanel()->Destroy();
        // The cast gives both returns of the lambda one type; a bare nullptr would not compile
        // here.
        return static_cast<IDocument*>(nullptr);
    };
    return frame.AddDocument(make, true);
}
