/*
 * Makes, finds, counts and closes documents by kind, on top of AddDocument, CloseDocument and
 * ActivateDocument, which take any kind. Scripts are made here, with title, classifier and text
 * set while the document is being placed; the other kinds come from NewDocument and are cast to
 * their panel type. Script indices are those of all documents, while the counts of the other kinds
 * take in their own kind only.
 */
#include <algorithm>

#include "agenteditor/AgentEditorPanel.h"
#include "cobeditor/CobEditorPanel.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppFrameBase.h"
#include "frame/DocumentTypes.h"
#include "patch/PatchEditorPanel.h"
#include "shader/ShaderPanel.h"
#include "window/DocumentsOfKind.h"

// What the main window answers about the documents of one kind, each kind in a block of its own.

CaosEditorPanel* AppFrameBase::NewCaosScript(const wxString& title, bool activate) {
    return NewCaosScriptWithText(title, "", -1, -1, -1, -1, activate);
}

// The first number from the script's own that no title has: a recovered script keeps its name.
wxString AppFrameBase::UntitledName(int number) {
    const auto isTaken = [this](const wxString& name) {
        return std::ranges::any_of(
            CaosEditors(), [&](const CaosEditorPanel* editor) { return editor->GetCaption() == name; });
    };
    wxString name;
    // The number goes up before its first use: with two scripts made so far this tries Untitled 3,
    // and goes on to Untitled 4 if an open script has that name already.
    do
        name = wxString::Format("Untitled %d", ++number);
    while (isTaken(name));
    return name;
}

CaosEditorPanel* AppFrameBase::NewCaosScriptWithText(const wxString& title, const wxString& text, int family,
                                                     int genus, int species, int event, bool activate) {
    // Runs inside AddDocument, which supplies the parent and the number. scriptCounter does not
    // include this script yet, so the first one starts from 0 and becomes Untitled 1.
    const auto make = [&](wxWindow* parent, int number) {
        auto* editor = new CaosEditorPanel(parent, this, GetSyntax(), number);
        editor->SetTitle(title.empty() ? UntitledName(scriptCounter) : title);
        editor->SetScriptClassifier(family, genus, species, event);
        editor->LoadText(text); // before the panes look at the document
        return editor;
    };
    // The cast needs no check, as make gives nothing but a CaosEditorPanel; a null from
    // AddDocument stays null.
    return static_cast<CaosEditorPanel*>(AddDocument(make, activate));
}

CaosEditorPanel* AppFrameBase::OpenCobScriptEditor(IScriptOwner& owner, const wxString& title,
                                                   const wxString& text) {
    CaosEditorPanel* editor = NewCaosScriptWithText(title, text, -1, -1, -1, -1, true);
    // The owner is attached once the document stands, so what runs while it is being opened does
    // not see it yet.
    editor->SetOrigin(ScriptOrigin::InDocument(owner));
    return editor;
}

CaosEditorPanel* AppFrameBase::OpenAgentScriptEditor(IScriptOwner& owner, const wxString& title,
                                                     const wxString& text) {
    // Agent scripts and COB scripts differ only in their owner, which is reached through
    // IScriptOwner in both cases.
    return OpenCobScriptEditor(owner, title, text);
}

CaosEditorPanel* AppFrameBase::NewPlainTextEditor(IScriptOwner& owner, const wxString& title,
                                                  const wxString& text) {
    CaosEditorPanel* editor = NewCaosScriptWithText(title, text, -1, -1, -1, -1, true);
    editor->SetPlainTextMode(owner);
    return editor;
}

void AppFrameBase::CloseCaosEditor(CaosEditorPanel* editor) {
    // Does not ask about unsaved changes; CloseIfAllowed is the one that does.
    CloseDocument(editor);
}

CaosEditorPanel* AppFrameBase::GetActiveCaosEditor() {
    return ActiveDocumentOf<CaosEditorPanel>(*this);
}

CaosEditorPanel* AppFrameBase::GetFrontCaosEditor() {
    return dynamic_cast<CaosEditorPanel*>(GetFrontDocument());
}

int AppFrameBase::GetCaosEditorCount() {
    // Counts documents of every kind, to go with GetCaosEditor, which takes a document index. With
    // a script, an agent and another script open this is 3, and index 1 gives null, so a loop must
    // test each result.
    return GetDocumentCount();
}

CaosEditorPanel* AppFrameBase::GetCaosEditor(int index) {
    return dynamic_cast<CaosEditorPanel*>(GetDocument(index));
}

std::vector<CaosEditorPanel*> AppFrameBase::CaosEditors() {
    return DocumentsOf<CaosEditorPanel>(*this);
}

CaosEditorPanel* AppFrameBase::FindCaosEditorByClassifier(int family, int genus, int species, int event,
                                                          int sourceKind, bool activate) {
    for (CaosEditorPanel* editor : CaosEditors()) {
        // Classifier and source kind must both agree, so the same classifier opened from another
        // source is passed over. The first match wins.
        if (editor->GetScript() != ScriptTuple{family, genus, species, event} ||
            editor->GetSourceKind() != sourceKind)
            continue;
        if (activate) ActivateCaosChild(editor);
        return editor;
    }
    return nullptr;
}

CaosEditorPanel* AppFrameBase::FindCaosEditorByPath(const wxString& path) {
    return ShowDocumentOf<CaosEditorPanel>(*this, path);
}

void AppFrameBase::ActivateCaosChild(CaosEditorPanel* editor) {
    ActivateDocument(FindDocument(editor));
}

void AppFrameBase::GoToEditorLine(int documentId, int line) {
    for (CaosEditorPanel* editor : CaosEditors()) {
        // Looked up by id, so a line reported for a document that has closed since finds no match
        // and nothing happens.
        if (editor->documentId != documentId) continue;
        CaosEditorPanel::GoToLine(editor, line - 1);
        KeepErrorsInView(*editor);
        return;
    }
}

AgentEditorPanel* AppFrameBase::NewAgentEditor(const wxString& title) {
    // Null when no document was made or it is of another type.
    return dynamic_cast<AgentEditorPanel*>(NewDocument(*this, DocumentKind::Agent, title));
}

AgentEditorPanel* AppFrameBase::GetActiveAgentEditor() {
    return ActiveDocumentOf<AgentEditorPanel>(*this);
}

int AppFrameBase::GetAgentEditorCount() {
    // Unlike GetCaosEditorCount this counts its own kind only: one script and two agents give 2.
    return static_cast<int>(DocumentsOf<AgentEditorPanel>(*this).size());
}

AgentEditorPanel* AppFrameBase::GetAgentEditor(int index) {
    return NthDocumentOf<AgentEditorPanel>(*this, index);
}

AgentEditorPanel* AppFrameBase::FindAgentEditorByPath(const wxString& path) {
    return ShowDocumentOf<AgentEditorPanel>(*this, path);
}

void AppFrameBase::CloseAgentEditor(AgentEditorPanel* editor) {
    CloseDocument(editor);
}

ShaderPanel* AppFrameBase::NewShaderEditor() {
    return dynamic_cast<ShaderPanel*>(NewDocument(*this, DocumentKind::Shader, ""));
}

void AppFrameBase::CloseShaderEditor(ShaderPanel* editor) {
    CloseDocument(editor);
}

int AppFrameBase::GetShaderEditorCount() {
    return static_cast<int>(DocumentsOf<ShaderPanel>(*this).size());
}

ShaderPanel* AppFrameBase::GetShaderEditor(int index) {
    return NthDocumentOf<ShaderPanel>(*this, index);
}

ShaderPanel* AppFrameBase::FindShaderEditorByPath(const wxString& path) {
    return ShowDocumentOf<ShaderPanel>(*this, path);
}

CobEditorPanel* AppFrameBase::NewCobEditor(const wxString& title) {
    return dynamic_cast<CobEditorPanel*>(NewDocument(*this, DocumentKind::Cob, title));
}

CobEditorPanel* AppFrameBase::GetActiveCobEditor() {
    return ActiveDocumentOf<CobEditorPanel>(*this);
}

int AppFrameBase::GetCobEditorCount() {
    return static_cast<int>(DocumentsOf<CobEditorPanel>(*this).size());
}

CobEditorPanel* AppFrameBase::GetCobEditor(int index) {
    return NthDocumentOf<CobEditorPanel>(*this, index);
}

CobEditorPanel* AppFrameBase::FindCobEditorByPath(const wxString& path) {
    return ShowDocumentOf<CobEditorPanel>(*this, path);
}

void AppFrameBase::CloseCobEditor(CobEditorPanel* editor) {
    CloseDocument(editor);
}

PatchEditorPanel* AppFrameBase::NewPatchEditor(const wxString& title) {
    return dynamic_cast<PatchEditorPanel*>(NewDocument(*this, DocumentKind::Patch, title));
}

PatchEditorPanel* AppFrameBase::GetActivePatchEditor() {
    return ActiveDocumentOf<PatchEditorPanel>(*this);
}

void AppFrameBase::ClosePatchEditor(PatchEditorPanel* editor) {
    CloseDocument(editor);
}

int AppFrameBase::GetPatchEditorCount() {
    return static_cast<int>(DocumentsOf<PatchEditorPanel>(*this).size());
}

PatchEditorPanel* AppFrameBase::GetPatchEditor(int index) {
    return NthDocumentOf<PatchEditorPanel>(*this, index);
}

PatchEditorPanel* AppFrameBase::FindPatchEditorByPath(const wxString& path) {
    return ShowDocumentOf<PatchEditorPanel>(*this, path);
}

void AppFrameBase::ActivatePatchChild(PatchEditorPanel* editor) {
    // Activation goes by index, which is looked up at the moment of the call.
    ActivateDocument(FindDocument(editor));
}
