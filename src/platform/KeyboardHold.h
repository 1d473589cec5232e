#pragma once

class wxWindow;

// For the next moment, keys reach the frame or dialog around `inside` also while another window of the
// program comes to the front.
void HoldKeyboard(const wxWindow& inside);
