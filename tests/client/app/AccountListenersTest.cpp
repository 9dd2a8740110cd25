/*
 * Tests two listeners to account events. FacebookManager runs on a fake service that counts
 * activations, while OnUnder13Listener sits in a real client and turns account details raised by
 * the backend service into one of two events.
 */
#include <functional>
#include <gtest/gtest.h>
#include <string>

#include "accounts/DataWrapper.h"
#include "accounts/DrovanBackendService.h"
#include "client/TestClient.h"
#include "client/account/FacebookManager.h"
#include "client/account/OnUnder13Listener.h"
#include "core/LoggerBase.h"

namespace zandrel {
namespace {

struct Service final : ISocialService {
    bool IsInitialized() const override { return isThere; }
    // Completes before returning, whether or not it worked; only IsInitialized tells the
    // difference.
    void Initialize(std::function<void()> completed) override {
        isThere = works;
        completed();
    }
    void ActivateApp() override { ++activations; }

    bool works = true;
    bool isThere = false;
    int activations = 0;
};

TEST(AccountListenersTest, EachOpeningOfTheGameIsCountedOnce) {
    Service service;
    TestClient client;
    FacebookManager manager(&service, client.scene.logger);
    manager.ActivateFacebookApp();
    EXPECT_EQ(service.activations, 0) << "it has not begun";
    manager.Initialize();
    // A second Initialize adds no activation, but a direct ActivateFacebookApp counts each time.
    manager.Initialize();
    EXPECT_EQ(service.activations, 1);
    manager.ActivateFacebookApp();
    EXPECT_EQ(service.activations, 2);
    // Without a service this has to return without a crash.
    FacebookManager(nullptr, client.scene.logger).Initialize();
}

TEST(AccountListenersTest, AnObjectLearnsWhetherTheAccountIsAChilds) {
    TestClient client;
    auto& listener = client.hub->object.Child("Listener").Add<OnUnder13Listener>();
    std::string heard;
    listener.OnUnder13.Add([&heard] { heard += "child "; });
    listener.OnNotUnder13.Add([&heard] { heard += "adult "; });
    // 12 is a child and 13 is not; an account without an age is treated as a child.
    for (const char* document : {R"({"age": 12})", R"({"age": 13})", "{}"})
        client.hub->backendService->onAccountDetailsReceived.Raise(DataWrapper(DataWrapper::Json::parse(document)));
    EXPECT_EQ(heard, "child adult child ");
}

}  // namespace
}  // namespace zandrel
