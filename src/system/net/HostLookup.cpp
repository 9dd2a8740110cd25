/*
 * Turns a host name into numeric addresses, at once when it is one already, otherwise on a
 * detached thread. Both sides share an Answer: the thread writes the addresses and then sets
 * `done`, and Addresses hands out nothing before that. The thread holds its own reference, so a
 * HostLookup may be replaced or destroyed while the search still runs.
 */
#include "system/net/HostLookup.h"

#include <atomic>
#include <netdb.h>
#include <sys/socket.h>
#include <thread>

namespace zandrel {

namespace {

std::vector<std::string> Find(const std::string& host, int family, int flags) {
    addrinfo wanted{};
    wanted.ai_family = family;
    wanted.ai_flags = flags;
    // One socket type, or the system would list each address once for each type.
    wanted.ai_socktype = SOCK_DGRAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0) return {};
    std::vector<std::string> addresses;
    for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
        char numbers[NI_MAXHOST] = "";
        getnameinfo(entry->ai_addr, entry->ai_addrlen, numbers, sizeof numbers, nullptr, 0, NI_NUMERICHOST);
        addresses.emplace_back(numbers);
    }
    freeaddrinfo(found);
    return addresses;
}

}  // namespace

struct HostLookup::Answer {
    std::atomic<bool> done = false;
    std::vector<std::string> addresses;  // written before `done`
};

HostLookup::HostLookup(const std::string& host, Family wanted) : answer(std::make_shared<Answer>()) {
    const int family = wanted == Family::IPV4 ? AF_INET : AF_UNSPEC;
    // With this flag the system only parses numbers and asks no name server.
    answer->addresses = Find(host, family, AI_NUMERICHOST);
    answer->done = !answer->addresses.empty();
    if (answer->done) return;
    // The system's own call waits for name servers, sometimes for many seconds. Nobody waits for this thread.
    std::thread([host, family, answer = answer] {
        answer->addresses = Find(host, family, 0);
        answer->done = true;
    }).detach();
}

bool HostLookup::Done() const {
    return answer && answer->done;
}

std::vector<std::string> HostLookup::Addresses() const {
    return Done() ? answer->addresses : std::vector<std::string>();
}

}  // namespace zandrel
