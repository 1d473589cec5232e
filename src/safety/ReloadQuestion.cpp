/*
 * Puts together the texts about open files that have gone or changed, adding just the clauses that
 * apply.
 */
#include "safety/ReloadQuestion.h"

#include <wx/filename.h>

wxString LostFilesMessage(const std::set<wxString>& files) {
    if (files.size() == 1)
        return "'" + wxFileName(*files.begin()).GetFullName() +
               "' is no longer on disk. Its text stays open here.";
    return wxString::Format("%zu open files are no longer on disk. Their texts stay open here.",
                            files.size());
}

wxString ReloadQuestion(const wxString& fileName, const ChangedDocuments& documents) {
    // Binds by position, so the names must follow the order of the struct's members; swapping the
    // two integers would still compile.
    const auto& [count, haveUnsavedChanges, scriptTabs, byThisProgram] = documents;
    wxString question = "'" + fileName + "' was modified";
    if (!byThisProgram) question += " outside the editor";
    if (count > 1) question += wxString::Format(" and is open in %d tabs", count);
    question += ".";
    if (haveUnsavedChanges) question += "\nYour unsaved changes will be lost.";
    if (scriptTabs > 0)
        question += wxString::Format("\nReloading will also close %d related editor tab%s.", scriptTabs,
                                     scriptTabs == 1 ? "" : "s");
    // A count of 2 asks about "all of them", a count of 1 about "the file".
    return question + (count > 1 ? "\n\nReload all of them?" : "\n\nReload the file?");
}
