/*
 * Runs a fake game engine as a child process and steers it from the test. Commands go to it
 * through a socket that is its standard input; what it reports comes back through a log file that
 * is its standard output, read from the start on every look. The constructor returns once the log
 * says "ready", an entry that also carries the port. Closing the socket asks the child to end, and
 * a kill follows if it does not. A file lock keeps test programs that run at the same time from
 * having engines side by side.
 */
#include "support/FakeEngine.h"

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <iomanip>
#include <sstream>
#include <stdexcept>
#include <thread>

#include <fcntl.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// Starts the program in `folder`, under another name, with the socket as its input and the file as its
// output.
int Spawn(std::vector<std::string> arguments, const fs::path& folder, int input, const fs::path& output) {
    // Points into the strings of `arguments`, which therefore must not change or go away before
    // the spawn. The list has to end with a null pointer.
    std::vector<char*> words;
    for (auto& argument : arguments)
        words.push_back(argument.data());
    words.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, input, STDIN_FILENO);
    posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, output.c_str(), O_WRONLY | O_CREAT | O_APPEND,
                                     0600);
    posix_spawn_file_actions_addchdir_np(&actions, folder.c_str());
    pid_t processId = 0;
    // The program is found by its path, while its argv[0] is the first of `arguments`; that is
    // where the other name comes from. The call returns an error number, and zero means success.
    const int failed = posix_spawn(&processId, FAKE_ENGINE_PROGRAM, &actions, nullptr, words.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (failed) throw std::runtime_error("cannot start " FAKE_ENGINE_PROGRAM);
    return processId;
}

// Leaves an ended child unreaped (WNOWAIT), so its number stays taken and Kill can still collect
// it. While the child runs, the call succeeds with si_pid at 0; a failing call counts as ended.
bool HasEnded(int processId) {
    siginfo_t info{};
    return waitid(P_PID, static_cast<id_t>(processId), &info, WEXITED | WNOHANG | WNOWAIT) != 0 ||
           info.si_pid != 0;
}

} // namespace

void FakeEngine::TakeTurn() {
    // The lock ends with this program. Programs that run apart from each other do not share this folder.
    static const int turn = [] {
        // Kept open on purpose, since closing it would give up the lock. O_CLOEXEC keeps it out of
        // the engine, which could otherwise hold the lock for longer than this program.
        const int file = open("/dev/shm/dovodiro-fake-engine.lock", O_RDWR | O_CREAT | O_CLOEXEC, 0666);
        flock(file, LOCK_EX);
        return file;
    }();
    (void)turn;
}

FakeEngine::FakeEngine() : FakeEngine(Setup{}) {}

FakeEngine::FakeEngine(const Setup& setup) : folder(setup.folder) {
    TakeTurn();
    // A folder that the test brings is used as it is, without writing a machine.cfg into it.
    if (folder.empty()) {
        folder = files.path / "game";
        fs::create_directory(folder);
        if (setup.transport != Transport::SfcCaos) // the older games have no such file
            files.Write("game/machine.cfg", "\"Game Name\" \"" + setup.gameName + "\"\n");
    }

    // Both ends close on exec, so the child keeps just the copy that became its input. If it also
    // held our end, it would not notice when we close ours.
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
        throw std::runtime_error("no socket pair");
    commands = ends[0];
    const std::vector<std::string> arguments{setup.executableName,
                                             std::to_string(static_cast<int>(setup.transport)),
                                             setup.gameName,
                                             std::to_string(setup.legacyGame),
                                             std::to_string(setup.port),
                                             std::to_string(setup.capacity)};
    processId = Spawn(arguments, folder, ends[1], files.path / "log");
    // With our copy of the child's end still open, sending to an ended engine would not fail.
    close(ends[1]);
    if (WaitUntil([this] { return !Logged("ready").empty(); })) return;
    // The destructor does not run for a constructor that throws, so the child has to be ended
    // here.
    CleanUp();
    throw std::runtime_error("the fake engine of " + setup.gameName +
                             " did not start: another may have its name or port");
}

FakeEngine::~FakeEngine() {
    CleanUp();
}

void FakeEngine::CleanUp() {
    close(commands); // which asks the engine to end
    // Gives the engine up to 40 times 5 ms, about 200 ms, to end by itself.
    for (int wait = 0; wait < 40 && processId != 0 && !HasEnded(processId); ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // Also needed when the engine has ended already, as this is what reaps it.
    Kill();
    std::error_code ignored;
    if (!portFile.empty()) fs::remove(portFile, ignored);
}

void FakeEngine::AnswerWith(const std::string& request, const Reply& reply) {
    Send("answer", request, reply);
}

void FakeEngine::Answer(const std::string& request, const std::string& text, int resultCode) {
    AnswerWith(request, {text, resultCode});
}

void FakeEngine::AnswerStarting(const std::string& beginning, const Reply& reply) {
    Send("answer starting", beginning, reply);
}

std::vector<std::string> FakeEngine::Requests() const {
    return Logged("request");
}

// Compares the whole request and also counts those that came before this call.
bool FakeEngine::WaitForRequest(const std::string& request) const {
    return WaitUntil([&] {
        const auto requests = Requests();
        return std::find(requests.begin(), requests.end(), request) != requests.end();
    });
}

// Returns once the engine has confirmed, so the test can rely on the lock being held.
void FakeEngine::HoldLock() {
    Send("lock", "", {});
    if (!WaitUntil([this] { return !Logged("locked").empty(); }))
        throw std::runtime_error("the fake engine did not get the lock");
}

// Writes below HOME, which has to be set. CleanUp removes the file again.
void FakeEngine::AnnouncePort() {
    portFile = fs::path(std::getenv("HOME")) / ".orvaneengine/port";
    fs::create_directories(portFile.parent_path());
    std::ofstream(portFile) << Port() << '\n';
}

void FakeEngine::Kill() {
    // Makes a second call harmless: kill with process 0 would hit the test's own process group.
    if (processId == 0) return;
    kill(processId, SIGKILL);
    waitpid(processId, nullptr, 0);
    processId = 0;
}

int FakeEngine::ProcessId() const {
    return processId;
}

int FakeEngine::Port() const {
    // The entry exists, because the constructor does not finish without it.
    return std::stoi(Logged("ready").front());
}

const fs::path& FakeEngine::Folder() const {
    return folder;
}

void FakeEngine::Send(const std::string& command, const std::string& request, const Reply& reply) const {
    std::ostringstream line;
    // Quoting keeps spaces, quotes and line breaks inside a field. An answer of 7 to "dbg: shdr"
    // starts with "answer" "dbg: shdr" 7, then come delay, fault and the quoted text.
    line << '\n'
         << std::quoted(command) << ' ' << std::quoted(request) << ' ' << reply.resultCode << ' '
         << reply.delayMs << ' ' << static_cast<int>(reply.fault) << ' ' << std::quoted(reply.text);
    const std::string bytes = line.str();
    for (std::size_t sent = 0; sent < bytes.size();) {
        // May take just a part of the bytes, hence the loop. MSG_NOSIGNAL turns a closed socket
        // into an error instead of a signal that would end the test program.
        const auto count = send(commands, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
        if (count <= 0) return; // the engine has ended
        sent += static_cast<std::size_t>(count);
    }
}

std::vector<std::string> FakeEngine::Logged(const std::string& kind) const {
    std::vector<std::string> texts;
    std::ifstream log(files.path / "log", std::ios::binary);
    std::string logged, text;
    // Stops at an entry that is not fully written yet; the next look reads it whole. A log that
    // does not exist gives an empty list.
    while (log >> std::quoted(logged) >> std::quoted(text))
        if (logged == kind) texts.push_back(text);
    return texts;
}

// False when the engine ends before, or after five seconds.
bool FakeEngine::WaitUntil(const std::function<bool()>& isMet) const {
    for (int wait = 0; wait < 1000; ++wait) {
        // Looked up before the condition, so that what the engine logged just before it ended
        // still counts. The other way round, it could log and end between the two checks and be
        // missed.
        const bool ended = HasEnded(processId);
        if (isMet()) return true;
        if (ended) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return false;
}
