#pragma once

#include <string>

#include <wx/string.h>

#include "app/Utf8Text.h"

// Operations return success as a bool and leave a message: `return Fail(error, "...");`
inline bool Fail(wxString& error, const wxString& message) {
    error = message;
    return false;
}

// How a message goes on when a lower level has said why it failed; empty when it has not.
inline wxString ReasonLine(const std::string& reason) {
    return reason.empty() ? wxString() : "Reason: " + DecodeUtf8Text(reason);
}
