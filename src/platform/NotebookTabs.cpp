#include "platform/NotebookTabs.h"

#include <gtk/gtk.h>

#include <wx/notebook.h>

int WidthOfTabs(const wxNotebook& notebook) {
    GtkNotebook* widget = GTK_NOTEBOOK(notebook.GetHandle());
    const gboolean isScrollable = gtk_notebook_get_scrollable(widget);
    gtk_notebook_set_scrollable(widget, FALSE); // else one tab and two arrows are enough for it
    int width = 0;
    gtk_widget_get_preferred_width(GTK_WIDGET(widget), &width, nullptr);
    gtk_notebook_set_scrollable(widget, isScrollable);
    return width;
}
