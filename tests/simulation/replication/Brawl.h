#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/Random.h"
#include "simulation/replication/NetworkedArena.h"

namespace zandrel {

/// People who play the real game wildly: each with another guardian and another ability, on the game's own maps. They
/// run about, use whatever they hold on whatever is near, and die often.
class Brawl : public NetworkedArena {
public:
    /// Another seed gives other guardians who do other things.
    explicit Brawl(int numPlayers, NetworkRoomMode mode = NetworkRoomMode::ROYALE_MODE, int seed = 1);

    TestClient& Enter(int actorNumber, bool watchesOnly = false);
    /// Nobody does anything any more, and the lines are good.
    void Rest(double seconds = 5);

    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) override;
    std::optional<std::string> LoadResourceTextFile(const std::string& assetPath) override;

protected:
    Random random;

private:
    void Fight(TestClient& client);

    std::vector<ObjectType> guardians;
    std::vector<AbilityType> abilities;
    std::map<int, KessVec2> velocities;
};

}  // namespace zandrel
