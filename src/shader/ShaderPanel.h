#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <thread>
#include <vector>

#include <wx/panel.h>

#include "app/RecoveryCopy.h"
#include "window/IDocument.h"
#include "window/LastFocus.h"
#include "window/OwnFile.h"

class IAppFrame;
struct ShaderBuildResult;
class wxSizer;
class wxStyledTextCtrl;
class wxTextCtrl;

// Edits the source of a fragment shader, and builds the pack that the game loads. The source comes from a
// file of its own, or out of a pack: then a save asks for a file and leaves the pack alone.
class ShaderPanel : public wxPanel, public IDocument {
public:
    // `number` is unique within the process; it names the recovery copy of a shader without a file.
    ShaderPanel(wxWindow* parent, IAppFrame& frame, int number);

    // Each says in the log of the panel how it ended; a failure leaves the document as it was.
    bool OpenGlslFile(const wxString& path);
    bool OpenPackFile(const wxString& path);
    // The pack need not be a file: `path` is whatever others find this document by.
    bool LoadPack(std::span<const std::uint8_t> file, const wxString& name, const wxString& path);
    wxString GetLog() const;
    bool SaveGlsl(); // asks for a file when there is none for this shader
    // False without an error: the user has kept what somebody else wrote there.
    bool SaveGlslFile(const wxString& path, wxString& error);

    void SetFocus() override; // where the user was, else the source: typing does not go over the name

    DocumentKind GetKind() const override { return DocumentKind::Shader; }
    wxWindow* GetPanel() override { return this; }
    wxString GetDocumentTitle() const override { return title; }
    bool LoadFile(const wxString& path, wxString& error) override;
    bool Recover(const AutosaveInfo& copy, wxString& error) override;
    wxString GetDocumentPath() const override { return documentPath; }
    bool HoldsPath(const wxString& path) const override;
    std::vector<DocumentFile> GetFiles() const override { return glsl.List(); }
    TextOnDisk LookAtDisk(ReadOnce&) override;
    wxString GetReloadSource() const override { return glsl.path; }
    bool IsModified() const override;
    bool UsesFileMenu() const override { return false; }
    void Save(bool mayAskForFile) override;
    void SaveAs() override;
    void Reload(bool ask) override;
    bool ConfirmClose() override;
    void ApplyPreferences(const ThemeColors& colours) override { ApplyTheme(colours); }
    void MarkModified() override;
    void KeepUnsavedWork() override { recovery.Keep(); }

private:
    void BuildUI();
    void AddPackButtons(wxSizer& column);
    void ApplyTheme(const ThemeColors& colours);
    void AppendMessage(const wxString& text);
    wxString GetShaderName() const; // may be empty
    // A shader that has got another name since is a new one, unless the file is called so: it keeps the
    // source of the first.
    bool HasItsFile() const;

    void OnOpen();
    void OpenSource(const std::vector<std::uint8_t>& source, const wxString& name);
    void SourceChanged();
    wxString WriteRecoveryCopy();
    bool SaveGlslAs();
    bool ReportSave(const wxString& path);

    // A build runs on a thread of its own; whoever needs the pack says what follows once it is there.
    void Compile(std::function<void()> whenBuilt);
    void TakeBuild(const std::string& source, const ShaderBuildResult& result);
    void UsePack(std::function<void()> use); // builds it first when the source has changed
    bool HasPack() const { return !pack.empty() && !compiling; }
    bool CanInstall() const;
    bool MayInstallTo(const wxString& path); // asks before the pack of another shader goes
    void InstallToGame();
    void ReloadShadersInGame();
    void SavePack();
    void ExportAgent();

    IAppFrame& frame;
    const int number;
    const LastFocus lastFocus{*this};
    wxTextCtrl* nameField = nullptr;
    wxStyledTextCtrl* sourceEditor = nullptr;
    wxStyledTextCtrl* diagnosticsView = nullptr;
    wxString title = "Untitled Shader";
    wxString documentPath; // what it was opened from
    OwnFile glsl;          // where a save goes
    wxString nameInFile;   // the shader's name when that was read or written
    RecoveryCopy recovery;

    std::vector<std::uint8_t> pack; // empty when the last build failed or there was none
    std::string compiledSource;     // what it was built from
    wxString installedPath;         // where the game has it
    bool compiling = false;
    std::jthread build; // the last member: it uses the others until it ends
};
