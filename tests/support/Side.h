#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "PrintKessVec2.h"
#include "SideObject.h"
#include "SmallConfiguration.h"
#include "Surroundings.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/match/IGameManager.h"
#include "rules/match/IPlatformObjectManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

/// One side of a match without the other: what client and server both compute, over files and a time that the test
/// chooses. Nothing happens that the test doesn't do.
class Side : public Surroundings, public IGameManager, private IPlatformObjectManager {
public:
    explicit Side(const ::Configuration::Configuration& configuration = SmallConfiguration());
    ~Side() override;

    /// Into a mode and state on their map, in the steps of a client that is told of them. Only players stay.
    void Enter(NetworkRoomMode room, const SetGameModeAndGameStateEvent& change);
    /// Into the waiting game on the open field, where everybody may fight.
    void EnterField();

    /// Alive at that place.
    SideObject& Fighter(std::uint16_t actorNumber, KessVec2 position, ObjectType guardian = ObjectType::WIZARD);
    /// Belongs to that player and its team; to nobody for 0.
    SideObject& Put(ObjectType type, KessVec2 position, std::uint16_t owner = 0);
    void Remove(SideObject& object);

    LoggerBase& Log() const override { return log; }
    const char* GetName() const override { return "Side"; }
    float GetServerTime() const override { return serverTime; }
    float GetLocalTime() const override { return serverTime; }
    const Clock& GetClock() const override { return clock; }
    IPlatformObjectManager& GetObjectManager() override { return *this; }
    bool IsObjectOpaque(std::uint16_t serverObjectID) const override;
    void SendMeasureTimeEvent(const MeasureTimeEvent&, std::uint16_t) override {}
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) override { return MapNamed(name); }
    std::optional<std::string> LoadResourceTextFile(const std::string& path) override { return TextFileAt(path); }
    std::optional<std::string> LoadResourceBytesFile(const std::string&) override { return std::nullopt; }
    std::optional<std::string> GetConfigurationBytes() override { return configurationBytes; }

    float serverTime = 0;
    SharedGameManager shared{*this};
    std::map<std::uint16_t, std::unique_ptr<SideObject>> objects;

private:
    std::uint16_t CreateServerBuildableObject(CreateObjectEvent& event) override;
    SideObject& Add(const CreateObjectEvent& event);
};

}  // namespace zandrel
