#include "platform/ChildWindows.h"

#include <algorithm>
#include <functional>
#include <utility>

#include <gtk/gtk.h>

#include <wx/window.h>

namespace {

void PaintChild(GtkWidget* parent, GdkWindow* window, cairo_t* cairo) {
    gpointer owner = nullptr;
    gdk_window_get_user_data(window, &owner);
    if (owner && GTK_IS_WIDGET(owner) && gtk_widget_get_parent(GTK_WIDGET(owner)) == parent)
        gtk_container_propagate_draw(GTK_CONTAINER(parent), GTK_WIDGET(owner), cairo);
}

bool Covers(GdkWindow* window, const GdkRectangle& area) {
    GdkRectangle place;
    gdk_window_get_geometry(window, &place.x, &place.y, &place.width, &place.height);
    GdkRectangle common;
    return gdk_window_is_visible(window) && gdk_rectangle_intersect(&place, &area, &common) &&
           gdk_rectangle_equal(&common, &area);
}

// Whether nothing can be seen of the window in the area, because one in front of it covers it.
bool IsCovered(const GList* item, const GdkRectangle& area) {
    GdkRectangle place, seen;
    GdkWindow* window = GDK_WINDOW(item->data);
    gdk_window_get_geometry(window, &place.x, &place.y, &place.width, &place.height);
    if (!gdk_rectangle_intersect(&place, &area, &seen)) return true;
    for (const GList* front = item->prev; front; front = front->prev)
        if (Covers(GDK_WINDOW(front->data), seen)) return true;
    return false;
}

// The toolkit paints children in the order of their creation; clicks go by the order of the windows.
gboolean PaintChildren(GtkWidget* parent, cairo_t* cairo, gpointer) {
    GdkRectangle area;
    if (!gdk_cairo_get_clip_rectangle(cairo, &area)) return TRUE;
    GList* frontToBack = gdk_window_get_children(gtk_widget_get_window(parent));
    for (const GList* item = g_list_last(frontToBack); item; item = item->prev)
        if (!IsCovered(item, area)) PaintChild(parent, GDK_WINDOW(item->data), cairo);
    g_list_free(frontToBack);
    return TRUE;
}

constexpr char stackedKey[] = "lists-children-as-stacked";

decltype(GtkContainerClass::forall) listAsCreated = nullptr;

void AddTo(GtkWidget* child, gpointer children) {
    static_cast<std::vector<GtkWidget*>*>(children)->push_back(child);
}

// The toolkit looks for the target of a drag in this list, where the last child counts as the frontmost.
void ListChildren(GtkContainer* parent, gboolean withInternal, GtkCallback visit, gpointer data) {
    if (!g_object_get_data(G_OBJECT(parent), stackedKey) || !gtk_widget_get_realized(GTK_WIDGET(parent)))
        return listAsCreated(parent, withInternal, visit, data);
    std::vector<GtkWidget*> children;
    listAsCreated(parent, withInternal, AddTo, &children);
    GList* frontToBack = gdk_window_get_children(gtk_widget_get_window(GTK_WIDGET(parent)));
    std::ranges::stable_sort(children, std::greater(), [&](GtkWidget* child) {
        return g_list_index(frontToBack, gtk_widget_get_window(child));
    });
    g_list_free(frontToBack);
    for (GtkWidget* child : children)
        visit(child, data);
}

} // namespace

void PaintChildrenAsStacked(wxWindow& parent) {
    // With scroll bars, the window's own handle is what lies around the children.
    g_signal_connect(parent.m_wxwindow, "draw", G_CALLBACK(PaintChildren), nullptr);
}

void DropOnFrontmostChild(wxWindow& parent) {
    g_object_set_data(G_OBJECT(parent.m_wxwindow), stackedKey, parent.m_wxwindow);
    GtkContainerClass* type = GTK_CONTAINER_GET_CLASS(parent.m_wxwindow);
    if (!listAsCreated) listAsCreated = std::exchange(type->forall, ListChildren);
}

void StackWindows(const std::vector<wxWindow*>& backToFront) {
    for (wxWindow* window : backToFront)
        if (GdkWindow* handle = gtk_widget_get_window(window->GetHandle())) gdk_window_raise(handle);
    if (!backToFront.empty()) backToFront.front()->GetParent()->Refresh();
}
