/*
 * Runs offline matches inside the client and acts as the host that the match asks for files,
 * timers and delivery. StartGame sets up the one HostedMatch, Advance steps it, and updates travel
 * both ways as bytes through a line that hands them over later. localServerRunning stops traffic
 * once a match has ended, and matchNumber lets late callbacks see that another has begun. Results
 * are booked with the backend, kept for later when the client closes, or merely shown.
 */
#include "client/connection/LocalServerManager.h"

#include <array>
#include <chrono>

#include "accounts/DrovanBackendService.h"
#include "client/app/Client.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/connection/MatchMemory.h"
#include "client/connection/OfflineResults.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/DeveloperMode.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectManager.h"
#include "client/player/PlayerHandler.h"
#include "client/startup/StartupManager.h"
#include "core/Files.h"
#include "core/LoggerBase.h"
#include "core/Random.h"
#include "engine/scene/Scene.h"
#include "hosting/HostedMatch.h"
#include "protocol/ByteBuffer.h"
#include "protocol/CastleTemplate.h"
#include "protocol/Json.h"
#include "protocol/RoomProperties.h"
#include "protocol/ServerUpdate.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerData.h"

namespace zandrel {

namespace {

// Dummies are numbered from 2 upwards.
constexpr int LOCAL_PLAYER = 1;
/// Nobody else can come: it is for trying out what one has brought.
constexpr float SECONDS_OF_WARM_UP = 10;
constexpr int MOST_PERIODS_AT_ONCE = 10;
constexpr auto LONGEST_IN_FRAME = std::chrono::milliseconds(2);
constexpr const char* BOOKED_RESULT = "lastMatchResult";

/// Nobody sits in front of a dummy: it has to be there before the player first sees it, since the client moves it, and
/// it confirms whatever it is told.
void AnswerForDummy(const GameManager& hub, int actor, std::span<const std::uint8_t> bytes) {
    ByteBuffer buffer = ByteBuffer::Wrap(bytes);
    const ServerUpdate update = ServerUpdate::ReadFrom(buffer, GAME_VERSION);
    std::uint32_t last = 0;
    for (const UpdateEvent& event : update.updateEvents) {
        const auto* created = event.As<CreateObjectEvent>();
        const bool isItself = created && created->serverObjectID == actor;
        // The test for an existing player keeps a repeated event from creating the dummy twice.
        if (isItself && !hub.GetPlayer(actor)) hub.objectManager->CreateObjectFromEvent(*created);
        last = std::max(last, event.eventID);
    }
    const PlayerHandler* dummy = hub.GetPlayer(actor);
    // Nothing is confirmed for a dummy that the client does not have yet.
    if (!dummy) return;
    for (const ObjectState& state : update.objectStates) {
        if (state.serverID != actor) continue;
        dummy->PositionHandler().ConsumeObjectStateUpdate(state, update.lastIndex, 0, 0);
    }
    client::ServerNetworkHandler& handler = *dummy->serverNetworkHandler;
    handler.AcknowledgeClientToServerUpdateEventsUpToIndex(update.ackClientToServerEventIndex);
    // An update without events leaves last at 0, and the maximum keeps that from setting the
    // confirmed index back: 17 stays 17.
    handler.lastAcknowledgedServerToClientIndex = std::max(handler.lastAcknowledgedServerToClientIndex, last);
}

}  // namespace

// The match is made once, with this object as its host, and serves every game that StartGame
// begins.
LocalServerManager::LocalServerManager(GameManager& hub)
    : ClientManager(hub),
      results(hub),
      timer(hub.GetClock().UtcMilliseconds(), MOST_PERIODS_AT_ONCE),
      match(std::make_unique<HostedMatch>(*this, "LocalServer", HostedMatch::Place::CLIENT)) {
    match->SetLongestWait(SECONDS_OF_WARM_UP);
}

LocalServerManager::~LocalServerManager() {
    // This has to be set before EndGame. It lifts the time limit in EndOfWork, and results that
    // still come are stored instead of being shown.
    isClosing = true;
    EndGame();
}

void LocalServerManager::StartGame(const Game& game) {
    // Does nothing unless a match is running.
    EndGame();
    RoomProperties room;
    room.mode = game.mode;
    room.teamSize = static_cast<std::uint8_t>(game.teamSize);
    room.stageID = game.stageID;
    room.bots = true;
    room.simplifiedControls = Shared().useSimplifiedControls;
    timer.Reset();
    // Raised before the match starts, so that whatever the new match sends carries the new number,
    // while callbacks still waiting from the last one find a different number and drop out.
    ++matchNumber;
    // The step that ends a match turns the rewards off, so each game has to set them again.
    match->SetOfflineRewardsEnabled(game.hasRewards);
    match->SetIsBotMatch(game.isForBeginners);
    match->StartGame("offline", gameManager.GetClock().GetUnixTime(), room);
    // If starting throws, the flag stays false. It is set before the players are added, so that a
    // match which refuses its own player can still be ended by EndGame.
    localServerRunning = true;
    AddPlayers(game.numPlayers);
}

bool LocalServerManager::AreOfflineRewardsEnabled() const {
    return match->AreOfflineRewardsEnabled();
}

void LocalServerManager::AddPlayers(int numPlayers) {
    static constexpr std::array DUMMIES{ObjectType::WIZARD, ObjectType::WARRIOR, ObjectType::ARCHER, ObjectType::ROGUE};
    Random chance(gameManager.services.matchSeed());
    // With numPlayers 3 this adds the player as 1, then "Dummy2" and "Dummy3". They share the
    // player's user ID, team name and loadout, apart from a character picked at random.
    for (int actor = LOCAL_PLAYER; actor <= numPlayers; ++actor) {
        const bool isLocalPlayer = actor == LOCAL_PLAYER;
        HostedPlayer player{.actorNumber = actor,
                            .userID = gameManager.backendService->GetPlayerID(),
                            .teamName = gameManager.teamName};
        player.nickName = isLocalPlayer ? gameManager.GetPlayerNameForConnection() : "Dummy" + std::to_string(actor);
        player.loadout = gameManager.GetLoadout();
        if (!isLocalPlayer) player.loadout.selectedCharacter = chance.Pick(DUMMIES);
        // A refused dummy is merely left out, but without the local player there is nobody to
        // play.
        if (!match->AddPlayer(player) && isLocalPlayer) {
            throw std::runtime_error("LocalServerManager: the match refuses its own player");
        }
    }
}

void LocalServerManager::EndGame() {
    // The flag drops before the match is told to end, so updates sent during its last step are not
    // handed on. A second call returns here.
    if (!std::exchange(localServerRunning, false)) return;
    line.Clear();
    // It may go on for some frames, until the match itself goes.
    const auto end = [&ended = *match] {
        // The rewards go off after the end and not before it, because SendPlayerMatchResult asks
        // for them when a result comes out of this call. The lambda refers to the match alone and
        // to no local variable, since it may run in later frames.
        ended.EndGame();
        ended.SetOfflineRewardsEnabled(false);
    };
    match->BeginStep(end, EndOfWork());  // home is shown while the map is cleared away
}

void LocalServerManager::ForceCastleTemplate(const std::string& mapFileName) {
    match->ForceCastleTemplate(mapFileName);
}

void LocalServerManager::Advance(double seconds) {
    // In these two states a match is likely to follow, so idle frames are used to get its memory
    // ready. LoadCastleTemplate gives that memory back just before the map is made.
    const bool comesNext =
        gameManager.gameState == GameState::LOBBY || gameManager.gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS;
    // Without a screen nobody sees how long a frame takes, and home is to be seen first.
    const bool hasTime = gameManager.scene.renderer && !gameManager.startupManager.loadingScreenManager.IsShown();
    if (comesNext && hasTime) gameManager.scene.System<MatchMemory>().TakePart();
    // The last argument hands over the messages on the line that are due by now, in both
    // directions.
    timer.Advance(*match, seconds, EndOfWork(), [this] { line.Deliver(Now()); });
}

PausableMatch::Moment LocalServerManager::EndOfWork() const {
    // On a visible screen the work stops about two milliseconds from now, to keep the frame
    // smooth. With no renderer, or while closing, there is no limit and it runs to its end.
    const bool isSeen = !isClosing && gameManager.scene.renderer;
    return isSeen ? PausableMatch::Moment::clock::now() + LONGEST_IN_FRAME : PausableMatch::Moment::max();
}

void LocalServerManager::SendClientUpdate(const std::vector<std::uint8_t>& update, int playerNumber) {
    if (!localServerRunning) return;
    line.Send(update, Now(), [this, playerNumber](std::span<const std::uint8_t> arrived) {
        // Asked again on arrival, since the match may have ended while the update was on its way.
        if (localServerRunning) match->ReceiveUpdate(playerNumber, arrived);
    });
}

void LocalServerManager::FollowNextAIPlayer(bool forward, bool evenAlive) {
    if (localServerRunning) match->FollowNextBot(LOCAL_PLAYER, forward, evenAlive);
}

void LocalServerManager::KillEveryoneElse() {
    if (!localServerRunning) return;
    for (const int actor : match->ActorNumbers()) {
        if (actor != LOCAL_PLAYER) match->Kill(actor);
    }
}

void LocalServerManager::KillSelf() {
    if (localServerRunning) match->Kill(LOCAL_PLAYER);
}

void LocalServerManager::SaveCastleTemplate(const std::filesystem::path& file) const {
    const CastleTemplate map = match->SaveCastleTemplate();
    // The buffer wraps these bytes, so the vector needs its full size before anything is written.
    // CalculateSize and WriteTo have to be given the same argument for the size to fit.
    std::vector<std::uint8_t> bytes(static_cast<std::size_t>(map.CalculateSize(0)));
    ByteBuffer buffer = ByteBuffer::Wrap(bytes);
    map.WriteTo(buffer, 0);
    WriteFile(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

// --- What the match asks of its host ---------------------------------------------------------------------------------

LoggerBase& LocalServerManager::Log() {
    return gameManager.Log();
}

std::uint64_t LocalServerManager::GetUnsynchronisedSeed() {
    return gameManager.services.matchSeed();
}

int LocalServerManager::CreateTimer(std::function<void()> callback, int /*periodMilliseconds*/) {
    // There is a single timer, so a second callback would replace the first. The period is
    // ignored, as the pace comes from Advance, and the handle is the same each time.
    timer.Set(std::move(callback));
    return 1;
}

void LocalServerManager::StopTimer(int /*handle*/) {
    timer.Set(nullptr);
}

std::unique_ptr<CastleTemplate> LocalServerManager::LoadCastleTemplate(const std::string& name) {
    gameManager.scene.System<MatchMemory>().Release();  // all that is on it is made next
    return gameManager.LoadCastleTemplate(name);
}

std::optional<std::string> LocalServerManager::LoadResourceTextFile(const std::string& assetPath) {
    Log().Debug("ZandrelServerHostInterface.LoadResourceTextFile: {0}", assetPath);
    return gameManager.LoadResourceTextFile(assetPath);
}

std::optional<std::string> LocalServerManager::LoadResourceBytesFile(const std::string& assetPath) {
    Log().Debug("ZandrelServerHostInterface.LoadResourceBytesFile: {0}", assetPath);
    return gameManager.LoadResourceBytesFile(assetPath);
}

std::optional<std::string> LocalServerManager::LoadConfigurationResource() {
    Log().Debug("ZandrelServerHostInterface.LoadConfigurationResource");
    return gameManager.GetConfigurationBytes();
}

// The bytes are read as if they came from far away: the client knows nothing of the match but them.
void LocalServerManager::BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) {
    for (const int actor : actors) {
        // Dummies get their updates past the line, through AnswerForDummy.
        if (actor == LOCAL_PLAYER) continue;
        // In a later frame: the match is in the middle of its step.
        InNextFrame(gameManager, [this, actor, update = std::vector<std::uint8_t>(bytes.begin(), bytes.end()),
                                  number = matchNumber] {
            if (localServerRunning && number == matchNumber) AnswerForDummy(gameManager, actor, update);
        });
    }
    // An update meant for dummies alone does not concern the player's client.
    if (std::find(actors.begin(), actors.end(), LOCAL_PLAYER) == actors.end()) return;
    line.Send(bytes, Now(), [this](std::span<const std::uint8_t> arrived) {
        if (localServerRunning) ReceiveServerUpdate(arrived);
    });
}

void LocalServerManager::ReceiveServerUpdate(std::span<const std::uint8_t> bytes) {
    ByteBuffer buffer = ByteBuffer::Wrap(bytes);
    // The update is read into an object of its own, which then passes to the network manager.
    auto update = std::make_unique<ServerUpdate>(ServerUpdate::ReadFrom(buffer, GAME_VERSION));
    gameManager.networkManager->SetNextServerUpdateToReceive(std::move(update));
}

void LocalServerManager::SendPlayerMatchResult(const PlayerMatchResult& result) {
    // A result without a user ID has no account that could be paid.
    const bool isPaid = match->AreOfflineRewardsEnabled() && !result.userID.empty();
    if (isClosing) {
        // No frame will come in which an answer could be taken, so a paid result is stored in the
        // settings. An unpaid one is dropped.
        if (isPaid) OfflineResults::Keep(gameManager.services.settings, result);
        return;
    }
    if (isPaid) return BookResult(result);
    // Practice is worth nothing.
    const NetworkRoomMode mode = gameManager.desiredRoomMode;
    // A result counts if it comes from one of these three modes and not from practice. Others are
    // set as the match result without going through OnPMRReceived.
    const bool counts =
        !gameManager.IsPractice() && (mode == NetworkRoomMode::ROYALE_MODE || mode == NetworkRoomMode::HOLD_THE_GOLD ||
                                      mode == NetworkRoomMode::DEFENSE);
    // In a later frame: a screen that ends the match must not do so inside of its step.
    InNextFrame(gameManager, [this, result, counts, number = matchNumber] {
        // The number alone is compared, and not whether the match still runs, because a result is
        // to be shown even if its match has ended by this frame.
        if (number != matchNumber) return;
        PlayerMatchResultManager& shown = *gameManager.playerMatchResultManager;
        counts ? shown.OnPMRReceived(result) : shown.SetPlayerMatchResult(result, true);
    });
}

void LocalServerManager::BookResult(const PlayerMatchResult& result) {
    using Answer = OfflineResults::Answer;
    // The answer may come after the next match has begun, so the number is noted when the result
    // is sent. EndGame does not change it, and a match that is merely over still counts as this
    // one.
    const auto answered = [this, result, number = matchNumber](Answer answer, const DataWrapper& reply) {
        PlayerMatchResultManager& shown = *gameManager.playerMatchResultManager;
        const bool isOfThisMatch = number == matchNumber;
        if (answer == Answer::PAID) {
            // A reply that cannot be read must not keep the match from being notified below.
            Guard(Log(), "LocalServerManager.BookResult", [&] {
                const auto booked = reply.GetChildData(BOOKED_RESULT);
                const auto paid = FromJson<PlayerMatchResult>(booked ? booked->AsJSONString() : "{}");
                // What the backend booked is used here, not the result worked out on this machine.
                // If another match has begun, it is added to the account without being received as
                // the result of the present one.
                isOfThisMatch ? shown.OnPMRReceived(paid) : shown.AddToAccount(paid);
            });
        } else if (isOfThisMatch) {
            // Unpaid, the local result is shown, along with whether payment may still follow. For
            // an earlier match nothing is shown.
            shown.SetUnpaidResult(result, answer == Answer::LATER);
        }
        // The match waits for it with its end.
        if (isOfThisMatch && localServerRunning)
            match->NotifyOfPlayerMatchResult(LOCAL_PLAYER, result.userID, true, "");
    };
    results.Send(result, answered);
}

// Answers at once from what the client knows, without asking the backend. The details are the same
// for dummies, except that admin rights go to the local player alone, and just in developer mode.
void LocalServerManager::StartGetPlayerDetailsForPlayer(int actorNumber, const std::string& userID) {
    SharedPlayerData details;
    const PlayerLoadout loadout = gameManager.GetLoadout();
    details.isAdmin = gameManager.developerMode.isOn && actorNumber == LOCAL_PLAYER;
    details.userName = gameManager.GetPlayerNameForConnection();
    details.selectedCharacterType = loadout.selectedCharacter;
    details.selectedTombstone = loadout.selectedTombstone;
    details.selectedCharacterSkin = loadout.skinId;
    const ConfigurationManager& configuration = *Shared().configurationManager;
    for (const MetaID item :
         {configuration.GetMetaID(loadout.selectedCharacter), configuration.GetMetaID(loadout.selectedAbility)}) {
        // The match is told points spent and not levels, so each level is turned into the total
        // that reaching it takes. This covers the chosen character and the chosen ability.
        const int level = gameManager.metagameManager->GetMetaLevelForMetaID(item);
        details.metagameInventory.push_back(
            {.metaID = item,
             .spent = static_cast<float>(Shared().gameData->GetTotalNumberRequiredUpgradePointsForLevel(level))});
    }
    match->StorePlayerDetails(actorNumber, userID, details);
}

}  // namespace zandrel
