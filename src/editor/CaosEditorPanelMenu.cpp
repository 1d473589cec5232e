#include "editor/CaosEditorPanel.h"

void CaosEditorPanel::OnRightDown(wxMouseEvent&) {}
