/*
 * Blocks the field's handlers of the buffer's "changed" signal from the beginning of a user action
 * to its end, then emits the signal once.
 */
#include "platform/WholeEdits.h"

#include <gtk/gtk.h>

#include <wx/textctrl.h>

namespace {

// Matches handlers by signal and by the field as their data, so other listeners of "changed" still
// hear of each step.
constexpr auto ofTheField = static_cast<GSignalMatchType>(G_SIGNAL_MATCH_ID | G_SIGNAL_MATCH_DATA);

guint ChangedSignal() {
    return g_signal_lookup("changed", GTK_TYPE_TEXT_BUFFER);
}

void OnBegin(GtkTextBuffer* text, wxTextEntry* field) {
    g_signal_handlers_block_matched(text, ofTheField, ChangedSignal(), 0, nullptr, nullptr, field);
}

void OnEnd(GtkTextBuffer* text, wxTextEntry* field) {
    g_signal_handlers_unblock_matched(text, ofTheField, ChangedSignal(), 0, nullptr, nullptr, field);
    // Comes after the unblocking, or the field would miss it. It is sent even when the action has
    // changed nothing.
    g_signal_emit(text, ChangedSignal(), 0);
}

} // namespace

void TellOfWholeEdits(wxTextCtrl& field) {
    GtkWidget* view = gtk_bin_get_child(GTK_BIN(field.GetHandle())); // inside its scroll bars
    GtkTextBuffer* text = gtk_text_view_get_buffer(GTK_TEXT_VIEW(view));
    wxTextEntry* entry = &field; // as which the toolkit follows it
    g_signal_connect(text, "begin-user-action", G_CALLBACK(OnBegin), entry);
    g_signal_connect(text, "end-user-action", G_CALLBACK(OnEnd), entry);
}
