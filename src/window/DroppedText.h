#pragma once

class wxStyledTextCtrl;

// Text that is dropped on the control from elsewhere is copied. A move would take it away from its script,
// even when the control is read-only. What the middle button pastes brings the keyboard along.
void TakeTextByMouse(wxStyledTextCtrl& control);
