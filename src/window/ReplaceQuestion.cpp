/*
 * Decides whether a file may be overwritten by comparing its present state with the known one, and
 * asks if they differ.
 */
#include "window/ReplaceQuestion.h"

#include <wx/msgdlg.h>

bool MayReplaceFile(wxWindow* parent, const wxString& title, const wxString& path,
                    const std::optional<FileState>& known) {
    if (!known) return true;
    const FileState now = ReadFileState(path);
    // A file that no longer exists has nothing to lose, so it is written without a question.
    return !now.exists || now == *known || ConfirmReplacing(parent, title);
}

bool ConfirmReplacing(wxWindow* parent, const wxString& title) {
    const wxString question = wxString::Format(
        "'%s' has changes on disk that your version does not have. Replace it with your version?", title);
    return wxMessageBox(question, "File Changed", wxYES_NO | wxNO_DEFAULT | wxICON_WARNING, parent) == wxYES;
}
