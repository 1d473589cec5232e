#include "platform/ListeningSocket.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <optional>
#include <sstream>
#include <string>

#include <arpa/inet.h>
#include <linux/inet_diag.h>
#include <linux/netlink.h>
#include <linux/sock_diag.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include "platform/OwnUser.h"

namespace platform {

namespace {

struct Family {
    int number;
    const char* table;
};

constexpr Family families[] = {{AF_INET, "/proc/net/tcp"}, {AF_INET6, "/proc/net/tcp6"}};

struct Question {
    nlmsghdr header;
    inet_diag_req_v2 filter;
};

enum class Answer { Continues, Ended, Refused };

Answer ReadAnswer(const char* bytes, std::size_t length, std::vector<Listener>& listeners) {
    auto left = static_cast<unsigned>(length);
    for (auto* message = reinterpret_cast<const nlmsghdr*>(bytes); NLMSG_OK(message, left);
         message = NLMSG_NEXT(message, left)) {
        if (message->nlmsg_type == NLMSG_DONE) return Answer::Ended;
        if (message->nlmsg_type == NLMSG_ERROR) return Answer::Refused;
        const auto* socket = static_cast<const inet_diag_msg*>(NLMSG_DATA(message));
        listeners.push_back({ntohs(socket->id.idiag_sport), socket->idiag_inode, socket->idiag_uid});
    }
    return Answer::Continues;
}

// Nothing when the system does not take such questions.
std::optional<std::vector<Listener>> AskForListeners(int family) {
    Question question{};
    question.header.nlmsg_len = sizeof question;
    question.header.nlmsg_type = SOCK_DIAG_BY_FAMILY;
    question.header.nlmsg_flags = NLM_F_REQUEST | NLM_F_DUMP;
    question.filter.sdiag_family = static_cast<std::uint8_t>(family);
    question.filter.sdiag_protocol = IPPROTO_TCP;
    question.filter.idiag_states = 1 << TCP_LISTEN;

    const int system = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC, NETLINK_SOCK_DIAG);
    if (system < 0) return std::nullopt;
    std::vector<Listener> listeners;
    alignas(nlmsghdr) char buffer[32768];
    Answer answer = Answer::Refused;
    if (send(system, &question, sizeof question, 0) == sizeof question) {
        do {
            const auto length = recv(system, buffer, sizeof buffer, MSG_DONTWAIT);
            answer = length > 0 ? ReadAnswer(buffer, static_cast<std::size_t>(length), listeners)
                                : Answer::Refused;
        } while (answer == Answer::Continues);
    }
    close(system);
    return answer == Answer::Ended ? std::optional(listeners) : std::nullopt;
}

// The slow way, through all connections of the machine. One line a socket: number, local address with its
// port in hexadecimal, remote address, state, queues, timer, retransmissions, user, time-out and the socket's
// own number.
std::vector<Listener> ReadTable(const char* table) {
    const std::string listening = "0A";
    std::vector<Listener> listeners;
    std::ifstream file(table);
    std::string line;
    std::getline(file, line);
    while (std::getline(file, line)) {
        std::istringstream fields(line);
        std::string number, local, remote, state, skipped;
        std::uint64_t socket = 0;
        unsigned user = 0;
        fields >> number >> local >> remote >> state >> skipped >> skipped >> skipped >> user >> skipped >>
            socket;
        const auto colon = local.rfind(':');
        if (!fields || state != listening || colon == std::string::npos) continue;
        const auto port = std::strtol(local.c_str() + colon + 1, nullptr, 16);
        listeners.push_back({static_cast<int>(port), socket, user});
    }
    return listeners;
}

std::vector<Listener> EverybodysListeners() {
    std::vector<Listener> all;
    for (const auto& [family, table] : families) {
        const auto answer = AskForListeners(family);
        const auto listeners = answer ? *answer : ReadTable(table);
        all.insert(all.end(), listeners.begin(), listeners.end());
    }
    return all;
}

bool IsOwn(const Listener& listener) {
    return IsOwnUser(listener.user);
}

} // namespace

std::vector<Listener> Listeners() {
    auto listeners = EverybodysListeners();
    std::erase_if(listeners, std::not_fn(IsOwn));
    return listeners;
}

bool BelongsToOthers(int port) {
    auto listeners = EverybodysListeners();
    std::erase_if(listeners, [port](const Listener& listener) { return listener.port != port; });
    return !listeners.empty() && std::ranges::none_of(listeners, IsOwn);
}

std::uint64_t ListeningSocket(int port) {
    const auto listeners = Listeners();
    const auto found = std::ranges::find(listeners, port, &Listener::port);
    return found == listeners.end() ? 0 : found->socket;
}

} // namespace platform
