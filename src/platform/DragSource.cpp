/*
 * Looks for the drag's source widget at or below the window's own.
 */
#include "platform/DragSource.h"

#include <gtk/gtk.h>

#include <wx/dnd.h>
#include <wx/window.h>

bool IsDraggedWithin(const wxDropTarget& target, const wxWindow& window) {
    // Null when the drag comes from another program.
    GtkWidget* source = target.m_dragContext ? gtk_drag_get_source_widget(target.m_dragContext) : nullptr;
    GtkWidget* own = window.GetHandle();
    return source && (source == own || gtk_widget_is_ancestor(source, own));
}
