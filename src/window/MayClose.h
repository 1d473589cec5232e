#pragma once

#include <algorithm>
#include <vector>

#include "window/IDocument.h"

// Whether somebody has removed a document's file, so that only the document has its text.
inline bool HasLostFile(const IDocument& document) {
    const std::vector<DocumentFile> files = document.GetFiles();
    return std::ranges::any_of(
        files, [](const DocumentFile& file) { return file.state && !ReadFileState(file.path).exists; });
}

// Such a document counts as modified. A file that somebody has changed is no reason: a text that nobody
// edited here is not the user's to lose.
inline void KeepOpenText(IDocument& document) {
    if (HasLostFile(document)) document.MarkModified();
}

// The question about all that would be lost.
inline bool MayClose(IDocument& document) {
    KeepOpenText(document);
    return document.ConfirmClose();
}
