/*
 * Runs a program to its end with limits on time, memory and output, and returns its exit code and
 * the beginning of what it wrote. Start forks, and the child sets itself up in Become before it
 * turns into the program, with its messages going to two files in the working folder. Meanwhile
 * WaitForEnd blocks the caller, while a second thread checks the limits and a callback listens for
 * the caller's stop request; both kill the whole process group. The files are read only after the
 * program has ended.
 */
#include "platform/RunProgram.h"

#include <algorithm>
#include <condition_variable>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <thread>

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using Clock = std::chrono::steady_clock;

constexpr char outputName[] = "program-output";
constexpr char errorsName[] = "program-errors";
constexpr std::size_t keptOfEach = 100'000;
constexpr std::uintmax_t mostOfEach = 8 << 20;
// Soft and hard limit are equal, so the program can't raise its own without privileges. It holds
// for each process by itself, not for the group together.
constexpr rlimit mostMemory{4UL << 30, 4UL << 30};
constexpr std::chrono::milliseconds pauseBetweenLooks{100};

void OpenAs(int target, const char* path, int flags) {
    const int file = open(path, flags, 0600);
    // If the target was closed in this process, open may return that very number; closing it then
    // would undo the work.
    if (file == target) return;
    dup2(file, target);
    close(file);
}

// In the new process. Other threads may have held locks: only plain system calls are safe here.
[[noreturn]] void Become(char* const* words, const char* folder, pid_t parent) {
    setpgid(0, 0);
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    // The parent may have ended before the prctl call, and then no signal would come. Checking
    // after it closes that gap. The folder must be changed before the output files are opened, as
    // their names are relative.
    if (getppid() != parent || chdir(folder) != 0) _exit(127);
    OpenAs(0, "/dev/null", O_RDONLY);
    OpenAs(1, outputName, O_WRONLY | O_CREAT | O_TRUNC);
    OpenAs(2, errorsName, O_WRONLY | O_CREAT | O_TRUNC);
    // Keeps files and sockets of this process from being inherited.
    close_range(3, ~0U, 0);
    setrlimit(RLIMIT_DATA, &mostMemory);
    // Returns only on failure. There is no search through PATH, and a relative program path counts
    // from the new folder.
    execv(words[0], words);
    _exit(127);
}

// In a process group of its own, so that a signal reaches all that it starts. Returns -1 on failure.
pid_t Start(const std::string& program, const std::vector<std::string>& arguments,
            const std::string& folder) {
    // Built before the fork, because the child must not allocate memory. The pointers lead into
    // the caller's strings.
    std::vector<char*> words{const_cast<char*>(program.c_str())};
    for (const std::string& argument : arguments)
        words.push_back(const_cast<char*>(argument.c_str()));
    words.push_back(nullptr);

    const pid_t parent = getpid();
    const pid_t process = fork();
    if (process == 0) Become(words.data(), folder.c_str(), parent);
    // Done on both sides so that the group exists before this function returns, when a kill may
    // follow at once.
    if (process > 0) setpgid(process, process); // either of the two comes first
    return process;
}

// False when the wait was ended before.
bool Passes(std::chrono::milliseconds time, const std::stop_token& waitEnds) {
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any wake;
    // Nobody notifies the condition: it ends through the stop token, which makes the predicate
    // true, or through the time, which leaves it false.
    return !wake.wait_for(lock, waitEnds, time, [&] { return waitEnds.stop_requested(); });
}

struct Limits {
    const std::string& folder;
    std::chrono::seconds time;

    // Waits until one of them is passed, and says which; empty when the program has ended before.
    std::string WaitUntilPassed(const std::stop_token& hasEnded) const {
        const auto start = Clock::now();
        while (Passes(pauseBetweenLooks, hasEnded)) {
            if (Clock::now() - start >= time)
                return "it took longer than " + std::to_string(time.count()) + " seconds";
            for (const char* name : {outputName, errorsName}) {
                std::error_code missing;
                // Until the child has created the file, the size can't be read and the check is
                // skipped. As sizes are looked at only every 100 ms, a file can grow past the
                // limit before the kill.
                const std::uintmax_t size = std::filesystem::file_size(folder + "/" + name, missing);
                if (!missing && size > mostOfEach) return "it wrote too many messages";
            }
        }
        return "";
    }
};

// Its exit code; else -1, and `reason` tells why it was killed.
int WaitForEnd(pid_t process, const Limits& limits, const std::stop_token& stop, std::string& reason) {
    {
        // Runs at once if the stop was requested before this point.
        const std::stop_callback end(stop, [process] { kill(-process, SIGKILL); });
        // At the end of the block its destructor requests the stop and joins the thread, so
        // `reason` can be read below without a lock.
        const std::jthread watch([&, process](const std::stop_token& ended) {
            reason = limits.WaitUntilPassed(ended);
            if (!reason.empty()) kill(-process, SIGKILL);
        });
        // Leaves its number taken, so that the signal can't reach another program.
        siginfo_t ignored;
        while (waitid(P_PID, static_cast<id_t>(process), &ignored, WEXITED | WNOWAIT) != 0 && errno == EINTR)
            ;
    }
    int status = 0;
    // Frees the process number, which is why it must come after the block: by now neither the
    // thread nor the callback can send a signal.
    if (waitpid(process, &status, 0) != process) return -1;
    if (WIFEXITED(status)) return WEXITSTATUS(status);
    // Also reached after a stop request, which sets no reason of its own and shows as signal 9.
    if (reason.empty())
        reason = "signal " + std::to_string(WTERMSIG(status)) + ", " + strsignal(WTERMSIG(status));
    return -1;
}

std::string ReadBeginning(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::string text(keptOfEach, '\0');
    file.read(text.data(), static_cast<std::streamsize>(text.size()));
    text.resize(static_cast<std::size_t>(file.gcount()));
    // Tells a file of exactly 100,000 bytes, which is whole, from a longer one. A missing file
    // also ends here, as whole and empty.
    const bool isWhole = file.peek() == std::ifstream::traits_type::eof();
    if (!text.empty() && text.back() != '\n') text += '\n';
    return isWhole ? text : text + "(The rest of these messages is left out.)\n";
}

} // namespace

int RunProgram(const std::string& program, const std::vector<std::string>& arguments,
               const std::string& folder, std::string& output, const std::stop_token& stop,
               std::chrono::seconds longest) {
    output.clear();
    const pid_t process = Start(program, arguments, folder);
    // The same code that the child gives when it can't start the program.
    if (process < 0) return 127;
    std::string reason;
    const int exitCode = WaitForEnd(process, {folder, longest}, stop, reason);
    output = ReadBeginning(folder + "/" + outputName) + ReadBeginning(folder + "/" + errorsName);
    if (exitCode < 0) output += "Ended: " + reason + ".\n";
    return exitCode;
}
