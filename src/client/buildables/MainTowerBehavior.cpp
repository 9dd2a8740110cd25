/*
 * Adds sides, an alarm and a blast to a turret. The look follows from whether the tower is
 * friendly to the player being followed, so it is chosen on entering the scene and again when that
 * player changes. Statistics feed the Explosive and raise TowerAttacked when health drops.
 */
#include "client/buildables/MainTowerBehavior.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/app/Haptics.h"
#include "client/app/SoundType.h"
#include "client/buildables/Explosive.h"
#include "client/objects/ClientObjectManager.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void MainTowerBehavior::OnCreated() {
    TurretBehavior::OnCreated();
    explosive = &object.Add<Explosive>();
    watching = gameManager.PlayerToFollowChangedEvent.Subscribe([this] {
        if (!object.IsActive()) return;
        ShowSide();
        StatisticsChanged();  // hurt, it stays so
    });
}

void MainTowerBehavior::OnSpawned() {
    TurretBehavior::OnSpawned();
    // Starting from zero, the first news of health cannot pass for a loss.
    healthBefore = 0;
    explosive->Begin(ObjectType::EXPLODING_BARREL);
}

void MainTowerBehavior::OnAddedToScene() {
    ShowSide();
}

/// For who watches now.
void MainTowerBehavior::ShowSide() {
    SetUsualLook(IsFriendly() ? "objects/main-tower" : "objects/main-tower-enemy", TerrainSkin::DEFAULT);
}

void MainTowerBehavior::StatisticsChanged() {
    TurretBehavior::StatisticsChanged();
    explosive->Follow(Statistic(StatisticType::COUNTING_DOWN) != 0);
    const float health = Statistic(StatisticType::HEALTH);
    // From 1000 to 900 raises the alarm. Equal health does not, so the refresh after a change of
    // the followed player stays silent.
    if (health < std::exchange(healthBefore, health)) {
        gameManager.objectManager->TowerAttacked.Raise(Position(), IsFriendly());
    }
}

bool MainTowerBehavior::EndByItself() {
    // A tower that never counted down just goes, without a shake of the device.
    if (!explosive->Explode(SoundType::CRYSTAL_BREAK)) return false;
    Vibrate(gameManager, Haptic::MEDIUM);
    return true;
}

}  // namespace zandrel
