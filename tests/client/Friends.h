#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "WaitUntil.h"
#include "accounts/DrovanBackendService.h"
#include "backend/Backend.h"
#include "client/TestClient.h"

namespace zandrel {

/// Clients that meet over a backend with real sockets. Time passes for all of them together, and only in `Until`.
struct Friends {
    static constexpr double FRAME = 1.0 / 60;

    struct Friend : TestClient {
        explicit Friend(Friends& others, Art art = Art::NONE) : TestClient(art) { others.Add(*this); }
        DataWrapper Account(Friends& others) { return others.AccountOf(*this); }
    };

    void Add(TestClient& client) {
        const std::string address = road.empty() ? backend->Address() : road;
        client.services.addresses = ServiceAddresses::OnOneServer(address, "zandrel-staging");
        clients.push_back(&client);
        Until([&] { return client.hub->backendService->IsUserDataLoaded(); });
    }

    /// As the backend keeps it now.
    DataWrapper AccountOf(TestClient& client) {
        bool isRead = false;
        client.hub->backendService->LoadUserData([&](const DataWrapper&) { isRead = true; });
        Until([&] { return isRead; });
        return client.hub->backendService->accountDetailsScriptData;
    }

    /// False when it did not come true in 20 seconds of our own time, or in so many of theirs. Clients take a backend
    /// for lost that is silent for ten seconds, and it says something every two of ours.
    template <class Condition>
    bool Until(Condition condition, double longest = 600) {
        constexpr double FASTEST = 4;  // than our own time
        const SystemClock ownTime;
        const double start = ownTime.Seconds();
        double passed = 0;
        WaitUntil([&] { return passed >= longest || condition(); },
                  [&] {
                      if (passed > (ownTime.Seconds() - start) * FASTEST) return;
                      passed += FRAME;
                      for (int step = 0; step < backendSpeed; ++step) {
                          clock.Advance(FRAME);
                          if (backend) backend->Step();
                      }
                      for (TestClient* client : clients)
                          client->Frames(1, FRAME);
                  });
        return condition();
    }
    void Run(double seconds) {
        Until([] { return false; }, seconds);
    }

    /// It comes back after so many seconds, with all that it keeps.
    void RestartBackend(double secondsAway, const std::function<void()>& whenAway = {}) {
        const std::string address = backend->Address();
        settings.port = static_cast<std::uint16_t>(std::stoi(address.substr(address.rfind(':') + 1)));
        backend.reset();
        if (whenAway) whenAway();
        Run(secondsAway);
        backend = std::make_unique<Backend>(settings, clock, logger);
    }

    /// The machine stands still for so many seconds, while the others go on.
    void Sleep(TestClient& client, double seconds) {
        std::erase(clients, &client);
        Run(seconds);
        client.clock.Advance(seconds);
        clients.push_back(&client);
    }

    /// Over which those who come from now on reach the backend; empty for the straight way.
    std::string road;
    /// Matches can go on faster than those who only wait in them.
    int backendSpeed = 1;

    ManualClock clock;
    SharedRecordingLogger logger;
    TemporaryFolder folder;
    BackendSettings settings{.folder = folder.Path(),
                             .resources = BUILD_FOLDER "/data/Resources",
                             .port = 0,
                             .takesFreePorts = true,
                             .isForDevelopers = true,
                             .seed = 1};
    std::unique_ptr<Backend> backend = std::make_unique<Backend>(settings, clock, logger);
    std::vector<TestClient*> clients;
};

}  // namespace zandrel
