#pragma once

#include <functional>

class wxStyledTextCtrl;
class wxStyledTextEvent;

// Calls `show` when the mouse has rested on the text for so long. The call tip that it may show goes when the
// mouse moves on or leaves the text, and with the keyboard.
void OnMouseRest(wxStyledTextCtrl& text, int milliseconds, std::function<void(wxStyledTextEvent&)> show);
