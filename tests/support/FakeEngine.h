#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "support/TestFolder.h"

// A game engine for tests: a process of its own that answers CAOS texts from a table and ends with this
// object.
//
//     FakeEngine engine;                                   // Docking Station over shared memory
//     engine.Answer("outv totl 0 0 0", "42");
//     engine.AnswerWith("kill targ", {.fault = FakeEngine::Fault::Die});
//     ... run the code under test ...
//     EXPECT_EQ(engine.Requests().back(), "execute\noutv totl 0 0 0");
//
// Engines are found machine-wide: a test folder that starts one stands in `engine_folders` of
// tests/CMakeLists.txt and so runs under tests/support/apart; elsewhere test programs take turns.
class FakeEngine {
public:
    enum class Transport {
        SharedMemory, // C3-era engine under `gameName`
        Tcp,          // C3-era engine that listens on `port`
        SfcCaos,      // Creatures 1 or 2 ("SFC-CAOS/1") on `port`
        None,         // runs, but nobody can talk to it
    };

    struct Setup {
        Transport transport = Transport::SharedMemory;
        std::string gameName = "Docking Station";
        int legacyGame = 2; // SfcCaos: which of the two games it is
        int port = 0;       // 0 takes a free one
        // Where the engine runs. Left empty, it is a temporary folder whose machine.cfg names the game.
        std::filesystem::path folder{};
        std::string executableName = "lc2e";
        std::uint32_t capacity = 0x100000; // SharedMemory: the longest request or reply
    };

    enum class Fault {
        None,
        Stall,       // lives on but never answers this request
        Die,         // ends in the middle of the request
        Garbage,     // answers against the rules: a length beyond the buffer, random bytes, a broken header
        DieSpeaking, // TCP: ends in the middle of the reply, which looks like its end
        CutShort,    // TCP: ends the connection in the middle of the reply
        Endless,     // TCP: sends without end
    };

    struct Reply {
        std::string text{};
        int resultCode = 0; // over TCP a C3-era engine has none; "SFC-CAOS/1" sends FAIL for anything but 0
        int delayMs = 0;
        Fault fault = Fault::None;
    };

    // Waits until no other test program works with engines. For tests that want to find none; the constructor
    // does it too.
    static void TakeTurn();

    FakeEngine();
    explicit FakeEngine(const Setup& setup);
    ~FakeEngine();
    FakeEngine(const FakeEngine&) = delete;
    FakeEngine& operator=(const FakeEngine&) = delete;

    // What to answer from now on to exactly this text, given without the "execute" line that C3-era requests
    // may begin with. The engine knows by itself: texts of the form outs "...", questions for its name and
    // "dde: putv 1". To every other text it answers nothing, with result code 0.
    void Answer(const std::string& request, const std::string& text, int resultCode = 0);
    void AnswerWith(const std::string& request, const Reply& reply);
    // The same for every text that begins so; the longest beginning wins, and an exact text over all of them.
    void AnswerStarting(const std::string& beginning, const Reply& reply);

    // The texts received so far, without the framing of TCP but with an "execute" line.
    std::vector<std::string> Requests() const;
    // False when this text, as Requests gives it, has not come within five seconds.
    bool WaitForRequest(const std::string& request) const;

    // SharedMemory: takes the lock that every client needs, as another client at work does.
    void HoldLock();

    // Tcp: writes the port file that tells clients where this engine listens.
    void AnnouncePort();

    // Ends the engine without any goodbye; one that holds the lock dies with it.
    void Kill();

    int ProcessId() const;
    int Port() const;
    const std::filesystem::path& Folder() const;

private:
    void CleanUp();
    void Send(const std::string& command, const std::string& request, const Reply& reply) const;
    std::vector<std::string> Logged(const std::string& kind) const;
    bool WaitUntil(const std::function<bool()>& isMet) const;

    TestFolder files; // the log and, when no folder was given, the game
    std::filesystem::path folder;
    std::filesystem::path portFile;
    int processId = 0;
    int commands = -1; // the engine ends when this is closed
};
