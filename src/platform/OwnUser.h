#pragma once

#include <unistd.h>

namespace platform {

// Whose programs the user may meet. What belongs to root counts as one's own, as a container's port can; root
// itself meets everybody's.
inline bool IsOwnUser(uid_t user) {
    const uid_t own = geteuid();
    return own == 0 || user == 0 || user == own;
}

} // namespace platform
