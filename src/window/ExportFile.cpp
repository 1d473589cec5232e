#include "window/ExportFile.h"

#include <wx/msgdlg.h>

#include "app/FileBytes.h"
#include "app/LogCollector.h"

bool ExportFile(wxWindow* parent, const wxString& path, std::string_view bytes) {
    wxString error;
    {
        const LogCollector log;
        if (AtomicWriteFile(path, bytes, error)) return true;
        error += log.messages;
    }
    wxMessageBox(error, "Export Failed", wxOK | wxICON_ERROR, parent);
    return false;
}

bool ExportFile(wxWindow* parent, const wxString& path, const std::vector<std::uint8_t>& bytes) {
    return ExportFile(parent, path,
                      std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
}
