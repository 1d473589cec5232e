#pragma once

#include <wx/string.h>

#include "app/Autosave.h"

class IAppFrame;
class IDocument;
struct DocumentType;

// Gives recovery copies back to the user. A copy that the user refuses is gone. One that cannot be read is
// set aside, with a line in the Error Output.
namespace Autosave {

// At start-up: the documents of earlier runs that no file leads to.
void RecoverDocuments(IAppFrame& frame);

// Before a file opens: opens a document from each of its copies that the user wants instead of the file's
// text, and returns the last one; null when there is none.
IDocument* OfferRecoveryForFile(IAppFrame& frame, const DocumentType& type, const wxString& path);

} // namespace Autosave
