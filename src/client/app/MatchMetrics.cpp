/*
 * Turns changes in the game into metric events for customMetricsManager. OnCreated subscribes to
 * signals of the user interface, the game and the network, and the handlers either log at once or
 * start a routine that waits and then measures. Events about a round pass through LogGameEvent,
 * which gathers the description of the match at the moment of logging, while LogPlainEvent adds
 * only whether the room is private. The handlers also keep what later events need: the head counts
 * at the start, the last state of the player and the outcome of a defense match.
 */
#include "client/app/MatchMetrics.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "client/app/FPSCalculator.h"
#include "client/app/GameManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/RTTDisplay.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/ModeInformation.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIState.h"
#include "engine/scene/Scene.h"
#include "protocol/events/SetDefenseModeStateEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// Where it is of interest how fast the game is drawn; none elsewhere.
const char* AreaOf(UIState state) {
    // A null result has two uses: OnCreated starts no measurement for such a state, and
    // LogFrameRate may therefore build a std::string from the result without a check. A state that
    // is to be measured needs its case here and nothing else.
    switch (state) {
        case UIState::LOBBY:
            return "lobby";
        case UIState::WAITING_AREA:
            return "waiting_area";
        case UIState::CHOOSING_SPAWN:
            return "choosing_spawn";
        case UIState::PLAYING:
            return "playing";
        default:
            return nullptr;
    }
}

}  // namespace

void MatchMetrics::OnCreated() {
    // A state without an area starts nothing and leaves a waiting routine alone; that routine
    // finds the changed state itself and ends without an event.
    subscriptions.push_back(gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) {
        if (AreaOf(now)) Start(LogFrameRate(now), frameRate);
    }));
    subscriptions.push_back(
        gameManager.GameStateChangedEvent.Subscribe([this](GameState state) { OnGameStateChanged(state); }));
    subscriptions.push_back(gameManager.NetworkGameStateChangedEvent.Subscribe([this](NetworkGameState state, int) {
        if (state != NetworkGameState::PLAYING) return;
        // The counts have to be set before the event is logged, since AddPlayers reads them from
        // the members. With 10 players of whom 7 are human, the event carries 7 and 3, and later
        // events of the match repeat these numbers beside the current ones.
        numHumansAtStart = gameManager.metagameManager->GetNumberOfHumanPlayers(true);
        numBotsAtStart = gameManager.metagameManager->GetNumberOfPlayers() - numHumansAtStart;
        LogGameEvent("games_played", "round_start");
    }));
    subscriptions.push_back(gameManager.networkManager->LocalPlayerStateChangedEvent.Subscribe([this](PlayerState now) {
        // The exchange stores the new state before the comparisons, so the next change is compared
        // with this one whether or not an event is logged. Going from CHOOSING_SPAWN to SPAWNING
        // to ALIVE logs round_after_spawn first and then round_spawn; reaching ALIVE from another
        // state than SPAWNING logs neither.
        const PlayerState before = std::exchange(lastPlayerState, now);
        if (now == PlayerState::ALIVE && before == PlayerState::SPAWNING) LogGameEvent("games_played", "round_spawn");
        if (now == PlayerState::SPAWNING && before == PlayerState::CHOOSING_SPAWN) {
            LogGameEvent("games_played", "round_after_spawn");
        }
    }));
    subscriptions.push_back(gameManager.networkManager->MovementLimited.Subscribe(
        [this](MovementLimitedFlags flags) { LogMovementLimited(flags); }));
    subscriptions.push_back(gameManager.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
        const auto* defense = event.As<SetDefenseModeStateEvent>();
        // Other events leave the flag as it is. A later defense event with another state than
        // VICTORY clears it again, so LogEndOfGameEvent sees the outcome of the last one applied.
        if (defense) hasWonDefense = defense->defenseModeState == DefenseModeState::VICTORY;
    }));
}

void MatchMetrics::OnGameStateChanged(GameState state) {
    switch (state) {
        case GameState::LOBBY:
            LogPlainEvent("games_played/state_lobby");
            break;
        case GameState::ONLINE_WAITING_FOR_PLAYERS:
            LogPlainEvent("games_played/state_waiting");
            // Waiting online is logged and then also measures the ping; waiting offline only
            // measures.
            [[fallthrough]];
        case GameState::OFFLINE_WAITING_FOR_PLAYERS:
            // A wait that is already under way goes on, so coming back to this state within it
            // neither restarts the time nor gives a second event.
            if (!ping.Running()) Start(LogPing(), ping);
            break;
        case GameState::DEATH:
            // Goes out by name alone, without the match description and without the private_game
            // flag.
            gameManager.customMetricsManager->LogEvent("games_played/state_death");
            break;
        case GameState::ENDING_SCREEN:
            LogEndOfGameEvent();
            break;
        default:
            break;
    }
}

void MatchMetrics::OnMatchLeft() const {
    const PlayerHandler* player = gameManager.localPlayer;
    // With no local player, or with one in none of the states that the call names, nothing is
    // logged: the round was over for them already, and LogGameEvent would count a quit that was
    // none.
    if (player && player->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning()) {
        LogGameEvent("games_played", "round_quit_lobby");
    }
}

// Logs two events with the same rank: the outcome, then match_end. A defense match is won by the
// flag from the last defense event and reports rank 0. Otherwise rank 1 wins and rank 4, say,
// loses; without a local player the rank stays 0, which counts as lost.
void MatchMetrics::LogEndOfGameEvent() const {
    const PlayerHandler* player = gameManager.localPlayer;
    const bool isDefense = Shared().IsDefenseMode();
    const bool isRanked = player && !isDefense;
    // The player is dereferenced only in the ranked branch, and isRanked is false when there is
    // none.
    const std::int64_t rank = isRanked ? Shared().sharedLeaderBoardManager->GetDisplayRankForPlayerID(
                                             static_cast<std::uint16_t>(player->ServerObjectID()))
                                       : 0;
    const EventParameters parameters = EventParameters().Add("leaderboard_rank", rank);
    const bool hasWon = isDefense ? hasWonDefense : rank == 1;
    LogGameEvent("games_played", hasWon ? "round_won" : "round_lost", parameters);
    LogGameEvent("games_played", "match_end", parameters);
}

// The flags are bits that can be set together, and each is tested by itself: a report with both
// set logs two events, one with neither logs nothing.
void MatchMetrics::LogMovementLimited(MovementLimitedFlags flags) const {
    constexpr int INTERVAL = 30'000;  // ms
    const auto log = [&](MovementLimitedFlags flag, const char* name) {
        const bool isSet = (static_cast<int>(flags) & static_cast<int>(flag)) != 0;
        if (isSet) gameManager.customMetricsManager->LogEvent(name, {}, false, INTERVAL);
    };
    log(MovementLimitedFlags::MaxPlayerCommandsPerUpdateExceeded, "movement_limited/max_commands_per_update_exceeded");
    log(MovementLimitedFlags::MaxPlayerCommandTimeDifferenceExceeded,
        "movement_limited/max_command_time_difference_exceeded");
}

// Reads the desired room code and nothing of the match, which makes it fit for the lobby and for a
// lost connection, where LogGameEvent would ask for players, team and map.
void MatchMetrics::LogPlainEvent(const char* name) const {
    const std::int64_t isPrivate = gameManager.desiredPrivateRoomCode.empty() ? 0 : 1;
    gameManager.customMetricsManager->LogEvent(name, EventParameters().Add("private_game", isPrivate), true);
}

/// A new measurement takes the place of the one that still waits.
Routine MatchMetrics::LogFrameRate(UIState state) {
    // The wait is longer than the span measured, so with 10 and 5 only the seconds 5 to 10 after
    // the change of state count, and the slow frames right after the change stay out. A measured
    // span longer than the wait would mix in frames of the state before.
    constexpr double SECONDS = 10;
    constexpr int SECONDS_MEASURED = 5;
    co_await RealSeconds(SECONDS);
    // Whoever has moved on by now would have their frames booked under the wrong area, so the
    // measurement is dropped.
    if (gameManager.uiManager->uiState != state) co_return;
    const FPSCalculator& rate = *gameManager.fpsCalculator;
    EventParameters parameters;
    parameters.Add("last_5_slowest_fps", double{rate.GetSlowestFPSForLastXSeconds(SECONDS_MEASURED)})
        .Add("last_5_average_fps", double{rate.GetAverageFPSForLastXSeconds(SECONDS_MEASURED)});
    if (!Shared().loadedTemplateFileName.empty()) parameters.Add("map_name", Shared().loadedTemplateFileName);
    gameManager.customMetricsManager->LogEvent(std::string("frame_rate/") + AreaOf(state), parameters, true);
}

Routine MatchMetrics::LogPing() {
    constexpr double SECONDS = 10;
    co_await RealSeconds(SECONDS);
    // Read after the wait, so that the average has had time to gather round trips. Unlike
    // LogFrameRate, this does not look at the state again and logs even if the match has begun
    // meanwhile.
    const std::int64_t time = gameManager.clientDebugManager->rttDisplay.GetAverageRTT();
    gameManager.customMetricsManager->LogEvent("ping", EventParameters().Add("ping_time", time));
}

// --- What describes a match ------------------------------------------------------------------------------------------

void MatchMetrics::LogGameEvent(const std::string& eventName, const std::string& subCategory,
                                EventParameters parameters) const {
    // The prediction time can still lie before the start of the mode, and the difference is then
    // raised to 0: 95.5 against a start of 80 gives 15.5, while 78 gives 0 and not -2.
    const float elapsed = gameManager.smoothPredictionTime - Shared().modeStartTime;
    parameters.Add("game_time", double{std::max(0.0F, elapsed)});
    if (!Shared().loadedTemplateFileName.empty()) parameters.Add("map_name", Shared().loadedTemplateFileName);
    // The parameters came by value, so what is added here stays out of the caller's set.
    // LogEndOfGameEvent relies on that when it passes the same set twice.
    AddPlayers(parameters);
    AddChoice(parameters);
    AddTeam(parameters);
    // "games_played" with "round_won" becomes "games_played/round_won"; an empty sub-category
    // leaves the name without a slash.
    gameManager.customMetricsManager->LogEvent(subCategory.empty() ? eventName : eventName + "/" + subCategory,
                                               parameters, true);
}

void MatchMetrics::AddPlayers(EventParameters& parameters) const {
    const MetagameManager& metagame = *gameManager.metagameManager;
    // Bots are what remains of all players after the humans: 9 players with 6 humans give 3.
    // Should the humans outnumber the total, the result is held at 0.
    const int numHumans = metagame.GetNumberOfHumanPlayers(true);
    parameters.Add("num_humans_at_start", std::int64_t{numHumansAtStart})
        .Add("num_bots_at_start", std::int64_t{numBotsAtStart})
        .Add("num_humans", std::int64_t{numHumans})
        .Add("num_bots", std::int64_t{std::max(0, metagame.GetNumberOfPlayers() - numHumans)});
}

// Describes what the player has asked for, taken from the desired values of the game manager, and
// what they own, taken from the inventory.
void MatchMetrics::AddChoice(EventParameters& parameters) const {
    const MetagameManager& metagame = *gameManager.metagameManager;
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const ObjectType character = gameManager.desiredPlayerType;
    const AbilityType ability = gameManager.desiredAbilityType;
    const auto& items = metagame.GetMetagameInventory();
    // Whatever in the inventory is not a character is counted as an ability: 12 items with 5
    // characters give 7 abilities. A third kind of item would have to be taken out of that
    // difference.
    const std::int64_t numCharacters =
        std::ranges::count_if(items, [&](const InventoryItem& item) { return configuration.IsCharacter(item.metaID); });
    // Only the part before the first colon is sent below, so a text like "A:B" gives "A". Without
    // a colon find returns npos, and substr then keeps the whole text.
    const std::string mode = ModeInformation{gameManager.desiredRoomMode}.ToText();
    const bool isPrivate = !gameManager.desiredPrivateRoomCode.empty();
    parameters.Add("num_characters_unlocked", numCharacters)
        .Add("num_abilities_unlocked", static_cast<std::int64_t>(items.size()) - numCharacters)
        .Add("ability_selected", NameOf(ability))
        .Add("character_selected", NameOf(character))
        .Add("num_character_medals", std::int64_t{metagame.GetMedalsForCharacterObjectType(character)})
        .Add("character_level", std::int64_t{metagame.GetMetaLevelForObjectType(character)})
        .Add("ability_level", std::int64_t{metagame.GetMetaLevelForAbilityType(ability)})
        .Add("game_mode", mode.substr(0, mode.find(':')))
        .Add("team_size", std::int64_t{gameManager.teamSize})
        .Add("stage_id", gameManager.desiredStageId)
        .Add("private_game", std::int64_t{isPrivate ? 1 : 0});
}

void MatchMetrics::AddTeam(EventParameters& parameters) const {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const AllianceManager::Acquaintances known = alliances.CountFriendsAndAllianceColleaguesInTeam();
    // The count of the team includes the player, hence the 1 taken off: a team of 3 has 2
    // teammates. A private room reports tier 1 without asking for the player's own.
    parameters.Add("num_teammates", std::int64_t{alliances.GetCountOfMembersInAlliance(AllianceType::TEAM) - 1})
        .Add("num_teammate_friends", std::int64_t{known.friends})
        .Add("num_teammate_alliance", std::int64_t{known.allianceMembers})
        .Add("matchmaking_tier",
             std::int64_t{gameManager.desiredPrivateRoomCode.empty() ? gameManager.GetMatchmakingTier() : 1});
}

}  // namespace zandrel
