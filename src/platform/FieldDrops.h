#pragma once

#include <functional>

class wxArrayString;
class wxWindow;

// Files that are dropped on a field inside `window` go to `open`; the toolkit would write their paths into
// the text. Dropped text still goes there, and the keyboard with it.
void TakeFilesFromFields(const wxWindow& window, const std::function<void(const wxArrayString&)>& open);
