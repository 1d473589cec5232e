#pragma once

class wxTextCtrl;

// A field of several lines tells of each edit once, when it is over. The toolkit alone tells of a removed
// selection first, and then while it still inserts: a program that changes the text there crashes.
void TellOfWholeEdits(wxTextCtrl& field);
