#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "hosting/PausableMatch.h"
#include "protocol/GameVersion.h"
#include "protocol/events/DisconnectReason.h"
#include "rules/math/KessVec2.h"
#include "rules/players/PlayerLoadout.h"
#include "schema/Types.h"

namespace zandrel {

class PlayerComponent;
class ZandrelServerHostInterface;
struct CastleTemplate;
struct RoomProperties;
struct SharedPlayerData;

/// Who comes into a hosted match. The host has verified the user id; it is empty when nobody vouches for it.
struct HostedPlayer {
    int actorNumber = 0;
    std::string userID;
    std::string nickName;
    std::string teamName;
    PlayerLoadout loadout;
    int clientGameVersion = GAME_VERSION;
    bool forceSpectateMode = false;
};

/// A match as its host sees it: players and their bytes go in, everything else comes through the host's own interface,
/// driven by the host's timer, usually a `MatchTimer`. It can be started again after its end.
class HostedMatch {
public:
    enum class Place {
        SERVER,
        /// Inside the client of its only person.
        CLIENT,
    };
    HostedMatch(ZandrelServerHostInterface& host, const std::string& managerID, Place place);
    ~HostedMatch();

    // As in `PausableMatch`.
    void BeginStep(std::function<void()> call, PausableMatch::Moment end) { match.BeginStep(std::move(call), end); }
    void ContinueStep(PausableMatch::Moment end) { match.ContinueStep(end); }
    bool IsInStep() const { return match.IsInStep(); }

    /// Ends the match that still runs.
    void StartGame(const std::string& gameID, std::int64_t unixStartTime, const RoomProperties& room);
    void EndGame();
    /// Who opened a private room, and alone may start its match.
    void SetPrivateRoomCreator(int actorNumber);

    /// False when the match refuses the player.
    bool AddPlayer(const HostedPlayer& player);
    void RemovePlayer(int actorNumber);
    /// Whether the match goes on for who comes back.
    bool CanPlayersReturn() const;
    /// Tells the player why; the host is asked to remove it 5 seconds later.
    void SendAway(int actorNumber, DisconnectReason reason);
    /// An update of that player's client, as it came.
    void ReceiveUpdate(int actorNumber, std::span<const std::uint8_t> bytes);

    // --- Answers to what the match asked of its host, unless the player has left -------------------------------------

    /// The account as the host knows it, administrator rights included.
    void StorePlayerDetails(int actorNumber, const std::string& userID, const SharedPlayerData& details);
    /// Asks for every result that is still open.
    void CollectResults();
    /// `answer` is the booked result as JSON, or why it could not be booked.
    void NotifyOfPlayerMatchResult(int actorNumber, const std::string& userID, bool success, const std::string& answer);

    // --- Of a match inside the client ------------------------------------------------------------------------------

    /// The client books the results itself.
    void SetOfflineRewardsEnabled(bool enabled);
    bool AreOfflineRewardsEnabled() const;
    /// One person plays a whole match against bots.
    void SetIsBotMatch(bool isBotMatch);
    /// Before the match begins, in seconds.
    void SetLongestWait(float seconds);
    /// The map of the next matches, whatever their mode; empty: as usual.
    void ForceCastleTemplate(const std::string& mapFileName);
    /// Puts somebody to fight into a match that has nobody, on the side against its players. False when there is no
    /// room for it.
    struct Enemy {
        ObjectType type = ObjectType::UNINITIALIZED;
        KessVec2 place;
        float health = 0;  // as usual
        bool canAttack = true;
        bool canChase = true;
    };
    bool PlaceEnemy(const Enemy& enemy);
    /// For whoever comes by.
    void PlaceAbility(AbilityType ability, KessVec2 place);
    /// Lets a player who is out watch the next bot that still plays, or the one before. Who lives is killed by that bot
    /// first, or stays undisturbed.
    void FollowNextBot(int actorNumber, bool forward, bool evenAlive);

    // --- For developers --------------------------------------------------------------------------------------------

    std::vector<int> ActorNumbers() const;
    /// With a blow that nobody survives.
    void Kill(int actorNumber);
    /// The host is told of each thing that a bot decides (`SetAIDebugInformation`).
    void SetBotsReport(bool enabled);
    /// A cell of the last search for a place to start, and how dangerous it was.
    struct SearchedCell {
        KessVec2 position;
        int danger = 0;
    };
    std::vector<SearchedCell> LastSpawnSearch() const;
    /// Into the log: a sound object has one body, told of twice.
    void PrintBodiesOf(int serverObjectID) const;
    /// The map as it stands now.
    CastleTemplate SaveCastleTemplate() const;

private:
    PlayerComponent* FindPlayer(int actorNumber, const std::string& userID) const;

    PausableMatch match;
    bool isRunning = false;
};

}  // namespace zandrel
