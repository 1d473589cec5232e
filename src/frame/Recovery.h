#pragma once

#include <optional>

#include <wx/string.h>

#include "safety/Autosave.h"

class IAppFrame;
class IDocument;
struct DocumentType;

// Gives recovery copies back to the user. A copy that the user refuses is gone. One that cannot be read is
// set aside, with a line in the Error Output.
namespace Autosave {

// At start-up: the untitled documents of earlier runs.
void RecoverDocuments(IAppFrame& frame);

// Before a file opens: its copy, when the user wants that one's text instead of the file's.
std::optional<AutosaveInfo> OfferRecoveryForFile(IAppFrame& frame, const DocumentType& type,
                                                 const wxString& path);

// Opens a document from its copy; null when that fails.
IDocument* OpenRecovered(IAppFrame& frame, const DocumentType& type, const AutosaveInfo& copy);

} // namespace Autosave
