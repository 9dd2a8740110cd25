#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/connection/GameServerName.h"
#include "client/connection/GameServerPings.h"
#include "client/connection/IConnection.h"
#include "client/metagame/ModeInformation.h"
#include "core/Random.h"
#include "core/Ref.h"
#include "protocol/ConnectionProperties.h"

namespace zandrel {

class DialogContent;
class DialogUI;
class EventParameters;
struct HttpReply;
enum class DisconnectReason : std::int32_t;
enum class SpectateOption : std::int32_t;

/// Matches with other people: finds one through the backend, joins it, and carries the updates of both sides. Attempts
/// are numbered: what is heard of one that was given up is reported, and changes nothing.
class GameServerManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::HUB - 1;  // news are there when the hub looks for them

    GameServerManager();
    void OnCreated() override;
    void OnFrame() override;

    /// For what the hub wants to play. Ends in a waiting area, or in `FAILED_TO_CONNECT`.
    void Connect();
    /// In every phase, also while a room is looked for.
    void LeaveRoomAndDisconnect();
    /// The server has sent the player away: they are told why.
    void LeaveRoomAndDisconnect(DisconnectReason reason);

    /// Of the match that the player was dropped from, if it lets them in again; empty for none.
    const std::string& LostRoomID() const { return lost.roomID; }

    void SendClientUpdate(std::span<const std::uint8_t> update);
    /// The most bytes of one update.
    int MaxPacketSize() const;
    bool InRoom() const { return inRoom; }
    /// Of the player's object; 0 outside of a room.
    std::uint16_t LocalPlayerID() const { return localPlayerID; }
    /// Empty outside of a room.
    std::string RoomID() const { return inRoom ? properties.roomID : ""; }
    /// With the id it names the match; UTC milliseconds.
    std::int64_t CreationTime() const { return properties.creationTime; }

    // --- Servers ----------------------------------------------------------------------------------------------------

    void SetServer(GameServerName server);
    GameServerName SelectedServer() const { return selectedServer; }
    /// Empty when the backend chooses one.
    std::string GetSelectedServerAddress() const;
    Signal<GameServerName> ServerChanged;

    /// For developers, to see what a bad line does: the share of updates that gets lost, from 0 to 1.
    void SetBlockServerUpdateChance(float chance);
    void SetBlockClientUpdateChance(float chance);
    void ToggleBlockServerUpdateChance() { SetBlockServerUpdateChance(blockServerUpdateChance == 0 ? 1.F : 0.F); }
    void ToggleBlockClientUpdateChance() { SetBlockClientUpdateChance(blockClientUpdateChance == 0 ? 1.F : 0.F); }

    // --- Regions ----------------------------------------------------------------------------------------------------

    /// Where the next match is played: as the player has chosen, or else the nearest.
    std::string GetRegion() const;
    /// Empty: the nearest. With `setPreference` the choice outlives this run.
    void SetRegion(const std::string& region, bool setPreference);
    /// In milliseconds; -1 for a region that has not answered.
    std::map<std::string, int> RegionPings() const { return pings.RegionPings(); }
    void GetAndPingGameServers();

    // --- Private rooms, which last longer than their matches --------------------------------------------------------

    void CreatePrivateRoom(bool includeBots, SpectateOption spectateOption, const std::string& mapFilename,
                           std::function<void(bool isCreated)> onComplete);
    /// By the code that a friend has told.
    /// Answers an empty text, or the id of why the player cannot go there.
    void JoinPrivateRoom(const std::string& code, std::function<void(const std::string& problem)> onComplete);
    void ClearPrivateRoom();
    /// By the account, as the server counts it.
    bool OwnsPrivateRoom() const;
    /// The id of the player's object; 0 while nobody is known.
    int WhoMayStartPrivateMatch() const;
    bool HasPrivateRoomBots() const { return room.hasBots; }

private:
    /// What holds for one private room alone.
    struct OfOneRoom {
        std::string ownerID;
        bool hasBots = false;
        bool isOfTeam = false;   // the player has only followed there
        bool isGivenUp = false;  // as soon as the match is over
    };
    struct LostMatch {
        std::string roomID;
        ModeInformation mode;  // that the player has wanted to play
    };
    std::string ChooseRoomCode(const std::string& region) const;
    ConnectionProperties CreateConnectionProperties(bool isPrivate) const;
    void FindRoomAndConnect(int attemptNumber);
    void Enter(const RoomData& found, const std::string& answer);
    void GiveUpLine();
    void WaitForNextMatch();
    void OnWatching();
    void EndWaiting();
    bool IsLineGivenUp() const { return attemptOfLine != attempt; }
    void OnConnected();
    void OnMessage(std::span<const std::uint8_t> message);
    void OnJoinAnswer(std::span<const std::uint8_t> message);
    void OnUpdate(std::span<const std::uint8_t> message);
    void OnDisconnected(const std::string& reason);
    void HandleJoinError(const std::string& error);
    void Fail(const std::string& reason);
    void WatchSilence();
    void ChooseServers(const std::string& answer);
    std::string TakePrivateRoom(const HttpReply& reply, const char* operation);
    void SetPrivateRoomData(const RoomData& found, const std::string& answer);
    void LeavePrivateRoom();
    void ForgetPrivateRoom();
    void ReportNewRoom() const;
    void LogConnectionEvent(const char* subCategory, EventParameters parameters, bool forwardToFirebase = true) const;

    const std::unique_ptr<IConnection> connection;
    ConnectionProperties properties;
    OfOneRoom room;
    LostMatch lost;
    /// While a match is on in the private room: when to ask again, and what the player reads meanwhile.
    double nextAttempt = 0;
    Ref<DialogUI> waitingDialog;
    Ref<DialogContent> watchingDialog;  // who had no place is told that they watch
    bool wantsToWatch = false;
    bool hasWatched = false;  // and goes on with the next match
    std::string ticket;       // admits the player to the room
    std::string state = "disconnected";
    int attempt = 0;
    int attemptOfLine = 0;  // that the connection was opened for
    bool inRoom = false;
    std::uint16_t localPlayerID = 0;
    double startConnectTime = 0;
    double lastReceivedTime = 0;
    double errorThresholdSeconds = 1;  // of silence; never lowered, so few warnings tell of a bad line
    int updatesSentSinceLastResponse = 0;
    std::uint32_t lastServerUpdateAckIndex = 0;  // of the last update that was taken
    int serverUpdatesDropped = 0;                // though they confirmed something new
    GameServerPings pings;
    std::string fixedRegion;
    GameServerName selectedServer;
    float blockServerUpdateChance = 0;
    float blockClientUpdateChance = 0;
    Random chance{1};
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
