/*
 * Puts together the client side of an account, without a screen, for tests that run against a
 * server. Requests and delayed answers come back through one queue of arrivals, which moves only
 * while somebody delivers it, as Until does. The object is also its own receiver of notices: it
 * notes what would be shown and answers questions from a field that the test sets.
 */
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "Configuration.pb.h"

#include "RecordingLogger.h"
#include "WaitUntil.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/IAccountNotices.h"
#include "accounts/ServiceAddresses.h"
#include "accounts/UserStateManager.h"
#include "core/Clock.h"
#include "system/Settings.h"

namespace zandrel {

/// All that one client knows of the backend, without a screen.
class TestPlayer : IAccountNotices {
public:
    // Members are built in the order of their declaration, so service may use firebase, and both
    // use what stands above them. The notice fields come after them: a notice given during
    // construction would reach fields that do not exist yet.
    TestPlayer(const std::string& server, std::filesystem::path folder)
        : addresses(ServiceAddresses::OnOneServer(server, "zandrel-staging")),
          firebase({arrivals, http, clock, logger, addresses, *this, std::move(folder)}),
          service({firebase, responses, metrics, *this, settings, logger, arrivals, clock,
                   ::Configuration::Configuration::default_instance()}) {}

    // The result of the wait is dropped, so a caller learns only from the service whether it
    // worked.
    void SignIn() {
        firebase.InitializeFirebase();
        Until([this] { return service.IsUserDataLoaded(); });
    }

    // Delivers between the looks at the condition, and only for this player. With two players the
    // other one needs a Deliver of its own.
    template <class Condition>
    bool Until(Condition condition) {
        return WaitUntil(condition, [this] { arrivals.Deliver(); });
    }

    // The base is private, so this is the way for others to get at it.
    IAccountNotices& Notices() { return *this; }

    RecordingLogger logger;
    Arrivals arrivals{logger};
    HttpClient http{arrivals};
    SystemClock clock;
    Settings settings{logger};
    ServiceAddresses addresses;
    UserStateManager userState{logger};
    ServerResponseHandler responses{userState, logger};
    CustomMetricsManager metrics{http, addresses, clock, logger, {.model = "Test", .operatingSystem = "Test"}};
    FirebaseManager firebase;
    DrovanBackendService service;

    std::string shown;  // what the player was told last
    int numQuestions = 0;
    bool believesInMoves = true;

private:
    // Gives back the id itself, so tests do not depend on a language.
    std::string Text(const char* id) const override { return id; }
    void ShowServerError(const DataWrapper& reply) override { shown = reply.AsJSONString(); }
    void ShowLoadError(std::function<void()> again) override {
        shown = "load error";
        // Queued and not called here, so the retry starts at a later delivery and not inside the
        // failure that led to it.
        arrivals.Add(std::move(again));
    }
    void ShowSignedOut(const FirebaseUserInfo& user) override { shown = "signed out: " + user.email; }
    void AskWhetherHostMoved(std::function<void(bool)> answered) override {
        ++numQuestions;
        // The belief is read when the answer is delivered, so a test can still change it after the
        // question.
        arrivals.Add([this, answered = std::move(answered)] { answered(believesInMoves); });
    }
    void CheckInternetAndCreatePopup() override {}
};

}  // namespace zandrel
