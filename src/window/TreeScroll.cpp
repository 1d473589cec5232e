/*
 * Reads and restores a tree's vertical scroll position by item: TopItem before a rebuild,
 * ScrollToTop after it.
 */
#include "window/TreeScroll.h"

#include <wx/treectrl.h>

wxTreeItemId TopItem(const wxTreeCtrl& tree) {
    const wxTreeItemId first = tree.GetFirstVisibleItem();
    wxRect place;
    // A negative y means the row starts above the view. If no row follows it, the cut-off one is
    // returned after all.
    const bool isCutOff = first.IsOk() && tree.GetBoundingRect(first, place) && place.y < 0;
    const wxTreeItemId next = isCutOff ? tree.GetNextVisible(first) : wxTreeItemId();
    return next.IsOk() ? next : first;
}

void ScrollToTop(wxTreeCtrl& tree, const wxTreeItemId& item) {
    tree.EnsureVisible(item); // opens what hides it, and places the items after a change
    wxRect place;
    int pixelsPerUnit = 0;
    tree.GetScrollPixelsPerUnit(nullptr, &pixelsPerUnit);
    if (pixelsPerUnit == 0 || !tree.GetBoundingRect(item, place)) return;
    // Whole units round down: with 10 pixels per unit, an item at 47 scrolls to 40 and keeps its
    // top in view. -1 leaves the horizontal position alone.
    tree.Scroll(-1, tree.CalcUnscrolledPosition(place.GetPosition()).y / pixelsPerUnit);
}
