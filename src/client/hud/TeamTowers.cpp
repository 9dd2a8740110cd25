/*
 * Keeps the list of main towers that the displays read, with the health of each as a share and the
 * time of its last hit. Signals from the object manager add towers and mark them as gone, and
 * Update refreshes those that still have an object. An entry outlives its object, so a fallen
 * tower can still be drawn.
 */
#include "client/hud/TeamTowers.h"

#include <algorithm>
#include <utility>

#include "client/app/GameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

TeamTowers::TeamTowers(GameManager& hub) : ClientManager(hub) {
    trackingStarted = hub.objectManager->TrackingStarted.Subscribe([this](SceneObject& object, ObjectType type) {
        if (type == ObjectType::MAIN_TOWER) Add(object);
    });
    trackingStopped = hub.objectManager->TrackingStopped.Subscribe([this](const SceneObject& object) {
        const auto tower = std::ranges::find(towers, &object, &Tower::object);
        if (tower == towers.end()) return;
        tower->object = nullptr;
        const bool isOver = gameManager.changingState || gameManager.gameState == GameState::ENDING_SCREEN;
        if (!isOver) tower->health = 0;  // else it goes with the whole match, and the results show how it stood
    });
}

void TeamTowers::Add(SceneObject& tower) {
    // If no entry has an object any more, the list belongs to an earlier match and is emptied.
    // This also holds for an empty list.
    const bool isFirst = std::ranges::none_of(towers, [](const Tower& known) { return known.object; });
    if (isFirst) towers.clear();
    const float x = tower.transform.Position().x;
    // Keeps the list sorted by x, whatever the order in which the towers appear.
    const auto place = std::ranges::upper_bound(towers, x, {}, &Tower::x);
    towers.insert(place, {&tower, tower.Get<ClientObjectNetworkHandler>().teamID, x});
}

void TeamTowers::Update() {
    for (Tower& tower : towers) {
        if (!tower.object) continue;
        const auto& network = tower.object->Get<ClientObjectNetworkHandler>();
        const float full = Shared().gameData->GetStartHealthForObjectType(network.objectType, network.GetMetaLevel());
        // Without a known full health the share is 0, which avoids a division by zero.
        const float health = full > 0 ? network.GetStatistic(StatisticType::HEALTH) / full : 0;
        // A fall from 0.8 to 0.7 stamps the time of the hit; a rise only stores the new share.
        if (health < std::exchange(tower.health, health)) tower.hitAt = gameManager.scene.time.now;
    }
}

}  // namespace zandrel
