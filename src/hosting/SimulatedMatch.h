#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "hosting/ContentHost.h"
#include "protocol/events/DefenseModeState.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"

namespace zandrel {

class MatchChecksum;
class Newcomer;
class TutorialLesson;
class ZandrelManager;

struct SimulatedMatchSettings {
    NetworkRoomMode mode = NetworkRoomMode::ROYALE_MODE;
    int numPlayers = 10;  // of the four in a defense, those who count as people
    int teamSize = 1;
    std::string stage = "easy";  // of the defense mode
    /// Also those that bots are not given in the game.
    bool allCharacters = false;
    /// Somebody plays for the first time, among as few bots as the game gives to such players.
    bool hasNewcomer = false;
    std::uint64_t seed = 1;
    /// Writes what each bot sees, as if a person played it.
    bool writeUpdates = true;
    /// What the match logs from here up goes to the standard error stream.
    LogLevel logLevel = LogLevel::OFF;
};

/// How one player fared.
struct SimulatedPlayer {
    std::string name;
    ObjectType character = ObjectType::UNINITIALIZED;
    int kills = 0;
    int built = 0;
    int rank = 0;
    bool won = false;
    /// Once a second while it lived.
    std::vector<KessVec2> path;
    int secondsStanding = 0;  // the longest time on one spot
    std::map<AbilityType, int> found;
    std::map<AbilityType, int> used;  // also what it was born with
    /// In fights, with something in its hands that costs mana, and without enough of that.
    int secondsWithMagic = 0;
    int secondsShortOfMana = 0;
};

struct SimulatedMatchResult {
    std::string winner;           // empty when there is none
    bool isBetweenSides = false;  // then the winner is one of them
    std::string mapName;
    double matchSeconds = 0;
    double wallSeconds = 0;
    std::vector<float> stepMicroseconds;  // of each fixed step, with everything that was written for players
    std::vector<std::uint32_t> updateBytes;
    int numWarnings = 0;
    int numErrors = 0;
    bool endedByClock = false;
    int wavesSurvived = 0;  // of a defense
    std::uint32_t checksum = 0;
    std::map<int, SimulatedPlayer> players;
    std::optional<bool> newcomerWon;
    /// The share of all players that lived when the safe zone first moved; below 0 when it never did.
    double aliveAtFirstShrink = -1;
    /// Who was ahead in each second, a player or a team; 0 for nobody, and none where players are ranked as they fall.
    std::vector<int> leaders;
    /// Seconds from the first wound of a fight to the death it ended in.
    std::vector<float> fightSeconds;
};

/// Plays a whole match of bots as fast as the machine can. The same settings give the same match.
class SimulatedMatch : public ContentHost {
public:
    SimulatedMatch(const ResourceFolder& content, const SimulatedMatchSettings& settings);
    ~SimulatedMatch() override;

    /// Called once for each second of the match.
    using Progress = std::function<void(double matchSeconds, const ZandrelManager& match)>;
    SimulatedMatchResult Run(const Progress& progress = {});

    // Or bit by bit, for those who look inside.
    void Start();
    /// False once the match has ended.
    bool PlaySecond();
    ZandrelManager& Match() { return *match; }
    /// What players were sent since the last step, by their ids.
    const std::map<int, std::vector<std::uint8_t>>& LastUpdates() const { return lastUpdates; }

private:
    class CountingLogger;
    struct Observed;

    LoggerBase& Log() override;
    const Clock& GetClock() override { return clock; }
    std::uint64_t GetUnsynchronisedSeed() override { return settings.seed; }
    int CreateTimer(std::function<void()> callback, int periodMilliseconds) override;
    void StopTimer(int timer) override;
    void BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) override;

    void Tick();
    void WatchDefense();
    void WatchNewBots();
    void AcknowledgeUpdates();
    void ObserveSecond();
    void ObserveLeader();
    void ObservePlayer(int id, const class PlayerComponent& player);
    void ObserveAbilities(const class PlayerComponent& player, Observed& seen, SimulatedPlayer& record) const;
    void StartLesson(const struct RoomProperties& room);
    void RememberOutcome();

    const SimulatedMatchSettings settings;
    std::unique_ptr<CountingLogger> logger;
    ManualClock clock;
    std::function<void()> timer;
    int numHostCalls = 0;
    std::unique_ptr<ZandrelManager> match;
    std::unique_ptr<TutorialLesson> lesson;
    std::unique_ptr<Newcomer> newcomer;
    std::map<int, std::vector<std::uint8_t>> lastUpdates;
    std::map<int, Observed> observed;
    SimulatedMatchResult result;
    std::unique_ptr<MatchChecksum> checksum;
    float endOfPlayingTime = 0;
    bool hasOutcome = false;
    bool isDefended = false;
    DefenseModeState phaseOfDefense{};
};

}  // namespace zandrel
