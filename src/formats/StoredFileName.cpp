/*
 * Decodes a stored name and takes it apart as a Windows path: from C:\art\Eggs.C16 come c16 and
 * Eggs.C16.
 */
#include "formats/StoredFileName.h"

#include <wx/filename.h>

#include "app/CreaturesText.h"

namespace {

// Splits at both kinds of slash.
wxFileName Split(const std::string& name) {
    return wxFileName(DecodeCreaturesText(name), wxPATH_WIN);
}

} // namespace

wxString StoredFileExtension(const std::string& name) {
    return Split(name).GetExt().Lower();
}

wxString BareStoredName(const std::string& name) {
    return Split(name).GetFullName();
}
