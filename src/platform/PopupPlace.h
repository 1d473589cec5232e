#pragma once

class wxPoint;
class wxPopupWindow;

// Moves a popup that is already open to a place on the screen. The toolkit alone leaves it where it opened.
void MoveOpenPopup(wxPopupWindow& popup, const wxPoint& place);
