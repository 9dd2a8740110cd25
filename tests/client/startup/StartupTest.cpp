/*
 * Follows the client from the loading screen into the lobby, with a working backend, a wrong one
 * or none, and through restarts for new rules. The fixture removes the hub that TestClient comes
 * with, so that StartupManager has to make one. Until drives the backend and the client by turns,
 * while small TestServers stand in for the source of the content where a bad answer is wanted.
 * Addresses are read from machine.services, which tests change before or during a startup.
 */
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "TestServer.h"
#include "WaitUntil.h"
#include "accounts/DrovanBackendService.h"
#include "backend/Backend.h"
#include "backend/Store.h"
#include "client/ChangedContent.h"
#include "client/TestClient.h"
#include "client/app/LumoLocalization.h"
#include "client/startup/ClientConfigManager.h"
#include "client/startup/ConfigurationDownloadManager.h"
#include "client/startup/StartupManager.h"
#include "client/ui/DialogManager.h"
#include "core/Format.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

struct StartupTest : testing::Test {
    // Tests begin without a hub. From here on machine.hub points to a destroyed object, so they
    // look the current one up with Hub().
    StartupTest() { machine.hub->object.DestroyNow(); }
    // Gives the machine a living hub before it is taken down, starting one if the test left none.
    ~StartupTest() override { machine.hub = Hub() ? Hub() : &startup.StartNow(machine.services); }

    // Both sides take their turns on this thread: the backend makes a step, then the client has
    // one frame, until the condition holds or WaitUntil gives up.
    template <class Condition>
    bool Until(Condition condition) {
        return WaitUntil(condition, [this] {
            backend.Step();
            machine.Frames(1, 1.0 / 60);
        });
    }
    GameManager* Hub() { return GameManager::Find(machine.scene); }
    // A hub alone is not enough, as the loading screen may still cover it.
    bool IsInLobby() { return Hub() && !startup.loadingScreenManager.IsShown(); }
    // Points every address at the fixture's backend, the one for content included. A test that
    // wants its content from elsewhere has to set that address after this call.
    void UseBackend(bool isRemote) {
        machine.services.isBackendRemote = isRemote;
        machine.services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
    }

    RecordingLogger logger;
    const SystemClock clock;
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources", .port = 0, .takesFreePorts = true}, clock, logger};
    TestClient machine;  // whose client has yet to be made
    // Refers into the machine's scene and so has to be declared after it.
    StartupManager& startup = machine.scene.System<StartupManager>();
};

TEST_F(StartupTest, ThePlayerIsInTheLobbyWithAnAccount) {
    UseBackend(true);
    startup.Start(machine.services);
    EXPECT_TRUE(startup.loadingScreenManager.IsShown());
    // Start returns before anything has been fetched, so the hub appears just in the course of
    // later frames.
    EXPECT_FALSE(Hub());
    ASSERT_TRUE(Until([&] { return IsInLobby(); })) << machine.logger.Text();
    EXPECT_TRUE(Hub()->configManager->HasConfiguration());
    EXPECT_TRUE(Hub()->backendService->IsAuthenticatedForMeta());
}

TEST_F(StartupTest, WithoutABackendOfThisMachineTheGameBeginsAllTheSame) {
    startup.Start(machine.services);
    // RunUntil moves the client alone. The backend gets no steps, and the game has to get to the
    // lobby without it.
    EXPECT_TRUE(machine.RunUntil([&] { return IsInLobby(); }, 10));
}

TEST_F(StartupTest, WhatCannotBeFetchedIsTriedAgain) {
    ::Configuration::Configuration withoutGuardians;
    // Parses without an error, but has coins as its single entry. The text "Welcome" is the other
    // case, and both must be turned down with the same words in the log.
    withoutGuardians.add_configdatas()->set_metaid(MetaID::COINS);
    // Such as the page of a hotel, where one has to sign in first.
    for (const std::string& wrong : {std::string("Welcome"), withoutGuardians.SerializeAsString()}) {
        UseBackend(true);
        const TestServer hotel([&](int socket, const std::string&) {
            TestServer::Write(socket, Format("HTTP/1.1 200 OK\r\nContent-Length: {0}\r\n\r\n{1}", wrong.size(), wrong));
        });
        machine.services.addresses.content = hotel.Url();
        startup.Start(machine.services);
        ASSERT_TRUE(Until([&] { return machine.logger.Contains("that is no configuration"); }));
        EXPECT_FALSE(Hub());
        // Otherwise the second round would be satisfied by the message of the first.
        machine.logger.Clear();
    }
    // There is no second Start here: the startup under way has to try again by itself and find the
    // corrected address.
    UseBackend(true);
    EXPECT_TRUE(Until([&] { return IsInLobby(); })) << machine.logger.Text();
}

TEST_F(StartupTest, RulesThatMakeNoSenseAreNotPlayed) {
    ::Configuration::Configuration broken;
    broken.ParseFromString(*machine.resources.ReadConfiguration());
    for (auto& item : *broken.mutable_configdatas()) {
        // The result can still be parsed and contains every entry, so it is the check of the
        // content that has to refuse it, not the parser.
        if (item.objectdata().isplayer()) item.mutable_objectdata()->clear_stats();
    }
    const std::string bytes = broken.SerializeAsString();
    const TestServer host([&](int socket, const std::string&) {
        TestServer::Write(socket, Format("HTTP/1.1 200 OK\r\nContent-Length: {0}\r\n\r\n{1}", bytes.size(), bytes));
    });
    UseBackend(true);
    machine.services.addresses.content = host.Url();
    // Has to be in place before PlayOffline, which leaves the refused content through it:
    // UseBackend also puts the address of the content back.
    startup.useLocalBackend = [&] { UseBackend(false); };
    startup.Start(machine.services);
    ASSERT_TRUE(Until([&] { return machine.logger.Contains("which every guardian starts with"); }))
        << machine.logger.Text();
    // Leaves time in which a hub could still be made by mistake.
    machine.Run(1);
    EXPECT_FALSE(Hub());
    const auto& rules = machine.scene.System<ConfigurationDownloadManager>();
    EXPECT_TRUE(rules.WereRefused()) << "the player reads why";
    startup.PlayOffline();
    EXPECT_TRUE(Until([&] { return IsInLobby(); })) << machine.logger.Text();
    EXPECT_FALSE(rules.WereRefused());
}

TEST_F(StartupTest, NobodyIsRestartedForEver) {
    UseBackend(false);
    startup.StartNow(machine.services);
    // The first two calls come with different versions and no frame between them, so the lobby is
    // not reached in the meantime.
    EXPECT_TRUE(startup.RestartForConfiguration(1, 1));
    EXPECT_TRUE(startup.RestartForConfiguration(2, 1));
    machine.logger.Clear();
    // The result is true here as well, so it does not tell whether a restart took place. The log
    // does, and was cleared so that just this call can have written to it.
    EXPECT_TRUE(startup.RestartForConfiguration(3, 1));
    EXPECT_FALSE(machine.logger.Contains("StartupManager.Restart")) << "there was no lobby between them";
    startup.PlayOffline();
    EXPECT_TRUE(Until([&] { return IsInLobby(); }));
}

TEST_F(StartupTest, WhoReachesNoServerPlaysOnTheirOwnMachine) {
    machine.services.isBackendRemote = true;
    // Nothing is expected to listen on port 1, so requests fail at once instead of being answered
    // wrongly.
    machine.services.addresses = ServiceAddresses::OnOneServer("http://localhost:1", "zandrel-staging");
    startup.useLocalBackend = [&] { UseBackend(false); };
    startup.Start(machine.services);
    ASSERT_TRUE(Until([&] { return machine.logger.Contains("Error requesting"); }));
    startup.PlayOffline();
    ASSERT_TRUE(Until([&] { return IsInLobby(); })) << machine.logger.Text();
    EXPECT_TRUE(Hub()->offlineMode);
    EXPECT_TRUE(Hub()->backendService->IsAuthenticatedForMeta());
}

TEST_F(StartupTest, TheBackendHearsOfALanguageThatALaterClientHasChosen) {
    const TemporaryFolder folder;
    // Keeps its tables in a folder, so that the test can open the same ones and read what was
    // stored.
    const Backend keeper({.folder = folder.Path(), .resources = BUILD_FOLDER "/data/Resources", .port = 0}, clock,
                         logger);
    UseBackend(false);
    machine.services.addresses = ServiceAddresses::OnOneServer(keeper.Address(), "zandrel-staging");
    // The same profile is used before and after the restart, so the accounts table should have one
    // row, which the query relies on by taking the first.
    machine.services.profileFolder = folder / "player";
    startup.StartNow(machine.services);
    const auto isLoaded = [&] { return Hub() && Hub()->backendService->IsUserDataLoaded(); };
    ASSERT_TRUE(Until(isLoaded));
    startup.Restart(false);
    // The first hub already satisfies isLoaded. Time has to pass before it is asked again, so that
    // the answer is about the hub made by the restart.
    machine.Run(0.1);
    ASSERT_TRUE(Until(isLoaded));
    Hub()->lumoLocalization.SetCurrentLanguage("German");
    Store tables(logger, folder / "tables");
    EXPECT_TRUE(
        Until([&] { return tables.Run("SELECT notes ->> 'language' FROM accounts").at(0).Text(0) == "German"; }));
}

TEST_F(StartupTest, NewRulesBeginTheGameAnewOnce) {
    const ChangedContent old;
    const int newest = old.original.version();
    ::Configuration::Configuration rules = old.original;
    // The client's folder is one version behind what the backend offers: with 40 there, the game
    // begins with 39 and has to end up with 40.
    rules.set_version(newest - 1);
    old.Write(rules);
    const ResourceFolder resources(old.folder.Path());
    UseBackend(true);
    ClientServices services{machine.content, machine.http, machine.settings,
                            machine.device,  resources,    machine.services.matchSeed};
    // These services are built anew and know nothing of the addresses that UseBackend has set.
    services.addresses = machine.services.addresses;
    const auto version = [&] { return Hub()->sharedGameManager->configurationManager->Configuration().version(); };
    startup.StartNow(services);
    EXPECT_EQ(version(), newest - 1);
    // Hub() is asked first because version() goes through it, and there may be no hub during the
    // restart.
    ASSERT_TRUE(Until([&] { return Hub() && version() == newest && IsInLobby(); })) << machine.logger.Text();
    EXPECT_TRUE(
        startup.HasRestartedFor(newest, Hub()->sharedGameManager->configurationManager->Configuration().hash32()));
    // The services and resources of this test end before the machine, so the game is started once
    // more from the machine's own.
    startup.StartNow(machine.services);
}

TEST_F(StartupTest, NewRulesWaitForTheEndOfAMatch) {
    GameManager& hub = startup.StartNow(machine.services);
    hub.desiredRoomMode = NetworkRoomMode::ROYALE_TRAINING;
    hub.ConnectForPlay();
    ASSERT_TRUE(machine.RunUntil([&] { return hub.localPlayer != nullptr; }));
    hub.serverResponseHandler->ConfigurationChanged.Raise(123456, 7);
    EXPECT_FALSE(hub.dialogManager->IsDialogShowing());
    hub.LeaveGame();
    // No frame lies between leaving and this check: the question that was held back appears within
    // LeaveGame itself.
    EXPECT_TRUE(hub.dialogManager->IsDialogShowing());
}

}  // namespace
}  // namespace zandrel
