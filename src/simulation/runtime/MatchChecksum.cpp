/*
 * Folds the state of a match into a running 32-bit FNV-1a hash: the game's mode and state first,
 * then the objects in serverObjects, then the sorted leaderboard. The value carries over from one
 * call to the next, so two runs can be compared only when they add at the same moments and walk
 * their objects in the same order.
 */
#include "simulation/runtime/MatchChecksum.h"

#include <bit>
#include <cstddef>
#include <cstdint>

#include "protocol/events/AbilityInformation.h"
#include "protocol/events/LeaderBoardScore.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

template <class Number>
void MatchChecksum::AddNumber(Number number) {
    constexpr std::uint32_t PRIME = 16777619;
    std::uint32_t bits = 0;
    if constexpr (std::is_same_v<Number, float>) {
        bits = std::bit_cast<std::uint32_t>(number);
    } else {
        bits = static_cast<std::uint32_t>(number);
    }
    for (int shift = 0; shift < 32; shift += 8)
        value = (value ^ ((bits >> shift) & 0xFFU)) * PRIME;
}

void MatchChecksum::Add(const ZandrelManager& match) {
    const SharedGameManager& shared = *match.sharedGameManager;
    AddNumber(shared.currentGameMode);
    AddNumber(shared.currentGameState);
    for (const auto& [id, object] : match.serverObjects)
        Add(*object);
    for (const LeaderBoardScore& entry : shared.sharedLeaderBoardManager->GetSortedScores()) {
        AddNumber(entry.playerID);
        AddNumber(entry.score);
        AddNumber(entry.kills);
        AddNumber(entry.itemsBuilt);
    }
}

void MatchChecksum::Add(const ZandrelObject& object) {
    AddNumber(object.serverObjectID);
    AddNumber(object.objectType);
    AddNumber(object.transform.position.x);
    AddNumber(object.transform.position.y);
    AddNumber(object.transform.rotation);
    if (object.player) AddNumber(object.player->sharedPlayerComponent->playerState);
    // An object without a network handler adds nothing beyond its identity, its placement and, for
    // a player, its state.
    if (!object.networkHandler) return;
    const SharedAbilityHandler& numbers = *object.networkHandler->sharedAbilityHandler;
    for (std::size_t place = 0; place < numbers.currentStatistics.Size(); ++place) {
        const StatisticType statistic = numbers.currentStatistics.At(place);
        AddNumber(statistic);
        AddNumber(numbers.currentStatistics.Get(statistic, 0));
    }
    for (const AbilityInformation& ability : numbers.currentAbilities) {
        AddNumber(ability.abilityType);
        AddNumber(ability.metaLevel);
        AddNumber(ability.usesRemaining);
    }
}

}  // namespace zandrel
