#include "platform/RunProgram.h"

#include <condition_variable>
#include <csignal>
#include <fstream>
#include <iterator>
#include <mutex>
#include <thread>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

namespace {

constexpr char outputName[] = "program-output";
constexpr char errorsName[] = "program-errors";

// In a process group of its own, so that a signal reaches all that it starts. Returns 0 on failure.
pid_t Start(const std::string& program, const std::vector<std::string>& arguments,
            const std::string& folder) {
    std::vector<char*> words{const_cast<char*>(program.c_str())};
    for (const std::string& argument : arguments)
        words.push_back(const_cast<char*>(argument.c_str()));
    words.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addchdir_np(&files, folder.c_str());
    posix_spawn_file_actions_addopen(&files, 0, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addopen(&files, 1, outputName, O_WRONLY | O_CREAT | O_TRUNC, 0600);
    posix_spawn_file_actions_addopen(&files, 2, errorsName, O_WRONLY | O_CREAT | O_TRUNC, 0600);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP);

    pid_t process = 0;
    if (posix_spawn(&process, program.c_str(), &files, &attributes, words.data(), environ) != 0) process = 0;
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return process;
}

// True when the time was over before the wait.
bool IsOver(std::chrono::seconds time, const std::stop_token& waitEnds) {
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any wake;
    return !wake.wait_for(lock, waitEnds, time, [&] { return waitEnds.stop_requested(); });
}

int WaitForEnd(pid_t process, const std::stop_token& stop, std::chrono::seconds longest, bool& tookTooLong) {
    {
        const std::stop_callback end(stop, [process] { kill(-process, SIGKILL); });
        const std::jthread clock([&, process](const std::stop_token& ended) {
            tookTooLong = IsOver(longest, ended);
            if (tookTooLong) kill(-process, SIGKILL);
        });
        // Leaves its number taken, so that the signal can't reach another program.
        siginfo_t ignored;
        while (waitid(P_PID, static_cast<id_t>(process), &ignored, WEXITED | WNOWAIT) != 0 && errno == EINTR)
            ;
    }
    int status = 0;
    const bool ended = waitpid(process, &status, 0) == process && WIFEXITED(status);
    return ended ? WEXITSTATUS(status) : -1;
}

std::string ReadLines(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(file), {}};
    if (!text.empty() && text.back() != '\n') text += '\n';
    return text;
}

} // namespace

int RunProgram(const std::string& program, const std::vector<std::string>& arguments,
               const std::string& folder, std::string& output, const std::stop_token& stop,
               std::chrono::seconds longest) {
    output.clear();
    const pid_t process = Start(program, arguments, folder);
    if (process == 0) return -1;
    bool tookTooLong = false;
    const int exitCode = WaitForEnd(process, stop, longest, tookTooLong);
    output = ReadLines(folder + "/" + outputName) + ReadLines(folder + "/" + errorsName);
    if (tookTooLong)
        output += "Ended: it took longer than " + std::to_string(longest.count()) + " seconds.\n";
    return exitCode;
}
