#pragma once

class wxSpinCtrl;

// The text in a number field, to which the toolkit gives no access.
enum class NumberFieldEdit { Cut, Copy, Paste, SelectAll };
void EditNumberField(wxSpinCtrl& field, NumberFieldEdit edit);
