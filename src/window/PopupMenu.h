#pragma once

#include <functional>

#include "window/MenuRow.h"

class wxMenu;
class wxPoint;
class wxWindow;

// Shows a menu and gives the chosen command once the menu is gone, so that the command can ask something.
// wxID_NONE without a choice; a menu without rows is not shown.
int ChooseFromMenu(wxWindow& window, const MenuRows& rows, const wxPoint& position);

// Adds an item that brings its own action. With one of the usual ids, as for "Copy", the main window would
// enable it by its own rules.
void AppendAction(wxMenu& menu, const wxString& label, bool isEnabled, const std::function<void()>& run);
