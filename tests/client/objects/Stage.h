/*
 * Offers a client in a playing state on an empty field of 20 by 20, without a server. Put, Tell
 * and Delete send it the matching events, and lastID links them, so only the object put last can
 * be told something or deleted. To change an earlier one, a test has to go through its components.
 */
#pragma once

#include <utility>
#include <vector>

#include "client/TestClient.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/NewObject.h"
#include "protocol/CastleTemplate.h"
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

    // Starts the object at the client's present time, so it counts as new.
    SceneObject& Put(ObjectType type, KessVec2 place = {2, 3}, std::vector<StatisticValue> statistics = {}) {
        return AddObject(*hub, {place.x, place.y},
                         {.serverObjectID = ++lastID,
                          .objectType = type,
                          .startSimulationTime = hub->smoothPredictionTime,
                          .statistics = std::move(statistics)});
    }
    /// Of what was put last.
    void Tell(StatisticType statistic, float value) { hub->UpdateStatisticsFromEvent({lastID, {{statistic, value}}}); }
    void Delete() { hub->objectManager->DeleteObjectFromEvent({lastID, 0}); }
    bool IsThere() const { return hub->allGameObjects.Contains(lastID); }

    // Raised before each use, so the first object gets 10001.
    std::uint16_t lastID = 10000;
};

}  // namespace zandrel
