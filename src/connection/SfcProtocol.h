#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace CreatureConnection {

// SFC-CAOS/1: how Creatures 1 and 2 engines answer on a TCP port, one connection for each request.

inline constexpr int firstEnginePort = 20101;
inline constexpr int lastEnginePort = 20110;

struct SfcReply {
    std::string status; // "OK", "FAIL", "WRONGGAME" or another word
    std::string body;
};

struct SfcExchange {
    bool succeeded = false;
    bool answered = false; // something accepted the TCP connection
    bool timedOut = false; // the request was sent, but the reply did not come in time
    std::string reply;
    std::string error;
};

// What an engine tells about itself.
struct EngineInfo {
    int game = 0; // 1 or 2
    int port = 0;
    std::uint32_t pid = 0;
    bool wine = false;
    std::string title;
    std::string build;
    std::string world;
    std::map<std::string, std::string> paths;
};

// An id above 0 names the game that the request is meant for.
std::string BuildSfcRequest(const std::string& verb, const std::string& body, int id);
SfcExchange SendSfcRequest(int port, const std::string& request, int connectTimeoutMs, int replyTimeoutMs);
bool ParseSfcReply(const std::string& text, SfcReply& reply, std::string& error);

bool ParseEngineInfo(const std::string& body, EngineInfo& info);
bool QueryEngineInfo(int port, int timeoutMs, EngineInfo& info, std::string& error);

// Every engine that answers on the ports, in their order.
std::vector<EngineInfo> ScanEnginePorts(int timeoutMs, int firstPort = firstEnginePort,
                                        int lastPort = lastEnginePort);

} // namespace CreatureConnection
