/*
 * Writes WAV bytes to a temporary file and hands it to an external player, moving on to the next
 * player when one cannot start or fails. The SoundPlayer and the GLib child watch share one
 * Playback through shared pointers, so it outlives Stop until the process has ended. An emptied
 * file name tells OnPlayerEnded that the sound was stopped. The main loop has to run, as the end
 * of a player is noticed there.
 */
#include "platform/SoundPlayer.h"

#include <csignal>
#include <cstring>
#include <ranges>
#include <string>
#include <utility>
#include <vector>

#include <unistd.h>

#include <glib.h>

#include "app/Fail.h"
#include "platform/TemporaryFolder.h"

namespace {

// In order of preference. The message in Play names these three by index, so a change of their
// number has to change that text, too.
constexpr const char* players[] = {"pw-play", "paplay", "aplay"};

// The tags lie in bytes 0 to 3 and 8 to 11, so 12 bytes are the least that can be judged. The
// length is tested first, or memcmp would read beyond a short buffer.
bool IsWav(std::span<const std::uint8_t> bytes) {
    return bytes.size() >= 12 && std::memcmp(bytes.data(), "RIFF", 4) == 0 &&
           std::memcmp(bytes.data() + 8, "WAVE", 4) == 0;
}

// The best one comes last.
std::vector<std::string> FindPlayers() {
    std::vector<std::string> found;
    // Reversed because StartNextPlayer takes from the back: with all three installed the list is
    // aplay, paplay, pw-play, and pw-play is tried first.
    for (const char* player : players | std::views::reverse) {
        const std::unique_ptr<char, decltype(&g_free)> path(g_find_program_in_path(player), g_free);
        if (path) found.push_back(path.get());
    }
    return found;
}

// Empty when it cannot be written.
std::string WriteSoundFile(std::span<const std::uint8_t> wav) {
    std::string path = TemporaryFolder().utf8_string() + "/sound-XXXXXX.wav";
    const int file = g_mkstemp(path.data());
    if (file < 0) return {};
    bool written = true;
    while (written && !wav.empty()) {
        // write may take fewer bytes than it was given, so the span shrinks by the count until
        // nothing is left; 0 or -1 ends the loop as a failure.
        const ssize_t count = write(file, wav.data(), wav.size());
        written = count > 0;
        if (written) wav = wav.subspan(static_cast<std::size_t>(count));
    }
    close(file);
    if (written) return path;
    unlink(path.c_str());
    return {};
}

} // namespace

struct SoundPlayer::Playback {
    Playback(std::string file, std::vector<std::string> players)
        : file(std::move(file)), players(std::move(players)) {}
    ~Playback() { RemoveFile(); }
    Playback(const Playback&) = delete;
    Playback& operator=(const Playback&) = delete;

    void RemoveFile() {
        // The name is emptied as it is handed over, so a second call, such as the destructor's
        // after Stop, does nothing.
        if (!file.empty()) unlink(std::exchange(file, {}).c_str());
    }

    std::string file;                 // empty once it has been played or stopped
    std::vector<std::string> players; // those that have not tried yet
    GPid process = 0;                 // 0 once it has ended
};

bool SoundPlayer::Play(std::span<const std::uint8_t> wav, wxString& error) {
    Stop();
    if (!IsWav(wav)) return false;
    std::vector<std::string> found = FindPlayers();
    if (found.empty())
        return Fail(error, wxString::Format("To play sounds, install one of the programs %s, %s and %s.",
                                            players[0], players[1], players[2]));
    std::string file = WriteSoundFile(wav);
    if (file.empty()) return false;

    playback = std::make_shared<Playback>(std::move(file), std::move(found));
    if (StartNextPlayer(playback)) return true;
    playback.reset();
    return false;
}

// Takes each player off the list before it tries it, so none gets a second turn. True only means
// that a process has started; whether it could play shows later in OnPlayerEnded.
bool SoundPlayer::StartNextPlayer(const std::shared_ptr<Playback>& playback) {
    constexpr auto flags = static_cast<GSpawnFlags>(G_SPAWN_DO_NOT_REAP_CHILD | G_SPAWN_STDOUT_TO_DEV_NULL |
                                                    G_SPAWN_STDERR_TO_DEV_NULL);
    while (!playback->players.empty()) {
        std::string player = std::move(playback->players.back());
        playback->players.pop_back();
        char* arguments[] = {player.data(), playback->file.data(), nullptr};
        if (!g_spawn_async(nullptr, arguments, nullptr, flags, nullptr, nullptr, &playback->process, nullptr))
            continue;
        // The watch takes notice of the end, also after Stop.
        g_child_watch_add(playback->process, OnPlayerEnded, new std::shared_ptr<Playback>(playback));
        return true;
    }
    return false;
}

void SoundPlayer::Stop() {
    if (!playback) return;
    // The process is 0 once its end was noticed. Without this test the signal could reach a reused
    // process number, or, with 0, this program's own process group.
    if (playback->process) kill(playback->process, SIGTERM);
    playback->RemoveFile();
    playback.reset();
}

void SoundPlayer::OnPlayerEnded(int, int status, void* data) {
    // Takes over the pointer that was allocated for this watch, so that it is freed on each way
    // out.
    const std::unique_ptr<std::shared_ptr<Playback>> ended(static_cast<std::shared_ptr<Playback>*>(data));
    Playback& playback = **ended;
    playback.process = 0;
    const bool isStopped = playback.file.empty();
    // An end by SIGTERM counts as a failure as well, which is why isStopped is needed to keep Stop
    // from starting the next player.
    const bool hasFailed = !g_spawn_check_wait_status(status, nullptr);
    // Such as one whose sound server does not run here.
    if (!isStopped && hasFailed && StartNextPlayer(*ended)) return;
    playback.RemoveFile();
}
