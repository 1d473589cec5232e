#pragma once

class wxTopLevelWindow;

// Lets a window that was placed before it is shown appear at that place. The toolkit alone loses it.
void KeepPlaceWhenShown(wxTopLevelWindow& window);
