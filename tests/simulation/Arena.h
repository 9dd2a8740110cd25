#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "PrintKessVec2.h"
#include "SmallConfiguration.h"
#include "Surroundings.h"
#include "protocol/RoomProperties.h"
#include "protocol/ServerUpdate.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "simulation/runtime/ServerObjectManager.h"

namespace zandrel {

class PlayerComponent;
class ZandrelManager;
class ZandrelObject;

/// A whole match in memory: it hosts the simulation with a clock of its own, and reads what players receive.
class Arena : public ZandrelServerHostInterface, public Surroundings {
public:
    static constexpr int CLIENT_VERSION = 134;

    explicit Arena(const ::Configuration::Configuration& configuration = SmallConfiguration());
    ~Arena() override;

    /// Has no bots, and waits until its creator starts the match.
    static RoomProperties PrivateRoom(NetworkRoomMode mode = NetworkRoomMode::ROYALE_MODE, int teamSize = 1);

    void Start(const RoomProperties& properties = {});
    /// Straight into a mode and state, without the waiting area.
    void ChangeTo(NetworkGameMode mode, NetworkGameState state = NetworkGameState::PLAYING);
    /// False when the match refuses the player.
    bool Admit(PlayerAdmission admission, ObjectType guardian = ObjectType::WIZARD);
    /// Throws when the match refuses the player.
    PlayerComponent& Join(int actorNumber, ObjectType guardian = ObjectType::WIZARD, const std::string& userID = {});
    /// Alive at that place.
    PlayerComponent& JoinAt(KessVec2 position, int actorNumber, ObjectType guardian = ObjectType::WIZARD);
    /// Puts a player there alive, without its fall from the sky.
    PlayerComponent& Land(int actorNumber, KessVec2 position);
    /// As the host would: 10 ms at a time. Players acknowledge what they are sent, unless `playersAnswer` is off.
    void Run(double seconds);
    /// The seconds that pass until the match enters the state; throws when it does not within the limit.
    double RunUntil(NetworkGameState state, double limit);
    NetworkGameState CurrentState() const;
    /// True from the start of a match to its clean-up.
    bool IsRunning() const { return tick != nullptr; }
    /// Hands the match an update of that player with these events, numbered as a client does.
    void Send(int actorNumber, std::vector<UpdateEvent> events);

    /// The events of one kind that the player was sent so far.
    template <class Event>
    std::vector<Event> Received(int actorNumber) const {
        std::vector<Event> found;
        for (const ServerUpdate& update : UpdatesOf(actorNumber)) {
            for (const UpdateEvent& event : update.updateEvents) {
                if (const Event* content = event.As<Event>()) found.push_back(*content);
            }
        }
        return found;
    }
    const std::vector<ServerUpdate>& UpdatesOf(int actorNumber) const;
    /// Everything of one kind that is in the match.
    std::vector<ZandrelObject*> All(ObjectType type) const;

    LoggerBase& Log() override { return log; }
    const Clock& GetClock() override { return clock; }
    std::uint64_t GetUnsynchronisedSeed() override { return 7; }
    int CreateTimer(std::function<void()> callback, int periodMilliseconds) override;
    void StopTimer(int timer) override;
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) override { return MapNamed(name); }
    std::optional<std::string> LoadResourceTextFile(const std::string& path) override { return TextFileAt(path); }
    std::optional<std::string> LoadResourceBytesFile(const std::string&) override { return std::nullopt; }
    std::optional<std::string> LoadConfigurationResource() override { return configurationBytes; }
    void BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) override;
    void RemoveActor(int actorNumber, const std::string& reason) override { removedActors[actorNumber] = reason; }
    void SetRoomProperties(const PublishedRoom& room) override { publishedRoom = room; }
    void SendPlayerMatchResult(const PlayerMatchResult& result) override { results.push_back(result); }

    std::map<int, std::string> removedActors;
    std::optional<PublishedRoom> publishedRoom;  // as the match published it last
    std::vector<PlayerMatchResult> results;
    bool playersAnswer = true;
    std::unique_ptr<ZandrelManager> match;

private:
    void AcknowledgeUpdates();

    std::function<void()> tick;
    std::map<int, std::vector<ServerUpdate>> received;
    std::map<int, std::uint32_t> lastEventID;
    std::map<int, std::uint32_t> newestReceived;
};

}  // namespace zandrel
