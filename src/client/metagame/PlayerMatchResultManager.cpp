/*
 * Follows the result of a match from the game server to the account. A result comes either
 * complete as an event, or as a chat command saying that it was booked or refused; after such a
 * command the account is read, and OnAccountDetails recognizes the result by the game's id and
 * start time. One result and one error are held for the last match, and an error keeps out later
 * results until both are cleared in a following match. In the lobby the account is also read again
 * when it is known to be out of date.
 */
#include "client/metagame/PlayerMatchResultManager.h"

#include <algorithm>
#include <cmath>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/FirebaseManager.h"
#include "client/account/SingularManager.h"
#include "client/app/GameManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/UIManager.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "protocol/Json.h"
#include "protocol/events/ChatEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr const char* RESULT_OF_ACCOUNT = "lastMatchResult";

/// The words from one place on.
std::string Rest(const std::vector<std::string>& parts, std::size_t first) {
    std::string text;
    for (std::size_t index = first; index < parts.size(); ++index)
        text += (text.empty() ? "" : " ") + parts[index];
    return text;
}

/// To the service for analytics.
void ReportProgress(FirebaseAnalyticsManager& analytics, const char* event, std::optional<std::int64_t> score,
                    std::int64_t level, const std::string& character) {
    if (score) analytics.SetEventParameter("score", *score);
    analytics.SetEventParameter("level", level);
    analytics.SetEventParameter("character", character);
    analytics.SendEventWithParameters(event);
}

void ReportKeys(FirebaseAnalyticsManager& analytics, const char* kind, int granted) {
    if (granted != 0) analytics.SendVirtualCurrencyEvent("reward_match", kind, granted);
}

}  // namespace

PlayerMatchResultManager::PlayerMatchResultManager(GameManager& hub) : ClientManager(hub) {
    subscriptions.push_back(hub.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
        if (const auto* result = event.As<PlayerMatchResult>()) OnPMRReceived(*result);
        // Other players can write the same words.
        const auto* chat = event.As<ChatEvent>();
        if (chat && gameManager.IsLocalPlayerID(chat->serverObjectID)) ProcessCommand(chat->freeChatMessage);
    }));
    subscriptions.push_back(hub.GameStateChangedEvent.Subscribe([this](GameState state) {
        // A playing client whose shared state is not yet PLAYING keeps the last result, and so do
        // states outside a match; in the other match states the result, the error and the start of
        // waiting are reset.
        const bool isYetToBegin = IsPlaying(state) && Shared().currentGameState != NetworkGameState::PLAYING;
        if (!IsMatch(state) || isYetToBegin) return;
        ClearPlayerMatchResult();
        timeStartedWaitingForPMR = 0;
    }));
}

// To be called once: each call adds the whole set of subscriptions again, and a message would then
// be handled twice.
void PlayerMatchResultManager::FollowAccount() {
    subscriptions.push_back(gameManager.backendService->onAccountDetailsReceived.Subscribe(
        [this](const DataWrapper& details) { OnAccountDetails(details); }));
    // Whoever has left a match hears of its result by this alone, and so does a second game of the same player.
    subscriptions.push_back(
        gameManager.backendService->MessageReceived.Subscribe([this](const std::string& messageID, const DataWrapper&) {
            if (messageID == "PlayerMatchResult" || messageID == "AccountChanged") ReadAccountAtHome();
        }));
    subscriptions.push_back(gameManager.backendService->AccountDoubted.Subscribe([this] { ReadAccountAtHome(); }));
    subscriptions.push_back(gameManager.GameStateChangedEvent.Subscribe([this](GameState) { ReadAccountIfOld(); }));
    subscriptions.push_back(
        gameManager.firebaseManager->Channels().OnDatabaseConnectionChanged.Subscribe([this](bool isConnected) {
            hasLine = isConnected;
            if (isConnected) ReadAccountIfOld();
        }));
    subscriptions.push_back(gameManager.scene.arrivals.Poll("PlayerMatchResultManager", [this] {
        // Picks up a reading that failed once its pause is over; when nothing is out of date the
        // call returns at once.
        if (hasLine && gameManager.GetClock().Seconds() >= readsAgainAt) ReadAccountIfOld();
    }));
}

void PlayerMatchResultManager::ReadAccountAtHome() {
    isAccountOld = true;
    ReadAccountIfOld();
}

void PlayerMatchResultManager::ReadAccountIfOld() {
    // The state is tested first, so outside the lobby the flag survives and the reading is made up
    // for on return. Inside it the flag is cleared before loading, so further triggers start no
    // second reading unless the account is doubted anew.
    if (gameManager.gameState != GameState::LOBBY || !std::exchange(isAccountOld, false)) return;
    gameManager.backendService->LoadUserData([this](const DataWrapper& reply) {
        if (!DrovanBackendService::IsSuccess(reply)) {
            // A failure at second 100 is tried again by the poll from second 103 on; a change of
            // game state or a new connection does not wait for that.
            constexpr double PAUSE = 3;
            isAccountOld = true;
            readsAgainAt = gameManager.GetClock().Seconds() + PAUSE;
            return;
        }
        gameManager.lobbyUIManager->prompts.ShowDelayedPrompts(UIState::LOBBY);  // new levels bring gifts
    });
}

// --- Results ---------------------------------------------------------------------------------------------------------

void PlayerMatchResultManager::OnPMRReceived(const PlayerMatchResult& result) {
    ++matchCount;
    isPaidLater = false;
    // The result is stored and announced before AddToAccount changes the totals, so listeners to
    // PMRReceivedEvent meet the values from before that step.
    SetPlayerMatchResult(result, true);
    Report("pmr_received");
    AddToAccount(result);
}

void PlayerMatchResultManager::AddToAccount(const PlayerMatchResult& result) {
    MetagameManager& metagame = *gameManager.metagameManager;
    // The account may have been read with this result already in it. Then the additions are left
    // out: with 1000 XP including the 100 of this match, adding again would give 1100.
    const bool isNews = !IsInAccount(result);
    if (isNews) metagame.OnPlayerMatchResultReceived();
    FirebaseAnalyticsManager& analytics = gameManager.customMetricsManager->analytics;
    if (result.earnedChestKeys + result.unearnedChestKeys + result.unearnedVictoryKeys != 0) {
        ReportKeys(analytics, "RegularKeys", result.numChestKeysGranted);
        ReportKeys(analytics, "VictoryKeys", result.numVictoryKeysGranted);
        metagame.UpdateChestsAndKeyData({.earnedChestKeys = result.earnedChestKeys,
                                         .unearnedChestKeys = result.unearnedChestKeys,
                                         .grantedUnearnedChestKeys = result.grantedUnearnedChestKeys,
                                         .earnedVictoryKeys = result.earnedVictoryKeys,
                                         .unearnedVictoryKeys = result.unearnedVictoryKeys,
                                         .grantedUnearnedVictoryKeys = result.grantedUnearnedVictoryKeys,
                                         .lastChestKeyGrantTime = result.lastChestKeyGrantTime,
                                         .lastVictoryKeyGrantTime = result.lastVictoryKeyGrantTime});
    }
    const int experience = metagame.GetMetaXP() + (isNews ? result.metaXPAdded : 0);
    const int medals = metagame.GetTotalMedals() + (isNews ? result.medalsAdded : 0);
    const int level = Shared().gameData->GetMetaLevelForXP(experience);
    const std::string character(NameOf(result.characterType));
    ReportProgress(analytics, "post_score", medals, static_cast<int>(result.modeID), character);
    // Compares with the level held so far, so it has to come before SetPlayerMetaInformation
    // stores the new one.
    if (level != metagame.GetMetaLevel()) ReportProgress(analytics, "level_up", std::nullopt, level, "meta");
    metagame.SetPlayerMetaInformation(experience, level, medals, std::max(metagame.MaxTotalMedals(), medals));
    if (isNews) metagame.AddMedalsForCharacterObjectType(result.characterType, result.medalsAdded);
    const int played = metagame.NumRoundsPlayed();
    gameManager.singularManager->LogMatchesPlayed(played);
    ReportProgress(analytics, "post_score", played, played, character);
    if (!result.nextStageID.empty()) {
        metagame.SetDefenseInformation(result.nextStageID,
                                       gameManager.configManager->gameConfig.FindDefenseIndexForId(result.nextStageID));
    }
    if (result.rank == 1) gameManager.people->allianceManager->AllianceUpdateWin(AllianceType::ALLIANCE);
}

void PlayerMatchResultManager::SetPlayerMatchResult(const PlayerMatchResult& result, bool triggerEvent) {
    // A recorded error wins over a result, which is then neither stored nor announced, until
    // ClearPlayerMatchResult removes the error.
    if (!pmrErrorForLastMatch.empty()) return;
    rewardsPMRForLastMatch = result;
    if (triggerEvent) PMRReceivedEvent.Raise(result);
}

void PlayerMatchResultManager::SetUnpaidResult(const PlayerMatchResult& result, bool comesLater) {
    // Set before the event is raised, so that its listeners can already tell a result that is paid
    // later.
    isPaidLater = comesLater;
    SetPlayerMatchResult(result, true);
}

void PlayerMatchResultManager::ClearPlayerMatchResult() {
    isPaidLater = false;
    rewardsPMRForLastMatch.reset();
    pmrErrorForLastMatch.clear();
}

int PlayerMatchResultManager::TimeWaitingForPMR() const {
    const float seconds = gameManager.lastReceivedServerTime - timeStartedWaitingForPMR;
    // Server time is in seconds, the answer in milliseconds: a start at 12.5 and a last time of
    // 14.0 give 1500. A negative difference is logged and returned as 0.
    const auto waited = static_cast<int>(std::lround(seconds * 1000));
    if (waited >= 0) return waited;
    Log().Error(
        "TimeWaitingForPMR is negative {0}, setting to 0; timeStartedWaitingForPMR {1}, lastReceivedServerTime {2}",
        waited, timeStartedWaitingForPMR, gameManager.lastReceivedServerTime);
    return 0;
}

/// During a match only its own result counts: the account may be read for quite another reason.
void PlayerMatchResultManager::OnAccountDetails(const DataWrapper& details) {
    const auto stored = details.ContainsKey(RESULT_OF_ACCOUNT) ? details.GetChildData(RESULT_OF_ACCOUNT) : std::nullopt;
    if (!stored || stored->GetKeys().empty()) return;
    if (!stored->ContainsKey("characterType")) {
        Log().Warn("GetRewardScreenInformation() lastMatchResultData is missing characterType? {0}",
                   stored->AsJSONString());
        return;
    }
    Guard(Log(), "PlayerMatchResultManager.OnAccountDetails", [&] {
        const auto result = FromJson<PlayerMatchResult>(stored->AsJSONString());
        // Noted even for a result that is set aside below, because IsInAccount uses it to keep a
        // match from being counted twice.
        startOfLastInAccount = result.unixStartTime;
        const bool isOfThisMatch = IsOfReportedMatch(result);
        if (!isOfThisMatch && gameManager.gameState != GameState::LOBBY) return;
        // SetPlayerMatchResult would discard the result because of the error, so the event is
        // raised directly and nothing is stored.
        if (isOfThisMatch && !pmrErrorForLastMatch.empty()) {
            PMRReceivedEvent.Raise(result);  // it was booked all the same
        } else {
            // An older result found in the lobby is stored silently; only the one that the server
            // has reported raises the event.
            SetPlayerMatchResult(result, isOfThisMatch);
        }
        if (isOfThisMatch) photonGameID.clear();  // announced once
    });
}

bool PlayerMatchResultManager::IsOfReportedMatch(const PlayerMatchResult& result) const {
    // An empty id means that no result is awaited; the start time has to match as well as the id.
    return !photonGameID.empty() && result.photonGameID == photonGameID &&
           result.unixStartTime == photonGameUnixStartTime;
}

bool PlayerMatchResultManager::IsInAccount(const PlayerMatchResult& result) const {
    // A start time of 0 counts as none; without this test a result lacking it could pass as one
    // the account already holds.
    return result.unixStartTime != 0 && result.unixStartTime == startOfLastInAccount;
}

// --- What the game server says ---------------------------------------------------------------------------------------

void PlayerMatchResultManager::ProcessCommand(std::string_view command) {
    // Plain chat is passed over in silence, and other words with a slash are logged. What gets
    // past here begins with a slash, so parts holds at least one word and parts[0] exists.
    if (!command.starts_with("/PMR") && !command.starts_with("/PlayerMatchResult")) {
        if (command.starts_with("/"))
            Log().Warn("GameManager ProcessServerCommand received unknown command: {0}", command);
        return;
    }
    std::vector<std::string> parts;
    for (const std::string_view part : Split(command, ' ')) {
        // Doubled spaces leave empty parts, which would shift the arguments and upset the count in
        // OnBooked.
        if (!part.empty()) parts.emplace_back(part);
    }
    if (parts[0] == "/PlayerMatchResultSuccess") {
        OnBooked(parts);
    } else if (parts[0] == "/PlayerMatchResultFailed") {
        OnRefused(parts);
    } else if (parts[0] == "/PMRRequested") {
        // Only the first request starts the clock; a repeated one is logged as a retry and the
        // wait keeps counting from the first.
        const bool isFirst = timeStartedWaitingForPMR == 0;
        if (isFirst) timeStartedWaitingForPMR = gameManager.lastReceivedServerTime;
        gameManager.customMetricsManager->LogEvent(
            isFirst ? "player_match_result/pmr_request" : "player_match_result/pmr_request_retry", {}, true);
    }
}

/// The result itself stands in the account.
void PlayerMatchResultManager::OnBooked(const std::vector<std::string>& parts) {
    // Expects exactly the command, the id of the game and its start, as in
    // "/PlayerMatchResultSuccess game7 1000".
    if (parts.size() != 3) {
        constexpr const char* MESSAGE = "GameManager incorrect playermatch result success command.";
        Log().Error("{0}", MESSAGE);
        return Fail("incorrect result success command", MESSAGE);
    }
    if (!gameManager.backendService->IsAuthenticatedForMeta()) {
        constexpr const char* MESSAGE =
            "GameManager ProcessServerCommand received PMR success but not authenticated for meta";
        Log().Warn("{0}", MESSAGE);
        return Fail("not authenticated for meta", MESSAGE);
    }
    // Both have to be set before the account is loaded, since OnAccountDetails compares them with
    // the stored result.
    photonGameID = parts[1];
    photonGameUnixStartTime = ParseNumber<std::int32_t>(parts[2]).value_or(0);
    gameManager.backendService->LoadUserData({});
}

void PlayerMatchResultManager::OnRefused(const std::vector<std::string>& parts) {
    // From the fourth word on the command carries the reason: "/PlayerMatchResultFailed game7 1000
    // not found" gives "not found", and three words give "UNKNOWN".
    const std::string error = parts.size() < 4 ? "UNKNOWN" : Rest(parts, 3);
    Log().Warn("GameManager ProcessServerCommand received PMR failure: {0} {1}", parts.size() > 1 ? parts[1] : "",
               error);
    rewardsPMRForLastMatch.reset();
    Fail(error, "Playermatch result failure: " + error);
    // Even after a refusal the account is read if the game is named, because the result may have
    // been booked; OnAccountDetails then announces it despite the error.
    if (parts.size() < 3 || !gameManager.backendService->IsAuthenticatedForMeta()) return;
    photonGameID = parts[1];
    photonGameUnixStartTime = ParseNumber<std::int32_t>(parts[2]).value_or(0);
    gameManager.backendService->LoadUserData({});
}

void PlayerMatchResultManager::Fail(const std::string& error, const std::string& message) {
    pmrErrorForLastMatch = error;
    Report("pmr_error", error);
    PMRErrorEvent.Raise(message);
}

void PlayerMatchResultManager::Report(const char* subCategory, const std::string& error) const {
    EventParameters parameters;
    parameters.Add("wait_time", std::int64_t{TimeWaitingForPMR()});
    if (!error.empty()) parameters.Add("error", error);
    gameManager.customMetricsManager->LogEvent(std::string("player_match_result/") + subCategory, parameters, true);
}

}  // namespace zandrel
