#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "system/net/UdpServer.h"
#include "system/net/WebSocketServer.h"

namespace zandrel {
namespace {

/// Whether the port is still to be had at an address of this machine that is not the usual one.
bool IsFreeElsewhere(int kind, std::uint16_t port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = inet_addr("127.0.0.2");
    const int descriptor = socket(AF_INET, kind | SOCK_CLOEXEC, 0);
    const bool isFree = bind(descriptor, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    close(descriptor);
    return isFree;
}

TEST(ReachTest, AServerForThisMachineIsNotInTheNetwork) {
    for (const Reach reach : {Reach::THIS_MACHINE, Reach::NETWORK}) {
        const bool isPrivate = reach == Reach::THIS_MACHINE;
        const UdpServer udp(0, 1, reach);
        const WebSocketServer web(0, reach);
        EXPECT_EQ(IsFreeElsewhere(SOCK_DGRAM, udp.Port()), isPrivate);
        EXPECT_EQ(IsFreeElsewhere(SOCK_STREAM, web.Port()), isPrivate);
    }
}

}  // namespace
}  // namespace zandrel
