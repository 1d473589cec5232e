#pragma once

#include <vector>

class wxWindow;

// Makes a window paint its overlapping child panels in the order in which StackWindows has put them.
void PaintChildrenAsStacked(wxWindow& parent);

// What is dragged over overlapping child panels goes to the frontmost one, not to the one that was made last.
void DropOnFrontmostChild(wxWindow& parent);

// Puts sibling windows in front of each other, the last one frontmost, without taking the focus from any.
void StackWindows(const std::vector<wxWindow*>& backToFront);
