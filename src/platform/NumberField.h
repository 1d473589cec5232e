#pragma once

class wxSpinCtrl;
class wxString;

// The text in a number field, to which the toolkit gives no access.
enum class NumberFieldEdit { Cut, Copy, Paste, SelectAll };
void EditNumberField(wxSpinCtrl& field, NumberFieldEdit edit);

// What a screen reader calls a field that has no label before it.
void NameNumberField(wxSpinCtrl& field, const wxString& name);
