#pragma once

class IAppFrame;
class IDocument;

// Loads a document again from its own file. `kind` names it in the messages. `ask`: before unsaved changes
// are dropped.
void ReloadFromDisk(IAppFrame& frame, IDocument& document, const char* kind, bool ask);
