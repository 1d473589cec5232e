#pragma once

class wxSpinCtrl;
class wxTextEntryBase;

// Cut, Copy, Paste, Select All, Undo and Redo of the Edit menu, on one text; other commands do nothing.
void RunTextCommand(int command, wxTextEntryBase& text);
void RunTextCommand(int command, wxSpinCtrl& numberField); // which cannot undo
