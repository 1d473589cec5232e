#include "editor/CaosEditorPanel.h"

void CaosEditorPanel::OnDwellStart(wxStyledTextEvent&) {}

void CaosEditorPanel::OnPopupTimer(wxTimerEvent&) {}

void CaosEditorPanel::ClosePopup() {}
