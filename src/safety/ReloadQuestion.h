#pragma once

#include <wx/string.h>

// The open documents that show a file which another program has changed.
struct ChangedDocuments {
    int count = 0;
    bool haveUnsavedChanges = false;
    int scriptTabs = 0; // that a reload closes
};

wxString ReloadQuestion(const wxString& fileName, const ChangedDocuments& documents);
