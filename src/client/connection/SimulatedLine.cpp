/*
 * Holds packets back until their time of arrival and loses some by chance. Nothing arrives by
 * itself: Deliver has to be called again and again, with the same clock that Send is given.
 */
#include "client/connection/SimulatedLine.h"

#include <algorithm>
#include <utility>

namespace zandrel {

void SimulatedLine::Send(std::span<const std::uint8_t> packet, double now, const Receiver& receiver) {
    // An ideal line calls the receiver before Send returns, and copies nothing.
    if (delay == 0 && jitter == 0 && loss == 0) return receiver(packet);
    if (chance.Chance(loss)) return;
    const double arrival = now + delay + jitter * chance.Double();
    travelling.push_back({arrival, {packet.begin(), packet.end()}, receiver});
}

void SimulatedLine::Deliver(double now) {
    const auto hasArrived = [now](const Packet& packet) { return packet.arrival <= now; };
    const auto firstArrived =
        std::stable_partition(travelling.begin(), travelling.end(), [&](const Packet& p) { return !hasArrived(p); });
    // A receiver may send something, or end it all.
    std::vector<Packet> arrived(std::make_move_iterator(firstArrived), std::make_move_iterator(travelling.end()));
    // Taken out before any receiver runs, since Send and Clear change this list.
    travelling.erase(firstArrived, travelling.end());
    // Several may be due in one call; equal times keep their order of sending.
    std::stable_sort(arrived.begin(), arrived.end(),
                     [](const Packet& one, const Packet& other) { return one.arrival < other.arrival; });
    for (const Packet& packet : arrived)
        packet.receiver(packet.bytes);
}

}  // namespace zandrel
