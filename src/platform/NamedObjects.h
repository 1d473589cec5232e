#pragma once

#include <cstddef>
#include <memory>
#include <string>

// Objects that programs of one user share by name. Open finds what another program made and never creates;
// Create fails while a living program owns that name. An object is gone with the program that made it,
// however that ended: those that still have it open keep it to themselves.
namespace platform {

class SharedFile;

// Its owner unlocks it before it lets the object go.
class NamedMutex {
public:
    static std::unique_ptr<NamedMutex> Open(const std::string& name);
    static std::unique_ptr<NamedMutex> Create(const std::string& name);
    explicit NamedMutex(std::unique_ptr<SharedFile> file);
    ~NamedMutex();

    // True when the calling thread owns the mutex now, also after an owner that ended without releasing it.
    bool Lock(int timeoutMs);
    void Unlock();

private:
    std::unique_ptr<SharedFile> file;
};

// Set lets one Wait pass, which resets the event.
class NamedEvent {
public:
    static std::unique_ptr<NamedEvent> Open(const std::string& name);
    static std::unique_ptr<NamedEvent> Create(const std::string& name);
    explicit NamedEvent(std::unique_ptr<SharedFile> file);
    ~NamedEvent();

    void Set();
    void Reset();
    bool Wait(int timeoutMs);

private:
    std::unique_ptr<SharedFile> file;
};

class SharedMemory {
public:
    enum class Access { Read, ReadWrite };

    static std::unique_ptr<SharedMemory> Open(const std::string& name, Access access);
    static std::unique_ptr<SharedMemory> Create(const std::string& name, std::size_t size);
    explicit SharedMemory(std::unique_ptr<SharedFile> file);
    ~SharedMemory();

    std::byte* Data();
    std::size_t Size() const;

private:
    std::unique_ptr<SharedFile> file;
};

enum class WaitEnd { EventSet, ProcessEnded, TimedOut };

WaitEnd WaitForEventOrProcessExit(NamedEvent& event, int processId, int timeoutMs);

} // namespace platform
