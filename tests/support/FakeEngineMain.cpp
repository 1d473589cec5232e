// The process behind FakeEngine: answers one request after another and takes orders on its standard input.

#include <chrono>
#include <csignal>
#include <cstring>
#include <iomanip>
#include <iostream>
#include <map>
#include <optional>
#include <sstream>
#include <thread>

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "connection/SharedMemoryLayout.h"
#include "platform/NamedObjects.h"
#include "support/FakeEngine.h"

using Fault = FakeEngine::Fault;
using Reply = FakeEngine::Reply;
using Transport = FakeEngine::Transport;

namespace {

// Both strings are quoted, so a text with line breaks or quotation marks can be read back whole
// with std::quoted, though it may span several lines. std::endl flushes at once, so the record
// survives when the process kills itself right afterwards.
void Log(const std::string& kind, const std::string& text) {
    std::cout << std::quoted(kind) << ' ' << std::quoted(text) << std::endl;
}

// What the engine answers to which text.
class AnswerTable {
public:
    explicit AnswerTable(std::string gameName) : gameName(std::move(gameName)) {}

    std::map<std::string, Reply> exact;
    std::map<std::string, Reply> starting;

    // An exact text wins, then the longest matching beginning, then what the engine knows by
    // itself. One leading "execute" line is dropped first, so the keys of both maps must be given
    // without it.
    Reply Find(std::string request) const {
        const std::string execute = "execute\n";
        if (request.starts_with(execute)) request.erase(0, execute.size());
        if (const auto found = exact.find(request); found != exact.end()) return found->second;
        // The later of two matching beginnings is the longer one.
        for (auto entry = starting.rbegin(); entry != starting.rend(); ++entry)
            if (request.starts_with(entry->first)) return entry->second;
        // Only the text is set; result code, delay and fault keep their defaults, so an unknown
        // request gets an empty, successful reply.
        return {KnownReply(request)};
    }

private:
    std::string KnownReply(const std::string& request) const {
        const std::string outs = "outs \"";
        if (request == "outs gnam") return gameName;
        if (request == "outs gnam\nouts \"c3ds\"") return gameName + "c3ds";
        if (request == "dde: putv 1") return "1";
        // The first quotation mark after the opening one must be the last character, so two outs
        // in one request don't match. For outs "abc" the size is 10 and the prefix takes 6, which
        // leaves 10 - 6 - 1 = 3 characters: abc.
        if (request.starts_with(outs) && request.find('"', outs.size()) == request.size() - 1)
            return request.substr(outs.size(), request.size() - outs.size() - 1);
        return {};
    }

    std::string gameName;
};

// A way to be talked to. The base class is an engine that nobody can talk to.
class Interface {
public:
    virtual ~Interface() = default;
    virtual int Port() const { return 0; }
    // The text of the next request; nothing when none has come for some milliseconds.
    virtual std::optional<std::string> NextRequest() {
        // Without this pause the loop in main would spin, since nothing else in it waits.
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return std::nullopt;
    }
    virtual void Answer(const Reply&) {}
    virtual void HoldLock() {}
};

// The memory holds a header and, right behind it, one text buffer that serves for the request and
// then for the reply. The two events say whose turn it is: the client sets one after writing,
// Answer sets the other.
class SharedMemoryInterface : public Interface {
public:
    SharedMemoryInterface(const std::string& name, std::uint32_t capacity)
        : memory(platform::SharedMemory::Create(name + CreatureConnection::memorySuffix,
                                                sizeof(CreatureConnection::SharedMemoryHeader) + capacity)),
          request(platform::NamedEvent::Create(name + CreatureConnection::requestSuffix)),
          result(platform::NamedEvent::Create(name + CreatureConnection::resultSuffix)),
          lock(platform::NamedMutex::Create(name + CreatureConnection::mutexSuffix)) {
        // Ends the process before main logs "ready", so that record means all four objects exist.
        if (!memory || !request || !result || !lock) std::exit(1);
        std::memcpy(Header().magic, CreatureConnection::sharedMemoryMagic, sizeof Header().magic);
        Header().processId = static_cast<std::uint32_t>(getpid());
        Header().capacity = capacity;
    }

    std::optional<std::string> NextRequest() override {
        // The short wait lets main return to TakeOrders between requests.
        if (!request->Wait(5)) return std::nullopt;
        // The text is read up to its first zero byte; the length in the header isn't used for
        // requests.
        return Text();
    }

    void Answer(const Reply& reply) override {
        // The length counts the closing zero byte, so "42" gives 3. The minimum keeps the copy
        // inside the buffer.
        const auto length = std::min<std::size_t>(reply.text.size() + 1, Header().capacity);
        std::memcpy(Text(), reply.text.c_str(), length);
        // Whatever fault gets this far is shown as a length that no buffer here can hold; main
        // deals with Stall and Die before.
        Header().dataLength = reply.fault == Fault::None ? static_cast<std::uint32_t>(length) : 0xFFFFFFFF;
        Header().resultCode = reply.resultCode;
        // Comes last, because the client may read header and text as soon as it wakes.
        result->Set();
    }

    // Nothing here unlocks it again, so the lock stays taken until the process ends.
    void HoldLock() override { lock->Lock(5000); }

private:
    CreatureConnection::SharedMemoryHeader& Header() {
        return *reinterpret_cast<CreatureConnection::SharedMemoryHeader*>(memory->Data());
    }
    char* Text() { return reinterpret_cast<char*>(&Header() + 1); }

    std::unique_ptr<platform::SharedMemory> memory;
    std::unique_ptr<platform::NamedEvent> request;
    std::unique_ptr<platform::NamedEvent> result;
    std::unique_ptr<platform::NamedMutex> lock;
};

// One connection for each request. An engine that never answers keeps it open.
class TcpInterface : public Interface {
public:
    explicit TcpInterface(int port) : listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        const int on = 1;
        // Lets a new engine bind a port on which connections of an earlier one are still fading
        // out.
        setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<std::uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        if (bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0 ||
            listen(listener, 16) != 0)
            std::exit(1);
    }

    // Asks the socket instead of keeping the constructor's argument, because for port 0 the system
    // has picked the number.
    int Port() const override {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        return ntohs(address.sin_port);
    }

    // Waits briefly for a connection, then blocks until the request is complete. The connection
    // stays open in client for the Answer that follows; a client that hangs up too early counts as
    // no request.
    std::optional<std::string> NextRequest() override {
        pollfd waiting{listener, POLLIN, 0};
        if (poll(&waiting, 1, 5) <= 0) return std::nullopt;
        // An earlier connection that was never answered isn't closed here, which is what leaves a
        // stalled client waiting.
        client = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
        std::string request;
        char buffer[4096];
        while (!IsComplete(request)) {
            const auto count = recv(client, buffer, sizeof buffer, 0);
            if (count <= 0) {
                Close();
                return std::nullopt;
            }
            request.append(buffer, static_cast<std::size_t>(count));
        }
        return TextOf(request);
    }

    void Answer(const Reply& reply) override {
        std::string bytes = Frame(reply);
        // Drops the second half of the text, rounded up: of "hello" 3 characters go and "he" is
        // sent. A header in front stays whole and still announces 5.
        if (reply.fault == Fault::CutShort || reply.fault == Fault::DieSpeaking)
            bytes.resize(bytes.size() - (reply.text.size() + 1) / 2);
        if (reply.fault == Fault::Garbage || reply.fault == Fault::Endless) {
            bytes.assign(65536, '\0');
            // The pattern is the same in each run. The second term shifts it by one every 256
            // bytes: byte 0 is 0, byte 256 is 1.
            for (std::size_t i = 0; i < bytes.size(); ++i)
                bytes[i] = static_cast<char>(i * 31 + i / 256);
        }
        // Runs once for other faults. For Endless it goes on until the client closes the
        // connection, and no orders are read meanwhile.
        while (Send(bytes) && reply.fault == Fault::Endless) {
        }
        if (reply.fault == Fault::DieSpeaking) kill(getpid(), SIGKILL);
        // Has to come before Close, since the option it sets takes effect on closing.
        if (reply.fault == Fault::CutShort) BreakOff();
        Close();
    }

protected:
    // These four are what SfcInterface replaces; NextRequest and Answer stay the same for both
    // protocols. Here "outv 1\nrscr" is complete and its text is "outv 1".
    virtual bool IsComplete(const std::string& request) const { return request.ends_with(trailer); }
    virtual std::optional<std::string> TextOf(const std::string& request) {
        return request.substr(0, request.size() - trailer.size());
    }
    virtual std::string Frame(const Reply& reply) const { return reply.text; }
    // A reply without a length is only seen to be cut short when the connection breaks.
    virtual void BreakOff() {
        // Lingering for zero seconds turns the coming close into a reset, so the client sees an
        // error and not an orderly end.
        const linger abrupt{1, 0};
        setsockopt(client, SOL_SOCKET, SO_LINGER, &abrupt, sizeof abrupt);
    }

    bool Send(const std::string& bytes) const {
        for (std::size_t sent = 0; sent < bytes.size();) {
            // One call may take only part of the bytes, hence the loop. MSG_NOSIGNAL makes a
            // vanished client a failed call; otherwise SIGPIPE would end the engine.
            const auto count = send(client, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
            if (count <= 0) return false;
            sent += static_cast<std::size_t>(count);
        }
        return true;
    }

    void Close() const { close(client); }

private:
    const std::string trailer = "\nrscr";
    int listener;
    int client = -1;
};

// "SFC-CAOS/1": a header line tells the length of what follows.
class SfcInterface : public TcpInterface {
public:
    SfcInterface(int game, int port) : TcpInterface(port), game(std::to_string(game)) {}

private:
    struct Header {
        std::string protocol, verb, game;
        std::size_t length = 0;
    };

    // Reads "SFC-CAOS/1 EXEC 4 2" as protocol, verb, length 4 and game "2". Words that are absent
    // leave their fields empty and the length 0.
    static Header ReadHeader(const std::string& request) {
        Header header;
        std::istringstream words(request.substr(0, request.find('\n')));
        words >> header.protocol >> header.verb >> header.length >> header.game;
        return header;
    }

    // "OK" with "42" becomes "SFC-CAOS/1 OK 2", a line break and "42". The length counts the body
    // alone.
    static std::string Frame(const std::string& status, const std::string& body) {
        return "SFC-CAOS/1 " + status + " " + std::to_string(body.size()) + "\n" + body;
    }

    bool IsComplete(const std::string& request) const override {
        const auto end = request.find('\n');
        return end != std::string::npos && request.size() - end - 1 >= ReadHeader(request).length;
    }

    // Only an EXEC for this game reaches main. INFO and everything else is answered and closed
    // right here, so it is never logged as a request.
    std::optional<std::string> TextOf(const std::string& request) override {
        const Header header = ReadHeader(request);
        if (header.verb == "EXEC" && header.game == game) return request.substr(request.find('\n') + 1);
        Send(header.verb == "INFO" ? Frame("OK", "game=" + game + "\npid=" + std::to_string(getpid()) + "\n")
                                   : Frame("WRONGGAME", game));
        Close();
        return std::nullopt;
    }

    std::string Frame(const Reply& reply) const override {
        return Frame(reply.resultCode == 0 ? "OK" : "FAIL", reply.text);
    }

    // The announced length already shows the client that the body is short, so an ordinary close
    // is enough.
    void BreakOff() override {}

    std::string game;
};

std::unique_ptr<Interface> MakeInterface(Transport transport, const std::string& gameName, int game, int port,
                                         std::uint32_t capacity) {
    switch (transport) {
    case Transport::SharedMemory:
        return std::make_unique<SharedMemoryInterface>(gameName, capacity);
    case Transport::Tcp:
        return std::make_unique<TcpInterface>(port);
    case Transport::SfcCaos:
        return std::make_unique<SfcInterface>(game, port);
    case Transport::None:
        break;
    }
    return std::make_unique<Interface>();
}

// Carries out the orders that have come. False when the test that gave them has ended.
bool TakeOrders(AnswerTable& answers, Interface& engine) {
    pollfd orders{STDIN_FILENO, POLLIN, 0};
    // One read may bring several orders into the buffer of std::cin, where poll can't see them, so
    // the buffer is asked first. A closed input also wakes poll; reading then fails, which ends
    // the engine.
    while (std::cin.rdbuf()->in_avail() > 0 || poll(&orders, 1, 0) > 0) {
        std::string command, request;
        Reply reply;
        int fault = 0;
        // An order looks like "answer" "outv totl 0 0 0" 0 0 0 "42": command, request, result
        // code, delay, fault number, text. All six fields must be present, even for "lock".
        if (!(std::cin >> std::quoted(command) >> std::quoted(request) >> reply.resultCode >> reply.delayMs >>
              fault >> std::quoted(reply.text)))
            return false;
        reply.fault = static_cast<Fault>(fault);
        // A later order for the same text replaces the earlier one.
        if (command == "answer") answers.exact[request] = reply;
        if (command == "answer starting") answers.starting[request] = reply;
        if (command == "lock") {
            engine.HoldLock();
            Log("locked", "");
        }
    }
    return true;
}

} // namespace

// Arguments: transport, game name, game number, port, buffer size.
int main(int count, char** arguments) {
    if (count != 6) return 2;
    // Gives std::cin the buffer of its own that TakeOrders relies on; it must come before any
    // input or output.
    std::ios::sync_with_stdio(false);
    AnswerTable answers(arguments[2]);
    const auto engine =
        MakeInterface(static_cast<Transport>(std::stoi(arguments[1])), arguments[2], std::stoi(arguments[3]),
                      std::stoi(arguments[4]), static_cast<std::uint32_t>(std::stoul(arguments[5])));
    // Logged once clients can connect. The port is 0 for engines that don't use TCP.
    Log("ready", std::to_string(engine->Port()));
    while (TakeOrders(answers, *engine)) {
        const auto request = engine->NextRequest();
        if (!request) continue;
        // Logged before the reply is chosen, so requests that stall or kill the engine are
        // recorded too.
        Log("request", *request);
        if (!TakeOrders(answers, *engine)) break; // those given just before the request
        const Reply reply = answers.Find(*request);
        // The delay comes before the faults, so an engine can also die late.
        std::this_thread::sleep_for(std::chrono::milliseconds(reply.delayMs));
        if (reply.fault == Fault::Die) kill(getpid(), SIGKILL);
        if (reply.fault != Fault::Stall) engine->Answer(reply);
    }
}
