#pragma once

#include <algorithm>
#include <vector>

#include "window/IDocument.h"

// When somebody else has changed a document's file since it was read, only the document has the old text. It
// counts as modified then.
inline void KeepOpenText(IDocument& document) {
    const std::vector<DocumentFile> files = document.GetFiles();
    const bool isOnlyHere = std::ranges::any_of(files, [&](const DocumentFile& file) {
        return file.state && document.HoldsPath(file.path) && *file.state != ReadFileState(file.path);
    });
    if (isOnlyHere) document.MarkModified();
}

// The question about all that would be lost.
inline bool MayClose(IDocument& document) {
    KeepOpenText(document);
    return document.ConfirmClose();
}
