#pragma once

#include <wx/string.h>

class CaosEditorPanel;
class IAppFrame;

// Gives recovery copies back to the user. A copy that the user refuses is gone. One that cannot be read is
// set aside, with a line in the Error Output.
namespace Autosave {

// At start-up: the untitled scripts of earlier runs.
void RecoverDocuments(IAppFrame& frame);

// Before a file opens: true when the user wants the text of its copy instead of the file's. The copy stays
// until `HandOver`.
bool OfferRecoveryForFile(IAppFrame& frame, const wxString& path, wxString& text, wxString& basePath);

// Makes the copy that of an editor that holds its text. It protects the work until the editor has written a
// copy of its own, and goes when the document is saved or closed.
void HandOver(const wxString& basePath, CaosEditorPanel& editor);

} // namespace Autosave
