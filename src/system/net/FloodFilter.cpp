/*
 * Counts datagrams by sender and turns floods away at two places. Admits refuses a sender that
 * reaches its limit and enters it among the flooders; TellSystem then gives the socket a filter
 * program that drops datagrams from those addresses before they are queued. Update, which has to
 * run regularly, clears the counts about once a second and rebuilds the program when an entry has
 * expired.
 */
#include "system/net/FloodFilter.h"

#include <algorithm>
#include <arpa/inet.h>
#include <linux/filter.h>
#include <sys/socket.h>

namespace zandrel {

namespace {

constexpr int MOST_PER_SECOND = 4000;  // a school of 100 players sends 2300 from one address
constexpr auto TIME_OUT = std::chrono::seconds(10);
constexpr std::size_t MOST_SENDERS = 4096;  // false addresses are free
constexpr std::size_t MOST_FLOODERS = 200;  // the system's program jumps over no more
constexpr std::uint32_t THIS_MACHINE = 0x7F000001U;

}  // namespace

bool FloodFilter::Admits(std::uint32_t address) {
    if (address == htonl(THIS_MACHINE) || (counts.size() >= MOST_SENDERS && !counts.contains(address))) return true;
    const int count = ++counts[address];
    // Equality, not a greater count, enters an address at most once between two clearings.
    if (count == MOST_PER_SECOND && flooders.size() < MOST_FLOODERS) {
        flooders.push_back({address, std::chrono::steady_clock::now() + TIME_OUT});
        TellSystem();
    }
    return count < MOST_PER_SECOND;
}

void FloodFilter::Update() {
    const Moment now = std::chrono::steady_clock::now();
    if (now < nextSecond) return;
    nextSecond = now + std::chrono::seconds(1);
    counts.clear();
    if (std::erase_if(flooders, [now](const Flooder& flooder) { return flooder.end <= now; }) > 0) TellSystem();
}

/// As a small program that the system runs for each datagram.
void FloodFilter::TellSystem() const {
    constexpr std::uint32_t SENDER = static_cast<std::uint32_t>(SKF_NET_OFF) + 12;
    constexpr std::uint32_t ALL_BYTES = 0xFFFFFFFFU;
    std::vector<sock_filter> program{BPF_STMT(BPF_LD | BPF_W | BPF_ABS, SENDER)};
    // Every hit has to land on the last statement: with three flooders the jumps skip 3, 2 and 1
    // statements.
    for (std::size_t left = flooders.size(); const Flooder& flooder : flooders)
        program.push_back(
            BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, ntohl(flooder.address), static_cast<std::uint8_t>(left--), 0));
    program.push_back(BPF_STMT(BPF_RET | BPF_K, ALL_BYTES));
    program.push_back(BPF_STMT(BPF_RET | BPF_K, 0));
    const sock_fprog whole{static_cast<unsigned short>(program.size()), program.data()};
    setsockopt(socket, SOL_SOCKET, SO_ATTACH_FILTER, &whole, sizeof whole);
}

}  // namespace zandrel
