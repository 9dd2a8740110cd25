#include <algorithm>
#include <iterator>
#include <string_view>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "accounts/IAccountNotices.h"
#include "accounts/NoAnswer.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

/// Their answers hold whole balances, so they would undo each other in any other order than that of the changes.
bool ChangesAccount(std::string_view function) {
    static constexpr std::string_view CHANGES[] = {
        "UpgradeObject",        "AssignGenericScrolls", "RequestOpenChest",       "ClaimBonusKeys",
        "ClaimInboxItem",       "ClaimProgressionNode", "PurchaseShopItem",       "GetRegistrationReward",
        "GetMobileLoginReward", "RedeemKeyRewardedAd",  "RedeemScrollRewardedAd", "GetAnotherDailyQuest",
        "RefreshDailyDeal",     "AllianceCreate",       "AllianceCollectReward",  "SetProfileSettings",
    };
    return function.starts_with("SetEquipped") || std::ranges::find(CHANGES, function) != std::end(CHANGES);
}

/// For a reading of the account that has to tell what was changed.
DrovanBackendService::Response DoubtIfItFails(Signal<>& accountDoubted) {
    return [&accountDoubted](const DataWrapper& account) {
        if (DrovanBackendService::IsError(account)) accountDoubted.Raise();
    };
}

}  // namespace

void DrovanBackendService::CallFunction(const std::string& eventKey, const Json& requestData, Response onResponse) {
    const Change call{[this, eventKey, requestData](FirebaseManagerFunctionCallback answered) {
                          around.firebaseManager.CallFunction(eventKey, requestData, std::move(answered));
                      },
                      Handle(eventKey, std::move(onResponse), true)};
    ChangesAccount(eventKey) ? Send(call) : call.send(call.answered);
}

void DrovanBackendService::SendPlayerMatchResultForOfflineMatch(const std::string& resultJson, Response onResponse) {
    Json body{{"password", around.firebaseManager.SharedBackendPassword()}, {"isOffline", "true"}};
    body.update(ReadJson(resultJson));
    Send({[this, body = body.dump()](FirebaseManagerFunctionCallback answered) {
              around.firebaseManager.CallHTTPFunction("PlayerMatchResult", body, std::move(answered));
          },
          Handle("PlayerMatchResult", std::move(onResponse), true)});
}

void DrovanBackendService::Send(Change change) {
    changesWaiting.push_back(std::move(change));
    SendNext();
}

/// The account is read when no change is on its way; no change waits for a reading.
void DrovanBackendService::SendNext() {
    constexpr double LONGEST_WAIT = 3;  // seconds; while the client starts anew no answer comes
    if (changeAway != 0 && around.clock.Seconds() < changeLeftAt + LONGEST_WAIT) return;
    if (!changesWaiting.empty()) {
        const Change next = std::move(changesWaiting.front());
        changesWaiting.pop_front();
        SendNow(next);
    } else if (!readersWaiting.empty()) {
        Read(false, std::exchange(readersWaiting, {}));
    }
}

void DrovanBackendService::SendNow(const Change& change) {
    changeAway = ++accountNews;
    changeLeftAt = around.clock.Seconds();
    change.send([this, number = changeAway, loaded = newestLoaded, asker = GetPlayerID(), answered = change.answered](
                    const std::string& result, const DataWrapper& reply) {
        if (asker != GetPlayerID()) return answered(result, reply);
        const bool isOvertaken = accountNews != number || newestLoaded != loaded;
        ++accountNews;
        if (changeAway == number) changeAway = 0;
        const Response doubt = DoubtIfItFails(AccountDoubted);
        if (result == RESULT_ERROR && GetErrorMessage(reply) == NO_ANSWER) {  // it may have been booked all the same
            return Load({[=](const DataWrapper& account) {
                doubt(account);
                answered(result, reply);
            }});
        }
        if (isOvertaken) Load({doubt});
        SendNext();
        answered(result, reply);
    });
}

/// Somebody else is there.
void DrovanBackendService::ForgetWaiting() {
    changeAway = 0;
    const auto refuse = [this](const FirebaseManagerFunctionCallback& answered) {
        around.firebaseManager.Refuse(answered, ErrorMessage(NO_ANSWER));
    };
    for (const Change& change : std::exchange(changesWaiting, {}))
        refuse(change.answered);
    for (const Response& reader : std::exchange(readersWaiting, {}))
        refuse(Handle("LoadUserData", reader, false));
}

void DrovanBackendService::LoadUserData(Response onComplete) {
    const auto load = [this, onComplete = std::move(onComplete)] { Load({onComplete}); };
    // What was not saved yet would be lost with the record that it stands in.
    userAccountData.isDirty ? SavePlayerData(load) : load();
}

void DrovanBackendService::Load(const std::vector<Response>& asked) {
    readersWaiting.insert(readersWaiting.end(), asked.begin(), asked.end());
    SendNext();
}

void DrovanBackendService::Read(bool isInitial, const std::vector<Response>& asked) {
    const auto tell = [this, asked](const DataWrapper& reply) {
        for (const Response& onComplete : asked) {
            if (onComplete) Guard(around.logger, "DrovanBackendService.LoadUserData", [&] { onComplete(reply); });
        }
    };
    const int number = ++lastLoad;
    const auto loaded = [=, this, news = accountNews](const std::string& userName, DataWrapper details) {
        const bool isOld = news != accountNews;
        if (isOld && !isInitial) return Load(asked);
        if (isOld) Load({DoubtIfItFails(AccountDoubted)});  // the game cannot begin without the first one
        // As every other answer does, it says that it is one.
        details.Set(RESULT_KEY, RESULT_SUCCESS);
        if (number > newestLoaded) {  // otherwise a later question was answered before, and knows more
            newestLoaded = number;
            // What the player has changed since it was asked stays.
            const bool knowsChanges = isInitial || (number > lastLoadBeforeSave && !userAccountData.isDirty);
            Dispatch(details);
            Guard(around.logger, "DrovanBackendService.LoadUserData",
                  [&] { around.serverResponses.HandleServerResponse(details); });
            HandleAccountDetails(userName, details, knowsChanges);
        }
        tell(details);
    };
    around.firebaseManager.LoadUserData(isInitial, loaded, [this, tell](DataWrapper reply) {
        reply.Set(RESULT_KEY, RESULT_ERROR);
        tell(reply);
        around.notices.CheckInternetAndCreatePopup();
    });
}

}  // namespace zandrel
