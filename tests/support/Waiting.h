#pragma once

#include <wx/app.h>
#include <wx/utils.h>

// Tests on windows wait with these: events are handled meanwhile.

// False when the condition is not met in time.
template <typename Condition>
bool WaitUntil(Condition isMet, int milliseconds = 5000) {
    for (int waited = 0; waited < milliseconds; waited += 10) {
        wxYield();
        if (isMet()) return true;
        wxMilliSleep(10);
    }
    return isMet();
}

inline void Wait(int milliseconds) {
    WaitUntil([] { return false; }, milliseconds);
}
