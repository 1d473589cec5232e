#pragma once

#include <functional>
#include <optional>
#include <span>

#include <wx/string.h>

#include "app/Autosave.h"
#include "window/IDocument.h"

class IAppFrame;

// How unsaved work of a type comes back.
struct RecoveryWords {
    std::optional<RecoveryKind> copies; // none: the type has no copies
    const char* noun = "";              // in the questions, before the title
    const char* startCaption = nullptr; // none: another type offers its copies at the start
    const char* openCaption = "";
};

// One row for each type of document: all that opening, New, the dialogs and recovery need to know of it. The
// rest asks the document itself.
struct DocumentType {
    DocumentKind kind;
    const char* extensions; // in lower case, separated by semicolons
    const char* fileTypes;  // for the Open dialog
    // None: files that become something else, which has a type of its own.
    IDocument* (*make)(wxWindow* parent, IAppFrame& frame, int number) = nullptr;
    const char* openFailure =
        "";             // with the path and the reason that IDocument::LoadFile gives, or that alone
    int newCommand = 0; // of the File menu
    void (*createNew)(IAppFrame& frame) = nullptr;
    RecoveryWords recovery = {};
};

std::span<const DocumentType> DocumentTypes();
// Files that belong to no other type are scripts.
const DocumentType& FindDocumentType(const wxString& extension);
// All types for the Open dialog, first those of this program together.
wxString OpenableFileTypes();

// An empty document; the title may be left out.
IDocument* NewDocument(IAppFrame& frame, DocumentKind kind, const wxString& title);
// A new document in front of the others; null, and no window, when it can't be filled.
IDocument* LoadDocument(IAppFrame& frame, const DocumentType& type,
                        const std::function<bool(IDocument&)>& fill);
