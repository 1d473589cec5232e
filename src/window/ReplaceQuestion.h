#pragma once

#include <optional>

#include <wx/string.h>

#include "app/FileState.h"

class wxWindow;

// Before a document writes over a file: asks when somebody else has changed it since the document knew it in
// the given state. False: it must not be written, and the user needs no further message.
bool MayReplaceFile(wxWindow* parent, const wxString& title, const wxString& path,
                    const std::optional<FileState>& known);

// The question itself, for content that is more than a file's state can tell.
bool ConfirmReplacing(wxWindow* parent, const wxString& title);
