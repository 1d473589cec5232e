/*
 * Connects the shader editor with files: opening, saving, reloading, recovery and closing. A
 * source file becomes the place where a save goes; a pack only gives its source, so `glsl` stays
 * empty and a save asks for a file. Both ways meet in OpenSource, which fills the editor and sets
 * title and name. Saves end in SaveGlslFile, and for a plain save HasItsFile decides beforehand
 * whether the known file still suits the shader's name.
 */
#include <wx/filename.h>
#include <wx/log.h>
#include <wx/msgdlg.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>

#include "app/Autosave.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "app/Utf8Text.h"
#include "formats/ShaderPack.h"
#include "platform/FileDialogs.h"
#include "shader/ShaderPanel.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/MayClose.h"
#include "window/ReloadFromDisk.h"

namespace {

bool IsPackFile(const wxString& path) {
    return wxFileName(path).GetExt().Lower() == "oeshad";
}

} // namespace

void ShaderPanel::OnOpen() {
    // Opening replaces the text, so unsaved changes are settled as for a close.
    if (!ConfirmClose()) return;
    const wxString path =
        ChooseFileToOpen(this, {"Open shader",
                                "Shader sources & packs (*.glsl;*.frag;*.oeshad)|*.glsl;*.frag;*.oeshad"
                                "|GLSL shaders (*.glsl;*.frag)|*.glsl;*.frag|Shader packs (*.oeshad)|*.oeshad"
                                "|All files (*.*)|*.*",
                                "", ""});
    if (path.empty()) return;
    // In two editors, the last save would win.
    const ShaderPanel* shownIn = HoldsPath(path) ? this : frame.FindShaderEditorByPath(path);
    // A file that another panel holds is not opened here a second time; one that this panel holds
    // is read again.
    if (shownIn && shownIn != this) return;
    IsPackFile(path) ? OpenPackFile(path) : OpenGlslFile(path);
}

bool ShaderPanel::LoadFile(const wxString& path, wxString& error) {
    if (IsPackFile(path) ? OpenPackFile(path) : OpenGlslFile(path)) return true;
    // The open functions write their reason to the log and return none, so the whole log serves as
    // the error.
    return Fail(error, GetLog());
}

bool ShaderPanel::OpenGlslFile(const wxString& path) {
    const wxLogNull silent;
    // Taken before the bytes: if the file changes in between, the stored state is the older one
    // and the change can still be noticed.
    const FileState state = ReadFileState(path);
    std::vector<std::uint8_t> source;
    wxString error;
    if (!ReadFileBytes(path, source, error)) {
        AppendMessage("Could not open " + path + ": " + error);
        return false;
    }
    // Has to be decided before `glsl` takes the new path. A reload keeps title, name and
    // documentPath.
    const bool isReload = path == glsl.path;
    glsl = {path, state};
    pack.clear();
    if (isReload) {
        ReloadFileText(*sourceEditor, DecodeMarkedText(source));
    } else {
        documentPath = path;
        OpenSource(source, wxFileName(path).GetFullName());
    }
    AppendMessage("Opened " + path);
    return true;
}

bool ShaderPanel::OpenPackFile(const wxString& path) {
    const wxLogNull silent;
    std::vector<std::uint8_t> file;
    wxString error;
    if (ReadFileBytes(path, file, error)) return LoadPack(file, wxFileName(path).GetFullName(), path);
    AppendMessage("Could not open " + path + ": " + error);
    return false;
}

bool ShaderPanel::LoadPack(std::span<const std::uint8_t> file, const wxString& name, const wxString& path) {
    // Nothing in the document changes before the pack has proved readable and to contain a source,
    // so a bad pack leaves the open shader as it was.
    const ShaderPack shader = ReadShaderPack(file);
    if (!shader.ok || shader.glslSource.empty()) {
        AppendMessage(shader.ok ? wxString("This shader pack contains no editable GLSL source.")
                                : "Not a valid shader pack: " + shader.error);
        return false;
    }
    glsl = {};
    pack.clear();
    documentPath = path;
    OpenSource(shader.glslSource, name);
    AppendMessage("Opened shader pack " + name);
    return true;
}

void ShaderPanel::OpenSource(const std::vector<std::uint8_t>& source, const wxString& name) {
    LoadFileText(*sourceEditor, DecodeMarkedText(source));
    title = name;
    installedPath.clear();
    frame.SetDocumentTitle(this, title);
    const wxString shaderName = wxFileName(name).GetName().Lower();
    // ChangeValue sends no wxEVT_TEXT, so this does not count as an edit. "Glow.glsl" gives
    // "glow".
    if (!shaderName.empty()) nameField->ChangeValue(shaderName);
    nameInFile = GetShaderName();
}

void ShaderPanel::SourceChanged() {
    if (IsModified())
        recovery.Changed();
    else
        recovery.Saved();
}

wxString ShaderPanel::WriteRecoveryCopy() {
    // That of a shader out of an agent document leads to no file.
    const wxString path = glsl.path.empty() && wxFileExists(documentPath) ? documentPath : glsl.path;
    const wxString base = recovery.PlaceFor(Autosave::PathFor(RecoveryKind::Shader, path, number));
    // Recover reads these by position: the name in the field first, then the one that belongs to
    // the file.
    const std::vector<wxString> details{GetShaderName(), nameInFile};
    const wxString source = GetCodeText(*sourceEditor);
    return Autosave::Write(base, source, path, title, details, glsl.state) ? base : wxString();
}

bool ShaderPanel::Recover(const AutosaveInfo& copy, wxString& error) {
    const wxLogNull silent;
    std::vector<std::uint8_t> source;
    if (!ReadFileBytes(Autosave::ContentPath(copy.basePath), source, error)) return false;
    // This derives both names from the title, so the stored ones have to be put back after it.
    OpenSource(source, copy.title);
    if (!copy.details.empty()) nameField->ChangeValue(copy.details.front());
    if (copy.details.size() > 1) nameInFile = copy.details[1];
    documentPath = copy.documentPath;
    if (!documentPath.empty() && !IsPackFile(documentPath)) {
        glsl = {documentPath, copy.fileState};
    }
    MarkModified();
    recovery.TakeOver(copy.basePath);
    return true;
}

// A source that was saved to another file leaves the first one to others. A pack is never written.
bool ShaderPanel::HoldsPath(const wxString& path) const {
    // A shader opened from a.glsl and saved as b.glsl holds only b.glsl; one opened from a.oeshad
    // and saved as a.glsl holds both.
    return !path.empty() && (path == glsl.path || (path == documentPath && IsPackFile(path)));
}

bool ShaderPanel::IsModified() const {
    return sourceEditor->GetModify();
}

void ShaderPanel::MarkModified() {
    MarkTextModified(*sourceEditor);
}

// A file that is unreadable or differs is Other. When the text is the same, the file's present
// state is taken over and the text counts as saved.
TextOnDisk ShaderPanel::LookAtDisk(ReadOnce&) {
    const wxLogNull silent;
    const FileState state = ReadFileState(glsl.path);
    std::vector<std::uint8_t> source;
    wxString error;
    if (!ReadFileBytes(glsl.path, source, error) || DecodeMarkedText(source) != GetCodeText(*sourceEditor))
        return TextOnDisk::Other;
    glsl.state = state;
    sourceEditor->SetSavePoint();
    return TextOnDisk::Same;
}

void ShaderPanel::Reload(bool ask) {
    // When the read fails the text stays, and is marked as modified because the file could not be
    // shown to hold it.
    if (MayReloadFromDisk(frame, *this, "shader", ask) && !OpenGlslFile(glsl.path)) MarkModified();
}

bool ShaderPanel::HasItsFile() const {
    const wxString name = GetShaderName();
    // Opened from Glow.glsl, the name "glow" keeps the file, while "glow2" makes a save ask for a
    // new one. If "glow" was saved as b.glsl, both "glow" and "b" fit.
    return !glsl.path.empty() && (name == nameInFile || name == wxFileName(glsl.path).GetName().Lower());
}

bool ShaderPanel::SaveGlsl() {
    return HasItsFile() ? ReportSave(glsl.path) : SaveGlslAs();
}

bool ShaderPanel::SaveGlslAs() {
    const wxString name = GetShaderName();
    const wxString path =
        ChooseFileToSave(this, {"Save GLSL shader", "GLSL shaders (*.glsl)|*.glsl|All files (*.*)|*.*",
                                wxPathOnly(glsl.path), (name.empty() ? "shader" : name) + ".glsl"});
    return !path.empty() && ReportSave(path);
}

bool ShaderPanel::ReportSave(const wxString& path) {
    wxString error;
    if (SaveGlslFile(path, error)) return true;
    // An empty error means that the user decided against the save, which needs no message.
    if (!error.empty()) AppendMessage("Save failed: " + error);
    return false;
}

bool ShaderPanel::SaveGlslFile(const wxString& path, wxString& error) {
    const auto write = [&] { return AtomicWriteFile(path, GetCodeBytes(*sourceEditor), error); };
    // Nothing below runs unless the write succeeded, so title, name and save point keep to the
    // last good save.
    if (!glsl.MayWrite(this, title, path) || !glsl.Write(frame, path, write, error)) return false;
    title = wxFileName(glsl.path).GetFullName();
    nameInFile = GetShaderName();
    frame.SetDocumentTitle(this, title);
    sourceEditor->SetSavePoint();
    AppendMessage("Saved GLSL: " + glsl.path);
    return true;
}

void ShaderPanel::Save(bool mayAskForFile) {
    if (!HasItsFile()) {
        // Without leave to ask, a shader that has no fitting file stays unsaved and modified.
        if (mayAskForFile) SaveGlslAs();
        return;
    }
    wxString error;
    if (!SaveGlslFile(glsl.path, error) && !error.empty())
        wxMessageBox(title + ": " + error, "Save Failed", wxOK | wxICON_ERROR, this);
}

void ShaderPanel::SaveAs() {
    SaveGlslAs();
}

bool ShaderPanel::ConfirmClose() {
    if (compiling) {
        wxMessageBox("The shader is still compiling. Try again once it has finished.", "Shader Editor",
                     wxOK | wxICON_INFORMATION, this);
        return false;
    }
    if (!IsModified()) return true;
    wxMessageDialog question(this, CloseQuestion(*this, "Save changes to the shader source before closing?"),
                             "Shader Editor", wxYES_NO | wxCANCEL | wxICON_QUESTION);
    question.SetYesNoLabels("&Save", "&Don't Save");
    const int answer = question.ShowModal();
    // Yes lets the panel close only if the save worked, so a cancelled file dialog keeps it open.
    // No closes without a save, and Cancel gives false.
    return answer == wxID_YES ? SaveGlsl() : answer == wxID_NO;
}
