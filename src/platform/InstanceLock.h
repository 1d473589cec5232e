#pragma once

#include <wx/string.h>

// A mark that one process at a time can hold; it goes with the process, however that ends.
class InstanceLock {
public:
    InstanceLock() = default;
    ~InstanceLock() { Release(); }
    InstanceLock(const InstanceLock&) = delete;
    InstanceLock& operator=(const InstanceLock&) = delete;

    // False only when another process holds the mark. The path names it and must be writable.
    bool Take(const wxString& path);
    void Release();

private:
    int file = -1;
};
