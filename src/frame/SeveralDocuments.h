#pragma once

#include <functional>

class IAppFrame;
class IDocument;

// What is done to several documents, whatever their kinds. A question brings its document into view.

// Save All: documents that have no file yet stay as they are. Asks before it writes files again that somebody
// has removed.
void SaveModifiedDocuments(IAppFrame& frame);

// Close All, or all but one and the document that it belongs to: closes each document as soon as it may go,
// the newest of each kind first. False: the user cancelled, and what is still open stays.
bool CloseDocuments(IAppFrame& frame, const IDocument* except = nullptr);

// Before the program closes: false when the user cancelled. Closes nothing. `lastQuestion` comes after the
// documents, and is followed by those that arrived while it stood.
bool ConfirmUnsavedDocuments(IAppFrame& frame, std::function<bool()> lastQuestion);
