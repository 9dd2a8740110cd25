/*
 * Brings a team from the lobby into the same match. Each member is ready or not, and every change
 * of that state goes through SetPlayReadyState(), which sends it to the others. Once the backend
 * reports that all are ready, the owner connects, and the others follow as soon as the owner's
 * room is known, with OnFrame() polling for it until a deadline. Members may also join a teammate
 * who already stands in an open room. Apart from that, the owner's choice of mode is sent to the
 * backend, and the other members take it over while they are in the lobby.
 */
#include "client/people/TeamStart.h"

#include <algorithm>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/LobbyStateData.h"
#include "client/people/People.h"
#include "client/people/RoomCode.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

// The warning in OnFrame() spells out the same 30 s, so both have to change together.
constexpr double LONGEST_WAIT_FOR_ROOM = 30;  // seconds

}  // namespace

void TeamStart::OnCreated() {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    DrovanBackendService& backend = *gameManager.backendService;
    subscriptions.push_back(
        alliances.Listeners(AllianceType::TEAM).AllianceDataUpdated.Subscribe([this](const AllianceDoc* doc) {
            OnTeamChanged(doc);
        }));
    subscriptions.push_back(alliances.AllianceQuitEvent.Subscribe([this](AllianceType type) {
        if (type == AllianceType::TEAM) OnTeamEnded();
    }));
    subscriptions.push_back(alliances.TeammateMemberInformationChangedEvent.Subscribe(
        [this](const AllianceMemberInformation& information) { OnTeammateChanged(information); }));
    subscriptions.push_back(
        backend.AddDataHandler("allTeammatesReady", [this](const auto&) { OnAllTeammatesReady(); }));
    subscriptions.push_back(backend.AddDataHandler("teamTooLarge", [this](const auto&) { OnTeamTooLarge(); }));
    // A teammate who goes away or comes back changes what FindRoomOfTeam() finds, and with it both
    // the button and the room to go to.
    subscriptions.push_back(alliances.PresenceChanged.Subscribe([this] {
        PlayReadyStateChangedEvent.Raise();
        GoWhereTheOthersAre();
    }));
    subscriptions.push_back(backend.AddDataHandler("lobby", [this](const std::optional<DataWrapper>& data) {
        // An empty message is skipped, so the last known mode of the owner stays in force.
        if (data) OnLobbyDataReceived(*data);
    }));
    subscriptions.push_back(
        gameManager.GameStateChangedEvent.Subscribe([this](GameState state) { OnGameStateChanged(state); }));
    subscriptions.push_back(gameManager.lobbyUIManager->ChoiceChanged.Subscribe([this] { TellChoice(); }));
    // Whatever was told while the line was cut is lost.
    subscriptions.push_back(
        gameManager.firebaseManager->Channels().OnDatabaseConnectionChanged.Subscribe([this](bool isConnected) {
            if (isConnected) SendToldMode();
        }));
}

void TeamStart::OnTeamEnded() {
    // Must come before the reset: that sets `waitsUntil` to 0, after which nothing would take the
    // loading overlay away.
    if (team.waitsUntil != 0) StopWaiting();
    team = {};
    gameManager.teamName.clear();
    // With the team gone, this gives the player their own mode back if they had followed an owner.
    FollowOwner();
}

/// Whoever comes or goes makes it another team, for which nobody is ready yet.
void TeamStart::OnTeamChanged(const AllianceDoc* doc) {
    std::set<std::string> members;
    if (doc) {
        for (const AllianceMember& member : doc->members)
            members.insert(member.playerId);
    }
    // The new set is stored and the old one compared with it. {A, B} becoming {A, B, C} takes
    // readiness back, while an update that leaves the members alone merely raises the event. A
    // null document counts as an empty team.
    const bool isSame = std::exchange(team.members, members) == members;
    if (!isSame && team.playReadyState == PlayReadyState::READY) return SetPlayReadyState(PlayReadyState::NOT_READY);
    PlayReadyStateChangedEvent.Raise();
}

/// The backend has compared it with the mode when all were ready.
void TeamStart::OnTeamTooLarge() {
    // The message may arrive after the player has left the team, and then it no longer concerns
    // them.
    if (!gameManager.people->allianceManager->IsMemberOfAlliance(AllianceType::TEAM)) return;
    SetPlayReadyState(PlayReadyState::NOT_READY);
    TellThatTeamIsTooLarge();
}

void TeamStart::TellThatTeamIsTooLarge(std::function<void()> whenRead) const {
    gameManager.dialogManager->ShowOneButton(Translate(object, "Lobby/Dialog/GameModeTeamSizeTitle"),
                                             Translate(object, "Lobby/Dialog/GameModeTeamSizeMessage"),
                                             Translate(object, "Generic/OK"), std::move(whenRead));
}

// --- Ready or not ----------------------------------------------------------------------------------------------------

PlayReadyButtonState TeamStart::GetPlayReadyButtonState() const {
    const int numMembers = gameManager.people->allianceManager->GetCountOfMembersInAlliance(AllianceType::TEAM);
    // The order decides. Somebody alone can play at once. Somebody ready keeps READY even if a
    // room turns up, so that the button still takes it back. Otherwise an open room of a teammate
    // turns NOT_READY into PLAY.
    if (numMembers < 2) return PlayReadyButtonState::PLAY;
    if (team.playReadyState == PlayReadyState::READY) return PlayReadyButtonState::READY;
    return FindRoomOfTeam().empty() ? PlayReadyButtonState::NOT_READY : PlayReadyButtonState::PLAY;
}

/// Whoever has chosen another room goes there instead, unless they wait for the others.
std::string TeamStart::FindRoomOfTeam() const {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const std::string self = gameManager.backendService->GetPlayerID();
    const bool isReady = team.playReadyState == PlayReadyState::READY;
    // An empty wish matches any open room. If the player has chosen room X and a teammate stands
    // in Y, Y is passed over as long as the player is not ready, and is returned once they are.
    const std::string wish = isReady ? "" : gameManager.desiredPrivateRoomCode;
    for (const std::string& id : alliances.GetIdsOfAllianceMembers(AllianceType::TEAM)) {
        const AllianceMemberInformation* member = id == self ? nullptr : alliances.GetTeamMemberInfo(id);
        if (!member || alliances.IsAway(id) || member->currentRoomID.empty()) continue;
        const std::string& room = member->currentRoomID;
        // A room can be entered if it has a private code or is the one this client has lost.
        // Teammates in other rooms are passed over, and the search goes on with the next member.
        const bool isOpen = IsPrivateRoomCode(room) || room == gameManager.gameServerManager->LostRoomID();
        if (isOpen && (wish.empty() || wish == room)) return room;
    }
    return {};
}

std::string TeamStart::GetRoom() const {
    // ConnectWithTeam() fills `team.room` just while it runs; at other times the private room that
    // the player has chosen counts, which may be empty.
    return team.room.empty() ? gameManager.desiredPrivateRoomCode : team.room;
}

void TeamStart::SetPlayReadyState(PlayReadyState newState) {
    team.playReadyState = newState;
    // Remembered so that TellChoice() can notice when the player picks another mode after getting
    // ready.
    team.readyMode = gameManager.lobbyUIManager->DesiredMode();
    gameManager.people->allianceManager->SendCurrentMemberInformation();
    PlayReadyStateChangedEvent.Raise();
}

void TeamStart::OnPlayReadyButtonHit(bool goesAhead) {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const int numMembers = alliances.GetCountOfMembersInAlliance(AllianceType::TEAM);
    const bool isReady = team.playReadyState == PlayReadyState::READY;
    // A ready player gets no room here, so the click leads to the toggle below and takes readiness
    // back.
    const std::string room = isReady ? "" : goesAhead ? GetRoom() : FindRoomOfTeam();
    const bool isAwaited = !room.empty() && numMembers > 1;
    // Whoever joins a waiting room is not checked, nor is anyone but the owner. With a team size
    // of 2 and three members present, 2 < 3 shows the dialog, and the click is neither logged nor
    // carried out.
    if (!isAwaited && alliances.IsOwner(AllianceType::TEAM) && gameManager.teamSize < CountPresent()) {
        return TellThatTeamIsTooLarge();
    }
    const AllianceManager::Acquaintances known = alliances.CountFriendsAndAllianceColleaguesInTeam();
    gameManager.customMetricsManager->LogEvent(
        "games_played/play_button_hit",
        EventParameters()
            .Add("num_teammates", std::int64_t{numMembers - 1})
            .Add("num_teammate_friends", std::int64_t{known.friends})
            .Add("num_teammate_alliance", std::int64_t{known.allianceMembers})
            .Add("game_mode", std::string(NameOf(gameManager.desiredRoomMode)))
            .Add("team_size", std::int64_t{gameManager.teamSize})
            .Add("private_game", std::int64_t{!gameManager.desiredPrivateRoomCode.empty()}),
        true);
    if (isAwaited) return ConnectWithTeam(room);
    if (numMembers > 1) {
        SetPlayReadyState(isReady ? PlayReadyState::NOT_READY : PlayReadyState::READY);
        // The state has to be set first, because this call does nothing for a player who is not
        // ready. After a click that takes readiness back it therefore has no effect.
        return GoWhereTheOthersAre();
    }
    // Somebody alone must not enter the match under the name of an earlier team.
    gameManager.teamName.clear();
    gameManager.ConnectForPlay();
}

// True means that the dialog was shown and the caller should not go on with what the player asked
// for.
bool TeamStart::WarnAboutReadyState() {
    if (GetPlayReadyButtonState() != PlayReadyButtonState::READY) return false;
    gameManager.dialogManager->Tell("Social/Dialog/ReadyForBattleTitle", "Social/Dialog/CantAccessWhileReady");
    return true;
}

std::string TeamStart::FindFightingTeammate() const {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const AllianceDoc* doc = alliances.GetAllianceDoc(AllianceType::TEAM);
    if (!doc) return {};
    const std::string self = gameManager.backendService->GetPlayerID();
    const auto fights = [&](const AllianceMember& member) {
        // The player themselves is left out, so their own match does not count as a teammate's.
        return member.playerId != self && alliances.IsPlaying(member.playerId);
    };
    const auto found = std::ranges::find_if(doc->members, fights);
    return found == doc->members.end() ? "" : found->playerName;
}

int TeamStart::CountPresent() const {
    const DrovanBackendService& backend = *gameManager.backendService;
    const std::string self = backend.GetPlayerID();
    const std::vector<std::string> ids =
        gameManager.people->allianceManager->GetIdsOfAllianceMembers(AllianceType::TEAM);
    return static_cast<int>(std::ranges::count_if(ids, [&](const std::string& id) {
        const UserConnectionStatusData* status = backend.GetUserConnectionStatus(id);
        // A member counts as absent only if a status is known and says so. With the player, one
        // online, one of unknown status and one offline, the result is 3.
        return id == self || !status || status->IsOnline();
    }));
}

bool TeamStart::IsWaitedFor() const {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    // NOT_READY already implies a team of at least two. The half is rounded down: of five present,
    // two ready members are enough, and of three present, one.
    return GetPlayReadyButtonState() == PlayReadyButtonState::NOT_READY &&
           alliances.GetCountOfReadyMembersInAlliance(AllianceType::TEAM) >= CountPresent() / 2;
}

void TeamStart::OnGameStateChanged(GameState state) {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    const bool isInTeam = alliances.GetCountOfMembersInAlliance(AllianceType::TEAM) > 1;
    // Called on every change, though it acts just in the lobby: a mode that arrived during a match
    // is taken over on the return.
    FollowOwner();
    if (state == GameState::LOBBY || state == GameState::FAILED_TO_CONNECT) {
        SetPlayReadyState(PlayReadyState::NOT_READY);
    } else if (state == GameState::ONLINE_WAITING_FOR_PLAYERS && isInTeam) {
        alliances.OnConnectedToPhotonRoom();
        // Members who follow have arrived and are done. The owner stays ready until
        // OnTeammateChanged() sees everybody in the room or the match begins.
        if (!alliances.IsOwner(AllianceType::TEAM)) SetPlayReadyState(PlayReadyState::NOT_READY);
    } else if (state == GameState::ONLINE_PLAYING && team.playReadyState == PlayReadyState::READY) {
        SetPlayReadyState(PlayReadyState::NOT_READY);  // nobody else comes
    }
}

void TeamStart::OnTeammateChanged(const AllianceMemberInformation& information) {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    // Holds for an owner in a room when news of another member with a room makes the team
    // complete. With three members, two in rooms leave the owner ready; the third gives 3 == 3 and
    // ends the waiting.
    const bool isComplete = gameManager.gameServerManager->InRoom() && alliances.IsOwner(AllianceType::TEAM) &&
                            !information.currentRoomID.empty() &&
                            information.gsPlayerId != gameManager.backendService->GetPlayerID() &&
                            alliances.GetCountOfMembersInAlliance(AllianceType::TEAM) ==
                                alliances.GetCountOfInRoomMembersInAlliance(AllianceType::TEAM);
    if (isComplete) {
        SetPlayReadyState(PlayReadyState::NOT_READY);
    } else {
        PlayReadyStateChangedEvent.Raise();
    }
    // Comes after the state was settled, since it depends on whether the player is still ready.
    GoWhereTheOthersAre();
}

/// Whoever is ready waits for the others, and those may wait in a private room.
void TeamStart::GoWhereTheOthersAre() {
    if (gameManager.gameState != GameState::LOBBY || team.playReadyState != PlayReadyState::READY) return;
    const std::string room = FindRoomOfTeam();
    if (!room.empty()) ConnectWithTeam(room);
}

// --- What the team plays ---------------------------------------------------------------------------------------------

void TeamStart::TellChoice() {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    alliances.UpdateMemberInfoForTeamIfNecessary();
    const ModeInformation mode = gameManager.lobbyUIManager->DesiredMode();
    const bool isReady = gameManager.gameState == GameState::LOBBY && team.playReadyState == PlayReadyState::READY;
    // Readiness was given for `readyMode`, so another choice takes it back. Outside the lobby the
    // choice does not touch it.
    if (isReady && mode != team.readyMode) SetPlayReadyState(PlayReadyState::NOT_READY);
    // Emptying `toldMode` makes the comparison below fail once the player leads again. An owner
    // who told mode A, lost the lead and regained it thus sends A once more, although their own
    // choice never changed.
    if (!alliances.IsOwner(AllianceType::TEAM)) {
        team.toldMode = {};  // whoever leads meanwhile tells of other modes
    } else if (std::exchange(team.toldMode, mode) != mode) {
        SendToldMode();
    }
}

void TeamStart::SendToldMode() const {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    // A default mode means that nothing has been told yet, so a reconnect sends nothing. The
    // ownership check also guards the team document that is read next.
    if (team.toldMode == ModeInformation() || !alliances.IsOwner(AllianceType::TEAM)) return;
    const std::string& id = alliances.GetAllianceDoc(AllianceType::TEAM)->allianceId;
    gameManager.backendService->UpdateLobby(id, LobbyStateData::ToJson(team.toldMode));
}

void TeamStart::OnLobbyDataReceived(const DataWrapper& data) {
    // The owner is the source of this data and must not follow it.
    if (gameManager.people->allianceManager->IsOwner(AllianceType::TEAM)) return;
    // Stored even during a match, where FollowOwner() returns at once; OnGameStateChanged()
    // applies it later.
    team.ownersMode = LobbyStateData::Read(data);
    FollowOwner();
}

/// Whoever is still in a match follows when they are back.
void TeamStart::FollowOwner() {
    if (gameManager.gameState != GameState::LOBBY) return;
    const bool hasRoom = !gameManager.desiredPrivateRoomCode.empty();
    if (gameManager.lobby->modes->IsModeChosenByOthers()) {
        // A private room that the player has chosen takes precedence over the owner's mode, and
        // without a known mode there is nothing to follow.
        if (hasRoom || team.ownersMode.roomMode == NetworkRoomMode::UNINITIALIZED) return;
        hasOwnersMode = true;
        // `hasOwnersMode` lies outside `team`, so it survives the reset in OnTeamEnded() and still
        // tells that a mode has to be given back. A member who becomes owner keeps the mode, as
        // they are still in the team.
        gameManager.lobbyUIManager->FollowMode(team.ownersMode);
    } else if (hasOwnersMode && !gameManager.people->allianceManager->IsMemberOfAlliance(AllianceType::TEAM)) {
        hasOwnersMode = false;
        if (!hasRoom) gameManager.lobby->modes->TakeOwnMode();
    }
}

// --- Into the match --------------------------------------------------------------------------------------------------

void TeamStart::OnAllTeammatesReady() {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    if (!alliances.IsMemberOfAlliance(AllianceType::TEAM)) {
        Log().Error("Received teammates ready message but wasn't in a team. Ignoring.");
        return;
    }
    if (gameManager.gameState != GameState::LOBBY && gameManager.gameState != GameState::FAILED_TO_CONNECT) {
        Log().Warn(
            "TeamStart OnAllTeammatesReady() Not in lobby, ignoring all-ready message. game state was actually: {0}, "
            "uiState {1}",
            NameOf(gameManager.gameState), NameOf(gameManager.uiManager->uiState));
        return;
    }
    // They have just taken it back, or the message has waited for a client that was gone.
    if (team.playReadyState != PlayReadyState::READY) return;
    const std::string room = alliances.GetOwnerRoomID(AllianceType::TEAM);
    if (alliances.IsOwner(AllianceType::TEAM)) {
        // No room is named, so GetRoom() falls back on the owner's private room code, if there is
        // one.
        ConnectWithTeam("");
    } else if (!room.empty()) {
        ConnectWithTeam(room);
    } else if (team.waitsUntil == 0) {
        // Set just if no wait is running, so a repeated message does not prolong it: a wait begun
        // at 100 ends at 130, even if the message comes again at 110.
        team.waitsUntil = scene.time.now + LONGEST_WAIT_FOR_ROOM;
        gameManager.uiManager->ChangeOverlayState(OverlayState::LOADING);
    }
}

/// The owner goes to the room that they have chosen, or finds one. Dialogs that somebody has opened while they waited
/// would lie over the match.
void TeamStart::ConnectWithTeam(const std::string& room) {
    // Ends the wait without StopWaiting(), which would take the loading overlay away right before
    // connecting. The player must be in a team here, because its document is read next; each
    // caller has made sure of that.
    team.waitsUntil = 0;
    gameManager.teamName = gameManager.people->allianceManager->GetAllianceDoc(AllianceType::TEAM)->allianceName;
    // Set before the prompts and emptied after the call, so GetRoom() returns this room just in
    // between.
    team.room = room;
    gameManager.lobbyUIManager->prompts.ShowAfter([this] {
        DialogManager& dialogs = *gameManager.dialogManager;
        // The count is taken once, so a dialog that stays open despite the escape cannot keep the
        // loop running forever.
        for (int left = dialogs.CloseablesCount(); left > 0; --left)
            dialogs.OnEscape();
        gameManager.ConnectForPlay();
    });
    team.room.clear();
}

void TeamStart::StopWaiting() {
    team.waitsUntil = 0;
    // In other states the overlay is left as it is.
    if (gameManager.gameState == GameState::LOBBY) gameManager.uiManager->ChangeOverlayState(OverlayState::NONE);
}

/// The owner finds a room only now. Whoever is not ready any more does not follow.
void TeamStart::OnFrame() {
    // Zero stands for no wait, so frames without one cost nothing more.
    if (team.waitsUntil == 0) return;
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const bool wants = team.playReadyState == PlayReadyState::READY && alliances.IsMemberOfAlliance(AllianceType::TEAM);
    if (gameManager.gameState != GameState::LOBBY || !wants) {
        // Covers a member who took readiness back, left the team or is no longer in the lobby.
        StopWaiting();
    } else if (const std::string room = alliances.GetOwnerRoomID(AllianceType::TEAM); !room.empty()) {
        // Tested before the deadline, so a room that becomes known in the very last frame is still
        // used.
        ConnectWithTeam(room);
    } else if (scene.time.now >= team.waitsUntil) {
        Log().Warn("TeamStart.OnFrame: did not receive roomID after 30s, returning to lobby");
        // Has to precede the change of state: StopWaiting() removes the overlay only while the
        // game is still in the lobby.
        StopWaiting();
        gameManager.ChangeClientGameState(GameState::FAILED_TO_CONNECT, NetworkGameMode::UNINITIALIZED,
                                          NetworkGameState::NOT_CONNECTED);
    }
}

}  // namespace zandrel
