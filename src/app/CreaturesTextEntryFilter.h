#pragma once

#include <string>

class wxTextCtrl;
class wxWindow;

// Call when the user changed a text field. True puts the new text into `value`. False means that the games
// cannot store it: the field shows `value` again, the user was told, and the edit is to be dropped.
bool CreaturesTextEntryFilter(wxTextCtrl* control, std::string& value, wxWindow* parent);
