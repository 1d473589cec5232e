#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include <wx/string.h>

// Plays one sound at a time through a program of the desktop. User-interface thread only.
class SoundPlayer {
public:
    SoundPlayer() = default;
    ~SoundPlayer() { Stop(); }
    SoundPlayer(const SoundPlayer&) = delete;
    SoundPlayer& operator=(const SoundPlayer&) = delete;

    // Starts a WAV file from its beginning and returns at once; what played before stops. False when the
    // bytes are no such file, which leaves `error` as it is, or when a program is missing, which it then
    // names.
    bool Play(std::span<const std::uint8_t> wav, wxString& error);
    void Stop();

private:
    struct Playback;
    static bool StartNextPlayer(const std::shared_ptr<Playback>& playback);
    static void OnPlayerEnded(int process, int status, void* playback);

    std::shared_ptr<Playback> playback; // none when nothing plays
};
