#include "system/net/HostLookup.h"

#include <atomic>
#include <netdb.h>
#include <sys/socket.h>
#include <thread>

namespace zandrel {

namespace {

std::string Find(const std::string& host, int family, int flags) {
    addrinfo wanted{};
    wanted.ai_family = family;
    wanted.ai_flags = flags;
    wanted.ai_socktype = SOCK_DGRAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0) return {};
    char numbers[NI_MAXHOST] = "";
    getnameinfo(found->ai_addr, found->ai_addrlen, numbers, sizeof numbers, nullptr, 0, NI_NUMERICHOST);
    freeaddrinfo(found);
    return numbers;
}

}  // namespace

struct HostLookup::Answer {
    std::atomic<bool> done = false;
    std::string address;  // written before `done`
};

HostLookup::HostLookup(const std::string& host, Family wanted) : answer(std::make_shared<Answer>()) {
    const int family = wanted == Family::IPV4 ? AF_INET : AF_UNSPEC;
    answer->address = Find(host, family, AI_NUMERICHOST);
    answer->done = !answer->address.empty();
    if (answer->done) return;
    // The system's own call waits for name servers, sometimes for many seconds. Nobody waits for this thread.
    std::thread([host, family, answer = answer] {
        answer->address = Find(host, family, 0);
        answer->done = true;
    }).detach();
}

bool HostLookup::Done() const {
    return answer && answer->done;
}

std::string HostLookup::Address() const {
    return Done() ? answer->address : std::string();
}

}  // namespace zandrel
