#pragma once

#include <cstdint>

#include "simulation/runtime/ServerManager.h"

namespace zandrel {

/// How the red and the blue side stand, which their towers decide.
class RedVersusBlue : public ServerManager {
public:
    using ServerManager::ServerManager;

    void ResetState() { wasWinBonusAwarded = false; }
    /// Not once the match is decided or its results are counted; always in other modes.
    bool CanDamageTowers() const;
    /// Tells players what has changed. True once a side has lost its last tower.
    bool UpdateTeamScores();
    /// Once in a match, and only in this mode.
    void AwardWinBonus();

private:
    struct Side {
        std::uint16_t towersLeft = 0;
        std::uint32_t health = 0;
    };
    struct Sides {
        Side sola;
        Side luma;
        bool HasOneLost() const { return sola.towersLeft == 0 || luma.towersLeft == 0; }
    };
    /// A fallen tower stands on until it blows up.
    Sides CountTowers(bool withFallen = true) const;
    void TellTeamScores(const Sides& sides);
    bool IsPlayed() const;

    bool wasWinBonusAwarded = false;
};

}  // namespace zandrel
