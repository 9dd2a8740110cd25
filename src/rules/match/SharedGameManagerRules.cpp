// The rules by which the modes differ. Other code asks these and never tests the mode itself.

#include <algorithm>
#include <initializer_list>

#include "GameStateData.pb.h"
#include "MapSetData.pb.h"

#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

using Mode = NetworkGameMode;
using State = NetworkGameState;

bool IsOneOf(Mode mode, std::initializer_list<Mode> modes) {
    return std::find(modes.begin(), modes.end(), mode) != modes.end();
}

bool IsWaitingMode(Mode mode) {
    return IsOneOf(mode, {Mode::WAITING_GOLD, Mode::WAITING_KILLS, Mode::WAITING_RVB});
}

// The modes in which players fall in from above, at a place that they choose.
bool IsDropInMode(Mode mode) {
    return IsOneOf(mode, {Mode::ROYALE_MODE, Mode::ROYALE_TRAINING, Mode::HOLD_THE_GOLD, Mode::GOLD_TRAINING});
}

}  // namespace

bool SharedGameManager::AutoAimShotsOnly() const {
    return useSimplifiedControls && (attackMode == AttackMode::AUTO_AIM || attackMode == AttackMode::STOP_TO_SHOOT);
}
bool SharedGameManager::ShowAutoTargetReticle() const {
    return AutoAimShotsOnly();
}
bool SharedGameManager::UseStopToShoot() const {
    return useSimplifiedControls && attackMode == AttackMode::STOP_TO_SHOOT;
}
bool SharedGameManager::UseDash() const {
    return useDash || !useSimplifiedControls;
}
bool SharedGameManager::UseSingleAbility() const {
    return useSimplifiedControls;
}
bool SharedGameManager::UsePowerOrbs() const {
    return useSimplifiedControls;
}
bool SharedGameManager::ShouldAbilitiesExistInGame() const {
    return !useSimplifiedControls;
}

bool SharedGameManager::ShouldSquareObjectHavePassthroughBody(ObjectType type) const {
    switch (type) {
        case ObjectType::TURRET:
        case ObjectType::EXPLODING_BARREL:
        case ObjectType::CATAPULT:
        case ObjectType::BARRACKS:
        case ObjectType::SPIDER_WEB:
        case ObjectType::RATS_NEST:
        case ObjectType::RETRACTABLE_TURRET:
        case ObjectType::DECOY:
            return true;
        default:
            return false;
    }
}

bool SharedGameManager::ShouldDuplicateAbilityLevelUpExistingAbility() const {
    return true;
}
bool SharedGameManager::ShouldIndicateMyOwnColor() const {
    return true;
}
bool SharedGameManager::ShouldAIPlayersPickUpAbilities() const {
    return true;
}
bool SharedGameManager::ClientSideControlledRespawn() const {
    return false;
}

bool SharedGameManager::IsDefenseMode() const {
    return currentGameMode == Mode::DEFENSE;
}
bool SharedGameManager::HasRedAndBlueTeams() const {
    return IsOneOf(currentGameMode, {Mode::RED_VS_BLUE_MODE, Mode::WAITING_RVB});
}
bool SharedGameManager::IsTutorialMode() const {
    return currentGameMode == Mode::TUTORIAL;
}
bool SharedGameManager::IsInTraining() const {
    return IsOneOf(currentGameMode, {Mode::ROYALE_TRAINING, Mode::GOLD_TRAINING});
}
bool SharedGameManager::IsATrainingMode(NetworkRoomMode roomMode) {
    return roomMode == NetworkRoomMode::ROYALE_TRAINING || roomMode == NetworkRoomMode::GOLD_TRAINING;
}
bool SharedGameManager::IsWaitingGame() const {
    return currentGameStateData ? currentGameStateData->iswaitinggame() : IsWaitingMode(currentGameMode);
}
bool SharedGameManager::IsPlayingOrWaiting() const {
    return currentGameState == State::WAITING_FOR_PLAYERS || currentGameState == State::PLAYING;
}
bool SharedGameManager::ShouldRegenQuickly() const {
    return currentGameState == State::WAITING_FOR_PLAYERS && !IsWaitingGame();
}
bool SharedGameManager::ShouldAbilityUnlockTriggerCooldown() const {
    return currentGameState == State::PLAYING && IsDropInMode(currentGameMode);
}
bool SharedGameManager::ShouldChooseSpawn() const {
    return currentGameState == State::PLAYING && IsDropInMode(currentGameMode);
}
bool SharedGameManager::ShouldMapPoisonBeActive() const {
    return currentGameState == State::PLAYING &&
           IsOneOf(currentGameMode, {Mode::ROYALE_MODE, Mode::ROYALE_TRAINING, Mode::WAR});
}

float SharedGameManager::TimeForEndOfModeCelebration() const {
    if (currentGameStateData) return currentGameStateData->timeforendofmodecelebration();
    if (currentGameMode == Mode::RED_VS_BLUE_MODE) return gameData->endGameGracePeriodForMatchResult;
    return IsWaitingMode(currentGameMode) ? gameData->celebrationTimeAtWaitingEnd : 0;
}

bool SharedGameManager::IsModeEndTimeSet() const {
    return modeEndTime > 0;
}
float SharedGameManager::GameEndTime() const {
    return modeEndTime - TimeForEndOfModeCelebration();
}
bool SharedGameManager::IsInCelebration() const {
    const float now = GetServerTime();
    return IsModeEndTimeSet() && GameEndTime() <= now && now < modeEndTime;
}

bool SharedGameManager::CanPlayersDropIn(State state) const {
    const State asked = state == State::UNINITIALIZED ? currentGameState : state;
    if (asked == State::WAITING_FOR_PLAYERS) return true;
    if (currentGameMode == Mode::HOLD_THE_GOLD) {
        return configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_GOLD_DROPIN) &&
               modeEndTime - GetServerTime() > TIME_TO_CLOSE_HOLDTHEGOLD_BEFORE_END;
    }
    return IsOneOf(currentGameMode, {Mode::DEFENSE, Mode::TUTORIAL});
}
bool SharedGameManager::RequiresManualStart(Mode) const {
    return false;
}

bool SharedGameManager::GoldIsAvailable() const {
    return IsOneOf(currentGameMode, {Mode::ROUND_GOLD_STEALING, Mode::WAITING_GOLD, Mode::HOLD_THE_GOLD,
                                     Mode::GOLD_TRAINING, Mode::DEFENSE});
}

float SharedGameManager::GoldRetainedOnRespawn(float goldHeld) const {
    switch (currentGameMode) {
        case Mode::ROUND_GOLD_STEALING:
        case Mode::RED_VS_BLUE_MODE:
        case Mode::DEFENSE:
            return goldHeld;
        case Mode::WAITING_GOLD:
        case Mode::HOLD_THE_GOLD:
        case Mode::GOLD_TRAINING:
            return std::max(goldHeld, gameData->waitingMinGold);
        default:
            return 0;
    }
}

float SharedGameManager::GoldDroppedWhenDead(float goldHeld) const {
    switch (currentGameMode) {
        case Mode::ENDLESS_MODE:
            return goldHeld * 0.25F;
        case Mode::RED_VS_BLUE_MODE:
        case Mode::DEFENSE:
            return 0;
        default:
            return goldHeld * 0.5F;
    }
}

bool SharedGameManager::MinesDropGoldOverTime() const {
    return currentGameMode != Mode::ENDLESS_MODE;
}
bool SharedGameManager::ShouldGrantXP() const {
    return currentGameMode == Mode::ROUND_GOLD_STEALING;
}
bool SharedGameManager::ShouldSpawnNPCEnemies() const {
    return currentGameMode == Mode::ROUND_GOLD_STEALING;
}
bool SharedGameManager::ShouldAbilitiesHaveRarity() const {
    return currentGameMode != Mode::ROUND_GOLD_STEALING;
}
int SharedGameManager::GetDesiredNumberOfGoldMines(int numPlayers) const {
    return HasRedAndBlueTeams() ? 99 : (numPlayers + 3) / 4;
}

bool SharedGameManager::ShouldScoresBeKills() const {
    return currentGameStateData ? currentGameStateData->shouldscoresbekills() : IsWaitingMode(currentGameMode);
}
bool SharedGameManager::ShouldScoresBeGoldCarried() const {
    return IsOneOf(currentGameMode, {Mode::ROUND_GOLD_STEALING, Mode::HOLD_THE_GOLD, Mode::GOLD_TRAINING});
}
bool SharedGameManager::ShouldScoresBePoints() const {
    return currentGameMode == Mode::RED_VS_BLUE_MODE;
}
bool SharedGameManager::ShouldScoresBeAIKills() const {
    return currentGameMode == Mode::DEFENSE;
}
bool SharedGameManager::ShouldScoresBePlayerRankOnDeath() const {
    return currentGameStateData ? currentGameStateData->shouldscoresbeplayerrankondeath()
                                : IsOneOf(currentGameMode, {Mode::ROYALE_MODE, Mode::ROYALE_TRAINING});
}
int SharedGameManager::GetNumPlayersForMode() const {
    return ShouldScoresBePlayerRankOnDeath() ? GetNumberOfAliveTeams() : GetTotalNumberOfPlayers();
}
bool SharedGameManager::ShouldLeaderboardBeVisible() const {
    return ShouldScoresBeGoldCarried() || ShouldScoresBeKills() || currentGameMode == Mode::RED_VS_BLUE_MODE;
}
bool SharedGameManager::ShouldIndicateLeaderLocation() const {
    if (currentGameStateData) return currentGameStateData->shouldindicateleaderlocation();
    return IsWaitingMode(currentGameMode) ||
           (currentGameState == State::PLAYING && IsOneOf(currentGameMode, {Mode::HOLD_THE_GOLD, Mode::GOLD_TRAINING}));
}
bool SharedGameManager::ShouldZeroScoreOnDeath() const {
    return currentGameStateData
               ? currentGameStateData->shouldzeroscoreondeath()
               : IsOneOf(currentGameMode, {Mode::UNINITIALIZED, Mode::ENDLESS_MODE, Mode::ENDLESS_DRAGON_MODE,
                                           Mode::ROUND_DRAGON_MODE, Mode::DEFENSE, Mode::TUTORIAL, Mode::WAR});
}
bool SharedGameManager::TeamsScoreGoalDamage() const {
    return currentGameMode == Mode::RED_VS_BLUE_MODE;
}
bool SharedGameManager::TeamsScoreGoldEarned() const {
    return currentGameMode == Mode::HOLD_THE_GOLD && teamSize > 1;
}

bool SharedGameManager::ShouldPlayersBeKilled() const {
    if (currentGameStateData) return currentGameStateData->shouldplayersbekilled();
    return currentGameState == State::PLAYING || IsWaitingMode(currentGameMode);
}
bool SharedGameManager::ShouldRemoveOwnedObjectsOnDeath() const {
    return !IsDefenseMode();
}
bool SharedGameManager::ShouldKeepAbilitiesOnDeath() const {
    return IsDefenseMode();
}
bool SharedGameManager::ShouldAbilitiesVanish() const {
    return IsDefenseMode();
}
bool SharedGameManager::ShouldLootBeCollectedForTeammates() const {
    return IsDefenseMode();
}
bool SharedGameManager::ShouldObjectsBeUpgradeable() const {
    return IsDefenseMode();
}
bool SharedGameManager::ShouldGroupOwnedObjectCounts() const {
    return IsDefenseMode();
}
bool SharedGameManager::ShouldDropAbilitiesOnDeath() const {
    return !useSimplifiedControls &&
           (IsDropInMode(currentGameMode) || currentGameMode == Mode::RED_VS_BLUE_MODE || IsWaitingGame());
}
bool SharedGameManager::CanPickUpAndDropAbilities() const {
    return IsDropInMode(currentGameMode) || IsOneOf(currentGameMode, {Mode::RED_VS_BLUE_MODE, Mode::DEFENSE}) ||
           IsWaitingGame();
}
bool SharedGameManager::ShouldRespawnWithDesiredAbility() const {
    return CanPickUpAndDropAbilities();
}
bool SharedGameManager::ServerSideControlledRespawn() const {
    return teamSize > 1 || !currentGameStateData || currentGameStateData->serversidecontrolledrespawn();
}
bool SharedGameManager::ShouldRespawnAtSpawnPoint() const {
    return IsOneOf(currentGameMode, {Mode::DEFENSE, Mode::RED_VS_BLUE_MODE});
}
bool SharedGameManager::AlwaysRandomRespawn() const {
    return currentGameMode == Mode::HOLD_THE_GOLD &&
           configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_GOLD_MINES);
}
bool SharedGameManager::CanRespawnWithoutTeam() const {
    return IsWaitingGame() || IsOneOf(currentGameMode, {Mode::ROUND_GOLD_STEALING, Mode::RED_VS_BLUE_MODE,
                                                        Mode::HOLD_THE_GOLD, Mode::GOLD_TRAINING, Mode::DEFENSE});
}
bool SharedGameManager::CanRespawnAtAll() const {
    return !roomProperties.disableRespawning && currentGameMode != Mode::WAR;
}

bool SharedGameManager::ShouldSendPlayerMatchResult() const {
    return currentGameStateData && currentGameStateData->shouldsendplayermatchresult();
}
bool SharedGameManager::DelayPlayerMatchResultForTeamDeath() const {
    return currentGameStateData && currentGameStateData->delayplayermatchresultforteamdeath();
}

int SharedGameManager::MaxPlayersInRoom() const {
    if (currentGameMode == Mode::RED_VS_BLUE_MODE) return MAX_PLAYERS_PER_ROOM_FOR_RED_VS_BLUE;
    return IsDefenseMode() ? MAX_PLAYERS_PER_ROOM_FOR_DEFENSE : DEFAULT_MAX_PLAYERS_PER_ROOM;
}

ObjectType SharedGameManager::GetOwnedObjectCountGroupFor(ObjectType type) const {
    const ObjectType* group = ShouldGroupOwnedObjectCounts() ? gameData->ownedObjectGroups.Find(type) : nullptr;
    return group ? *group : type;
}

// --- Room modes and game modes -------------------------------------------------------------------------------------

namespace {

struct RoomModeRow {
    const char* name = "UNINITIALIZED";
    Mode desired = Mode::UNINITIALIZED;
    NetworkRoomMode training = NetworkRoomMode::UNINITIALIZED;
    MetaID item = MetaID::UNINITIALIZED;
};

const RoomModeRow& RowOf(NetworkRoomMode roomMode) {
    using Room = NetworkRoomMode;
    static constexpr RoomModeRow ROWS[] = {
        {},
        {"ROYALE_MODE", Mode::ROYALE_MODE, Room::ROYALE_TRAINING, MetaID::GAME_MODE_ROYALE},
        {"HOLD_THE_GOLD", Mode::HOLD_THE_GOLD, Room::GOLD_TRAINING, MetaID::UNINITIALIZED},
        {"ROYALE_TRAINING", Mode::ROYALE_TRAINING, Room::ROYALE_TRAINING, MetaID::GAME_MODE_ROYALE_TRAINING},
        {"GOLD_TRAINING", Mode::GOLD_TRAINING, Room::GOLD_TRAINING, MetaID::UNINITIALIZED},
        {"DEFENSE", Mode::DEFENSE, Room::DEFENSE, MetaID::UNINITIALIZED},
        {"TUTORIAL", Mode::TUTORIAL, Room::UNINITIALIZED, MetaID::UNINITIALIZED},
        {"RVB", Mode::RED_VS_BLUE_MODE, Room::RVB, MetaID::UNINITIALIZED},
        // Its game mode comes from the configured game-mode object alone.
        {"WAR", Mode::UNINITIALIZED, Room::UNINITIALIZED, MetaID::GAME_MODE_WAR},
    };
    const auto place = static_cast<std::size_t>(roomMode);
    return place < std::size(ROWS) ? ROWS[place] : ROWS[0];
}

}  // namespace

NetworkGameMode SharedGameManager::DesiredGameModeForRoomMode(NetworkRoomMode roomMode) const {
    const RoomModeRow& row = RowOf(roomMode);
    if (row.desired == Mode::UNINITIALIZED) {
        Log().Error("ZandrelManager ChooseGameModeForRoomMode() got unknown roomMode: {0}", row.name);
    }
    return row.desired;
}

NetworkRoomMode SharedGameManager::TrainingModeForRoomMode(NetworkRoomMode roomMode) const {
    const RoomModeRow& row = RowOf(roomMode);
    if (row.training == NetworkRoomMode::UNINITIALIZED) {
        Log().Error("ZandrelManager TrainingModeForRoomMode() got unknown roomMode: {0}", row.name);
    }
    return row.training;
}

MetaID SharedGameManager::GetMetaIDForNetworkRoomMode(NetworkRoomMode roomMode) {
    return RowOf(roomMode).item;
}

NetworkRoomMode SharedGameManager::GetRoomModeForGameMode(Mode mode) const {
    switch (mode) {
        case Mode::UNINITIALIZED:
            return NetworkRoomMode::UNINITIALIZED;
        case Mode::RED_VS_BLUE_MODE:
            return NetworkRoomMode::RVB;
        case Mode::ROYALE_MODE:
            return NetworkRoomMode::ROYALE_MODE;
        case Mode::ROYALE_TRAINING:
            return NetworkRoomMode::ROYALE_TRAINING;
        case Mode::HOLD_THE_GOLD:
            return NetworkRoomMode::HOLD_THE_GOLD;
        case Mode::GOLD_TRAINING:
            return NetworkRoomMode::GOLD_TRAINING;
        case Mode::DEFENSE:
            return NetworkRoomMode::DEFENSE;
        case Mode::TUTORIAL:
            return NetworkRoomMode::TUTORIAL;
        default:
            Log().Warn("SharedGameManager.GetRoomModeForGameMode: unhandled networkGameMode {0}", NameOf(mode));
            return NetworkRoomMode::UNINITIALIZED;
    }
}

std::vector<std::string> SharedGameManager::GetAvailableMapsForMode(Mode mode) const {
    std::vector<std::string> maps;
    switch (mode) {
        case Mode::HOLD_THE_GOLD:
        case Mode::GOLD_TRAINING:
            return {gameData->holdGoldMicroPlayingTemplateFileName, gameData->holdGoldSmallPlayingTemplateFileName};
        case Mode::ROYALE_MODE:
        case Mode::ROYALE_TRAINING:
            for (const MapAndSettings& map : gameData->shrinkMapSettings)
                maps.push_back(map.templateFileName);
            return maps;
        case Mode::RED_VS_BLUE_MODE:
            if (const auto* sets = gameData->mapsPerMode.Find(mode)) {
                for (const auto* set : *sets)
                    maps.push_back(set->filename());
            }
            return maps;
        default:
            return maps;
    }
}

std::string SharedGameManager::ChooseMapAndSettingsForShrink(int numPlayers) {
    const auto count = static_cast<std::uint32_t>(std::max(numPlayers, 0));
    const MapAndSettings& map = gameData->ChooseMapAndSettingsFromList(count, gameData->shrinkMapSettings, simpleRNG);
    mapPoisonManager->SetDesiredGameTime(gameData->EstimateDesireTimeForMap(map, count));
    gameData->playerTimeUntilSpawn = map.spawnDuration;
    return map.templateFileName;
}

}  // namespace zandrel
