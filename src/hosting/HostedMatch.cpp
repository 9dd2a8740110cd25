/*
 * Runs one match at a time for a host by passing its calls on to the managers and players behind
 * `match`. StartGame and EndGame frame a match and are the only ones to change isRunning, so
 * ending twice does no harm. Calls about one player look it up by actor number and do nothing when
 * it is not there. Answers that arrive later go through FindPlayer, which compares the user id
 * too.
 */
#include "hosting/HostedMatch.h"

#include "core/Names.h"
#include "protocol/CastleTemplate.h"
#include "protocol/RoomProperties.h"
#include "protocol/events/DisconnectPlayerEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/match/MatchReports.h"
#include "simulation/match/ServerSpawnManager.h"
#include "simulation/players/LeavingPlayer.h"
#include "simulation/players/MovingObjectComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerDebugManager.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

HostedMatch::HostedMatch(ZandrelServerHostInterface& host, const std::string& managerID, Place place)
    : match(host, {.managerID = managerID, .offlineMode = place == Place::CLIENT}) {}

HostedMatch::~HostedMatch() {
    // Ends a match that still runs while `match` exists; after an EndGame by the host this does
    // nothing.
    EndGame();
}

void HostedMatch::StartGame(const std::string& gameID, std::int64_t unixStartTime, const RoomProperties& room) {
    // The old match must be over, and its players reported, before Initialize prepares the same
    // manager for the new one.
    EndGame();
    match->Initialize(gameID, unixStartTime);
    match->StartGame(room);
    // Set last, so AddPlayer and CanPlayersReturn answer false until the manager has started.
    isRunning = true;
}

void HostedMatch::EndGame() {
    if (!isRunning) return;
    // Cleared before the work, so that a call that comes back here meanwhile returns at once.
    isRunning = false;
    // Has to come before the manager's EndGame, while the players can still be gone through as the
    // match left them.
    for (const auto& [actorNumber, player] : match->playerComponents)
        ReportLeavingPlayer(*player);
    match->EndGame();
}

void HostedMatch::SetPrivateRoomCreator(int actorNumber) {
    match->SetPrivateRoomCreator(actorNumber);
}

// --- Players -------------------------------------------------------------------------------------------------------

bool HostedMatch::AddPlayer(const HostedPlayer& player) {
    // Without a running match the creation is not even tried; otherwise its result decides.
    return isRunning && match->objectManager->CreatePlayerObject({.actorNumber = player.actorNumber,
                                                                  .userID = player.userID,
                                                                  .nickName = player.nickName,
                                                                  .teamName = player.teamName,
                                                                  .clientGameVersion = player.clientGameVersion,
                                                                  .forceSpectateMode = player.forceSpectateMode},
                                                                 player.loadout);
}

void HostedMatch::RemovePlayer(int actorNumber) {
    // Looked up first, so that removing somebody who has already left has no effect.
    if (match->GetPlayerComponent(actorNumber)) match->objectManager->RemovePlayerObject(actorNumber, false);
}

bool HostedMatch::CanPlayersReturn() const {
    return isRunning && match->sharedGameManager->CanPlayersDropIn();
}

void HostedMatch::SendAway(int actorNumber, DisconnectReason reason) {
    PlayerComponent* player = match->GetPlayerComponent(actorNumber);
    if (!player) return;
    // The coroutine is started on the player's own object and gets the reason twice, as a value
    // and as its name.
    player->gameObject->StartCoroutine(
        match->objectManager->DisconnectPlayerCoroutine(*player, reason, std::string(NameOf(reason))));
}

void HostedMatch::CollectResults() {
    match->matchReports->SendAllPlayerMatchResultsIfNecessary();
}

void HostedMatch::ReceiveUpdate(int actorNumber, std::span<const std::uint8_t> bytes) {
    match.ReceiveUpdate(actorNumber, bytes);
}

// An actor number may belong to somebody else by the time the answer comes.
PlayerComponent* HostedMatch::FindPlayer(int actorNumber, const std::string& userID) const {
    // Say user A had number 3 and left, and B now has it: an answer for 3 and A finds B, the ids
    // differ, and the result is null, just as if nobody were there.
    PlayerComponent* player = match->GetPlayerComponent(actorNumber);
    return player && player->userID == userID ? player : nullptr;
}

void HostedMatch::StorePlayerDetails(int actorNumber, const std::string& userID, const SharedPlayerData& details) {
    PlayerComponent* player = FindPlayer(actorNumber, userID);
    if (!player) return;
    // The administrator right is set on its own, before the rest, so it already holds while
    // StorePlayerDetails runs.
    player->sharedPlayerComponent->sharedPlayerData.isAdmin = details.isAdmin;
    player->StorePlayerDetails(details);
}

void HostedMatch::NotifyOfPlayerMatchResult(int actorNumber, const std::string& userID, bool success,
                                            const std::string& answer) {
    if (PlayerComponent* player = FindPlayer(actorNumber, userID)) player->NotifyOfPlayerMatchResult(success, answer);
}

// --- Inside a client -----------------------------------------------------------------------------------------------

void HostedMatch::SetOfflineRewardsEnabled(bool enabled) {
    match->offlineRewardsEnabled = enabled;
}

bool HostedMatch::AreOfflineRewardsEnabled() const {
    return match->offlineRewardsEnabled;
}

void HostedMatch::SetIsBotMatch(bool isBotMatch) {
    match->isBotMatch = isBotMatch;
}

void HostedMatch::SetLongestWait(float seconds) {
    match->longestWait = seconds;
}

void HostedMatch::ForceCastleTemplate(const std::string& mapFileName) {
    match->ForceCastleTemplate(mapFileName);
}

bool HostedMatch::PlaceEnemy(const Enemy& enemy) {
    // Without players the enemy stands on SOLA's side. The first player found there moves it to
    // LUMA, and nothing in the loop moves it back, so the order of the players does not matter.
    std::uint16_t side = SharedGameManager::SOLA_TEAM_ID;
    for (const auto& [actorNumber, player] : match->playerComponents) {
        if (player->gameObject->teamID == side) side = SharedGameManager::LUMA_TEAM_ID;
    }
    const ZandrelObject* made = match->objectManager->CreateObject(enemy.type, 0, side, enemy.place, 1);
    if (!made) return false;
    SharedAbilityHandler* abilities = made->networkHandler ? made->networkHandler->sharedAbilityHandler.get() : nullptr;
    // A health of 0 or less leaves the value with which the object was created.
    if (abilities && enemy.health > 0) abilities->SetStatisticValue(StatisticType::HEALTH, enemy.health);
    if (abilities && !enemy.canAttack) {
        // Both are needed: with the regeneration left as it is, mana could grow back from 0 and
        // pay for an attack.
        abilities->SetStatisticValue(StatisticType::MANA, 0);
        abilities->SetStatisticValue(StatisticType::MANA_REGEN, 0);
    }
    // An object without this component has no speed to take away, so canChase changes nothing for
    // it.
    if (auto* legs = made->GetComponent<MovingObjectComponent>(); legs && !enemy.canChase) legs->speedStatistic = 0;
    return true;
}

void HostedMatch::PlaceAbility(AbilityType ability, KessVec2 place) {
    constexpr KessVec2 HARDLY{0.01F, 0};  // without any it would lie somewhere around
    // Dropped items are named by their MetaID, so the ability is translated by the configuration
    // of this match.
    const MetaID item = match->sharedGameManager->configurationManager->GetMetaID(ability);
    match->objectManager->CreateDroppedItem(item, place, HARDLY, 1, 0);
}

void HostedMatch::FollowNextBot(int actorNumber, bool forward, bool evenAlive) {
    if (PlayerComponent* player = match->GetPlayerComponent(actorNumber)) player->FollowNextBot(forward, evenAlive);
}

// --- For developers ------------------------------------------------------------------------------------------------

std::vector<int> HostedMatch::ActorNumbers() const {
    // The numbers are copied out, so the caller may add or remove players while going through
    // them.
    std::vector<int> numbers;
    for (const auto& [actorNumber, player] : match->playerComponents)
        numbers.push_back(actorNumber);
    return numbers;
}

void HostedMatch::Kill(int actorNumber) {
    constexpr float DEADLY = -99999;
    const PlayerComponent* player = match->GetPlayerComponent(actorNumber);
    // The blow is dealt to a body, so a player who has none at the moment is left alone.
    if (!player || !player->gameObject->physics) return;
    // The change is negative because it is added to the health. With opponentsOnly off, the blow
    // is not held back by the side on which the player stands.
    match->damageManager->DoDamageIfNecessary(*player->gameObject->physics->body,
                                              {.ownerID = 1, .changeInHealth = DEADLY, .opponentsOnly = false});
}

void HostedMatch::SetBotsReport(bool enabled) {
    for (const auto& [actorNumber, player] : match->playerComponents) {
        // Persons have no such component and are passed over. A bot that joins after this call is
        // not switched by it.
        if (auto* bot = player->gameObject->GetComponent<ServerPlayerAIComponent>()) bot->SetDebugState(enabled);
    }
}

std::vector<HostedMatch::SearchedCell> HostedMatch::LastSpawnSearch() const {
    const GameGrid& grid = match->serverSpawnManager->GetSpawnSearchGrid();
    std::vector<SearchedCell> cells;
    // Goes column by column, so cell (x, y) stands at x * Height + y: in a grid 2 wide and 3 high,
    // (1, 2) is the last one, at 5.
    for (int x = 0; x < grid.Width(); ++x) {
        for (int y = 0; y < grid.Height(); ++y)
            cells.push_back({grid.GetWorldPositionFromArrayPosition({x, y}), grid.GetValueUsingArrayPosition(x, y)});
    }
    return cells;
}

void HostedMatch::PrintBodiesOf(int serverObjectID) const {
    // Object ids have 16 bits here, so only the low 16 bits of the argument count.
    match->debugManager->DebugPrintServerObjectID(static_cast<std::uint16_t>(serverObjectID));
}

CastleTemplate HostedMatch::SaveCastleTemplate() const {
    return match->SaveCastleTemplate();
}

}  // namespace zandrel
