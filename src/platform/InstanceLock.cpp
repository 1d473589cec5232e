#include "platform/InstanceLock.h"

#include <cerrno>
#include <utility>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

bool InstanceLock::Take(const wxString& path) {
    Release();
    file = open(path.fn_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file == -1 || flock(file, LOCK_EX | LOCK_NB) == 0) return true;
    const bool isHeld = errno == EWOULDBLOCK;
    Release();
    return !isHeld;
}

void InstanceLock::Release() {
    if (file != -1) close(std::exchange(file, -1));
}
