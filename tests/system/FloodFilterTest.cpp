#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "system/net/FloodFilter.h"

namespace zandrel {
namespace {

TEST(FloodFilterTest, ASchoolThatPlaysIsNoFlood) {
    constexpr int PLAYERS = 100;
    constexpr int DATAGRAMS_PER_SECOND = 25;  // updates, and what tells that they are still there
    const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    FloodFilter filter(socket);
    filter.Update();
    for (int number = 0; number < PLAYERS * DATAGRAMS_PER_SECOND; ++number)
        ASSERT_TRUE(filter.Admits(inet_addr("192.0.2.1"))) << number;
    close(socket);
}

}  // namespace
}  // namespace zandrel
