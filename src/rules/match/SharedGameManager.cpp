/*
 * Builds the managers of a match, moves the match between modes and states, and keeps its register
 * of players and created objects. The configuration has to load before anything else, because the
 * custom parameters and the lookup from a room to its object read it.
 * InitializeWorldStateIfNecessary then prepares a room by filling the table of state rules, from
 * which SetCurrentGameState picks the current ones. ChangeGameModeAndGameState carries on from
 * there with times, game data, ids and scores. CleanUp returns the per-match values to their
 * defaults while the managers live on.
 */
#include "rules/match/SharedGameManager.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <typeinfo>
#include <utility>

#include "ComponentData.pb.h"
#include "Configuration.pb.h"
#include "ObjectData.pb.h"

#include "core/LoggerBase.h"
#include "protocol/CastleTemplate.h"
#include "protocol/ClientUpdate.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "protocol/events/TeamLeaderBoardEvent.h"
#include "rules/configuration/BuildVersion.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/IGameManager.h"
#include "rules/match/IPlatformObjectManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/match/SharedMeasureTimeManager.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

SharedGameManager::SharedGameManager(IGameManager& platform) : platformGameManager(platform) {
    BuildConfigurationManager();
    // Each manager receives a reference to an object that is still being built. While one of these
    // constructors runs, the pointers to managers made further down are still null, so a new
    // manager has to stand below those that its constructor uses.
    gameData = std::make_unique<GameData>(*this);
    kessamarManager = std::make_unique<KessamarManager>(*this);
    gridManager = std::make_unique<GridManager>(*this, 1, 1);
    sharedLeaderBoardManager = std::make_unique<SharedLeaderboardManager>(*this);
    sharedMeasureTimeManager = std::make_unique<SharedMeasureTimeManager>(*this);
    mapPoisonManager = std::make_unique<MapPoisonManager>(*this);
    pathManager = std::make_unique<PathManager>(*this);
    buildVersion = std::make_unique<BuildVersion>();
    ReadCustomGameParameters();
    // Needs gameData to exist, since the size of the box comes from there.
    sharedKessAABB.SetCenterExtents({0, 0}, gameData->aiAABBViewExtents);
    gameData->ResetState();
}

// Defined here rather than in the header because the unique_ptr members need the complete types of
// the managers to delete them, and only this side includes those.
SharedGameManager::~SharedGameManager() = default;

// A cached configuration may be damaged: when the platform can drop its copy, the bytes are worth a second try.
void SharedGameManager::BuildConfigurationManager() {
    // Asks the platform for the bytes on each call instead of keeping them, so a second call sees
    // what the platform delivers after it dropped its copy. Missing and empty bytes throw, which
    // sends them down the same path as bytes that do not parse.
    const auto build = [this] {
        const std::optional<std::string> bytes = platformGameManager.GetConfigurationBytes();
        if (!bytes || bytes->empty()) throw std::runtime_error("there are no configuration bytes");
        configurationManager = std::make_unique<ConfigurationManager>(*bytes);
    };
    try {
        build();
    } catch (const std::exception& error) {
        // Fetched once more only for the log; the copy that failed went out of scope with the
        // lambda.
        const std::optional<std::string> bytes = platformGameManager.GetConfigurationBytes();
        Log().Warn(
            "SharedGameManager ctor: {0} while parsing configurationBytes, clearing cache and retrying.\n"
            "configurationBytes is null or empty? {1} Exception: {2}",
            typeid(error).name(), !bytes || bytes->empty() ? "True" : "False", error.what());
        // Without a dropped copy a retry would read the same bytes again, so the first exception
        // goes on to the caller with its type intact.
        if (!platformGameManager.ClearCachedConfigurationText()) {
            Log().Error(
                "SharedGameManager ctor: failed to parse config, configurationManager False, configuration False, "
                "configurationText {0} bytes",
                bytes ? bytes->size() : 0);
            throw;
        }
        // Runs inside the handler and outside the try block, so a second failure leaves the
        // constructor and there is no third attempt.
        build();
    }
}

LoggerBase& SharedGameManager::Log() const {
    return platformGameManager.Log();
}
float SharedGameManager::GetServerTime() const {
    return platformGameManager.GetServerTime();
}

void SharedGameManager::SetPrivateRoom(bool isPrivate, const std::string& code, const std::string& creator,
                                       const std::string& mapFilename) {
    isPrivateRoom = isPrivate;
    privateRoomCode = code;
    privateRoomCreator = creator;
    // Cleared before the checks, so a name that no mode offers leaves the field empty instead of
    // keeping the map of an earlier room.
    privateRoomMapFilename.clear();
    if (mapFilename.empty()) return;
    // The name comes from a player and later names a file: only maps that some mode offers are taken.
    for (int mode = 0; mode <= ::NetworkGameMode::NetworkGameMode_MAX; ++mode) {
        const std::vector<std::string> maps = GetAvailableMapsForMode(static_cast<NetworkGameMode>(mode));
        if (std::find(maps.begin(), maps.end(), mapFilename) != maps.end()) privateRoomMapFilename = mapFilename;
    }
}

bool SharedGameManager::IsPrivateRoomCreator(const std::string& playerName) const {
    return playerName == privateRoomCreator;
}

// Outside a private room the answer is no for everyone, whatever spectateOption says. Inside one,
// a value other than EVERYONE and CREATOR_ONLY, such as the default NONE, shuts out the creator
// too.
bool SharedGameManager::CanUseFollowNextPlayer(bool isCreator) const {
    if (!isPrivateRoom) return false;
    return spectateOption == SpectateOption::EVERYONE || (spectateOption == SpectateOption::CREATOR_ONLY && isCreator);
}

void SharedGameManager::ReadCustomGameParameters() {
    const auto& configuration = configurationManager->Configuration();
    if (!configuration.has_customgameparameters()) {
        // The fields keep what they had, which during construction is STOP_TO_SHOOT with the dash
        // on.
        Log().Warn("ReadCustomGameParameters Couldn't read custom game paramaters");
        return;
    }
    attackMode = configuration.customgameparameters().attackmode();
    useDash = configuration.customgameparameters().usedash();
}

void SharedGameManager::SetCurrentGameMode(NetworkGameMode mode) {
    currentGameMode = mode;
    gameData->ResetState();
}

void SharedGameManager::SetCurrentGameState(NetworkGameState state) {
    currentGameState = state;
    // A state without an entry and an entry without state data both end in a null pointer, so
    // callers have a single case to test.
    const auto definition = gameStateToObjectData.find(state);
    const bool hasRules = definition != gameStateToObjectData.end() && definition->second->has_gamestatedata();
    currentGameStateData = hasRules ? &definition->second->gamestatedata() : nullptr;
}

void SharedGameManager::ChangeGameModeAndGameState(NetworkGameMode mode, NetworkGameState state, float startTime,
                                                   float endTime) {
    SetCurrentGameMode(mode);
    SetCurrentGameState(state);
    modeStartTime = startTime;
    modeEndTime = endTime;
    // Comes after mode, state and times are set, so the load and the reset that ends it already
    // meet the new values.
    ReloadGameData();
    serverObjectIDGenerator.Reset();
    // Waiting and shutdown reset the whole board, the start of play only its scores. Other states
    // leave it alone, so the scores of a match are still there when it has ended.
    if (state == NetworkGameState::WAITING_FOR_PLAYERS || state == NetworkGameState::SHUTDOWN) {
        sharedLeaderBoardManager->ResetValues();
    } else if (state == NetworkGameState::PLAYING) {
        sharedLeaderBoardManager->ResetScoresToZero();
    }
}

void SharedGameManager::InitializeWorldStateIfNecessary(NetworkRoomMode roomMode, NetworkGameMode mode,
                                                        NetworkGameState state, bool alsoDoChangeState,
                                                        bool resetKessamarState) {
    serverObjectIDGenerator.Reset();
    currentRoomMode = roomMode;
    // Points into an object that the map below keeps alive, so it is dropped before the map is
    // emptied.
    currentGameStateData = nullptr;
    gameStateToObjectData.clear();
    const auto& definition = configurationManager->GetObjectData(GetObjectTypeForRoomMode(roomMode));
    for (const auto& component : definition.components()) {
        if (!component.has_gamemodecomponent()) continue;
        for (const auto& modeState : component.gamemodecomponent().gamemodestates()) {
            const bool isNew =
                gameStateToObjectData
                    .emplace(modeState.gamestate(), configurationManager->GetGameModeStateObjectData(modeState))
                    .second;
            // emplace keeps the first entry and ignores a second one. Throwing makes a doubled
            // state show up at once instead of leaving the choice to the order in the
            // configuration.
            if (!isNew) throw std::invalid_argument("SharedGameManager: a game mode lists a game state twice");
        }
    }

    // Has to follow the loop above: SetCurrentGameState looks the state up in the table and would
    // find no rules in an empty one.
    SetCurrentGameMode(mode);
    SetCurrentGameState(state);
    if (resetKessamarState) kessamarManager->ResetWorldState();
    sharedMeasureTimeManager->ResetState();
    InitializeSeedForModeChange();
    InitializeItemBags();
    if (!alsoDoChangeState) return;

    // The tutorial has no planned end, nor has the wait in a private room; a private match that is
    // being played does end by time.
    const bool endsByTime = !IsTutorialMode() && !(isPrivateRoom && state == NetworkGameState::WAITING_FOR_PLAYERS);
    const float now = GetServerTime();
    // With now at 100 and a duration of 60 the end is 160; without an end it is -1, which counts
    // as not planned. The duration is worked out before the call, hence from the game data as it
    // stood before the reload inside.
    ChangeGameModeAndGameState(mode, state, now, endsByTime ? now + gameData->GetStateDuration(state, mode) : -1);
}

void SharedGameManager::ReloadGameData() {
    LoadGameDataFromFolder(gameDataFolderPath);
    gameData->ResetState();
}

ObjectType SharedGameManager::GetObjectTypeForRoomMode(NetworkRoomMode roomMode) const {
    return configurationManager->GetObjectType(GetMetaIDForNetworkRoomMode(roomMode));
}

void SharedGameManager::OneSecondUpdate() {
    sharedMeasureTimeManager->OneSecondUpdate();
}

void SharedGameManager::CleanUp() {
    gridManager->CleanUp();
    kessamarManager->CleanUp();
    // Assigns a fresh SharedMatch over the base part alone. Room settings, random generator and
    // managers belong to the derived class and stay. The players are borrowed pointers, so they
    // are forgotten here and not destroyed.
    static_cast<SharedMatch&>(*this) = {};
    // Follows the assignment, so the reset meets the default mode and not that of the match just
    // ended.
    gameData->ResetState();
}

void SharedGameManager::AddPlayer(std::uint16_t actorNumber, SharedPlayerComponent& player) {
    // A second player under the same number is refused, because replacing the pointer would
    // silently drop the first one from the match.
    if (players.Contains(actorNumber)) throw std::invalid_argument("SharedGameManager: the actor already plays");
    players.Set(actorNumber, &player);
}

void SharedGameManager::RemovePlayer(std::uint16_t actorNumber) {
    players.Erase(actorNumber);
}

namespace {

// Players without a team count as a team each.
template <class Counts>
int CountTeams(const OrderedMap<std::uint16_t, SharedPlayerComponent*>& players, Counts counts) {
    // The set keeps each team once, however many members pass the test. Players of teams 5, 5 and
    // 7 and two without a team give 2 + 2 = 4.
    std::set<int> teams;
    int numSinglePlayers = 0;
    for (const auto& [actorNumber, player] : players) {
        if (!counts(*player)) continue;
        if (player->teamID == SharedGameManager::NO_TEAM_ID) {
            ++numSinglePlayers;
        } else {
            teams.insert(player->teamID);
        }
    }
    return numSinglePlayers + static_cast<int>(teams.size());
}

}  // namespace

// One member who is alive or on the way back is enough to keep a team in the count.
int SharedGameManager::GetNumberOfAliveTeams() const {
    return CountTeams(players, [](const SharedPlayerComponent& player) {
        return player.IsAliveOrSpawningOrChoosingSpawnOrRespawning();
    });
}

// Asks nothing about being alive, so it does not shrink just because players die, unlike the count
// above.
int SharedGameManager::GetNumberOfTeams() const {
    return CountTeams(players, [](const SharedPlayerComponent& player) {
        return player.playerState != PlayerState::UNINITIALIZED && !player.IsSpectator();
    });
}

void SharedGameManager::ConsumeChangePlayerStateEvent(const ChangePlayerStateEvent& event) {
    // An event for an id that is not registered is ignored.
    if (SharedPlayerComponent** player = players.Find(event.serverObjectID)) {
        (*player)->ConsumeChangePlayerStateEvent(event);
    }
}

namespace {

const PlayerCommandEvent* LastCommand(const ClientUpdate& update) {
    // Searched from the back, so the first hit is the newest command, even when events of other
    // kinds follow it.
    for (auto event = update.updateEvents.rbegin(); event != update.updateEvents.rend(); ++event) {
        if (const auto* command = event->As<PlayerCommandEvent>()) return command;
    }
    return nullptr;
}

}  // namespace

// 0 also stands for an update without a command, so a caller cannot tell that from a command with
// index 0.
std::uint32_t SharedGameManager::GetLastCommandIndex(const ClientUpdate& update) {
    const PlayerCommandEvent* command = LastCommand(update);
    return command ? command->index : 0;
}

float SharedGameManager::GetLastSimulationTime(const ClientUpdate& update) {
    const PlayerCommandEvent* command = LastCommand(update);
    return command ? command->simulationTime : 0;
}

std::uint16_t SharedGameManager::CreateServerBuildableObject(CreateObjectEvent& event, bool fromMapTemplate) {
    event.isFromMapTemplate = fromMapTemplate;
    const std::uint16_t id = platformGameManager.GetObjectManager().CreateServerBuildableObject(event);
    // The id goes into the event before the two calls below, which are handed the event. When
    // creation throws, neither of them runs.
    event.serverObjectID = id;
    UpdateTemplateCRC(event);
    CheckForSpecialBuildings(event, id);
    return id;
}

void SharedGameManager::AdjustOwnershipIfNecessary(CreateObjectEvent& event) const {
    if (event.objectType != ObjectType::DEFENSE_CRYSTAL) return;
    event.teamID = LUMA_TEAM_ID;
    // The crystal becomes its own owner, so serverObjectID has to be filled in before this is
    // called.
    event.ownerID = event.serverObjectID;
}

ObjectType SharedGameManager::ObjectTypeForServerID(std::uint16_t serverID) const {
    const auto type = serverIDsToObjectTypes.find(serverID);
    return type == serverIDsToObjectTypes.end() ? ObjectType::UNINITIALIZED : type->second;
}

void SharedGameManager::SetupWorld() {
    gridManager->CreateBoundaryWalls();
}

void SharedGameManager::InitializeMapPoison() {
    if (ShouldMapPoisonBeActive()) {
        // Takes the size of the grid at the moment of the call, so the map has to have its final
        // size by then.
        mapPoisonManager->ResetGrid(gridManager->GetGridWidth(), gridManager->GetGridHeight());
    } else {
        mapPoisonManager->ResetGrid();
    }
}

// Chooses how large a cell is drawn, so that the smaller side of the screen shows about a fixed number of cells.
SharedGameManager::ScreenInformation SharedGameManager::CalculateScreenInformation(
    std::uint32_t width, std::uint32_t height, float pixelsPerUnitOffset, float maxPlayerSpeed, PlatformType platform) {
    constexpr float PIXELS_PER_UNIT = 24.0F * 2.0F;
    constexpr int LAST_STEP = 10;
    const float small = static_cast<float>(std::min(width, height));
    const float large = static_cast<float>(std::max(width, height));
    const bool isPhone = platform == PlatformType::IOS || platform == PlatformType::ANDROID;
    const float targetUnits = isPhone ? 14.0F : 20.0F;

    ScreenInformation screen;
    float chosenScale = 1;
    float smallestDifference = std::numeric_limits<float>::max();
    for (int step = 1; step <= LAST_STEP; ++step) {
        // Ten steps give scales from 0.5 to 5. On a phone with a smaller side of 1080, scale 1.5
        // shows 1080 / 72 = 15 cells, above the target of 14, while scale 2 shows 11.25 and is
        // chosen.
        const float scale = static_cast<float>(step) * 0.5F;
        const float units = small / (scale * PIXELS_PER_UNIT);
        const float difference = std::abs(units - targetUnits);
        const bool showsTooMuch = units > targetUnits && step < LAST_STEP;  // a very large screen has no other choice
        // Cells only get fewer from step to step, so the first step that does not exceed the
        // target wins and later ones are further off.
        if (showsTooMuch || difference >= smallestDifference) continue;
        smallestDifference = difference;
        chosenScale = scale;
        // The offset changes the size drawn but has no part in choosing the step. With offset 0
        // the phone above gets 540 / 96 = 5.625, half its smaller side in units.
        screen.orthographicSize = (small * 0.5F) / ((pixelsPerUnitOffset * 0.5F + scale) * PIXELS_PER_UNIT);
    }
    const float pixelsPerUnit = (pixelsPerUnitOffset * 0.5F + chosenScale) * PIXELS_PER_UNIT;
    // Widens the queried area beyond the screen on each side, by 4 units for a top speed of 8.
    const float margin = maxPlayerSpeed * 0.5F;
    screen.queryExtent = {margin + (large / pixelsPerUnit) * 0.5F, margin + (small / pixelsPerUnit) * 0.5F};
    if (height > width) {
        // Up to here the size covers the smaller side, but upright the height is the larger one.
        // For 1080 by 1920 this turns 5.625 into 10, half of the 20 units of height.
        screen.orthographicSize *= large / small;
        std::swap(screen.queryExtent.x, screen.queryExtent.y);
    }
    return screen;
}

}  // namespace zandrel
