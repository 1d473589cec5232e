#pragma once

class wxMenu;
class wxPoint;
class wxPopupWindow;

// Moves a popup that is already open to a place on the screen. The toolkit alone leaves it where it opened.
void MoveOpenPopup(wxPopupWindow& popup, const wxPoint& place);

// For a menu of a menu bar that can be higher than the screen: it scrolls below its title. The toolkit alone
// opens it over the title, where a second click chooses a command. That stays so in the screen's lower half.
void KeepOffTitle(wxMenu& menu);
