#pragma once

class IAppFrame;
class IDocument;

// Whether a document can be loaded again from its own file, and the user wants it: `ask` before unsaved
// changes are dropped. `kind` names it in the messages.
bool MayReloadFromDisk(IAppFrame& frame, IDocument& document, const char* kind, bool ask);

// Loads a document again from its own file. `kind` names it in the messages. `ask`: before unsaved changes
// are dropped.
void ReloadFromDisk(IAppFrame& frame, IDocument& document, const char* kind, bool ask);
