#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/connection/OfflineResults.h"
#include "client/connection/SimulatedLine.h"
#include "core/Signal.h"
#include "hosting/MatchTimer.h"
#include "rules/match/ZandrelServerHostInterface.h"

namespace zandrel {

class HostedMatch;
struct RoomProperties;

/// Hosts a whole match inside the client, for who plays alone. Client and match share nothing but bytes.
class LocalServerManager final : public ClientManager, public ZandrelServerHostInterface {
public:
    explicit LocalServerManager(GameManager& hub);
    ~LocalServerManager() override;

    struct Game {
        NetworkRoomMode mode = NetworkRoomMode::UNINITIALIZED;
        int numPlayers = 1;
        int teamSize = 1;
        std::string stageID;
        /// The backend books its result, and pays for it.
        bool hasRewards = false;
        /// The first matches of somebody new are played among few and easy bots.
        bool isForBeginners = false;
    };
    /// Throws when the match refuses its player.
    void StartGame(const Game& game);
    void EndGame();
    /// The map of the next matches, whatever their mode; empty: as usual.
    void ForceCastleTemplate(const std::string& mapFileName);
    bool IsRunning() const { return localServerRunning; }
    /// The result of the match that runs will come from the backend, and so a little later.
    bool AreOfflineRewardsEnabled() const;

    /// So much time was played. A hitch or a sleeping machine makes no jump: what exceeds a tenth of a second is lost.
    void Advance(double seconds);
    void SendClientUpdate(const std::vector<std::uint8_t>& update, int playerNumber);
    /// Who is out watches another bot. Who lives dies for it, where that is wished.
    void FollowNextAIPlayer(bool forward, bool evenAlive = false);

    // For developers, who see more of it in `LocalServerDebugTools`.
    void KillEveryoneElse();
    void KillSelf();
    /// Writes the map as it stands now. Throws when it cannot be written.
    void SaveCastleTemplate(const std::filesystem::path& file) const;
    HostedMatch& Match() { return *match; }
    /// What the bots decide, while they are told to report it.
    Signal<const AIDebugInformation&> BotReported;

    SimulatedLine line;
    OfflineResults results;

private:
    LoggerBase& Log() override;
    const Clock& GetClock() override { return timer.GetClock(); }
    std::uint64_t GetUnsynchronisedSeed() override;
    int CreateTimer(std::function<void()> callback, int periodMilliseconds) override;
    void StopTimer(int timer) override;
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) override;
    std::optional<std::string> LoadResourceTextFile(const std::string& assetPath) override;
    std::optional<std::string> LoadResourceBytesFile(const std::string& assetPath) override;
    std::optional<std::string> LoadConfigurationResource() override;
    void BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) override;
    void SendPlayerMatchResult(const PlayerMatchResult& result) override;
    void StartGetPlayerDetailsForPlayer(int actorNumber, const std::string& userID) override;
    void SetAIDebugInformation(const AIDebugInformation& information) override { BotReported.Raise(information); }
    std::string GetServerName() override { return "offline"; }

    double Now() const { return timer.GetClock().Seconds(); }
    /// Until when the match may use this frame. Without a screen nobody sees how long it takes.
    PausableMatch::Moment EndOfWork() const;
    void AddPlayers(int numPlayers);
    void ReceiveServerUpdate(std::span<const std::uint8_t> bytes);
    void BookResult(const PlayerMatchResult& result);

    MatchTimer timer;
    int matchNumber = 0;  // a result that comes late belongs to no other match
    std::unique_ptr<HostedMatch> match;
    bool localServerRunning = false;
    bool isClosing = false;  // whoever would hear of results is gone
};

}  // namespace zandrel
