/*
 * Hosts one match: builds its managers, drives them from a timer and tears them down again.
 * StartGame takes over the room's settings, starts the timer and sets up the world; from then on
 * GameManagerUpdate advances the match clock, runs a fixed step when one is due, then the
 * per-frame work and the coroutines. Changes of state that were queued take effect at the start of
 * a fixed step, and the network updates leave at its end. EndGame sends the match data before
 * CleanUp empties the scene and the maps of objects and players.
 */
#include "simulation/runtime/ZandrelManager.h"

#include <algorithm>
#include <cmath>

#include "ConfigData.pb.h"

#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "protocol/CastleTemplate.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/creatures/ServerAIAttackManager.h"
#include "simulation/match/Airdrops.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/match/MatchReports.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/match/RedVersusBlue.h"
#include "simulation/match/ServerAdminCommandManager.h"
#include "simulation/match/ServerSpawnManager.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/match/WinConditions.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/runtime/ServerDebugManager.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ServerObjectPoolManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr int DESIRED_FRAMES_PER_SECOND = 100;
// Ten steps of 0.05 s make the half second.
constexpr int PHYSICS_STEPS_PER_HALF_SECOND = 10;
constexpr int RVB_FACTION_SIZE = 40;

}  // namespace

// The shared game manager asks for the configuration while it is built, and the pools need it loaded.
ZandrelManager::ZandrelManager(ZandrelServerHostInterface& matchHost, ZandrelManagerSettings matchSettings)
    : host(matchHost),
      settings(std::move(matchSettings)),
      unsyncedRNG(matchHost.GetUnsynchronisedSeed()),
      coroutineManager(matchHost.GetClock(), matchHost.Log()),
      worldScene(*this),
      networkManager(std::make_unique<NetworkManager>(*this)),
      serverTeamManager(std::make_unique<ServerTeamManagerV2>(*this)),
      sharedGameManager(std::make_unique<SharedGameManager>(*this)),
      serverSpawnManager(std::make_unique<ServerSpawnManager>(*this)),
      defenseModeManager(std::make_unique<DefenseModeManager>(*this)),
      redVersusBlue(std::make_unique<RedVersusBlue>(*this)),
      winConditions(std::make_unique<WinConditions>(*this)),
      matchReports(std::make_unique<MatchReports>(*this)),
      matchRoom(std::make_unique<MatchRoom>(*this)),
      airdrops(std::make_unique<Airdrops>(*this)),
      objectPoolManager(std::make_unique<ServerObjectPoolManager>(*this)),
      objectManager(std::make_unique<ServerObjectManager>(*this)),
      aiPlayerManager(std::make_unique<ServerAIPlayerManager>(*this)),
      aiAttackManager(std::make_unique<ServerAIAttackManager>(*this)),
      damageManager(std::make_unique<ServerDamageManager>(*this)),
      abilityEffectManager(std::make_unique<ServerAbilityEffectManager>(*this)),
      adminCommandManager(std::make_unique<ServerAdminCommandManager>(*this)),
      debugManager(std::make_unique<ServerDebugManager>(*this)) {
    coroutineManager.Run();
    sharedGameManager->LoadBuildVersion();
    sharedGameManager->LoadGameDataFromFolder("GameData");
}

ZandrelManager::~ZandrelManager() {
    // The timer's callback holds a bare pointer to this manager, so it must not fire once
    // destruction has begun.
    if (gameTimer) host.StopTimer(*gameTimer);
    // Objects speak to the managers as they go, so they go first.
    changingState = true;
    worldScene.CleanUp();
}

// Has to come before StartGame, which hands the stored room id on to the private room. Until
// SetPrivateRoomCreator is called again, nobody counts as the creator.
void ZandrelManager::Initialize(const std::string& roomGameID, std::int64_t startTime) {
    photonGameID = roomGameID;
    unixStartTime = startTime;
    privateRoomCreatorActor = 0;
}

void ZandrelManager::StartGame(const RoomProperties& properties) {
    Log().Info("ZandrelManager StartGame() properties: {0}", properties.ToString());
    // Sets networkRoomMode, which the choice of the first mode and state below reads.
    TakeRoomSettings(properties);
    // 1000 / 100 gives a call every 10 ms.
    gameTimer = host.CreateTimer([this] { GameManagerUpdate(); }, 1000 / DESIRED_FRAMES_PER_SECOND);
    // Sets serverTime to 0 before the world is set up, since the end of the waiting time is
    // reckoned from it.
    RestartClock();
    const bool isTutorial = networkRoomMode == NetworkRoomMode::TUTORIAL;
    InitializeWorldState(networkRoomMode, isTutorial ? NetworkGameMode::TUTORIAL : ChooseWaitingGame(networkRoomMode),
                         isTutorial ? NetworkGameState::PLAYING : NetworkGameState::WAITING_FOR_PLAYERS);
}

void ZandrelManager::RestartClock() {
    matchClockStart = host.GetClock().Seconds();
    frameStart = matchClockStart;
    serverTime = 0;
    // No frame has been measured yet, so the first scene update is given the nominal 0.01 s.
    timeToCompleteLastFrame = 1.0F / DESIRED_FRAMES_PER_SECOND;
    physicsTimeUsed = 0;
    fixedTimeSteps = 0;
    frameCount = 0;
}

// What a configured mode says of its teams counts more than the room.
void ZandrelManager::TakeRoomSettings(const RoomProperties& properties) {
    SharedGameManager& shared = *sharedGameManager;
    shared.SetRoomProperties(properties);
    shared.SetPrivateRoom(properties.privateRoom, photonGameID, properties.creatorName, properties.mapFilename);
    const MetaID roomModeItem = SharedGameManager::GetMetaIDForNetworkRoomMode(properties.mode);
    // Null means that the room mode has no configured object. The faction size below and the type
    // of the mode object then come from the room or the tables.
    roomModeConfigData =
        roomModeItem == MetaID::UNINITIALIZED ? nullptr : &shared.configurationManager->GetConfigData(roomModeItem);

    const int teamSize = TeamSizeIn(shared, properties.mode, properties.teamSize);
    // A configured faction size of 1 or more wins; a configured 0 falls back to the team size,
    // even in an RVB room. The 40 holds just for RVB without configured data.
    int factionSize = properties.mode == NetworkRoomMode::RVB ? RVB_FACTION_SIZE : teamSize;
    if (roomModeConfigData) {
        const auto& modeData = roomModeConfigData->gamemodedata();
        factionSize = modeData.factionsize() >= 1 ? static_cast<int>(modeData.factionsize()) : teamSize;
    }
    serverTeamManager->StartGame(static_cast<std::uint16_t>(factionSize));
    shared.teamSize = teamSize;
    shared.stageId = properties.stageID;
    shared.spectateOption = properties.spectateOption;
    shared.useSimplifiedControls = properties.simplifiedControls;
    shared.matchmakingTier = properties.matchmakingTier;
    includeBots = properties.bots;
    networkRoomMode = properties.mode;
    // Kept for later: it is the mode entered when the waiting area ends.
    desiredGameMode = shared.DesiredGameModeForRoomMode(properties.mode);
}

// The match clock moves by whole milliseconds.
float ZandrelManager::ReadMatchClock() const {
    // Cuts to the millisecond: 1.2349 s becomes 1.234. The small addend keeps a product such as
    // 49.9999999999, which stands for 50, from being cut down to 49.
    const double milliseconds = std::floor((host.GetClock().Seconds() - matchClockStart) * 1000.0 + 1e-6);
    return static_cast<float>(milliseconds * 0.001);
}

void ZandrelManager::GameManagerUpdate() {
    // A call that arrives while a tick is still running, for instance during a long pause, is
    // dropped and not queued. The next tick reads the clock afresh, so no match time is lost.
    if (currentlyRunningUpdate) return;
    currentlyRunningUpdate = true;
    Guard(Log(), "ZandrelManager Update()", [this] { RunTick(); });
    currentlyRunningUpdate = false;
}

void ZandrelManager::RunTick() {
    serverTime = ReadMatchClock();
    // Ends the tick early, before frameStart moves on; the next full frame is then measured from
    // the last completed one.
    if (matchRoom->GameDurationUpdate()) return;

    // One step per tick, even when several are due. After a stall of 0.5 s the ticks that follow
    // each run a step; at 10 ms a tick, each step gains 40 ms, so about 13 ticks catch up.
    if (physicsTimeUsed < serverTime) RunFixedStep();

    ++frameCount;
    if (sharedGameManager->IsPlayingOrWaiting()) {
        worldScene.Update(timeToCompleteLastFrame);
        // Counts frames, not time: 100 frames last a second at the nominal rate and longer when
        // ticks come late.
        if (frameCount % DESIRED_FRAMES_PER_SECOND == 0) sharedGameManager->OneSecondUpdate();
    }
    // The ending screen still needs its coroutines, although its scene stands still: the
    // once-a-second routine is what moves a table-run match on to shutdown.
    if (sharedGameManager->IsPlayingOrWaiting() ||
        sharedGameManager->currentGameState == NetworkGameState::ENDING_SCREEN) {
        coroutineManager.CoroutineUpdate();
    }
    const double now = host.GetClock().Seconds();
    timeToCompleteLastFrame = static_cast<float>(std::floor((now - frameStart) * 1000.0 + 1e-6) / 1000.0);
    frameStart = now;
}

void ZandrelManager::RunFixedStep() {
    ++fixedTimeSteps;
    // Worked out from the number of steps, not by adding 0.05 each time, so rounding errors cannot
    // build up: step 3 gives 0.15, step 200 gives 10.
    physicsTimeUsed = static_cast<float>(static_cast<double>(fixedTimeSteps) * 0.05);
    // Goes first, so that the whole step runs in one state; the test below already sees the new
    // one.
    CheckForAndExecuteChangeModeAndState();
    if (sharedGameManager->IsPlayingOrWaiting()) {
        worldScene.FixedUpdate();
        if (fixedTimeSteps % PHYSICS_STEPS_PER_HALF_SECOND == 0) {
            worldScene.HalfSecondUpdate();
            serverSpawnManager->HalfSecondUpdate();
            defenseModeManager->HalfSecondUpdate();
        }
    }
    // Sent after the scene has moved, so that players get this step's results, and outside the
    // test above, so that the ending screen is served as well.
    networkManager->SendUpdatesToPlayers();
}

void ZandrelManager::EndGame() {
    Log().Info("ZandrelManager EndGame() called");
    // Must precede CleanUp, which clears the players and objects.
    matchReports->SendMatchDataIfNecessary();
    CleanUp();
    oneSecondCoroutine.Stop();
}

void ZandrelManager::CleanUp() {
    if (gameTimer) host.StopTimer(*gameTimer);
    // An empty timer keeps a second CleanUp, or the destructor, from stopping the same timer
    // again.
    gameTimer.reset();
    changingState = true;
    RemoveGameModeObject();
    for (const auto& [actorNumber, player] : playerComponents)
        player->RemoveAllMyObjects(false);
    // Removal happens in two stages, marking and taking out. What the players left behind is taken
    // out before the general clean-up, and what that marks is taken out after it.
    worldScene.RemoveObjectsMarkedForDeletion();
    worldScene.CleanUp();
    worldScene.RemoveObjectsMarkedForDeletion();
    if (worldScene.CountObjectsInScene() > 0) {
        Log().Warn(
            "ZandrelManager Cleanup, there are still objects left in the world scene, calling cleanup a second time.");
        worldScene.CleanUp();
    }
    sharedGameManager->CleanUp();
    networkManager->CleanUp();
    // These maps hold plain pointers, and the loop above still needs the players, so they are
    // emptied after the scene.
    serverObjects.Clear();
    playerComponents.Clear();
    serverTeamManager->Clear();
    changingState = false;
    host.RemoveAllActors("End of Cleanup Called");
}

// Draws ids until one is unused: if 500 is taken and 501 is free, it returns 501. Coming back to
// the first id drawn counts as having tried them all, so the generator must run in a cycle; the
// result is then 0, which callers must not take for a usable id.
template <class Generate>
std::uint16_t ZandrelManager::FindFreeID(const char* operation, Generate generate) {
    const std::uint16_t first = generate();
    std::uint16_t candidate = first;
    while (serverObjects.Contains(candidate)) {
        candidate = generate();
        if (candidate != first) continue;
        Log().Error(
            "ZandrelManager {0}() Somehow the impossible happened and we cycled through ushort without finding a free "
            "ID. Last one was: {1}",
            operation, first);
        return 0;
    }
    return candidate;
}

std::uint16_t ZandrelManager::GetNewServerObjectID() {
    return FindFreeID("GetNewServerObjectID", [this] { return sharedGameManager->GetNewServerObjectID(); });
}

std::uint16_t ZandrelManager::GetNewAIPlayerServerObjectID(bool isSmartAI) {
    return FindFreeID("GetNewAIPlayerServerObjectID",
                      [&] { return sharedGameManager->GetNewAIPlayerServerObjectID(isSmartAI); });
}

std::uint16_t ZandrelManager::GetNewGameModeServerObjectID() {
    return FindFreeID("GetNewGameModeServerObjectID",
                      [this] { return sharedGameManager->GetNewGameModeServerObjectID(); });
}

// Reads the clock at the moment of the call, whereas serverTime stands still during a tick.
int ZandrelManager::MillisecondsSinceLevelLoad() const {
    return static_cast<int>((host.GetClock().Seconds() - matchClockStart) * 1000.0);
}

LoggerBase& ZandrelManager::Log() const {
    return host.Log();
}
const Clock& ZandrelManager::GetClock() const {
    return host.GetClock();
}
IPlatformObjectManager& ZandrelManager::GetObjectManager() {
    return *objectManager;
}

bool ZandrelManager::IsObjectOpaque(std::uint16_t serverObjectID) const {
    const ZandrelObject* object = GetServerObject(serverObjectID);
    // An unknown id counts as not opaque.
    return object && sharedGameManager->gameData->IsObjectTypeOpaque(object->objectType);
}

void ZandrelManager::SendMeasureTimeEvent(const MeasureTimeEvent& event, std::uint16_t actorNumber) {
    networkManager->SendMeasureTimeEvent(event, actorNumber);
}

ZandrelObject* ZandrelManager::GetServerObject(std::uint16_t serverObjectID) const {
    // The map stores pointers, so Find yields the address of one, or null for an unknown id.
    ZandrelObject* const* object = serverObjects.Find(serverObjectID);
    return object ? *object : nullptr;
}

}  // namespace zandrel
