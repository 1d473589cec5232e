#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <vector>

#include "connection/ConnectionBase.h"
#include "connection/SharedMemoryLayout.h"
#include "platform/NamedObjects.h"

namespace CreatureConnection {

// The game names of the C3-era engines, in the order in which they are tried.
const std::vector<std::string>& KnownGameNames();

// The game names that a connection with these settings tries, in that order.
std::vector<std::string> GameNamesToTry(const ConnectionSettings& settings);

// A C3-era engine on this machine that shares memory. On this system only tests have one; games answer over
// TCP. The engine owns a lock, two signals and a buffer under its game name; this side opens them for one
// request, or for several when it is to stay connected.
class SharedMemoryConnection : public ConnectionBase {
public:
    SharedMemoryConnection();
    ~SharedMemoryConnection() override;

    bool Connect() override;
    void Disconnect() override;
    bool Execute(const std::string& script, std::string& reply, int& resultCode) override;
    std::int32_t MaxScriptSize() const override;

private:
    struct EngineObjects {
        std::unique_ptr<platform::SharedMemory> memory;
        std::unique_ptr<platform::NamedEvent> result;
        std::unique_ptr<platform::NamedEvent> request;
        std::unique_ptr<platform::NamedMutex> lock;
    };

    bool OpenEngine(const std::string& name);
    bool RunRequest(const std::string& text, std::string& reply, int& resultCode);
    bool Exchange(const std::string& text, std::chrono::steady_clock::time_point deadline, std::string& reply,
                  int& resultCode);

    SharedMemoryHeader& Header() const;
    char* Text() const;
    std::size_t Capacity() const;

    EngineObjects engine;
    bool busy = false;
};

} // namespace CreatureConnection
