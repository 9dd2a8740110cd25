#pragma once

#include <utility>
#include <vector>

#include "client/TestClient.h"
#include "client/objects/ClientObjectManager.h"
#include "protocol/CastleTemplate.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

/// A client without a match, to which a test tells what a server would.
struct Stage : TestClient {
    explicit Stage(Art art = Art::NONE) : TestClient(art) {
        hub->sharedGameManager->currentGameState = NetworkGameState::PLAYING;
        CastleTemplate meadow;
        meadow.width = meadow.height = 20;
        hub->sharedGameManager->PlacePrimaryCastleTemplate(meadow, 1);
    }

    SceneObject& Put(ObjectType type, KessVec2 place = {2, 3}, std::vector<StatisticValue> statistics = {}) {
        CreateObjectEvent event;
        event.serverObjectID = ++lastID;
        event.objectType = type;
        event.xStartPosition = event.xDestination = place.x;
        event.yStartPosition = event.yDestination = place.y;
        event.startSimulationTime = hub->smoothPredictionTime;
        event.metaLevel = 1;
        event.statistics = std::move(statistics);
        hub->objectManager->CreateObjectFromEvent(event);
        return *hub->allGameObjects.At(lastID).Get();
    }
    /// Of what was put last.
    void Tell(StatisticType statistic, float value) { hub->UpdateStatisticsFromEvent({lastID, {{statistic, value}}}); }
    void Delete() { hub->objectManager->DeleteObjectFromEvent({lastID, 0}); }
    bool IsThere() const { return hub->allGameObjects.Contains(lastID); }

    std::uint16_t lastID = 10000;
};

}  // namespace zandrel
