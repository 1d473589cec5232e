#pragma once

#include <wx/fdrepdlg.h>
#include <wx/weakref.h>

class CaosEditorPanel;
class IAppFrame;
class wxEvtHandler;
class wxStyledTextCtrl;

// Find, Find Next and Replace. The Find window goes on to search the script for which it was opened; the
// Replace window works on the one in front.
class FindReplace {
public:
    explicit FindReplace(IAppFrame& frame) : frame(frame) {}
    ~FindReplace();

    // The dialog sends what the user wants to the main window.
    void BindDialogEvents(wxEvtHandler& handler);
    void OpenDialog(bool replace);
    void FindAgain();

private:
    void OnDialogEvent(wxFindDialogEvent& event);
    void BringToFront(CaosEditorPanel& editor);
    void CloseDialog();
    void Search(wxStyledTextCtrl& control, const wxFindDialogEvent& event);
    CaosEditorPanel* DialogTarget();
    void FindNext(wxStyledTextCtrl& control, const wxString& text, int flags, bool forward);
    void UncoverMatch(wxStyledTextCtrl& control); // moves the dialog when it covers the selected match
    void ReplaceAll(wxStyledTextCtrl& control, const wxString& text, const wxString& replacement, int flags);
    void ShowResult(const wxString& text, const wxString& caption);

    IAppFrame& frame;
    wxFindReplaceData data{wxFR_DOWN}; // as "Find Next"
    wxWeakRef<wxFindReplaceDialog> dialog;
    int targetId = -1;        // document id of the script that the dialog works on
    bool hasSearched = false; // and the dialog has had the keyboard since
};
