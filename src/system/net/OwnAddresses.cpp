/*
 * Finds the IPv4 addresses of this machine. OwnAddresses lists those of the interfaces that are
 * up, leaving out loopback. AddressTowards lets the system choose a route by connecting a UDP
 * socket, which sends nothing, and reads back the address chosen for the near end. Failures give
 * an empty result.
 */
#include "system/net/OwnAddresses.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>
#include <unistd.h>

namespace zandrel {

std::vector<std::string> OwnAddresses() {
    std::vector<std::string> addresses;
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return addresses;
    for (const ifaddrs* entry = interfaces; entry; entry = entry->ifa_next) {
        const bool isReachable = (entry->ifa_flags & IFF_UP) != 0 && (entry->ifa_flags & IFF_LOOPBACK) == 0;
        // An interface may come without an address.
        if (!isReachable || !entry->ifa_addr || entry->ifa_addr->sa_family != AF_INET) continue;
        char text[INET_ADDRSTRLEN] = {};
        inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(entry->ifa_addr)->sin_addr, text, sizeof text);
        addresses.emplace_back(text);
    }
    freeifaddrs(interfaces);
    return addresses;
}

std::string AddressTowards(const std::string& machine) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(1);  // nothing is sent there
    if (inet_pton(AF_INET, machine.c_str(), &place.sin_addr) != 1) return {};
    const int line = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    socklen_t size = sizeof place;
    // getsockname overwrites `place`, which then holds the own address instead of the other
    // machine's.
    const bool isKnown = connect(line, reinterpret_cast<const sockaddr*>(&place), size) == 0 &&
                         getsockname(line, reinterpret_cast<sockaddr*>(&place), &size) == 0;
    close(line);
    char text[INET_ADDRSTRLEN] = {};
    if (isKnown) inet_ntop(AF_INET, &place.sin_addr, text, sizeof text);
    return text;
}

// The brackets are how an IPv6 host stands in a URL.
bool IsThisMachine(std::string_view address) {
    return address == "127.0.0.1" || address == "::1" || address == "[::1]";
}

}  // namespace zandrel
