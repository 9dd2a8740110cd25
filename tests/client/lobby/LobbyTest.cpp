/*
 * Drives the lobby from the outside: through its manager, its prompts and the buttons found below
 * the UI manager. The tests cover which choices are stored and restored, how stored modes are
 * read, when questions may interrupt the player, and how bonus keys and overlays take each other's
 * place. Prompts are offered as factories of eventuals whose completion the test holds, so it
 * decides when a question is answered. The tests about bonus keys run against a backend, the
 * others with a client alone.
 */
#include <atomic>
#include <gtest/gtest.h>
#include <unistd.h>

#include "Road.h"
#include "accounts/ABConfigManager.h"
#include "accounts/DataWrapper.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/lobby/FeaturedContentPanel.h"
#include "client/lobby/LoadingPanelController.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyPrompts.h"
#include "client/lobby/LobbyUIController_NEW.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/ModeSelectionButtonUI_NEW.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIState.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

TEST(LobbyTest, ChoicesOutliveARestart) {
    TestClient client;
    // The step must lead away from the wizard, which is checked below; otherwise a client that
    // merely fell back to a wizard would pass.
    client.hub->lobbyUIManager->StepCharacter(-1);
    const ObjectType guardian = client.hub->desiredPlayerType;
    const ModeInformation mode{NetworkRoomMode::HOLD_THE_GOLD, 1, ""};
    client.hub->lobbyUIManager->SetDesiredMode(mode);

    // The old client is gone before the next one starts on the same scene and services, so the
    // choices can only come back from what was stored.
    client.hub->object.DestroyNow();
    client.hub = &StartClient(client.scene, client.services);
    EXPECT_NE(guardian, ObjectType::WIZARD);
    EXPECT_EQ(client.hub->desiredPlayerType, guardian);
    EXPECT_EQ(client.hub->lobbyUIManager->DesiredMode(), mode);
}

TEST(LobbyTest, NobodyBringsWhatTheirAccountLacks) {
    TestClient client;
    GameManager& hub = *client.hub;
    // Neither of these two is in the inventory parsed below, so parsing must replace both. Any
    // owned character will do, but the ability has to be RATS_NEST, the only one owned.
    hub.lobbyUIManager->SetDesiredCharacterType(ObjectType::DURGA);
    hub.lobbyUIManager->SetDesiredAbilityType(AbilityType::CATAPULT);
    DataWrapper::Json items = DataWrapper::Json::array();
    for (const MetaID item : {MetaID::OBJECT_WARRIOR, MetaID::OBJECT_ARCHER, MetaID::ABILITY_RATS_NEST})
        items.push_back({{"metaID", item}, {"spent", 0}, {"unspent", 0}});
    hub.metagameManager->ParseMetaGameInventory(DataWrapper(DataWrapper::Json{{"upgradePoints", items}}));
    EXPECT_TRUE(hub.lobbyUIManager->IsOwned(hub.desiredPlayerType));
    EXPECT_EQ(hub.desiredAbilityType, AbilityType::RATS_NEST);
}

TEST(LobbyTest, VideosAreThereWhenTheHostNamesTheirPage) {
    TestClient client;
    client.Frames(1, 0.1);
    const auto countButtons = [&] {
        const SceneObject& panel = client.hub->object.FindBelow<FeaturedContentPanel>()->object;
        return std::ranges::count_if(panel.Children(), [](const auto& button) { return button->IsActive(); });
    };
    EXPECT_EQ(countButtons(), 0);
    client.hub->abConfigManager->SetOverrideString("videos_page", "https://videos.example");
    // The override takes effect at once: no frame is run between setting it and counting.
    EXPECT_EQ(countButtons(), 1);
}

TEST(LobbyTest, AStoredModeThatMeansNothingIsNoMode) {
    // A text has the form mode:size:stage, and both colons are needed even when the stage is
    // empty. "ROYALE_MODE:2" therefore fails for want of the second one, while the last three have
    // the right form but name no mode.
    for (const char* text : {"", "ROYALE_MODE", "ROYALE_MODE:2", "NO_SUCH_MODE:1:", "99:1:", "-1:1:"})
        EXPECT_EQ(ModeInformation::FromText(text).roomMode, NetworkRoomMode::UNINITIALIZED) << text;
    const ModeInformation defense{NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY, "easy"};
    EXPECT_EQ(ModeInformation::FromText(defense.ToText()), defense);
    // A number may stand in place of the mode's name: 5 is read as DEFENSE, and the size 40 comes
    // out equal to EVERYBODY.
    EXPECT_EQ(ModeInformation::FromText("5:40:easy"), defense);

    TestClient client;
    LobbyUIManager& lobby = *client.hub->lobbyUIManager;
    const ModeInformation before = lobby.DesiredMode();
    // An unreadable mode must leave the present choice standing, or the lobby would be left with
    // no mode at all.
    lobby.FollowMode(ModeInformation::FromText("NO_SUCH_MODE:2:"));
    EXPECT_EQ(lobby.DesiredMode(), before);
    lobby.FollowMode({NetworkRoomMode::RVB, 5, "easy"});
    EXPECT_EQ(lobby.DesiredMode().stageId, "") << "only a defense has stages";
}

// Each question stores its completion in answer and stays open until the test calls it. That makes
// the order visible in asked: a second question may only be added after the first has been
// answered.
TEST(LobbyTest, QuestionsOnArrivalComeOneAfterTheOther) {
    TestClient client;
    client.Frames(1, 0.1);
    LobbyPrompts& prompts = client.hub->lobbyUIManager->prompts;
    std::vector<std::string> asked;
    IEventual::Completed answer;
    prompts.Offer(LobbyPrompt::RATING, [&] {
        return std::make_shared<Eventual>([&](IEventual::Completed done) {
            asked.emplace_back("rating");
            answer = std::move(done);
        });
    });
    prompts.Offer(LobbyPrompt::SURVEY, [&] {
        return std::make_shared<Eventual>([&](IEventual::Completed done) {
            asked.emplace_back("survey");
            answer = std::move(done);
        });
    });
    prompts.ShowDelayedPrompts(UIState::ENDING_SCREEN);
    // The repeated call must not open a second question beside the first. The survey comes before
    // the rating although it was offered later, so the order of offering does not count.
    prompts.ShowDelayedPrompts(UIState::ENDING_SCREEN);
    EXPECT_EQ(asked, std::vector<std::string>{"survey"});
    // Answering starts the next question at once, and that one writes its own completion into
    // answer. The exchange therefore empties the variable before the call; clearing it afterwards
    // would throw the new completion away.
    std::exchange(answer, nullptr)();
    EXPECT_EQ(asked, (std::vector<std::string>{"survey", "rating"}));
    std::exchange(answer, nullptr)();

    prompts.ShowDelayedPrompts(UIState::LOBBY);
    EXPECT_EQ(asked.back(), "rating") << "only who comes from a match is asked about it";
    EXPECT_EQ(asked.size(), 3U);
    std::exchange(answer, nullptr)();

    // An overlay over the lobby brings no question, but taking it away does: the count stays at 3
    // and then becomes 4.
    client.hub->lobbyUIManager->PushUI(OverlayState::QUESTS);
    EXPECT_EQ(asked.size(), 3U);
    client.hub->lobbyUIManager->PopUI();
    EXPECT_EQ(asked.size(), 4U) << "home is there again";
    std::exchange(answer, nullptr)();

    prompts.ShowDelayedPrompts(UIState::ENDING_SCREEN);
    // The survey is still open when the state changes. Its answer would otherwise bring on the
    // rating, as it did above.
    client.hub->uiManager->ChangeUIState(UIState::DEMO_MODE);
    std::exchange(answer, nullptr)();
    EXPECT_EQ(asked.back(), "survey") << "in a match by now";
}

TEST(LobbyTest, AGiftThatComesDuringAQuestionIsGivenAfterTheAnswer) {
    TestClient client;
    client.Frames(1, 0.1);
    LobbyPrompts& prompts = client.hub->lobbyUIManager->prompts;
    int asked = 0;
    int given = 0;
    bool hasGift = false;
    IEventual::Completed answer;
    prompts.Offer(LobbyPrompt::RATING, [&] {
        return std::make_shared<Eventual>([&](IEventual::Completed done) {
            ++asked;
            answer = std::move(done);
        });
    });
    prompts.Offer(LobbyPrompt::REWARDS_TO_CLAIM, [&]() -> EventualPointer {
        // The exchange uses the gift up, so one gift is given once. Without a gift the null
        // eventual stands for having nothing to show.
        if (!std::exchange(hasGift, false)) return NullEventual::Instance();
        return std::make_shared<Eventual>([&](const IEventual::Completed& done) {
            ++given;
            done();
        });
    });
    prompts.ShowDelayedPrompts(UIState::LOBBY);
    hasGift = true;
    // This request comes while the rating is open and must be remembered. After the answer the
    // gift is given, but the rating is not asked a second time, so asked stays at 1.
    prompts.ShowDelayedPrompts(UIState::LOBBY);
    client.Run(1);
    EXPECT_EQ(given, 0);
    answer();
    client.Run(0.1);
    EXPECT_EQ(given, 1);
    EXPECT_EQ(asked, 1);
}

TEST(LobbyTest, WhoGoesOnIntoTheNextMatchIsAskedNothingOnTheWay) {
    TestClient client;
    client.Frames(1, 0.1);
    LobbyPrompts& prompts = client.hub->lobbyUIManager->prompts;
    UIManager& screen = *client.hub->uiManager;
    int asked = 0;
    prompts.Offer(LobbyPrompt::SURVEY, [&asked] {
        ++asked;
        return NullEventual::Instance();
    });
    // Both rounds pass through the lobby inside the callback, so the state has to be judged when
    // the callback is over. The first round ends in CONNECTING and leaves asked at 0; the second
    // stays in the lobby and raises it to 1.
    for (const bool staysAfterAll : {false, true}) {
        screen.ChangeUIState(UIState::ENDING_SCREEN);
        prompts.ShowAfter([&] {
            screen.ChangeUIState(UIState::LOBBY);
            if (!staysAfterAll) screen.ChangeUIState(UIState::CONNECTING);
        });
        EXPECT_EQ(asked, staysAfterAll ? 1 : 0);
    }
}

TEST(LobbyTest, WhoPlaysAgainIsAskedNothingOnTheWay) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    int asked = 0;
    client.hub->lobbyUIManager->prompts.Offer(LobbyPrompt::RATING, [&asked] {
        ++asked;
        return NullEventual::Instance();
    });
    client.hub->lobby->modes->PlayAgain();
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS; }));
    EXPECT_EQ(asked, 0);
}

TEST(LobbyTest, WhoWaitsForTheRoomOfTheTeamSeesTheWayThere) {
    TestClient client;
    client.Run(0.1);
    UIManager& screen = *client.hub->uiManager;
    const SceneObject& home = screen.object.FindBelow<LobbyUIController_NEW>()->object;
    const SceneObject& way = screen.object.FindBelow<LoadingPanelController>(SceneObject::Finding::ALL)->object;
    // The second round starts from what the first has left, and so proves that home comes back
    // once the overlay is taken away.
    for (const bool isWaiting : {true, false}) {
        screen.ChangeOverlayState(isWaiting ? OverlayState::LOADING : OverlayState::NONE);
        client.Run(3);
        EXPECT_EQ(way.IsActive(), isWaiting);
        EXPECT_EQ(home.IsActive(), !isWaiting);
    }
}

/// None while no keys are offered.
BasicButton* FindBonusKeys(const GameManager& hub) {
    for (BasicButton* button : hub.uiManager->object.FindAllBelow<BasicButton>()) {
        if (button->label.GetText() == "Take 20 keys") return button;
    }
    return nullptr;
}

void OfferBonusKeys(const GameManager& hub) {
    KeyInventory& keys = hub.metagameManager->GetKeyInventory(KeyType::BONUS);
    // Nine hours are 32,400,000 milliseconds. Only the client's copy is moved back; raising the
    // event afterwards lets the screen notice it.
    keys.lastGrantTime -= std::int64_t{9} * 3600 * 1000;  // unlike that of the backend
    hub.metagameManager->KeysChangedEvent.Raise(keys);
}

TEST(LobbyTest, WhoIsRefusedBonusKeysCanChooseAMode) {
    Friends friends;
    Friends::Friend client(friends);
    const GameManager& hub = *client.hub;
    OfferBonusKeys(hub);
    const auto findModes = [&hub] { return hub.uiManager->object.FindBelow<ModeSelectionButtonUI_NEW>(); };
    ASSERT_TRUE(FindBonusKeys(hub));
    EXPECT_FALSE(findModes()) << "the keys take its place";
    FindBonusKeys(hub)->button.Click();
    // The client believes that keys are due, but the backend goes by its own grant time and
    // refuses. The offer must then give way to the modes instead of staying in their place.
    EXPECT_TRUE(friends.Until([&] { return findModes() && !FindBonusKeys(hub); }, 10));
    EXPECT_TRUE(client.logger.Contains("ClaimBonusKeys: Failed"));
}

TEST(LobbyTest, WhoeverComesMeanwhileKeepsTheirBonusKeys) {
    Friends friends;
    // The road's callback waits in a loop while the test goes on, so two threads use this flag and
    // it has to be atomic.
    std::atomic<bool> isHeld = true;
    const Road road(friends.backend->Address(), [&](const std::string& function) {
        while (isHeld && function == "ClaimBonusKeys")
            usleep(1000);
        return true;
    });
    friends.road = road.Url();
    Friends::Friend client(friends);
    const GameManager& hub = *client.hub;
    OfferBonusKeys(hub);
    FindBonusKeys(hub)->button.Click();
    friends.Run(1);
    DrovanBackendService& backend = *hub.backendService;
    const std::string before = backend.GetPlayerID();
    backend.LogOut();
    EXPECT_TRUE(friends.Until([&] { return backend.GetPlayerID() != before && backend.IsUserDataLoaded(); }));
    // The second account has its offer before the claim of the first is let through. If the late
    // reply were applied to whoever is logged in by then, this button would vanish.
    OfferBonusKeys(hub);
    isHeld = false;
    friends.Run(2);
    EXPECT_TRUE(FindBonusKeys(hub));
}

TEST(LobbyTest, APanelThatLiesBelowOthersComesUpAgain) {
    TestClient client;
    LobbyUIManager& lobby = *client.hub->lobbyUIManager;
    // The second SHOP brings the panel already there to the top instead of adding a copy, so two
    // entries remain, the topmost first.
    for (const OverlayState panel : {OverlayState::SHOP, OverlayState::QUESTS, OverlayState::SHOP})
        lobby.PushUI(panel);
    EXPECT_EQ(lobby.UIStackContents(), "SHOP,QUESTS");
}

}  // namespace
}  // namespace zandrel
