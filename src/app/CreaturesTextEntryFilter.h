#pragma once

#include <string>

class wxTextEntry;
class wxWindow;

// Call when the user changed a text field or the text of a combo box. True puts the new text into `value`.
// False means that the games cannot store it: the field shows `value` again, the user is told right after
// the event, and the edit is to be dropped.
bool CreaturesTextEntryFilter(wxTextEntry& field, std::string& value, wxWindow* parent);
