#pragma once

#include "window/MenuRow.h"

class wxPoint;
class wxWindow;

// Shows a menu and gives the chosen command once the menu is gone, so that the command can ask something.
// wxID_NONE without a choice; a menu without rows is not shown.
int ChooseFromMenu(wxWindow& window, const MenuRows& rows, const wxPoint& position);
