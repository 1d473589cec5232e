#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include <wx/string.h>

#include "app/FileState.h"

// A recovery copy: the files `basePath` + ".autosave" and `basePath` + ".autosave.meta".
struct AutosaveInfo {
    wxString basePath;
    wxString documentPath; // empty for an untitled document
    wxString title;
    wxString time;                 // for the user to read
    wxString kind;                 // "Agent", "C1" or "C2"; empty for all others
    std::vector<wxString> details; // what else the document needs to know when it comes back
    FileState fileState;           // of its file, as the document knew it; untold: that of a missing file
    bool isInUse = false;          // by another program that still runs
};

// Whose unsaved work a copy is.
enum class RecoveryKind { Script, Cob, Agent, Patch, Shader };

// Recovery copies of documents with unsaved changes. Nothing here shows or logs a message: frame/Recovery
// asks the user.
namespace Autosave {

// What the names of their files begin with, in the order of RecoveryKind.
inline constexpr const char* KindNames[] = {"", "cob_", "agent_", "patch_", "shader_"};

// Where the copies lie; only the user can read it. Made when it is missing.
wxString Folder();

// Base paths, also of the copies that earlier versions wrote. An untitled number is unique for its kind
// within the process.
wxString PathForDocument(const wxString& path, RecoveryKind kind = RecoveryKind::Script);
wxString PathForUntitled(int number, RecoveryKind kind = RecoveryKind::Script);
wxString PathFor(RecoveryKind kind, const wxString& path,
                 int untitledNumber); // without a path it is untitled

// The first of `basePath` and its neighbours where no copy lies: several documents can have one file.
wxString FreePath(const wxString& basePath);

// On failure the previous copy stays.
bool Write(const wxString& basePath, const wxString& text, const wxString& documentPath,
           const wxString& title, const std::vector<wxString>& details = {},
           const std::optional<FileState>& fileState = {});
bool WriteBinary(const wxString& basePath, const std::vector<std::uint8_t>& bytes,
                 const wxString& documentPath, const wxString& title, const wxString& kind,
                 const std::vector<wxString>& details = {}, const std::optional<FileState>& fileState = {});

bool ReadInfo(const wxString& basePath, AutosaveInfo& info);
wxString ContentPath(const wxString& basePath);
// The copies of one kind that earlier runs left behind.
std::vector<AutosaveInfo> FindForFile(RecoveryKind kind, const wxString& path); // by any of its names
std::vector<AutosaveInfo> FindUntitled(RecoveryKind kind); // also those whose file has gone
// Waits until the copy would outlast a power cut.
void Flush(const wxString& basePath);
void Remove(const wxString& basePath);

// For a copy that could not be opened: keeps its content under another name, which no start offers again,
// and returns that path. The description stands beside it.
wxString SetAside(const wxString& basePath);

// Keeps the untitled copies of two processes apart.
wxString ProcessTag();

} // namespace Autosave
