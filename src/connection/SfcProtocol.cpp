/*
 * Builds SFC-CAOS/1 requests, sends each over a TCP connection of its own and takes the replies
 * apart. QueryEngineInfo shows the whole path: BuildSfcRequest makes the text, SendSfcRequest
 * carries it, ParseSfcReply checks the header and ParseEngineInfo reads the body. ScanEnginePorts
 * repeats that for a range of ports. Failures come back as results with a reason in text; for
 * ParseEngineInfo the caller supplies that text.
 */
#include "connection/SfcProtocol.h"

#include <algorithm>
#include <cstdlib>
#include <future>

#include "connection/LocalSocket.h"

namespace CreatureConnection {

namespace {

constexpr char protocolName[] = "SFC-CAOS/1";
constexpr char pathPrefix[] = "path.";

using InfoMap = std::map<std::string, std::string>;

// Splits each line at its first '=', so "path.main=/a=b" gives the key "path.main" and the value
// "/a=b". Lines without '=' are skipped, and a repeated key keeps its last value.
InfoMap ReadInfoLines(const std::string& body) {
    InfoMap values;
    std::size_t start = 0;
    while (start < body.size()) {
        // For a last line without a newline, find returns npos and the size of the body takes its
        // place.
        const auto end = std::min(body.find('\n', start), body.size());
        const auto line = body.substr(start, end - start);
        const auto equals = line.find('=');
        if (equals != std::string::npos) values[line.substr(0, equals)] = line.substr(equals + 1);
        start = end + 1;
    }
    return values;
}

std::string InfoValue(const InfoMap& values, const std::string& key) {
    const auto found = values.find(key);
    return found == values.end() ? std::string() : found->second;
}

// Digits only, since strtoull would also take signs and leading spaces; ten of them cannot
// overflow its 64 bits.
bool LengthMatches(const std::string& digits, std::size_t length) {
    if (digits.empty() || digits.size() > 10) return false;
    if (digits.find_first_not_of("0123456789") != std::string::npos) return false;
    return std::strtoull(digits.c_str(), nullptr, 10) == length;
}

} // namespace

// INFO with an empty body and no id becomes "SFC-CAOS/1 INFO 0\n"; the number counts the bytes of
// the body.
std::string BuildSfcRequest(const std::string& verb, const std::string& body, int id) {
    std::string request = std::string(protocolName) + " " + verb + " " + std::to_string(body.size());
    if (id > 0) request += " " + std::to_string(id);
    return request + "\n" + body;
}

SfcExchange SendSfcRequest(int port, const std::string& request, int connectTimeoutMs, int replyTimeoutMs) {
    constexpr int defaultTimeoutMs = 5000;
    if (connectTimeoutMs < 1) connectTimeoutMs = defaultTimeoutMs;
    if (replyTimeoutMs < 1) replyTimeoutMs = defaultTimeoutMs;

    SfcExchange exchange;
    LocalSocket socket;
    if (socket.ConnectWithTimeout(port, connectTimeoutMs) != LocalSocket::ConnectResult::Connected) {
        exchange.error = "Nothing answered on port " + std::to_string(port);
        return exchange;
    }
    exchange.answered = true;
    // Sending and receiving share this one deadline, so a slow send leaves less time for the
    // reply. Connecting has its own limit before it.
    const Deadline deadline = DeadlineAfter(replyTimeoutMs);
    if (!socket.SendAll(request, deadline)) {
        exchange.error = "The engine stopped reading the request";
        return exchange;
    }
    switch (socket.ReceiveToEnd(exchange.reply, deadline)) {
    case LocalSocket::ReceiveResult::Complete:
        // Says only that the transfer is complete; ParseSfcReply still has to check the text.
        exchange.succeeded = true;
        break;
    case LocalSocket::ReceiveResult::Failed:
        exchange.error = "The engine closed the connection without replying";
        break;
    case LocalSocket::ReceiveResult::TimedOut:
        exchange.timedOut = true;
        exchange.error = "No reply within " + std::to_string(replyTimeoutMs) + " ms";
        break;
    case LocalSocket::ReceiveResult::TooLarge:
        exchange.error = "The reply is too large to be from an engine";
        break;
    }
    return exchange;
}

// In "SFC-CAOS/1 OK 5\nhello" the spaces are at 10 and 13, the status is "OK" and the 5 bytes
// after the newline match the length. The reply is filled in only after all checks have passed.
bool ParseSfcReply(const std::string& text, SfcReply& reply, std::string& error) {
    const auto fail = [&error](const char* reason) {
        error = reason;
        return false;
    };
    if (text.empty()) return fail("The engine closed the connection without replying");
    const auto headerEnd = text.find('\n');
    if (headerEnd == std::string::npos) return fail("The engine's reply has no header");

    const auto header = text.substr(0, headerEnd);
    const auto first = header.find(' ');
    const auto second = first == std::string::npos ? first : header.find(' ', first + 1);
    if (second == std::string::npos || header.substr(0, first) != protocolName ||
        header.find(' ', second + 1) != std::string::npos)
        return fail("The reply is not an SFC-CAOS/1 reply");
    if (!LengthMatches(header.substr(second + 1), text.size() - headerEnd - 1))
        return fail("The engine's reply was cut short");

    reply.status = header.substr(first + 1, second - first - 1);
    reply.body = text.substr(headerEnd + 1);
    return true;
}

bool ParseEngineInfo(const std::string& body, EngineInfo& info) {
    const auto values = ReadInfoLines(body);
    // Clears old values, the port included, before the game is checked. A missing game reads as 0
    // and is refused.
    info = {};
    info.game = std::atoi(InfoValue(values, "game").c_str());
    if (info.game != 1 && info.game != 2) return false;
    info.pid = static_cast<std::uint32_t>(std::strtoul(InfoValue(values, "pid").c_str(), nullptr, 10));
    info.wine = InfoValue(values, "wine") == "1";
    info.title = InfoValue(values, "title");
    info.build = InfoValue(values, "build");
    info.world = InfoValue(values, "world");
    for (const auto& [key, value] : values)
        if (key.starts_with(pathPrefix) && !value.empty())
            info.paths[key.substr(sizeof pathPrefix - 1)] = value;
    return true;
}

// The limit applies once to connecting and once to the exchange, so a call can take about twice
// timeoutMs.
bool QueryEngineInfo(int port, int timeoutMs, EngineInfo& info, std::string& error) {
    const auto exchange = SendSfcRequest(port, BuildSfcRequest("INFO", "", 0), timeoutMs, timeoutMs);
    error = exchange.error;
    SfcReply reply;
    if (!exchange.succeeded || !ParseSfcReply(exchange.reply, reply, error)) return false;
    if (reply.status != "OK") {
        error = "Port " + std::to_string(port) + " refused INFO: " + reply.body;
        return false;
    }
    if (!ParseEngineInfo(reply.body, info)) {
        error = "Port " + std::to_string(port) + " does not name Creatures 1 or 2";
        return false;
    }
    // Set last because ParseEngineInfo resets the whole structure.
    info.port = port;
    return true;
}

std::vector<EngineInfo> ScanEnginePorts(int timeoutMs, int firstPort, int lastPort) {
    // All ports at once: a program that stalls on one of them must not delay the others.
    std::vector<std::future<std::optional<EngineInfo>>> queries;
    for (int port = firstPort; port <= lastPort; ++port)
        queries.push_back(std::async([port, timeoutMs] {
            EngineInfo info;
            std::string error;
            return QueryEngineInfo(port, timeoutMs, info, error) ? std::optional(info) : std::nullopt;
        }));
    std::vector<EngineInfo> engines;
    // Collects in the order of the ports, whichever engine answers first. Ports that fail are left
    // out, along with their error texts.
    for (auto& query : queries)
        if (const auto info = query.get()) engines.push_back(*info);
    return engines;
}

} // namespace CreatureConnection
