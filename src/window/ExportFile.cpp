/*
 * Writes bytes to a path through `OwnFile`, which gets the atomic write as a callback, and shows a
 * message box on failure.
 */
#include "window/ExportFile.h"

#include <wx/msgdlg.h>

#include "app/FileBytes.h"
#include "window/OwnFile.h"

bool ExportFile(IAppFrame& frame, wxWindow* parent, const wxString& path, std::string_view bytes) {
    wxString error;
    // Captures by reference, so a failed write leaves its reason in the `error` shown below.
    const auto write = [&] { return AtomicWriteFile(path, bytes, error); };
    if (OwnFile().Write(frame, path, write, error)) return true;
    wxMessageBox(error, "Export Failed", wxOK | wxICON_ERROR, parent);
    return false;
}

bool ExportFile(IAppFrame& frame, wxWindow* parent, const wxString& path,
                const std::vector<std::uint8_t>& bytes) {
    return ExportFile(frame, parent, path,
                      std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
}
