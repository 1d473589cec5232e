#pragma once

class wxDropTarget;
class wxWindow;

// Whether what is dragged over a window's drop target comes from the same window.
bool IsDraggedWithin(const wxDropTarget& target, const wxWindow& window);
