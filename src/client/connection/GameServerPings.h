#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/connection/GameTransport.h"

namespace zandrel {

class Clock;
struct ServiceAddresses;

/// One server that plays matches, as the backend lists it.
struct GameServerData {
    std::string region;
    std::string address;
};

/// Finds out which region is the nearest: one server of each is asked three times, by the same way that a match goes.
class GameServerPings {
public:
    GameServerPings(const Clock& clock, GameTransport transport, const ServiceAddresses& backend);
    ~GameServerPings();

    /// Forgets what was known. The answers come over the next frames.
    void RefreshPings(const std::vector<GameServerData>& servers);
    void Poll();

    /// Empty while none has answered.
    std::string BestRegion() const;
    /// The quickest answer in milliseconds, by region; -1 while there is none.
    std::map<std::string, int> RegionPings() const;

private:
    class Probe;

    const Clock& clock;
    const GameTransport transport;
    const ServiceAddresses& backend;
    std::vector<std::unique_ptr<Probe>> probes;  // in the order of the list
};

}  // namespace zandrel
