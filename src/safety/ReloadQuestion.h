#pragma once

#include <wx/string.h>

// The open documents that show a file which has changed.
struct ChangedDocuments {
    int count = 0;
    bool haveUnsavedChanges = false;
    int scriptTabs = 0; // that a reload closes
    bool byThisProgram = false;
};

wxString ReloadQuestion(const wxString& fileName, const ChangedDocuments& documents);
