/*
 * Hands files dropped on text fields to a callback, and leaves dropped text to the toolkit.
 * TakeFilesFromFields walks the widgets below a window once and connects handlers to the fields it
 * finds. A drop then asks for the list of links; OnData passes on the files in it, or has DropText
 * ask for the text beside the link. For a one-line field, the end of the inserted text is kept on
 * the widget itself, so that TakeKeyboard can put the caret there.
 */
#include "platform/FieldDrops.h"

#include <gtk/gtk.h>

#include <wx/arrstr.h>
#include <wx/window.h>

namespace {

using OpenFiles = std::function<void(const wxArrayString&)>;

GdkAtom FileList() {
    return gdk_atom_intern_static_string("text/uri-list");
}

bool HasFileList(GdkDragContext* drag) {
    return g_list_find(gdk_drag_context_list_targets(drag), GDK_ATOM_TO_POINTER(FileList()));
}

// The field follows the mouse too: the list can turn out to be a link to a page, which is text.
gboolean OnMotion(GtkWidget* field, GdkDragContext* drag, int x, int y, guint time) {
    if (!HasFileList(drag)) return FALSE;
    GTK_WIDGET_GET_CLASS(field)->drag_motion(field, drag, x, y, time);
    // The class handler sets a status of its own, so this one has to come after it.
    gdk_drag_status(drag, GDK_ACTION_COPY, time);
    return TRUE;
}

gboolean OnDrop(GtkWidget* field, GdkDragContext* drag, int, int, guint time) {
    if (!HasFileList(drag)) return FALSE;
    gtk_drag_get_data(field, drag, FileList(), time);
    return TRUE;
}

wxArrayString FilesIn(GtkSelectionData* data) {
    wxArrayString files;
    char** links = gtk_selection_data_get_uris(data);
    for (char** link = links; link && *link; ++link) {
        // Escapes are resolved, so "a%20b" becomes "a b"; a link that is no file URI gives null
        // and is left out.
        char* path = g_filename_from_uri(*link, nullptr, nullptr);
        if (path) files.push_back(wxString(path, wxConvFile));
        g_free(path);
    }
    g_strfreev(links);
    return files;
}

// The text beside a link to a page.
void DropText(GtkWidget* field, GdkDragContext* drag, int x, int y, guint time) {
    // The field's own text targets stand before the added one for links, so the list is found only
    // when no text is offered.
    if (gtk_drag_dest_find_target(field, drag, nullptr) == FileList())
        gtk_drag_finish(drag, FALSE, FALSE, time); // it has none
    else
        GTK_WIDGET_GET_CLASS(field)->drag_drop(field, drag, x, y, time);
}

void OnData(GtkWidget* field, GdkDragContext* drag, int x, int y, GtkSelectionData* data, guint, guint time,
            const OpenFiles* open) {
    if (gtk_selection_data_get_target(data) != FileList()) return; // the field takes the text
    // Keeps the toolkit from inserting the paths, and TakeKeyboard from running.
    g_signal_stop_emission_by_name(field, "drag-data-received");
    const wxArrayString files = FilesIn(data);
    if (files.empty()) return DropText(field, drag, x, y, time);
    // Ends the drag first, so that its source need not wait for the callback.
    gtk_drag_finish(drag, TRUE, FALSE, time);
    (*open)(files);
}

constexpr char endKey[] = "end-of-inserted-text";

void OnInserted(GObject* line, const char*, int, const int* end) {
    g_object_set_data(line, endKey, GINT_TO_POINTER(*end));
}

// Text that is moved within the line disappears from its old place only afterwards.
void OnDeleted(GObject* line, int start, int end) {
    const int insertedEnd = GPOINTER_TO_INT(g_object_get_data(line, endKey));
    // With inserted text ending at 12, removing 2 to 5 before it gives 9; a removal further on
    // changes nothing.
    if (end <= insertedEnd) g_object_set_data(line, endKey, GINT_TO_POINTER(insertedEnd - (end - start)));
}

// Else the next key would replace the text where it came from.
void TakeKeyboard(GtkWidget* field) {
    if (!GTK_IS_ENTRY(field)) return gtk_widget_grab_focus(field);
    gtk_entry_grab_focus_without_selecting(GTK_ENTRY(field));
    const int end = GPOINTER_TO_INT(g_object_get_data(G_OBJECT(field), endKey));
    gtk_editable_set_position(GTK_EDITABLE(field), end); // the toolkit leaves the caret where it was
}

void ForgetOpen(gpointer open, GClosure*) {
    delete static_cast<OpenFiles*>(open);
}

void TakeFiles(GtkWidget* widget, gpointer open) {
    if (GTK_IS_ENTRY(widget) || GTK_IS_TEXT_VIEW(widget)) {
        gtk_drag_dest_add_uri_targets(widget);
        g_signal_connect(widget, "drag-motion", G_CALLBACK(OnMotion), nullptr);
        g_signal_connect(widget, "drag-drop", G_CALLBACK(OnDrop), nullptr);
        // Each field owns a copy, deleted with the connection, so the caller's function need not
        // outlive the call.
        g_signal_connect_data(widget, "drag-data-received", G_CALLBACK(OnData),
                              new OpenFiles(*static_cast<const OpenFiles*>(open)), ForgetOpen, {});
        g_signal_connect_after(widget, "drag-data-received", G_CALLBACK(TakeKeyboard), nullptr);
        if (!GTK_IS_ENTRY(widget)) return;
        g_signal_connect_after(widget, "insert-text", G_CALLBACK(OnInserted), nullptr);
        g_signal_connect_after(widget, "delete-text", G_CALLBACK(OnDeleted), nullptr);
    } else if (GTK_IS_CONTAINER(widget)) {
        gtk_container_forall(GTK_CONTAINER(widget), TakeFiles, open);
    }
}

} // namespace

void TakeFilesFromFields(const wxWindow& window, const OpenFiles& open) {
    TakeFiles(window.GetHandle(), const_cast<OpenFiles*>(&open));
}
