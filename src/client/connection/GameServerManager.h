#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/connection/UDPConnection.h"
#include "protocol/ConnectionProperties.h"

namespace zandrel {

class EventParameters;
enum class DisconnectReason : std::int32_t;
enum class SpectateOption : std::int32_t;

/// Matches with other people: finds one through the backend, joins it, and carries the updates of both sides. What is
/// heard of an earlier attempt after a newer one has begun counts no more.
class GameServerManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::HUB - 1;  // news are there when the hub looks for them

    void OnCreated() override;
    void OnFrame() override { connection.Poll(); }

    /// For what the hub wants to play. Ends in a waiting area, or in `FAILED_TO_CONNECT`.
    void Connect();
    /// In every phase, also while a room is looked for.
    void LeaveRoomAndDisconnect();
    /// The server has sent the player away: they are told why.
    void LeaveRoomAndDisconnect(DisconnectReason reason);

    void SendClientUpdate(std::span<const std::uint8_t> update);
    bool InRoom() const { return inRoom; }
    /// Of the player's object; 0 outside of a room.
    std::uint16_t LocalPlayerID() const { return localPlayerID; }
    const std::string& RoomID() const { return properties.roomID; }

    // --- Private rooms, which last longer than their matches --------------------------------------------------------

    void CreatePrivateRoom(bool includeBots, SpectateOption spectateOption, const std::string& mapFilename,
                           std::function<void(bool isCreated)> onComplete);
    /// By the code that a friend has told.
    void JoinPrivateRoom(const std::string& code, std::function<void(bool isFound)> onComplete);
    void ClearPrivateRoom();

private:
    ConnectionProperties DescribeWish(bool isPrivate) const;
    void FindRoom(int attemptNumber);
    void Enter(const std::string& answer);
    void OnConnected();
    void OnMessage(std::span<const std::uint8_t> message);
    void OnJoined(std::span<const std::uint8_t> message);
    void OnDisconnected(const std::string& reason);
    void Refuse(const std::string& error);
    void Fail(const std::string& reason);
    void WatchSilence();
    void SetPrivateRoom(const RoomData& room);
    void Report(const char* subCategory, EventParameters parameters) const;

    UDPConnection connection;
    ConnectionProperties properties;
    std::string ticket;  // admits the player to the room
    std::string state = "disconnected";
    int attempt = 0;
    bool inRoom = false;
    std::uint16_t localPlayerID = 0;
    double startConnectTime = 0;
    double lastReceivedTime = 0;
    int updatesSentSinceLastResponse = 0;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
