#include "platform/ListeningSocket.h"

#include <cstdlib>
#include <fstream>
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

namespace platform {

namespace {

struct Question {
    nlmsghdr header;
    inet_diag_req_v2 filter;
};

// Asks the system for the one listener. Nothing when it does not take such questions.
std::optional<std::uint64_t> AskForListener(int family, int port) {
    Question question{};
    question.header.nlmsg_len = sizeof question;
    question.header.nlmsg_type = SOCK_DIAG_BY_FAMILY;
    question.header.nlmsg_flags = NLM_F_REQUEST | NLM_F_DUMP;
    question.filter.sdiag_family = static_cast<std::uint8_t>(family);
    question.filter.sdiag_protocol = IPPROTO_TCP;
    question.filter.idiag_states = 1 << TCP_LISTEN;
    question.filter.id.idiag_sport = htons(static_cast<std::uint16_t>(port));

    const int system = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC, NETLINK_SOCK_DIAG);
    if (system < 0) return std::nullopt;
    alignas(nlmsghdr) char buffer[8192];
    const bool asked = send(system, &question, sizeof question, 0) == sizeof question;
    const auto length = asked ? recv(system, buffer, sizeof buffer, MSG_DONTWAIT) : -1;
    close(system);

    const auto* answer = reinterpret_cast<const nlmsghdr*>(buffer);
    if (length < 0 || !NLMSG_OK(answer, static_cast<std::size_t>(length)) ||
        answer->nlmsg_type == NLMSG_ERROR)
        return std::nullopt;
    if (answer->nlmsg_type == NLMSG_DONE) return 0;
    return static_cast<const inet_diag_msg*>(NLMSG_DATA(answer))->idiag_inode;
}

// The slow way, through all connections of the machine. One line a socket: number, local address with its
// port in hexadecimal, remote address, state, queues, timer, retransmissions, user, time-out and the socket's
// own number.
std::uint64_t FindInTable(const char* table, int port) {
    const std::string listening = "0A";
    std::ifstream file(table);
    std::string line;
    std::getline(file, line);
    while (std::getline(file, line)) {
        std::istringstream fields(line);
        std::string number, local, remote, state, skipped;
        std::uint64_t socket = 0;
        fields >> number >> local >> remote >> state >> skipped >> skipped >> skipped >> skipped >> skipped >>
            socket;
        const auto colon = local.rfind(':');
        if (!fields || state != listening || colon == std::string::npos) continue;
        if (std::strtol(local.c_str() + colon + 1, nullptr, 16) == port) return socket;
    }
    return 0;
}

std::uint64_t FindListener(int family, const char* table, int port) {
    const auto answer = AskForListener(family, port);
    return answer ? *answer : FindInTable(table, port);
}

} // namespace

std::uint64_t ListeningSocket(int port) {
    if (port <= 0) return 0;
    const auto socket = FindListener(AF_INET, "/proc/net/tcp", port);
    return socket != 0 ? socket : FindListener(AF_INET6, "/proc/net/tcp6", port);
}

} // namespace platform
