#pragma once

// A window manager can refuse the front and the keyboard to a program when the user has used another one
// later. What he asks for from there, such as to open a file, counts as a use of this program.
void CountAsUsedNow();
