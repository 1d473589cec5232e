#pragma once

#include <vector>

#include "window/IAppFrame.h"
#include "window/IDocument.h"

// Look-ups over the list of all documents. A kind is the type of its panel; IDocument stands for all of them.

template <typename Panel>
std::vector<Panel*> DocumentsOf(IAppFrame& frame) {
    std::vector<Panel*> documents;
    for (int i = 0; i < frame.GetDocumentCount(); ++i)
        if (auto* document = dynamic_cast<Panel*>(frame.GetDocument(i))) documents.push_back(document);
    return documents;
}

// Null when the active document is of another kind.
template <typename Panel>
Panel* ActiveDocumentOf(IAppFrame& frame) {
    return dynamic_cast<Panel*>(frame.GetDocument(frame.GetActiveDocumentIndex()));
}

// Counts the documents of this kind only.
template <typename Panel>
Panel* NthDocumentOf(IAppFrame& frame, int index) {
    const std::vector<Panel*> documents = DocumentsOf<Panel>(frame);
    return index >= 0 && index < static_cast<int>(documents.size()) ? documents[index] : nullptr;
}

// The document with this path, which comes to the front; null when none has it.
template <typename Panel>
Panel* ShowDocumentOf(IAppFrame& frame, const wxString& path) {
    for (int i = 0; i < frame.GetDocumentCount(); ++i) {
        auto* document = dynamic_cast<Panel*>(frame.GetDocument(i));
        if (!document || !document->HoldsPath(path)) continue;
        frame.ActivateDocument(i);
        return document;
    }
    return nullptr;
}
