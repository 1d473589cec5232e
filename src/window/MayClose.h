#pragma once

#include <algorithm>
#include <vector>

#include "window/IDocument.h"

// When a document's file has gone, only the document has its text. It counts as modified then. A file that
// somebody has changed is no reason: a text that nobody edited here is not the user's to lose.
inline void KeepOpenText(IDocument& document) {
    const std::vector<DocumentFile> files = document.GetFiles();
    const bool isOnlyHere = std::ranges::any_of(
        files, [](const DocumentFile& file) { return file.state && !ReadFileState(file.path).exists; });
    if (isOnlyHere) document.MarkModified();
}

// The question about all that would be lost.
inline bool MayClose(IDocument& document) {
    KeepOpenText(document);
    return document.ConfirmClose();
}
