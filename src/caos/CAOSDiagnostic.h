#pragma once

#include <string>

// One finding of a check. Without a line or a length there is no place to mark.
struct CAOSDiagnostic {
    int line = 0;   // from 1
    int column = 0; // from 1, in bytes
    int length = 0; // in bytes
    std::string message;
    bool isMendedBelow = false; // what is missing belongs below the line
};
