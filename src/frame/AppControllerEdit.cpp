#include "frame/AppController.h"

void AppController::FindNext(wxStyledTextCtrl&, const wxString&, int, bool) {}

void AppController::OnFindDialogEvent(wxFindDialogEvent&) {}
