#pragma once

class wxTextCtrl;

// The toolkit keeps a picture of the lines around those in view. When a text grows by several lines and
// scrolls at once, that picture can show one of them twice.
void PaintAnewWhenScrolled(wxTextCtrl& field);
