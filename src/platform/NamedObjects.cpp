#include "platform/NamedObjects.h"

#include <cerrno>
#include <ctime>

#include <fcntl.h>
#include <pthread.h>
#include <semaphore.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/ProcessInfo.h"

namespace platform {

namespace {

// One file for each object, under its name: a robust mutex or a semaphore of the C library, shared between
// processes, or plain memory.
const std::string sharedFolder = "/dev/shm";

std::string PathOf(const std::string& name) {
    std::string path = sharedFolder + "/";
    for (char c : name) {
        if (c == '/')
            path += "%2F";
        else if (c == '%')
            path += "%25";
        else
            path += c;
    }
    return path;
}

timespec MonotonicDeadline(int timeoutMs) {
    timespec deadline;
    clock_gettime(CLOCK_MONOTONIC, &deadline);
    const long nanoseconds = deadline.tv_nsec + (std::max(timeoutMs, 0) % 1000) * 1000000L;
    deadline.tv_sec += std::max(timeoutMs, 0) / 1000 + nanoseconds / 1000000000L;
    deadline.tv_nsec = nanoseconds % 1000000000L;
    return deadline;
}

struct flock WholeFile(short type) {
    struct flock lock {};
    lock.l_type = type;
    lock.l_whence = SEEK_SET;
    return lock;
}

// The program that made an object keeps its file locked. A file that nobody locks was left by a crash.
bool TakeLock(int descriptor) {
    struct flock lock = WholeFile(F_WRLCK);
    return fcntl(descriptor, F_OFD_SETLK, &lock) == 0;
}

bool HasOwner(int descriptor) {
    struct flock lock = WholeFile(F_RDLCK);
    return fcntl(descriptor, F_OFD_GETLK, &lock) == 0 && lock.l_type != F_UNLCK;
}

// A mutex holds pointers of the C library: whoever can write to it can make this program write anywhere. A
// hard link can give the name of an object to a file that everybody may write.
bool IsTrusted(int descriptor) {
    struct stat status;
    return fstat(descriptor, &status) == 0 && status.st_uid == geteuid() && (status.st_mode & S_IWOTH) == 0;
}

// Asks for a file that is locked by the caller: then nobody else gives its name to another one.
void RemoveName(int descriptor, const std::string& path) {
    struct stat status;
    if (fstat(descriptor, &status) == 0 && status.st_nlink > 0) unlink(path.c_str());
}

void RemoveAbandoned(const std::string& path) {
    const int descriptor = open(path.c_str(), O_RDWR | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
    if (descriptor < 0) return;
    if (TakeLock(descriptor)) RemoveName(descriptor, path);
    close(descriptor);
}

} // namespace

// The file of one object, mapped into memory.
class SharedFile {
public:
    ~SharedFile() {
        if (memory != MAP_FAILED) munmap(memory, size);
        if (isOwner) RemoveName(descriptor, path);
        if (descriptor >= 0) close(descriptor);
    }

    static std::unique_ptr<SharedFile> Open(const std::string& name, std::size_t smallestSize,
                                            bool writable = true) {
        std::unique_ptr<SharedFile> file(new SharedFile(PathOf(name)));
        const int access = writable ? O_RDWR : O_RDONLY;
        file->descriptor = open(file->path.c_str(), access | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
        const bool found = file->descriptor >= 0 && IsTrusted(file->descriptor) && HasOwner(file->descriptor);
        return found && file->Map(writable) && file->size >= smallestSize ? std::move(file) : nullptr;
    }

    // The file gets its name only when it is complete, so that nobody opens half an object.
    static std::unique_ptr<SharedFile> Create(const std::string& name, std::size_t size,
                                              const std::function<void(void*)>& initialise) {
        std::unique_ptr<SharedFile> file(new SharedFile(PathOf(name)));
        file->descriptor = open(sharedFolder.c_str(), O_TMPFILE | O_RDWR | O_CLOEXEC, 0600);
        if (file->descriptor < 0 || ftruncate(file->descriptor, static_cast<off_t>(size)) != 0)
            return nullptr;
        if (!TakeLock(file->descriptor) || !file->Map(true)) return nullptr;
        initialise(file->memory);
        RemoveAbandoned(file->path);
        file->isOwner = file->TakeName();
        return file->isOwner ? std::move(file) : nullptr;
    }

    void* memory = MAP_FAILED;
    std::size_t size = 0;

private:
    explicit SharedFile(std::string path) : path(std::move(path)) {}

    bool Map(bool writable) {
        struct stat status;
        if (fstat(descriptor, &status) != 0 || !S_ISREG(status.st_mode) || status.st_size <= 0) return false;
        size = static_cast<std::size_t>(status.st_size);
        memory =
            mmap(nullptr, size, writable ? PROT_READ | PROT_WRITE : PROT_READ, MAP_SHARED, descriptor, 0);
        return memory != MAP_FAILED;
    }

    bool TakeName() const {
        const std::string unnamed = "/proc/self/fd/" + std::to_string(descriptor);
        return linkat(AT_FDCWD, unnamed.c_str(), AT_FDCWD, path.c_str(), AT_SYMLINK_FOLLOW) == 0;
    }

    std::string path;
    int descriptor = -1;
    bool isOwner = false;
};

namespace {

pthread_mutex_t* MutexIn(const SharedFile& file) {
    return static_cast<pthread_mutex_t*>(file.memory);
}

sem_t* SemaphoreIn(const SharedFile& file) {
    return static_cast<sem_t*>(file.memory);
}

void InitialiseMutex(void* memory) {
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    pthread_mutexattr_setpshared(&attributes, PTHREAD_PROCESS_SHARED);
    pthread_mutexattr_setrobust(&attributes, PTHREAD_MUTEX_ROBUST);
    pthread_mutex_init(static_cast<pthread_mutex_t*>(memory), &attributes);
    pthread_mutexattr_destroy(&attributes);
}

void InitialiseSemaphore(void* memory) {
    sem_init(static_cast<sem_t*>(memory), 1, 0);
}

template <typename Object>
std::unique_ptr<Object> Hold(std::unique_ptr<SharedFile> file) {
    return file ? std::make_unique<Object>(std::move(file)) : nullptr;
}

} // namespace

NamedMutex::NamedMutex(std::unique_ptr<SharedFile> file) : file(std::move(file)) {}
NamedMutex::~NamedMutex() = default;

std::unique_ptr<NamedMutex> NamedMutex::Open(const std::string& name) {
    return Hold<NamedMutex>(SharedFile::Open(name, sizeof(pthread_mutex_t)));
}

std::unique_ptr<NamedMutex> NamedMutex::Create(const std::string& name) {
    return Hold<NamedMutex>(SharedFile::Create(name, sizeof(pthread_mutex_t), InitialiseMutex));
}

bool NamedMutex::Lock(int timeoutMs) {
    const timespec deadline = MonotonicDeadline(timeoutMs);
    const int result = pthread_mutex_clocklock(MutexIn(*file), CLOCK_MONOTONIC, &deadline);
    if (result == EOWNERDEAD) pthread_mutex_consistent(MutexIn(*file));
    return result == 0 || result == EOWNERDEAD;
}

void NamedMutex::Unlock() {
    pthread_mutex_unlock(MutexIn(*file));
}

NamedEvent::NamedEvent(std::unique_ptr<SharedFile> file) : file(std::move(file)) {}
NamedEvent::~NamedEvent() = default;

std::unique_ptr<NamedEvent> NamedEvent::Open(const std::string& name) {
    return Hold<NamedEvent>(SharedFile::Open(name, sizeof(sem_t)));
}

std::unique_ptr<NamedEvent> NamedEvent::Create(const std::string& name) {
    return Hold<NamedEvent>(SharedFile::Create(name, sizeof(sem_t), InitialiseSemaphore));
}

void NamedEvent::Set() {
    int value = 0;
    if (sem_getvalue(SemaphoreIn(*file), &value) == 0 && value == 0) sem_post(SemaphoreIn(*file));
}

void NamedEvent::Reset() {
    while (sem_trywait(SemaphoreIn(*file)) == 0) {
    }
}

bool NamedEvent::Wait(int timeoutMs) {
    const timespec deadline = MonotonicDeadline(timeoutMs);
    int result;
    do
        result = sem_clockwait(SemaphoreIn(*file), CLOCK_MONOTONIC, &deadline);
    while (result != 0 && errno == EINTR);
    return result == 0;
}

SharedMemory::SharedMemory(std::unique_ptr<SharedFile> file) : file(std::move(file)) {}
SharedMemory::~SharedMemory() = default;

std::unique_ptr<SharedMemory> SharedMemory::Open(const std::string& name, Access access) {
    return Hold<SharedMemory>(SharedFile::Open(name, 1, access == Access::ReadWrite));
}

std::unique_ptr<SharedMemory> SharedMemory::Create(const std::string& name, std::size_t size) {
    return Hold<SharedMemory>(SharedFile::Create(name, size, [](void*) {}));
}

std::byte* SharedMemory::Data() {
    return static_cast<std::byte*>(file->memory);
}

std::size_t SharedMemory::Size() const {
    return file->size;
}

WaitEnd WaitForEventOrProcessExit(NamedEvent& event, int processId, int timeoutMs) {
    using Clock = std::chrono::steady_clock;
    const auto deadline = Clock::now() + std::chrono::milliseconds(timeoutMs);
    while (true) {
        const auto left =
            std::chrono::duration_cast<std::chrono::milliseconds>(deadline - Clock::now()).count();
        if (event.Wait(static_cast<int>(std::clamp<long long>(left, 0, 50)))) return WaitEnd::EventSet;
        // It may have set the event just before it ended.
        if (!IsProcessRunning(processId)) return event.Wait(0) ? WaitEnd::EventSet : WaitEnd::ProcessEnded;
        if (left <= 0) return WaitEnd::TimedOut;
    }
}

} // namespace platform
