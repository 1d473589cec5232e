/*
 * Reaches the GTK widget inside a wxSpinCtrl for its accessible name and its text editing. Both
 * functions hold nothing between calls and need a field whose widget has been created.
 */
#include "platform/NumberField.h"

#include <gtk/gtk.h>

#include <wx/spinctrl.h>

void NameNumberField(wxSpinCtrl& field, const wxString& name) {
    atk_object_set_name(gtk_widget_get_accessible(field.GetHandle()), name.utf8_str());
}

void EditNumberField(wxSpinCtrl& field, NumberFieldEdit edit) {
    GtkEditable* text = GTK_EDITABLE(field.GetHandle());
    switch (edit) {
    case NumberFieldEdit::Cut:
        return gtk_editable_cut_clipboard(text);
    case NumberFieldEdit::Copy:
        return gtk_editable_copy_clipboard(text);
    case NumberFieldEdit::Paste:
        return gtk_editable_paste_clipboard(text);
    case NumberFieldEdit::SelectAll:
        // An end of -1 stands for the end of the text.
        return gtk_editable_select_region(text, 0, -1);
    }
}
