#pragma once

#include <wx/string.h>

// Operations return success as a bool and leave a message: `return Fail(error, "...");`
inline bool Fail(wxString& error, const wxString& message) {
    error = message;
    return false;
}
