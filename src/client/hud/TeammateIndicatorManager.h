#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/hud/EdgeArrows.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

/// Arrows to the team, to chests that fall from the sky, and to the team's towers while they are attacked.
class TeammateIndicatorManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    TeammateIndicatorManager();

    void OnFrame() override;

private:
    struct Airdrop {
        const SceneObject* object;
        int id;
        Vector2 place;
    };
    struct AttackedTower {
        Vector2 place;
        double end;  // scene time
    };

    void AddAirdrop(SceneObject& chest);
    void AddAttack(Vector2 tower);
    void PointToTeammates();
    void PointToAirdrops();
    void PointToTowers();

    EdgeArrows teammateArrows;
    EdgeArrows airdropArrows;
    EdgeArrows towerArrows;
    std::vector<Airdrop> airdrops;
    std::vector<AttackedTower> towers;
    Subscription trackingStarted;
    Subscription trackingStopped;
    Subscription towerAttacked;
};

}  // namespace zandrel
