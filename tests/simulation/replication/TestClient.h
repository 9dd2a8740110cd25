#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "protocol/ServerUpdate.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/AbilityInformation.h"
#include "protocol/events/PlayerState.h"
#include "rules/match/IGameManager.h"
#include "rules/match/IPlatformObjectManager.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"

namespace zandrel {

class Arena;
class SharedGameManager;
struct SetGameModeAndGameStateEvent;

/// What the program of one player knows of a match. It hears of the match by updates alone, places the map itself, and
/// answers as the game's client does: its events are numbered from 1001 and sent again until the match has taken them.
class TestClient : public IGameManager, private IPlatformObjectManager {
public:
    struct KnownObject {
        ObjectType type = ObjectType::UNINITIALIZED;
        std::uint16_t ownerID = 0;
        std::uint16_t teamID = 0;
        KessVec2 place;
        /// From 2 on the object is not shown.
        int updatesWithoutState = 0;
        std::map<StatisticType, float> statistics;
    };

    TestClient(Arena& matchHost, int number);
    ~TestClient() override;

    void Receive(std::span<const std::uint8_t> bytes);
    /// Empty when there is nothing to say.
    std::vector<std::uint8_t> BuildUpdate();

    void Say(UpdateEvent event);
    /// One step of movement, in cells per second.
    void Walk(KessVec2 velocity);
    void Use(AbilityType ability, KessVec2 destination) { Use(ability, Place(), destination); }
    void Build(AbilityType ability, KessVec2 place) { Use(ability, place, place); }
    KessVec2 Place() const;
    std::uint32_t LastEvent() const { return lastOwnEvent; }

    LoggerBase& Log() const override;
    const char* GetName() const override { return "Client"; }
    float GetServerTime() const override { return lastServerTime; }
    float GetLocalTime() const override { return lastServerTime; }
    const Clock& GetClock() const override;
    IPlatformObjectManager& GetObjectManager() override { return *this; }
    bool IsObjectOpaque(std::uint16_t) const override { return false; }
    void SendMeasureTimeEvent(const MeasureTimeEvent&, std::uint16_t) override {}
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) override;
    std::optional<std::string> LoadResourceTextFile(const std::string& assetPath) override;
    std::optional<std::string> LoadResourceBytesFile(const std::string&) override { return std::nullopt; }
    std::optional<std::string> GetConfigurationBytes() override;

    const int actorNumber;
    std::unique_ptr<SharedGameManager> shared;
    std::map<std::uint16_t, KnownObject> objects;
    std::map<std::uint16_t, PlayerState> playerStates;
    std::map<std::uint16_t, std::string> playerNames;
    std::vector<AbilityInformation> abilities;
    /// The reliable events in the order in which they took effect.
    std::vector<UpdateEvent> history;
    /// What a player's program must never hear.
    std::vector<std::string> faults;
    std::uint32_t numMaps = 0;

private:
    std::uint16_t CreateServerBuildableObject(CreateObjectEvent& event) override;
    void Consume(const UpdateEvent& event);
    void Consume(const CreateObjectEvent& event);
    void Consume(const StatisticsEvent& event);
    void Consume(const SetGameModeAndGameStateEvent& event);
    void Consume(const LeaderBoardEvent& event);
    void ConsumeStates(const ServerUpdate& update);
    void StartAnew(KnownObject& object) const;
    void Use(AbilityType ability, KessVec2 start, KessVec2 destination);

    Arena& host;
    float lastServerTime = 0;
    std::uint32_t lastServerEvent = 0;
    std::uint32_t lastAcknowledgement = 0;
    static constexpr std::uint32_t FIRST_OWN_EVENT = 1001;
    std::uint32_t lastOwnEvent = FIRST_OWN_EVENT - 1;
    std::uint32_t lastCommand = 0;
    std::vector<UpdateEvent> unacknowledged;
};

}  // namespace zandrel
