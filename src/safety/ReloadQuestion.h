#pragma once

#include <set>

#include <wx/string.h>

// The open documents that show a file which has changed.
struct ChangedDocuments {
    int count = 0;
    bool haveUnsavedChanges = false;
    int scriptTabs = 0; // that a reload closes
    bool byThisProgram = false;
};

// All that have gone, since there is nothing to choose for each.
wxString LostFilesMessage(const std::set<wxString>& files);
wxString ReloadQuestion(const wxString& fileName, const ChangedDocuments& documents);
