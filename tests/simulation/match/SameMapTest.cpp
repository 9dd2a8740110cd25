#include <gtest/gtest.h>

#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "simulation/Arena.h"
#include "simulation/configuration/GameData.h"
#include "simulation/rules/SharedGameManager.h"
#include "simulation/runtime/IGameManager.h"
#include "simulation/runtime/IPlatformObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {
namespace {

/// The shared half of a client, which hears of the match only by events.
struct Client : IGameManager, IPlatformObjectManager {
    Client(Arena& matchHost, NetworkRoomMode mode) : host(matchHost), roomMode(mode) {
        shared = std::make_unique<SharedGameManager>(*this);
    }

    void Consume(const SetGameModeAndGameStateEvent& event) {
        if (shared->currentRoomMode != roomMode) {
            shared->InitializeWorldStateIfNecessary(roomMode, event.networkGameMode, event.networkGameState, false,
                                                    false);
        }
        shared->ChangeGameModeAndGameState(event.networkGameMode, event.networkGameState, event.startTime,
                                           event.endTime);
        shared->InitializeItemBags();
        shared->SetSeedForModeChange(event.randomSeed);
        shared->ChooseAndPlaceCastleTemplate(event.numPlayers);
    }

    LoggerBase& Log() const override { return host.log; }
    const char* GetName() const override { return "Client"; }
    float GetServerTime() const override { return 0; }
    float GetLocalTime() const override { return 0; }
    const Clock& GetClock() const override { return host.clock; }
    IPlatformObjectManager& GetObjectManager() override { return *this; }
    bool IsObjectOpaque(std::uint16_t) const override { return false; }
    void SendMeasureTimeEvent(const MeasureTimeEvent&, std::uint16_t) override {}
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) override {
        return host.LoadCastleTemplate(name);
    }
    std::optional<std::string> LoadResourceTextFile(const std::string&) override { return std::nullopt; }
    std::optional<std::string> LoadResourceBytesFile(const std::string&) override { return std::nullopt; }
    std::optional<std::string> GetConfigurationBytes() override { return host.configurationBytes; }
    std::uint16_t CreateServerBuildableObject(CreateObjectEvent&) override { return shared->GetNewServerObjectID(); }

    Arena& host;
    const NetworkRoomMode roomMode;
    std::unique_ptr<SharedGameManager> shared;
};

SimpleObjectState Entry(int x, int y, ObjectType type) {
    SimpleObjectState entry;
    entry.x = static_cast<std::int16_t>(x);
    entry.y = static_cast<std::int16_t>(y);
    entry.objectType = type;
    return entry;
}

/// Chests, and areas that chance chooses and turns.
void MakeMaps(Arena& arena) {
    CastleTemplate field = Arena::Field();
    for (const int x : {-12, 0, 12}) {
        for (const int y : {-12, 12}) {
            field.castleObjects.push_back(Entry(x, y, ObjectType::TEMPLATE_PLACEMENT));
            field.castleObjects.push_back(Entry(x, y / 2, ObjectType::INGAME_CHEST_COMMON));
        }
    }
    arena.maps["Small"] = arena.maps["Waiting"] = field;
    int distance = 1;
    for (const std::string& area : arena.match->sharedGameManager->gameData->mineAreaTemplateFileNames) {
        arena.maps[area].castleObjects = {Entry(distance++ % 4, 4, ObjectType::ROCK), Entry(1, 0, ObjectType::WALL)};
    }
}

TEST(SameMapTest, ClientsPlaceTheMapOfTheServer) {
    for (const NetworkRoomMode mode :
         {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::HOLD_THE_GOLD, NetworkRoomMode::RVB}) {
        SCOPED_TRACE(static_cast<int>(mode));
        Arena arena;
        MakeMaps(arena);
        RoomProperties room;
        room.mode = mode;
        arena.Start(room);
        arena.Join(1);
        arena.Join(2);
        arena.Run(65);
        ASSERT_EQ(arena.match->sharedGameManager->currentGameState, NetworkGameState::PLAYING);

        Client client(arena, mode);
        NetworkGameState state = NetworkGameState::UNINITIALIZED;
        int numMaps = 0;
        for (const auto& event : arena.Received<SetGameModeAndGameStateEvent>(2)) {
            if (event.networkGameState == state) continue;  // only its times have changed
            state = event.networkGameState;
            client.Consume(event);
            EXPECT_EQ(client.shared->templateAndServerIDCRC, event.templateCRC) << static_cast<int>(state);
            ++numMaps;
        }
        EXPECT_EQ(numMaps, 2);
        EXPECT_EQ(client.shared->loadedTemplateFileName, arena.match->sharedGameManager->loadedTemplateFileName);
    }
}

}  // namespace
}  // namespace zandrel
