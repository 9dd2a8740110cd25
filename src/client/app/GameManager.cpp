/*
 * Builds the client's managers, then drives the match through them frame by frame. OnCreated makes
 * the managers in a fixed order and the destructor takes them down in reverse. Each frame checks
 * for a long absence, advances the local server, lets the network manager work and only then moves
 * the two smoothed clocks, which SyncTimeIfNecessary measures against each server update. Player
 * input leaves at the end of the fixed step through the Sender. The rest looks up and follows the
 * objects of the current match, whose registries come from ClientMatch.
 */
#include "client/app/GameManager.h"

#include <cmath>
#include <utility>

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "client/account/ProgramNews.h"
#include "client/account/WebPages.h"
#include "client/adverts/Adverts.h"
#include "client/app/AssetLoader.h"
#include "client/app/ClientServices.h"
#include "client/app/Compose.h"
#include "client/app/LumoLocalization.h"
#include "client/app/MatchMetrics.h"
#include "client/app/TimeManager.h"
#include "client/arena/ActiveMapManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/connection/GameServerManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/DeveloperMode.h"
#include "client/developer/RTTDisplay.h"
#include "client/lobby/LobbyModes.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/ParentTransformType.h"
#include "client/objects/Scaveno.h"
#include "client/people/People.h"
#include "client/player/PlayerHandler.h"
#include "client/questions/Questions.h"
#include "client/rewards/Rewards.h"
#include "client/shop/Trade.h"
#include "client/startup/ConfigurationDownloadManager.h"
#include "client/startup/StartupManager.h"
#include "client/tutorial/TutorialManager.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/scene/Scene.h"
#include "protocol/ServerUpdate.h"
#include "protocol/events/StatisticsEvent.h"
#include "rules/map/PathManager.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

/// The longest frame that counts as played in a match on this machine, which a hitch or a sleep is no part of.
constexpr float LONGEST_FRAME = 0.1F;

// The scene's slot for its hub. It does not own the hub: the constructor of GameManager fills it
// and the destructor empties it.
struct HubOfScene {
    explicit HubOfScene(Scene&) {}
    GameManager* hub = nullptr;
};

/// A clock follows the last measurement by a millisecond a frame.
void AdvanceClock(float& clock, float difference, float seconds) {
    constexpr float TOLERANCE = 0.01F;
    constexpr float CORRECTION = 0.001F;
    // A clock at 0 has not been set by a server update yet and must stand still, since 0 is also
    // how SyncTimeIfNecessary recognises that it has to jump.
    if (clock == 0) return;
    clock += seconds;
    // The difference is measured only when an update arrives, so the same nudge repeats each frame
    // until then. A clock 0.05 s behind gains 0.003 s over three frames, besides the time that
    // passed.
    if (std::abs(difference) > TOLERANCE) clock += std::copysign(CORRECTION, difference);
}

}  // namespace

/// Sends what the player has to tell, as the last of each fixed step.
class GameManager::Sender final : public Component {
public:
    // The hub itself runs first, at frame_order::HUB, so sending needs a component with a priority
    // of its own.
    static constexpr int PRIORITY = frame_order::SENDING;
    explicit Sender(GameManager& owner) : hub(owner) {}
    void OnFixedStep() override { hub.SendClientUpdates(); }

private:
    GameManager& hub;
};

GameManager::GameManager(ClientServices& clientServices)
    : services(clientServices),
      assetLoader(scene.System<AssetLoader>()),
      configurationDownloadManager(scene.System<ConfigurationDownloadManager>()),
      developerMode(scene.System<DeveloperMode>()),
      lumoLocalization(scene.System<LumoLocalization>()),
      programNews(scene.System<ProgramNews>()),
      startupManager(scene.System<StartupManager>()),
      tutorialOffer(scene.System<TutorialOffer>()),
      webPages(scene.System<WebPages>()),
      offlineMode(!clientServices.isBackendRemote) {
    // Entered here, before OnCreated makes the managers, so that they can already reach the hub
    // through Of().
    scene.System<HubOfScene>().hub = this;
}

GameManager::~GameManager() {
    HubOfScene& place = scene.System<HubOfScene>();
    // Another hub may have taken the slot since; its entry must stay.
    if (place.hub == this) place.hub = nullptr;
    // A vector does not promise in which order it destroys its elements, so they are popped one by
    // one: a later manager may still use an earlier one while it goes.
    while (!owned.empty())
        owned.pop_back();  // the last one made goes first
}

GameManager* GameManager::Find(Scene& scene) {
    return scene.System<HubOfScene>().hub;
}

GameManager& GameManager::Of(Scene& scene) {
    if (GameManager* hub = Find(scene)) return *hub;
    throw std::logic_error("The scene has no GameManager");
}

void GameManager::OnCreated() {
    adverts = Make<Adverts>();
    lobby = Make<Lobby>();
    people = Make<People>();
    questions = Make<Questions>();
    rewards = Make<Rewards>();
    trade = Make<Trade>();
    metagameManager = Make<MetagameManager>(*this);
    ComposeConnection(*this);
    playerMatchResultManager = Make<PlayerMatchResultManager>(*this);
    ComposeObjects(*this);

    // Kept in a member of its own and not in `owned`, so it outlives the managers made with Make:
    // the destructor's body empties `owned` before any member is destroyed.
    sharedGameManager = std::make_unique<SharedGameManager>(*this);
    sharedGameManager->InitializeWorldStateIfNecessary(NetworkRoomMode::HOLD_THE_GOLD, NetworkGameMode::ROYALE_MODE,
                                                       NetworkGameState::NOT_CONNECTED, false, true);
    sharedGameManager->LoadBuildVersion();
    sharedGameManager->LoadGameDataFromFolder("GameData");

    ComposeApp(*this);
    ComposeUi(*this);
    ComposeAccount(*this);
    ComposePeople(*this);
    ComposeArena(*this);
    ComposeEffects(*this);
    ComposePlayer(*this);
    ComposeHud(*this);
    ComposeLobby(*this);
    ComposeQuestions(*this);
    ComposeRewards(*this);
    ComposeShop(*this);
    ComposeAdverts(*this);
    ComposeSeasons(*this);
    ComposeQuests(*this);
    ComposeCollection(*this);
    ComposeDeveloper(*this);
    matchMetrics = &object.Child("MatchMetrics").Add<MatchMetrics>();
    // What is offered follows the calendar, and some players are to try more.
    for (Signal<>* news : {&timeManager->DayChanged, &abConfigManager->Loaded})
        news->Add([this] { ModesEnabledChangedEvent.Raise(); });
    // The result of a match that runs must be on its way before the client goes.
    Make<Subscription>(startupManager.BeforeRestartEvent.Subscribe([this] {
        if (gameState != GameState::LOBBY) LeaveGame();
    }));
    object.Add<Sender>(*this);
}

void GameManager::OnFrame() {
    WatchAbsence();
    // A frame of 0.5 s moves a local match by 0.1 s only. The clocks below get the same shortened
    // time while the local server runs, or they would run ahead of it; for other servers they
    // advance by the full 0.5 s.
    const float played = std::min(scene.time.delta, LONGEST_FRAME);
    localServerManager->Advance(played);
    networkManager->Update();
    // Other servers do not wait.
    AdvanceClocks(localServerManager->IsRunning() ? played : scene.time.delta);
    AnnounceWinningCamp();
}

/// A machine that slept, or a game that was stopped: the player was away. The clock on the wall can be set, and then
/// nobody was.
void GameManager::WatchAbsence() {
    constexpr std::int64_t COUNTS_AS_LEFT = 5'000;
    constexpr std::int64_t RESUME_MATCH_GRACE_PERIOD = 60'000;
    const auto now = static_cast<std::int64_t>(GetClock().Seconds() * 1000);
    const std::int64_t before = std::exchange(lastFrameTime, now);
    const std::int64_t away = now - before;
    // Zero means that this is the first frame, with nothing to compare to. Gaps of up to five
    // seconds pass as hitches.
    if (before == 0 || away <= COUNTS_AS_LEFT) return;
    customMetricsManager->LogEvent("action/app_paused");
    customMetricsManager->LogEvent("action/app_resumed");
    const bool readsResults = gameState == GameState::ENDING_SCREEN || gameState == GameState::SHUTDOWN;
    // Being away for 30 s in a running match is only logged as paused and resumed; after 90 s the
    // match is left as well. Whoever is in the lobby or reading the results stays there, however
    // long it took.
    if (away <= RESUME_MATCH_GRACE_PERIOD || gameState == GameState::LOBBY || readsResults) return;
    // An offline tutorial waits for the player, so it is not given up.
    if (offlineMode && sharedGameManager->currentGameMode == NetworkGameMode::TUTORIAL) return;
    Log().Warn("GameManager ResumeApplication left app for more than {0}s, moving to lobby (current gameState {1})",
               RESUME_MATCH_GRACE_PERIOD / 1000, NameOf(gameState));
    ChangeClientGameState(GameState::LOBBY, NetworkGameMode::UNINITIALIZED, NetworkGameState::NOT_CONNECTED);
}

void GameManager::OnDestroyed() {
    // It outlives this client, and must not ask it for anything.
    customMetricsManager->SetClient({});
    StopModeChange();
    CleanUp();
    scaveno->Clear();
}

void GameManager::AdvanceClocks(float seconds) {
    AdvanceClock(smoothLocalServerTime, smoothLocalServerTimeDifference, seconds);
    AdvanceClock(smoothPredictionTime, smoothPredictionTimeDifference, seconds);
}

bool GameManager::SyncTimeIfNecessary(const ServerUpdate& update) {
    constexpr float LARGEST_LOCAL_DIFFERENCE = 0.4F;
    constexpr float LARGEST_PREDICTION_DIFFERENCE = 1.0F;

    // Positive while the clock lags behind the server. Up to 0.4 s is left to AdvanceClock, which
    // closes it gradually; a larger gap, or a clock that never started, makes it jump.
    smoothLocalServerTimeDifference = update.serverTime - smoothLocalServerTime;
    if (smoothLocalServerTime == 0 || std::abs(smoothLocalServerTimeDifference) > LARGEST_LOCAL_DIFFERENCE) {
        smoothLocalServerTime = update.serverTime;
        smoothLocalServerTimeDifference = 0;
    }
    // Raised before the prediction clock is corrected, so a listener that calls GetServerTime()
    // here still gets the old prediction.
    SyncTimeEvent.Raise(smoothLocalServerTime, countdownTimerEnd);

    clientDebugManager->rttDisplay.ReceiveNewRTTValue(update.serverToClientRTT);
    // Each update weighs half: 0.1 s before and 0.2 s now give 0.15 s. The clocks below use the
    // raw value instead.
    serverToClientRTT = (serverToClientRTT + update.serverToClientRTT) / 2;
    float halfRTT = update.serverToClientRTT * 0.5F;
    if (halfRTT < 0) {
        Log().Warn("GameManager SyncTimeIfNecessary() halfRTT is negative: {0}", halfRTT);
        halfRTT = 0;
    }
    // The prediction clock aims half a round trip ahead. With a server time of 20 s and a round
    // trip of 0.1 s the target is 20.05 s; a clock at 20.03 s is 0.02 s behind and is nudged, not
    // set.
    smoothPredictionTimeDifference = halfRTT + update.serverTime - smoothPredictionTime;
    if (smoothPredictionTime != 0 && std::abs(smoothPredictionTimeDifference) <= LARGEST_PREDICTION_DIFFERENCE) {
        return false;
    }
    // Reached on the first update or when more than a second off. Only this jump makes the result
    // true; one of the local clock above does not.
    smoothPredictionTime = update.serverTime + halfRTT;
    smoothPredictionTimeDifference = 0;
    return true;
}

// While a new mode is being set up nothing is sent, or it would be confirmed before its map is there.
void GameManager::SendClientUpdates() {
    if (gameState == GameState::LOBBY || runningChangeGameModeAndStateCoroutine) return;
    // Without a first server update the clocks stand at 0, and there would be no usable time for
    // the input.
    if (lastReceivedServerTime == 0 || smoothLocalServerTime == 0 || !localPlayer) return;
    if (!IsOfflineMatch(gameState)) {
        // Its end and the result are confirmed as well.
        const auto* update =
            gameServerManager->InRoom() ? localPlayer->serverNetworkHandler->BuildClientUpdate() : nullptr;
        if (update) gameServerManager->SendClientUpdate(*update);
        return;
    }
    // In an offline match this client also speaks for the dummy players, so each of them sends its
    // own update under its own id. Other players are skipped.
    for (auto& [id, player] : allPlayersObjectIds) {
        if (player != localPlayer && !player->isOfflineDummyPlayer) continue;
        if (const auto* update = player->serverNetworkHandler->BuildClientUpdate()) {
            localServerManager->SendClientUpdate(*update, id);
        }
    }
}

// --- Lookups ---------------------------------------------------------------------------------------------------------

SceneObject& GameManager::ParentOf(ParentTransformType kind) {
    static constexpr const char* NAMES[] = {"Objects", "Abilities", "Creatures", "Bullets", "GoldMines", "Loot",
                                            "Players", "Resources", "Terrain",   "Turrets", "Walls",     "Marks"};
    static_assert(std::size(NAMES) == std::tuple_size_v<decltype(parentsOfObjects)>);
    // The enum's value is the index, so the names must keep the order of ParentTransformType. The
    // remainder keeps the index inside the array; the assertion above only ties the number of
    // names to the size of the cache.
    const std::size_t place = static_cast<std::size_t>(kind) % std::size(NAMES);
    SceneObject*& parent = parentsOfObjects[place];
    // Made on first use and remembered, so later calls return the same parent.
    if (!parent) parent = &object.Child(NAMES[place]);
    return *parent;
}

PlayerHandler* GameManager::GetPlayer(int serverID) const {
    // Find gives a pointer to the stored pointer, so a missing id has to be caught before it is
    // dereferenced.
    PlayerHandler* const* player = allPlayersObjectIds.Find(serverID);
    return player ? *player : nullptr;
}

bool GameManager::IsLocalPlayerID(int serverID) const {
    return localPlayer && localPlayer->ServerObjectID() == serverID;
}

PlayerHandler* GameManager::GetPlayerBeingWatched() const {
    return playerBeingFollowed ? playerBeingFollowed : localPlayer;
}

ClientPhysicsComponent* GameManager::GetPhysicsComponentByServerID(int serverID) const {
    ClientPhysicsComponent* const* component = clientPhysicsComponents.Find(serverID);
    return component ? *component : nullptr;
}

void GameManager::TrackObjectByCPC(int serverID, ClientPhysicsComponent& component) {
    clientPhysicsComponents.Set(serverID, &component);
}

std::string GameManager::GetPlayerNameFromID(int serverID) const {
    return metagameManager->GetPlayerNameFromServerObjectID(serverID);
}

bool GameManager::ChangeFollowedPlayer(PlayerHandler* player) {
    if (!player) player = localPlayer;
    // Compared with the stored pointer, not with GetPlayerBeingWatched(): the first call for the
    // local player still counts as a change, because nobody was stored until then. `player` can be
    // null here if there is no local player either.
    if (player == playerBeingFollowed) return false;
    PlayerHandler* before = std::exchange(playerBeingFollowed, player);
    if (before) before->sharedPlayerComponent->SetRequiresLighting(false);
    if (player) {
        player->sharedPlayerComponent->SetRequiresLighting(true);
        SharedLightingManager& light = *player->sharedPlayerComponent->sharedLightingManager;
        const SharedLightingManager* known =
            before ? before->sharedPlayerComponent->sharedLightingManager.get() : nullptr;
        // The new player's lighting carries on from that of the one watched before; with nobody
        // before, it starts from a reset state.
        known ? light.LearnFrom(*known, true) : light.ResetState(true);
    }
    // The team display is refreshed on all tracked objects that have a network handler, since the
    // player being watched is now another one.
    for (auto& [id, component] : clientPhysicsComponents) {
        if (component->clientObjectNetworkHandler) component->clientObjectNetworkHandler->UpdateTeamDisplay();
    }
    PlayerToFollowChangedEvent.Raise();
    return true;
}

void GameManager::UpdateStatisticsFromEvent(const StatisticsEvent& event) {
    const Ref<SceneObject>* found = allGameObjects.Find(event.serverObjectID);
    SceneObject* owner = found ? found->Get() : nullptr;
    // While the map is still loading the object may simply not be there yet, so the event is
    // handed to the map manager instead of being dropped. Once loading is over, a missing object
    // is only logged.
    if (!owner && activeMapManager->IsLoading()) return activeMapManager->AddStatisticsEvent(event);
    if (!owner) {
        Log().Warn("GameManager UpdateStatisticsFromEvent event received for not present object se: {0}",
                   UpdateEvent(event).ToString());
        return;
    }
    const PlayerHandler* player = GetPlayer(event.serverObjectID);
    // Dummy players of an offline match take no statistics from events while it is being played.
    if (gameState == GameState::OFFLINE_PLAYING && player && player->isOfflineDummyPlayer) return;
    if (auto* handler = owner->Find<ClientObjectNetworkHandler>()) return handler->ConsumeStatisticsUpdateEvent(event);
    Log().Warn(
        "UpdateStatisticsFromEvent trying to update statistics for object without a clientObjectNetworkHandler, storing "
        "it in activemap manager");
    if (useActiveMapManager) activeMapManager->AddStatisticsEvent(event);
}

void GameManager::OnPlayerConnection(int serverID, const std::string& name, bool joining) {
    if (sharedGameManager->IsPlayingOrWaiting()) PlayerConnectionEvent.Raise(serverID, name, joining);
    // Done for each departure, even when no match is played or awaited and the event above is not
    // raised.
    if (!joining) objectManager->UpdateSpectatorCount(serverID, PlayerState::UNINITIALIZED);
}

void GameManager::SetNextShotModeActive(bool active) {
    // The exchange stores the value and yields the old one, so listeners hear of real changes
    // only, and find the new value already in place.
    if (std::exchange(isNextShotModeActive, active) != active) NextShotModeChangedEvent.Raise();
}

void GameManager::SetBuildModeActive(bool active) {
    if (std::exchange(isBuildModeActive, active) != active) BuildModeChangedEvent.Raise();
}

}  // namespace zandrel
