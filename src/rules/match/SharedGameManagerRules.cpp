// What the rules are at the moment: those of the mode, where the configured state says nothing else. Other code asks
// here and never tests the mode itself.

#include <algorithm>

#include "GameStateData.pb.h"
#include "MapSetData.pb.h"

#include "core/LoggerBase.h"
#include "core/Names.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/ModeRules.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

using Mode = NetworkGameMode;
using State = NetworkGameState;
using DropIn = ModeRules::DropIn;
using Score = ModeRules::Score;

}  // namespace

// attackMode counts only under simplified controls; with full controls this and UseStopToShoot are
// both false whatever it holds. STOP_TO_SHOOT is accepted here too, so whenever UseStopToShoot is
// true this is true as well.
bool SharedGameManager::AutoAimShotsOnly() const {
    return useSimplifiedControls && (attackMode == AttackMode::AUTO_AIM || attackMode == AttackMode::STOP_TO_SHOOT);
}
bool SharedGameManager::ShowAutoTargetReticle() const {
    return AutoAimShotsOnly();
}
bool SharedGameManager::UseStopToShoot() const {
    return useSimplifiedControls && attackMode == AttackMode::STOP_TO_SHOOT;
}
// useDash decides only under simplified controls; full controls have the dash regardless of it.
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

// The five listed types pass whatever the configuration says. A type added later falls to the
// default branch, where its mechanical classification in gameData decides.
bool SharedGameManager::ShouldSquareObjectHavePassthroughBody(ObjectType type) const {
    switch (type) {
        case ObjectType::EXPLODING_BARREL:
        case ObjectType::BARRACKS:
        case ObjectType::SPIDER_WEB:
        case ObjectType::RATS_NEST:
        case ObjectType::DECOY:
            return true;
        default:
            return gameData->IsMechanicalObjectType(type);
    }
}

bool SharedGameManager::ShouldDuplicateAbilityLevelUpExistingAbility() const {
    return true;
}
bool SharedGameManager::ShouldIndicateMyOwnColor() const {
    return true;
}
bool SharedGameManager::ClientSideControlledRespawn() const {
    return false;
}
bool SharedGameManager::ShouldAIPlayersPickUpAbilities() const {
    return true;
}

bool SharedGameManager::IsDefenseMode() const {
    return RulesOf(currentGameMode).isDefense;
}
bool SharedGameManager::HasRedAndBlueTeams() const {
    return RulesOf(currentGameMode).hasRedAndBlueTeams;
}
bool SharedGameManager::IsTutorialMode() const {
    return RulesOf(currentGameMode).isTutorial;
}
bool SharedGameManager::IsInTraining() const {
    return RulesOf(currentGameMode).isTraining;
}
bool SharedGameManager::IsATrainingMode(NetworkRoomMode roomMode) {
    return RulesOf(RoomModeOf(roomMode).gameMode).isTraining;
}
// A configured state has the last word, so its false overrides a mode that is a waiting game.
// Methods that read the mode's isWaitingGame directly do so only after ruling out a configured
// state, where the two answers agree.
bool SharedGameManager::IsWaitingGame() const {
    return currentGameStateData ? currentGameStateData->iswaitinggame() : RulesOf(currentGameMode).isWaitingGame;
}
bool SharedGameManager::IsPlayingOrWaiting() const {
    return currentGameState == State::WAITING_FOR_PLAYERS || currentGameState == State::PLAYING;
}
// A waiting game is excluded even while its state is WAITING_FOR_PLAYERS, so only the lobby phase
// of other modes regenerates quickly.
bool SharedGameManager::ShouldRegenQuickly() const {
    return currentGameState == State::WAITING_FOR_PLAYERS && !IsWaitingGame();
}
bool SharedGameManager::ShouldAbilityUnlockTriggerCooldown() const {
    return ShouldChooseSpawn();
}
// Both conditions are needed: a mode that lets players choose a spawn does so only once play has
// begun. ShouldAbilityUnlockTriggerCooldown follows this answer.
bool SharedGameManager::ShouldChooseSpawn() const {
    return currentGameState == State::PLAYING && RulesOf(currentGameMode).choosesSpawn;
}
bool SharedGameManager::ShouldMapPoisonBeActive() const {
    return currentGameState == State::PLAYING && RulesOf(currentGameMode).hasMapPoison;
}

// The sources are tried in order: configured state, match result, waiting game, and otherwise 0.
// GameEndTime subtracts the result from modeEndTime, so 0 makes the two coincide and leaves
// IsInCelebration no interval in which to be true.
float SharedGameManager::TimeForEndOfModeCelebration() const {
    if (currentGameStateData) return currentGameStateData->timeforendofmodecelebration();
    if (RulesOf(currentGameMode).celebratesResult) return gameData->endGameGracePeriodForMatchResult;
    return RulesOf(currentGameMode).isWaitingGame ? gameData->celebrationTimeAtWaitingEnd : 0;
}

// Zero or a negative modeEndTime means that no end has been fixed. Callers test this before they
// compare the clock with the end.
bool SharedGameManager::IsModeEndTimeSet() const {
    return modeEndTime > 0;
}
float SharedGameManager::GameEndTime() const {
    return modeEndTime - TimeForEndOfModeCelebration();
}
// The start is included and the end is not. With modeEndTime 300 and a celebration of 10, this is
// true at 290 and at 299.9 but false at 300.
bool SharedGameManager::IsInCelebration() const {
    return IsModeEndTimeSet() && GameEndTime() <= GetServerTime() && GetServerTime() < modeEndTime;
}

// UNINITIALIZED stands for the state the game is in now; another value asks about that state
// instead. Only WAITING_FOR_PLAYERS is told apart from the rest, so for other states the mode's
// drop-in rule decides.
bool SharedGameManager::CanPlayersDropIn(State state) const {
    const State asked = state == State::UNINITIALIZED ? currentGameState : state;
    const DropIn dropIn = RulesOf(currentGameMode).dropIn;
    if (asked == State::WAITING_FOR_PLAYERS || dropIn == DropIn::ALWAYS) return true;
    // All three conditions must hold, and the remaining time must be strictly more than the limit.
    // The time is measured from the current server clock even when the caller asked about a
    // different state.
    return dropIn == DropIn::UNTIL_SHORTLY_BEFORE_THE_END &&
           configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_GOLD_DROPIN) &&
           modeEndTime - GetServerTime() > TIME_TO_CLOSE_HOLDTHEGOLD_BEFORE_END;
}
bool SharedGameManager::RequiresManualStart(Mode) const {
    return false;
}

bool SharedGameManager::GoldIsAvailable() const {
    return RulesOf(currentGameMode).hasGold;
}
// The starting gold is a lower bound for modes that keep gold. If it is 100, a player holding 40
// comes back with 100 and one holding 250 keeps 250. In other modes the result is 0, not the
// starting amount.
float SharedGameManager::GoldRetainedOnRespawn(float goldHeld) const {
    return RulesOf(currentGameMode).keepsGoldOnDeath ? std::max(goldHeld, gameData->PlayerInitialGold()) : 0;
}
// goldDroppedOnDeath is a multiplier: at 0.5, a player holding 80 drops 40. GoldRetainedOnRespawn
// does not subtract this amount, since each works only from the goldHeld it is given.
float SharedGameManager::GoldDroppedWhenDead(float goldHeld) const {
    return goldHeld * RulesOf(currentGameMode).goldDroppedOnDeath;
}
bool SharedGameManager::MinesDropGoldOverTime() const {
    return !RulesOf(currentGameMode).playersOwnMines;
}
bool SharedGameManager::ShouldSpawnNPCEnemies() const {
    return RulesOf(currentGameMode).hasNPCEnemies;
}
bool SharedGameManager::ShouldGrantXP() const {
    return currentGameMode == Mode::ROUND_GOLD_STEALING;
}
bool SharedGameManager::ShouldAbilitiesHaveRarity() const {
    return currentGameMode != Mode::ROUND_GOLD_STEALING;
}
// Adding 3 before the integer division rounds up to one mine for every four players started: 4
// players give 1, 5 give 2, and 0 give 0. With red and blue teams the player count plays no part.
int SharedGameManager::GetDesiredNumberOfGoldMines(int numPlayers) const {
    return HasRedAndBlueTeams() ? 99 : (numPlayers + 3) / 4;
}

// The configured state can override this answer, whereas carried gold and points follow the mode
// alone. More than one kind can therefore hold at once when a state is configured, and callers
// should not treat them as exclusive.
bool SharedGameManager::ShouldScoresBeKills() const {
    return currentGameStateData ? currentGameStateData->shouldscoresbekills()
                                : RulesOf(currentGameMode).score == Score::KILLS;
}
bool SharedGameManager::ShouldScoresBeGoldCarried() const {
    return RulesOf(currentGameMode).score == Score::GOLD_CARRIED;
}
bool SharedGameManager::ShouldScoresBePoints() const {
    return RulesOf(currentGameMode).score == Score::POINTS;
}
bool SharedGameManager::ShouldScoresBeAIKills() const {
    return IsDefenseMode();
}
bool SharedGameManager::ShouldScoresBePlayerRankOnDeath() const {
    return currentGameStateData ? currentGameStateData->shouldscoresbeplayerrankondeath()
                                : RulesOf(currentGameMode).score == Score::RANK_AT_DEATH;
}
// When rank is decided at death this counts teams still alive, not players, so the number shrinks
// as teams are eliminated. Otherwise it is the total number of players.
int SharedGameManager::GetNumPlayersForMode() const {
    return ShouldScoresBePlayerRankOnDeath() ? GetNumberOfAliveTeams() : GetTotalNumberOfPlayers();
}
bool SharedGameManager::ShouldLeaderboardBeVisible() const {
    return ShouldScoresBeGoldCarried() || ShouldScoresBeKills() || ShouldScoresBePoints();
}
// Without a configured state, a waiting game shows the leader in every game state, while other
// modes need both PLAYING and showsLeader.
bool SharedGameManager::ShouldIndicateLeaderLocation() const {
    if (currentGameStateData) return currentGameStateData->shouldindicateleaderlocation();
    const ModeRules& rules = RulesOf(currentGameMode);
    return rules.isWaitingGame || (currentGameState == State::PLAYING && rules.showsLeader);
}
// The configured flag says to zero the score and the mode's flag says to keep it, which is why
// only the mode's value is negated.
bool SharedGameManager::ShouldZeroScoreOnDeath() const {
    return currentGameStateData ? currentGameStateData->shouldzeroscoreondeath()
                                : !RulesOf(currentGameMode).keepsScoreOnDeath;
}
bool SharedGameManager::TeamsScoreGoalDamage() const {
    return RulesOf(currentGameMode).teamsScoreGoalDamage;
}
// A mode that scores team gold still needs teams larger than one; TeamPlayerEarnedGold produces no
// event when this is false.
bool SharedGameManager::TeamsScoreGoldEarned() const {
    return RulesOf(currentGameMode).teamsScoreGold && teamSize > 1;
}

// Without a configured state, players can die during PLAYING, and in a waiting game whatever the
// state is.
bool SharedGameManager::ShouldPlayersBeKilled() const {
    if (currentGameStateData) return currentGameStateData->shouldplayersbekilled();
    return currentGameState == State::PLAYING || RulesOf(currentGameMode).isWaitingGame;
}
bool SharedGameManager::ShouldRemoveOwnedObjectsOnDeath() const {
    return !RulesOf(currentGameMode).keepsObjectsOnDeath;
}
bool SharedGameManager::ShouldKeepAbilitiesOnDeath() const {
    return RulesOf(currentGameMode).keepsAbilitiesOnDeath;
}
bool SharedGameManager::ShouldAbilitiesVanish() const {
    return RulesOf(currentGameMode).abilitiesVanish;
}
bool SharedGameManager::ShouldLootBeCollectedForTeammates() const {
    return RulesOf(currentGameMode).sharesLoot;
}
bool SharedGameManager::ShouldObjectsBeUpgradeable() const {
    return RulesOf(currentGameMode).upgradesObjects;
}
bool SharedGameManager::ShouldGroupOwnedObjectCounts() const {
    return RulesOf(currentGameMode).groupsObjectLimits;
}
// Simplified controls rule this out altogether. With full controls, a waiting game drops abilities
// even if the mode's own flags say they are kept or not found.
bool SharedGameManager::ShouldDropAbilitiesOnDeath() const {
    const ModeRules& rules = RulesOf(currentGameMode);
    return !useSimplifiedControls && ((rules.findsAbilities && !rules.keepsAbilitiesOnDeath) || IsWaitingGame());
}
bool SharedGameManager::CanPickUpAndDropAbilities() const {
    return RulesOf(currentGameMode).findsAbilities || IsWaitingGame();
}
bool SharedGameManager::ShouldRespawnWithDesiredAbility() const {
    return CanPickUpAndDropAbilities();
}
// The server controls respawning by default. Only a configured state with a team size of at most
// one can turn that off. The null test has to stay ahead of the read through currentGameStateData.
bool SharedGameManager::ServerSideControlledRespawn() const {
    return teamSize > 1 || !currentGameStateData || currentGameStateData->serversidecontrolledrespawn();
}
bool SharedGameManager::ShouldRespawnAtSpawnPoint() const {
    return RulesOf(currentGameMode).respawnsAtSpawnPoint;
}
// The mode's permission is not enough on its own: with the gold mines flag off this is false for
// every mode.
bool SharedGameManager::AlwaysRandomRespawn() const {
    return RulesOf(currentGameMode).respawnsAnywhere &&
           configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_GOLD_MINES);
}
bool SharedGameManager::CanRespawnWithoutTeam() const {
    return RulesOf(currentGameMode).respawnsWithoutTeam || IsWaitingGame();
}
// The room property can only take respawning away; it cannot grant it to a mode that has none.
bool SharedGameManager::CanRespawnAtAll() const {
    return RulesOf(currentGameMode).respawns && !roomProperties.disableRespawning;
}

// This and the next method have no fallback to the mode, so without a configured state both are
// false.
bool SharedGameManager::ShouldSendPlayerMatchResult() const {
    return currentGameStateData && currentGameStateData->shouldsendplayermatchresult();
}
bool SharedGameManager::DelayPlayerMatchResultForTeamDeath() const {
    return currentGameStateData && currentGameStateData->delayplayermatchresultforteamdeath();
}

// One of the four reasons is enough. A mode with single-player teams therefore still has fixed
// teams if it ranks players at death.
bool SharedGameManager::AreTeamsFixed() const {
    return teamSize > 1 || HasRedAndBlueTeams() || IsDefenseMode() || ShouldScoresBePlayerRankOnDeath();
}

int SharedGameManager::MaxPlayersInRoom() const {
    return RulesOf(currentGameMode).maxPlayers;
}
// Gives the key under which an owned object is counted. Types of one group share a key; a type
// with no group, or a mode that does not group limits, gets the type itself, so the caller needs
// no special case.
ObjectType SharedGameManager::GetOwnedObjectCountGroupFor(ObjectType type) const {
    const ObjectType* group = ShouldGroupOwnedObjectCounts() ? gameData->ownedObjectGroups.Find(type) : nullptr;
    return group ? *group : type;
}

// --- Room modes and game modes -------------------------------------------------------------------------------------

namespace {

// A hidden game mode looks the same as an unset one to the lookups in both directions below.
Mode VisibleGameMode(const RoomMode& room) {
    return room.isGameModeHidden ? Mode::UNINITIALIZED : room.gameMode;
}

}  // namespace

NetworkGameMode SharedGameManager::DesiredGameModeForRoomMode(NetworkRoomMode roomMode) const {
    const RoomMode& room = RoomModeOf(roomMode);
    const Mode desired = VisibleGameMode(room);
    // Hidden game modes arrive here too. The message is only logged and UNINITIALIZED is still
    // returned, so the caller has to cope with that value.
    if (desired == Mode::UNINITIALIZED) {
        Log().Error("ZandrelManager ChooseGameModeForRoomMode() got unknown roomMode: {0}", NameOf(room.mode));
    }
    return desired;
}

NetworkRoomMode SharedGameManager::TrainingModeForRoomMode(NetworkRoomMode roomMode) const {
    const RoomMode& room = RoomModeOf(roomMode);
    if (room.training == NetworkRoomMode::UNINITIALIZED) {
        Log().Error("ZandrelManager TrainingModeForRoomMode() got unknown roomMode: {0}", NameOf(room.mode));
    }
    return room.training;
}

MetaID SharedGameManager::GetMetaIDForNetworkRoomMode(NetworkRoomMode roomMode) {
    return RoomModeOf(roomMode).item;
}

// The first match wins, so the order of ROOM_MODES matters when several rooms play the same game
// mode. A room that hides its mode is passed over when that mode is asked for.
NetworkRoomMode SharedGameManager::GetRoomModeForGameMode(Mode mode) const {
    for (const RoomMode& room : ROOM_MODES) {
        if (VisibleGameMode(room) == mode) return room.mode;
    }
    Log().Warn("SharedGameManager.GetRoomModeForGameMode: unhandled networkGameMode {0}", NameOf(mode));
    return NetworkRoomMode::UNINITIALIZED;
}

// mapsOf names the mode whose maps are used, which lets one mode borrow the list of another. The
// result is empty when the mode offers no maps or when no list is configured for mapsOf.
std::vector<std::string> SharedGameManager::GetAvailableMapsForMode(Mode mode) const {
    const ModeRules& rules = RulesOf(mode);
    std::vector<std::string> maps;
    if (!rules.offersMaps) return maps;
    if (rules.mapsOf == Mode::ROYALE_MODE) {
        for (const MapAndSettings& map : gameData->shrinkMapSettings)
            maps.push_back(map.templateFileName);
        return maps;
    }
    if (rules.mapsOf == Mode::HOLD_THE_GOLD) {
        return {gameData->holdGoldMicroPlayingTemplateFileName, gameData->holdGoldSmallPlayingTemplateFileName};
    }
    if (const auto* sets = gameData->mapsPerMode.Find(rules.mapsOf)) {
        for (const auto* set : *sets)
            maps.push_back(set->filename());
    }
    return maps;
}

std::string SharedGameManager::ChooseMapAndSettingsForShrink(int numPlayers) {
    // Clamping must come before the conversion: -1 would otherwise turn into 4294967295 players.
    const auto count = static_cast<std::uint32_t>(std::max(numPlayers, 0));
    const MapAndSettings& map = gameData->ChooseMapAndSettingsFromList(count, gameData->shrinkMapSettings, simpleRNG);
    // Choosing a map also applies its timing, so calling this merely to obtain a name changes the
    // poison's game time and the spawn delay.
    UseZoneOf(map, count);
    return map.templateFileName;
}

// Applies the timing of a map picked earlier, without drawing a new one. If the name is not in the
// list, the previous timing stays in force.
void SharedGameManager::UseZoneOfMap(const std::string& templateFileName, int numPlayers) {
    for (const MapAndSettings& map : gameData->shrinkMapSettings) {
        if (map.templateFileName == templateFileName) {
            return UseZoneOf(map, static_cast<std::uint32_t>(std::max(numPlayers, 0)));
        }
    }
}

// Both values depend on the chosen map and have to change together. The spawn delay is written
// into gameData itself, so it lasts until another map is applied.
void SharedGameManager::UseZoneOf(const MapAndSettings& map, std::uint32_t numPlayers) {
    mapPoisonManager->SetDesiredGameTime(gameData->EstimateDesireTimeForMap(map, numPlayers));
    gameData->playerTimeUntilSpawn = map.spawnDuration;
}

}  // namespace zandrel
