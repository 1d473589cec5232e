#include "platform/SoundPlayer.h"

#include <csignal>
#include <cstring>
#include <string>
#include <utility>

#include <unistd.h>

#include <glib.h>

#include "app/Fail.h"
#include "platform/TemporaryFolder.h"

namespace {

constexpr const char* players[] = {"pw-play", "paplay", "aplay"};

bool IsWav(std::span<const std::uint8_t> bytes) {
    return bytes.size() >= 12 && std::memcmp(bytes.data(), "RIFF", 4) == 0 &&
           std::memcmp(bytes.data() + 8, "WAVE", 4) == 0;
}

std::string FindPlayer() {
    for (const char* player : players) {
        const std::unique_ptr<char, decltype(&g_free)> path(g_find_program_in_path(player), g_free);
        if (path) return path.get();
    }
    return {};
}

// Empty when it cannot be written.
std::string WriteSoundFile(std::span<const std::uint8_t> wav) {
    std::string path = TemporaryFolder().utf8_string() + "/sound-XXXXXX.wav";
    const int file = g_mkstemp(path.data());
    if (file < 0) return {};
    bool written = true;
    while (written && !wav.empty()) {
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
    explicit Playback(std::string file) : file(std::move(file)) {}
    ~Playback() { RemoveFile(); }
    Playback(const Playback&) = delete;
    Playback& operator=(const Playback&) = delete;

    void RemoveFile() {
        if (!file.empty()) unlink(std::exchange(file, {}).c_str());
    }

    std::string file;
    GPid process = 0; // 0 once it has ended
};

bool SoundPlayer::Play(std::span<const std::uint8_t> wav, wxString& error) {
    Stop();
    if (!IsWav(wav)) return false;
    std::string player = FindPlayer();
    if (player.empty())
        return Fail(error, wxString::Format("To play sounds, install one of the programs %s, %s and %s.",
                                            players[0], players[1], players[2]));
    std::string file = WriteSoundFile(wav);
    if (file.empty()) return false;

    auto started = std::make_shared<Playback>(file);
    char* arguments[] = {player.data(), file.data(), nullptr};
    constexpr auto flags = static_cast<GSpawnFlags>(G_SPAWN_DO_NOT_REAP_CHILD | G_SPAWN_STDOUT_TO_DEV_NULL |
                                                    G_SPAWN_STDERR_TO_DEV_NULL);
    if (!g_spawn_async(nullptr, arguments, nullptr, flags, nullptr, nullptr, &started->process, nullptr))
        return false;
    // The watch takes notice of the end, also after Stop.
    g_child_watch_add(started->process, OnPlayerEnded, new std::shared_ptr<Playback>(started));
    playback = std::move(started);
    return true;
}

void SoundPlayer::Stop() {
    if (!playback) return;
    if (playback->process) kill(playback->process, SIGTERM);
    playback->RemoveFile();
    playback.reset();
}

void SoundPlayer::OnPlayerEnded(int, int, void* data) {
    const std::unique_ptr<std::shared_ptr<Playback>> ended(static_cast<std::shared_ptr<Playback>*>(data));
    (*ended)->process = 0;
    (*ended)->RemoveFile();
}
