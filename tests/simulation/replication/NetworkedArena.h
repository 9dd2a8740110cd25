#pragma once

#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "simulation/Arena.h"
#include "simulation/replication/TestClient.h"

namespace zandrel {

/// An arena whose players are programs of their own, at the end of lines that may lose packets or hold them up.
class NetworkedArena : public Arena {
public:
    struct Packet {
        int actorNumber = 0;
        bool isFromServer = false;
        int number = 0;  // 1, 2, 3 … for each player and direction
    };

    explicit NetworkedArena(const ::Configuration::Configuration& configuration = SmallConfiguration())
        : Arena(configuration) {
        playersAnswer = false;
    }

    TestClient& Connect(int actorNumber, ObjectType guardian = ObjectType::WIZARD,
                        AbilityType ability = AbilityType::WALL, bool watchesOnly = false);
    void Disconnect(int actorNumber);
    /// In each fixed step every player hears what has happened, acts, and answers.
    void Play(double seconds);

    /// What differs between the match and what this player should know of it; empty when all is well.
    std::string DifferencesFor(const TestClient& client) const;

    void BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) override;

    std::map<int, std::unique_ptr<TestClient>> clients;
    /// What a player does in each step.
    std::function<void(TestClient&)> act;
    /// Which packets arrive; all, when it is empty.
    std::function<bool(const Packet&)> arrives;
    /// How many steps a packet needs, none when it is empty. Later packets may overtake it.
    std::function<int(const Packet&)> delay;

protected:
    /// Hands the match a packet of that player.
    virtual void Deliver(int actorNumber, std::span<const std::uint8_t> bytes);

private:
    struct Travelling {
        std::int64_t due = 0;  // the fixed step
        Packet packet;
        std::vector<std::uint8_t> bytes;
    };

    void Dispatch(int actorNumber, bool isFromServer, std::span<const std::uint8_t> bytes);
    void HandOver(const Packet& packet, std::span<const std::uint8_t> bytes);
    void HandOverWhatIsDue();

    std::map<std::pair<int, bool>, int> numPackets;
    std::vector<Travelling> onTheirWay;
};

}  // namespace zandrel
