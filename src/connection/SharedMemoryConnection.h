#pragma once

#include <memory>

#include "connection/ConnectionBase.h"
#include "connection/SharedMemoryLayout.h"
#include "platform/NamedObjects.h"

namespace CreatureConnection {

// A C3-era engine on this machine. The engine owns a lock, two signals and a buffer under its game name; this
// side opens them for one request, or for several when it is to stay connected.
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

    std::vector<std::string> CandidateNames() const;
    bool OpenEngine(const std::string& name);
    bool RunRequest(const std::string& text, std::string& reply, int& resultCode);
    bool Exchange(const std::string& text, std::string& reply, int& resultCode);

    SharedMemoryHeader& Header() const;
    char* Text() const;
    std::size_t Capacity() const;

    EngineObjects engine;
    bool busy = false;
};

} // namespace CreatureConnection
