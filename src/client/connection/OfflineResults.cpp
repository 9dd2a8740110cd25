#include "client/connection/OfflineResults.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/HttpCalls.h"
#include "client/app/Client.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "core/LoggerBase.h"
#include "protocol/Json.h"
#include "protocol/events/PlayerMatchResult.h"
#include "system/Secure.h"
#include "system/Settings.h"
#include "system/net/ForeignJson.h"

namespace zandrel {

namespace {

using Json = DataWrapper::Json;

constexpr const char* KEPT = "offlineResults";
constexpr std::size_t MOST_KEPT = 100;

Json ReadKept(const Settings& settings) {
    constexpr int MOST_VALUES = 1000;  // of one, in which every ability was used
    Json kept = ReadOrderedForeignJson(settings.GetText(KEPT), MOST_KEPT * MOST_VALUES);
    return kept.is_array() ? kept : Json::array();
}

/// What would be answered in the same way for ever.
bool IsFinal(const DataWrapper& reply) {
    const auto refusal = reply.ContainsKey("error") ? reply.GetChildData("error") : std::nullopt;
    const std::string error = refusal ? DrovanBackendService::GetErrorMessage(*refusal) : "";
    return error == "Backend/NotAllowed" || error == "Backend/Malformed" || error == "Backend/Later";
}

}  // namespace

void OfflineResults::FollowAccount() {
    signIn = gameManager.backendService->UserDataLoaded.Subscribe([this](const DataWrapper&) { SendNext(); });
}

std::string OfflineResults::Keep(Settings& settings, const PlayerMatchResult& result) {
    const std::string resultID = NewGuid();
    Json kept = ReadKept(settings);
    Json report = ReadJson(ToJson(result));
    report["resultID"] = resultID;
    kept.push_back(std::move(report));
    if (kept.size() > MOST_KEPT) kept.erase(kept.begin());
    settings.SetText(KEPT, kept.dump());
    return resultID;
}

void OfflineResults::Forget(const std::string& resultID) {
    Json kept = ReadKept(gameManager.services.settings);
    std::erase_if(kept.get_ref<Json::array_t&>(),
                  [&](const Json& report) { return report.value("resultID", "") == resultID; });
    gameManager.services.settings.SetText(KEPT, kept.dump());
}

void OfflineResults::Send(const PlayerMatchResult& result, Answered answered) {
    waiting[Keep(gameManager.services.settings, result)] = answered;
    SendNext();
    if (gameManager.backendService->IsAuthenticatedForMeta()) return;
    // In a later frame: whoever asks is in the middle of a match.
    InNextFrame(gameManager, [answered = std::move(answered)] { answered(Answer::LATER, {}); });
}

/// One after the other: so the backend has to remember only the last ones.
void OfflineResults::SendNext() {
    DrovanBackendService& backend = *gameManager.backendService;
    if (isSending || !backend.IsAuthenticatedForMeta()) return;
    for (const Json& report : ReadKept(gameManager.services.settings)) {
        if (report.value("userID", "") != backend.GetPlayerID()) continue;  // somebody else plays here, too
        isSending = true;
        const auto answered = [this, resultID = report.value("resultID", "")](const DataWrapper& reply) {
            OnAnswer(resultID, reply);
        };
        return backend.SendPlayerMatchResultForOfflineMatch(report.dump(), answered);
    }
}

void OfflineResults::OnAnswer(const std::string& resultID, const DataWrapper& reply) {
    isSending = false;
    nextTry.Stop();  // another match may have asked before it
    const bool isPaid = DrovanBackendService::IsSuccess(reply);
    const bool comesLater = !isPaid && !IsFinal(reply);
    if (!isPaid) Log().Warn("The result of a match could not be booked: {0}", reply.AsJSONString());
    const auto entry = waiting.find(resultID);
    const Answered answered = entry == waiting.end() ? nullptr : entry->second;
    if (!comesLater) {
        Forget(resultID);
        waiting.erase(resultID);
    }
    if (answered) answered(isPaid ? Answer::PAID : comesLater ? Answer::LATER : Answer::REFUSED, reply);
    // What an earlier start has left, and what comes when the player is at home already, no other screen tells.
    if (isPaid) gameManager.playerMatchResultManager->ReadAccountAtHome();
    comesLater ? gameManager.Start(TryAgain(), nextTry) : SendNext();
}

Routine OfflineResults::TryAgain() {
    constexpr double PAUSE = 3;
    co_await Seconds(PAUSE);
    SendNext();
}

}  // namespace zandrel
