#pragma once

#include <wx/string.h>

class CAOSSyntax;

class TickBehavior {
public:
    // Marks the commands that a "tick_behavior.txt" lists: after them a script continues on a later tick.
    static bool Load(CAOSSyntax& syntax, const wxString& path);
};
