/*
 * Hosts a match on a clock that it moves by hand, and gathers statistics while the match runs. Run
 * calls Start, then PlaySecond until that returns false. PlaySecond repeats Tick, which advances
 * the clock by 10 milliseconds, calls the timer callback that the match has registered, and then
 * acknowledges updates and lets the newcomer act. Once a second the Observe methods compare the
 * match with what they remember in observed and write to result. RememberOutcome reads the
 * standings from the live match, so it has to come before Run destroys it.
 */
#include "hosting/SimulatedMatch.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <set>

#include "hosting/Newcomer.h"
#include "hosting/TutorialLesson.h"
#include "protocol/ByteBuffer.h"
#include "protocol/GameVersion.h"
#include "protocol/RoomProperties.h"
#include "protocol/ServerUpdate.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/MatchChecksum.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr double HOST_PERIOD = 0.01;
constexpr int HOST_CALLS_PER_SECOND = 100;
/// No match may last longer.
constexpr int MOST_SECONDS = 1800;
/// Apart enough for another seed of the match's clock.
constexpr std::int64_t MILLISECONDS_BETWEEN_SEEDS = 60'000;

}  // namespace

/// Counts what goes wrong.
class SimulatedMatch::CountingLogger : public LoggerBase {
public:
    explicit CountingLogger(LogLevel shown) : console(shown) {}

    // Accepts warnings and errors even when the console is to show none, since they must reach Log
    // to be counted.
    bool ShouldLog(std::string_view /*path*/, LogLevel level) const override { return level >= LogLevel::WARN; }

    int numWarnings = 0;
    int numErrors = 0;

protected:
    void Log(std::string_view message, LogLevel level) override {
        ++(level == LogLevel::WARN ? numWarnings : numErrors);
        if (level == LogLevel::WARN) {
            console.Warn("{0}", message);
        } else {
            console.Error("{0}", message);
        }
    }

private:
    ConsoleLogger console;
};

/// What has to be remembered of a player from one second to the next.
struct SimulatedMatch::Observed {
    KessVec2 place;
    int secondsHere = 0;
    float health = 0;
    double fightBegan = -1;
    double lastWound = -1;
    bool isDead = false;
    // Unset until the first look at the player, so that what it starts with does not count as
    // found.
    std::optional<std::set<AbilityType>> held;
};

// The seed also moves the start of the clock, by one minute for each step: seed 3 starts three
// minutes after the base. The remainder keeps the shift below a million minutes, so seeds 1 and
// 1,000,001 share a start.
SimulatedMatch::SimulatedMatch(const ResourceFolder& content, const SimulatedMatchSettings& matchSettings)
    : ContentHost(content),
      settings(matchSettings),
      logger(std::make_unique<CountingLogger>(matchSettings.logLevel)),
      clock(1'767'225'600'000 + static_cast<std::int64_t>(matchSettings.seed % 1'000'000) * MILLISECONDS_BETWEEN_SEEDS),
      checksum(std::make_unique<MatchChecksum>()) {}

// Defined here because the header only declares the types that its unique pointers own, and
// deleting those needs the full definitions.
SimulatedMatch::~SimulatedMatch() = default;

// --- The run -------------------------------------------------------------------------------------------------------

SimulatedMatchResult SimulatedMatch::Run(const Progress& progress) {
    const auto start = std::chrono::steady_clock::now();
    Start();
    while (PlaySecond()) {
        if (progress) progress(clock.Seconds(), *match);
    }
    result.matchSeconds = clock.Seconds();
    result.checksum = checksum->Value();
    result.numWarnings = logger->numWarnings;
    result.numErrors = logger->numErrors;
    lesson.reset();
    // The newcomer keeps a reference to the match, so it has to go before the match does.
    newcomer.reset();
    match.reset();
    result.wallSeconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    // Moves the result out, and the match is gone too, so one object is good for one run.
    return std::move(result);
}

void SimulatedMatch::Start() {
    constexpr int MOST_DEFENDERS = 4;
    match = std::make_unique<ZandrelManager>(*this, ZandrelManagerSettings{"simulated"});
    RoomProperties room;
    room.mode = settings.mode;
    room.teamSize = static_cast<std::uint8_t>(settings.teamSize);
    room.bots = true;
    room.numBots = static_cast<std::uint16_t>(settings.numPlayers);
    if (room.mode == NetworkRoomMode::DEFENSE) {
        room.stageID = settings.stage;
        room.teamSize = MOST_DEFENDERS;  // who is on the team shares what is found
    }
    match->Initialize("simulated", clock.GetUnixTime());
    if (settings.allCharacters) match->aiPlayerManager->PlayAllCharacters();
    if (room.mode == NetworkRoomMode::DEFENSE) {
        match->aiPlayerManager->StandInForPeople(std::min(settings.numPlayers, MOST_DEFENDERS));
    }
    // StartLesson starts the match itself and ends the setup here, so hasNewcomer has no effect in
    // the tutorial.
    if (room.mode == NetworkRoomMode::TUTORIAL) return StartLesson(room);
    match->isBotMatch = settings.hasNewcomer;
    match->StartGame(room);
    if (settings.hasNewcomer) newcomer = std::make_unique<Newcomer>(*match, settings.seed);
}

void SimulatedMatch::StartLesson(const RoomProperties& room) {
    const std::string* map = match->sharedGameManager->configurationManager->GetMapFilenameByID("tutorial");
    if (map) match->ForceCastleTemplate(*map);
    match->StartGame(room);
    lesson = std::make_unique<TutorialLesson>(*match);
}

// The first look comes right after the first call.
bool SimulatedMatch::PlaySecond() {
    // The counter is tested before it grows, so the first round ends after one call (0 % 100) and
    // later ones take 100 calls: looks follow calls 1, 101 and 201. An empty timer means that the
    // match has stopped it; otherwise the run ends after 1800 * 100 = 180,000 calls.
    do {
        if (!timer || numHostCalls == MOST_SECONDS * HOST_CALLS_PER_SECOND) return false;
        Tick();
    } while (numHostCalls++ % HOST_CALLS_PER_SECOND != 0);
    ObserveSecond();
    if (!lesson || !lesson->IsOver()) return true;
    RememberOutcome();
    return false;
}

void SimulatedMatch::Tick() {
    clock.Advance(HOST_PERIOD);
    // Otherwise most modes wait for the first person, and the last bots of a royale find the room closed.
    match->aiPlayerManager->EnsureCorrectNumberOfAIPlayers();
    const std::int64_t stepsBefore = match->fixedTimeSteps;
    const auto start = std::chrono::steady_clock::now();
    // The copy keeps the callable alive: StopTimer clears the member, which would otherwise
    // destroy the function while it runs.
    const std::function<void()> call = timer;  // which may stop the timer
    call();
    const std::chrono::duration<float, std::micro> taken = std::chrono::steady_clock::now() - start;
    // A call in which the match took no fixed step ends here: it is not timed, and the newcomer
    // does not act.
    if (match->fixedTimeSteps == stepsBefore) return;
    if (match->sharedGameManager->currentGameState == NetworkGameState::PLAYING) {
        result.stepMicroseconds.push_back(taken.count());
    }
    if (settings.writeUpdates) WatchNewBots();
    if (settings.writeUpdates || newcomer) AcknowledgeUpdates();
    if (newcomer) newcomer->Play();
    WatchDefense();
    if (!hasOutcome && match->sharedGameManager->currentGameState == NetworkGameState::ENDING_SCREEN) {
        RememberOutcome();
    }
}

// The end of the match resets it.
void SimulatedMatch::WatchDefense() {
    const DefenseModeState phase = match->defenseModeManager->GetState();
    if (phase == phaseOfDefense) return;
    phaseOfDefense = phase;
    // Counts entries into the results phase, not the steps spent in it, because an unchanged phase
    // has already returned above.
    result.wavesSurvived += phase == DefenseModeState::RESULTS ? 1 : 0;
    isDefended = isDefended || phase == DefenseModeState::VICTORY;
}

void SimulatedMatch::WatchNewBots() {
    for (const auto& [id, player] : match->playerComponents) {
        if (!player->isWatched) match->networkManager->WatchBot(*player, GAME_VERSION);
    }
}

// As a client would, so that reliable events are not sent for ever.
void SimulatedMatch::AcknowledgeUpdates() {
    for (const auto& [id, bytes] : lastUpdates) {
        const PlayerComponent* player = match->GetPlayerComponent(id);
        if (!player) continue;
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        // Starting from the index acknowledged so far keeps it from going back: at 12, an update
        // with events 9 and 10 leaves 12, and one with event 15 gives 15.
        std::uint32_t newest = player->serverNetworkHandler->lastAcknowledgedServerToClientIndex;
        for (const UpdateEvent& event : ServerUpdate::ReadFrom(buffer, GAME_VERSION).updateEvents)
            newest = std::max(newest, event.eventID);
        player->serverNetworkHandler->AcknowledgeServerToClientUpdateEventsUpToIndex(newest);
    }
    lastUpdates.clear();
}

// --- Watching ------------------------------------------------------------------------------------------------------

void SimulatedMatch::ObserveSecond() {
    // Added before the state is checked, so that the checksum covers each observed second, also
    // those outside play.
    checksum->Add(*match);
    if (match->sharedGameManager->currentGameState != NetworkGameState::PLAYING) return;
    result.mapName = match->sharedGameManager->loadedTemplateFileName;
    endOfPlayingTime = match->sharedGameManager->modeEndTime;
    const float firstShrink = match->sharedGameManager->mapPoisonManager->GetTimeForSwitch();
    if (result.aliveAtFirstShrink < 0 && firstShrink > 0 && match->serverTime >= firstShrink) {
        result.aliveAtFirstShrink = match->GetPercentOfPlayersRemaining();
    }
    ObserveLeader();
    for (const auto& [id, player] : match->playerComponents)
        ObservePlayer(id, *player);
    // A player counts as dead when the match no longer has a component for it. A fight still open
    // is then recorded with its length, and isDead keeps it from being recorded again at the next
    // look.
    for (auto& [id, seen] : observed) {
        const bool isGone = !match->GetPlayerComponent(id);
        if (!isGone || seen.isDead) continue;
        seen.isDead = true;
        if (seen.fightBegan >= 0) result.fightSeconds.push_back(static_cast<float>(clock.Seconds() - seen.fightBegan));
    }
}

void SimulatedMatch::ObserveLeader() {
    const SharedGameManager& shared = *match->sharedGameManager;
    if (shared.ShouldScoresBePlayerRankOnDeath() || shared.IsDefenseMode()) return;
    // Only the first two entries matter: scores of 5, 5 and 3 are a tie and give 0, scores of 5, 4
    // and 4 give the id of the first. The id comes as a member pointer, so that teams and players
    // share this function.
    const auto leaderOf = [](const auto& sorted, auto id) {
        const bool isTie = sorted.size() > 1 && sorted[0].score == sorted[1].score;
        return sorted.empty() || isTie ? 0 : static_cast<int>(sorted[0].*id);
    };
    const SharedLeaderboardManager& board = *shared.sharedLeaderBoardManager;
    const bool isOfTeams = shared.HasRedAndBlueTeams() || shared.teamSize > 1;
    result.leaders.push_back(isOfTeams ? leaderOf(board.GetSortedTeamScores(), &TeamScore::teamID)
                                       : leaderOf(board.GetSortedScores(), &LeaderBoardScore::playerID));
}

void SimulatedMatch::ObservePlayer(int id, const PlayerComponent& player) {
    constexpr float ONE_SPOT = 0.5F;
    constexpr double TIME_OF_PEACE = 5;
    SimulatedPlayer& record = result.players[id];
    record.name = player.nickName;
    record.character = player.gameObject->objectType;
    if (player.sharedPlayerComponent->playerState != PlayerState::ALIVE) return;
    const KessVec2 place = player.gameObject->transform.position;
    record.path.push_back(place);

    Observed& seen = observed[id];
    // Measured from where the current count began, not from the last look, so slow drifting adds
    // up: a player moving 0.3 a second is 0.3 away at one look and 0.6 at the next, which starts a
    // new count.
    if (KessVec2::Distance(place, seen.place) > ONE_SPOT) {
        seen.place = place;
        seen.secondsHere = 0;
    }
    record.secondsStanding = std::max(record.secondsStanding, ++seen.secondsHere);

    const float health =
        player.objectNetworkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    const double now = clock.Seconds();
    // The remembered health starts at 0, so the first look does not count as a wound. A loss seen
    // now happened since the last look, so the fight is dated a second back: first wound seen at
    // 20, death seen at 24, length 5.
    if (health < seen.health) {
        if (seen.fightBegan < 0) seen.fightBegan = now - 1;
        seen.lastWound = now;
    } else if (now - seen.lastWound > TIME_OF_PEACE) {
        // More than five seconds without a wound end the fight: after one at 20, the look at 24
        // keeps it open and the look at 26 closes it.
        seen.fightBegan = -1;
    }
    seen.health = health;
    ObserveAbilities(player, seen, record);
}

void SimulatedMatch::ObserveAbilities(const PlayerComponent& player, Observed& seen, SimulatedPlayer& record) const {
    const SharedAbilityHandler& numbers = *player.objectNetworkHandler->sharedAbilityHandler;
    const GameData& data = *match->sharedGameManager->gameData;
    for (const auto& [ability, deeds] : player.sharedPlayerComponent->sharedPlayerData.playerMatchResult.abilitiesUsed)
        record.used[ability] = deeds.numUses;
    std::set<AbilityType> held;
    float dearest = 0;
    for (const AbilityInformation& ability : numbers.currentAbilities) {
        if (!data.IsAbilityToChoose(ability.abilityType)) continue;
        held.insert(ability.abilityType);
        const std::vector<StatisticValue>* costs = data.abilityCosts.Find(ability.abilityType);
        if (costs)
            dearest = std::max(dearest, StatisticValueTools::GetStatisticValueByType(*costs, StatisticType::MANA));
        // Compared with the last look only, so something given up and picked up again later counts
        // twice.
        if (seen.held && !seen.held->contains(ability.abilityType)) ++record.found[ability.abilityType];
    }
    seen.held = std::move(held);
    // Only seconds in a fight with a costly ability in hand count. The dearest one decides: with
    // costs of 30 and 50, having 40 mana counts as short.
    if (seen.fightBegan < 0 || dearest == 0) return;
    ++record.secondsWithMagic;
    if (numbers.GetStatisticValueIfExists(StatisticType::MANA, 0) < dearest) ++record.secondsShortOfMana;
}

void SimulatedMatch::RememberOutcome() {
    hasOutcome = true;
    result.endedByClock = endOfPlayingTime > 0 && match->serverTime >= endOfPlayingTime;
    const SharedGameManager& shared = *match->sharedGameManager;
    const SharedLeaderboardManager& board = *shared.sharedLeaderBoardManager;
    const std::uint16_t winningTeam = shared.HasRedAndBlueTeams() ? board.GetWinningTeamId() : std::uint16_t{0};
    for (const LeaderBoardScore& entry : board.GetSortedScores()) {
        SimulatedPlayer& player = result.players[entry.playerID];
        player.kills = entry.kills;
        player.built = entry.itemsBuilt;
        player.rank = board.GetDisplayRankForPlayerID(entry.playerID);
        player.won = winningTeam != 0 ? board.GetPlayerTeam(entry.playerID) == winningTeam : player.rank == 1;
        if (shared.IsDefenseMode()) player.won = isDefended;
        // The first winner on the sorted board gives the name for now; a winning team or the
        // outcome of a defense replaces it below.
        if (player.won && result.winner.empty()) result.winner = player.name;
    }
    if (newcomer) result.newcomerWon = result.players[Newcomer::ACTOR_NUMBER].won;
    if (winningTeam != 0) {
        result.winner = shared.GetPredefinedTeamName(winningTeam);
        result.isBetweenSides = true;
    }
    if (shared.IsDefenseMode()) result.winner = isDefended ? "players" : "creeps";
}

// --- Hosting -------------------------------------------------------------------------------------------------------

LoggerBase& SimulatedMatch::Log() {
    return *logger;
}

// There is one timer at a time, so its id is fixed. The period is ignored: Tick calls back every
// 0.01 seconds of the clock, and not each call makes the match take a fixed step.
int SimulatedMatch::CreateTimer(std::function<void()> callback, int /*periodMilliseconds*/) {
    timer = std::move(callback);
    return 1;
}

// The empty function is what tells PlaySecond that the match has ended.
void SimulatedMatch::StopTimer(int /*timer*/) {
    timer = nullptr;
}

// The size is recorded once per receiver: 200 bytes for three actors add three entries of 200. The
// bytes are copied, and a later event for the same actor replaces the earlier one.
void SimulatedMatch::BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) {
    for (const int actor : actors) {
        result.updateBytes.push_back(static_cast<std::uint32_t>(bytes.size()));
        lastUpdates[actor].assign(bytes.begin(), bytes.end());
    }
}

}  // namespace zandrel
