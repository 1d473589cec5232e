#pragma once

#include <string>

#include <wx/string.h>

#include "formats/CobDocument.h"

// A remover is a Creatures 1 file with nothing but the remove script of an agent, which it runs at once.

bool ExportRemover(const wxString& path, const CobDocument& document, int agent, wxString& error);
// The remove script in such a file.
bool ReadRemover(const wxString& path, std::string& script, wxString& error);
