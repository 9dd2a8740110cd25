#pragma once

#include <cstdint>

#include "schema/Types.h"

namespace zandrel {

/// What one game mode does its own way. A field's default is what holds where no mode is played and in most that are.
/// Where `SharedGameManager` has a question, ask that: a configured state may answer otherwise.
struct ModeRules {
    enum class DropIn : std::uint8_t { NEVER, UNTIL_SHORTLY_BEFORE_THE_END, ALWAYS };
    enum class Score : std::uint8_t { NONE, KILLS, GOLD_CARRIED, POINTS, RANK_AT_DEATH };

    NetworkGameMode mode = NetworkGameMode::UNINITIALIZED;

    // The match
    bool isWaitingGame = false;  // passes the time until the match
    bool isTraining = false;
    bool isTutorial = false;
    bool isDefense = false;
    float waitingSeconds = 60;
    float playingSeconds = 150;
    bool celebratesResult = false;  // the shown clock ends early
    int maxPlayers = 50;
    DropIn dropIn = DropIn::NEVER;  // while the match is played
    bool hasRedAndBlueTeams = false;
    ObjectType modeObject = ObjectType::MODE_SMALL_TEAMS;  // in rooms without a configured one

    // The map
    /// The mode whose maps it is played on; without one, they are those of gold stealing.
    NetworkGameMode mapsOf = NetworkGameMode::UNINITIALIZED;
    bool offersMaps = false;  // to the creator of a private room
    bool hasMapPoison = false;
    bool hasNPCEnemies = false;

    // Gold
    bool hasGold = false;
    bool startsWithGold = false;  // and comes back with no less
    bool keepsGoldOnDeath = false;
    float goldDroppedOnDeath = 0.5F;  // share of the gold held
    bool playersOwnMines = false;     // which earn for them and can be destroyed

    // Scores
    Score score = Score::NONE;
    bool keepsScoreOnDeath = false;
    bool showsLeader = false;  // while the match is played; a waiting game always does
    bool teamsScoreGoalDamage = false;
    bool teamsScoreGold = false;

    // Abilities and what players build
    bool findsAbilities = false;  // and leaves them lying; a waiting game always does
    bool keepsAbilitiesOnDeath = false;
    bool abilitiesVanish = false;  // when nobody picks them up
    bool keepsObjectsOnDeath = false;
    bool upgradesObjects = false;
    bool groupsObjectLimits = false;  // one limit for similar kinds
    bool sharesLoot = false;

    // Spawning and coming back
    bool choosesSpawn = false;
    bool respawns = true;
    bool respawnsWithoutTeam = false;  // a waiting game always does
    bool respawnsAtSpawnPoint = false;
    bool respawnsAnywhere = false;  // where the feature of gold mines is on
};

/// A number that is no mode, as the network may bring, has the rules of UNINITIALIZED.
const ModeRules& RulesOf(NetworkGameMode mode);

}  // namespace zandrel
