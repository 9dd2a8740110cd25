#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/hud/EdgeArrows.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

/// Arrows to the team, to chests that fall from the sky, to towers while they are attacked, and to where a lesson wants
/// the player.
class TeammateIndicatorManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    TeammateIndicatorManager();

    void AddTutorialPosition(Vector2 place) { tutorialPositions.push_back(place); }
    void ClearTutorialPositions() { tutorialPositions.clear(); }

    void OnFrame() override;

private:
    struct Airdrop {
        const SceneObject* object;
        int id;
        Vector2 place;
    };
    struct AttackedTower {
        Vector2 place;
        bool isFriendly;
        double end;  // scene time
    };

    void AddAirdrop(SceneObject& chest);
    void AddAttack(Vector2 tower, bool isFriendly);
    void PointToTeammates();
    void PointToAirdrops();
    void PointToTowers();
    void PointToLesson();

    EdgeArrows teammateArrows;
    EdgeArrows airdropArrows;
    EdgeArrows ownTowerArrows;
    EdgeArrows otherTowerArrows;
    EdgeArrows tutorialArrows;
    std::vector<Airdrop> airdrops;
    std::vector<AttackedTower> towers;
    std::vector<Vector2> tutorialPositions;
    Subscription trackingStarted;
    Subscription trackingStopped;
    Subscription towerAttacked;
};

}  // namespace zandrel
