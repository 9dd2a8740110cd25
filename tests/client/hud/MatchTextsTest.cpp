/*
 * Checks the words and the map that lie over a match: clocks, countdowns, announcements, refusals
 * and the number of waiting players. The tests change the state of the interface or raise the
 * events a server would cause, and then read the texts that are active. Times are set through the
 * synchronised clock or by running the stage. Much of it concerns what must vanish: texts of an
 * earlier match, countdowns broken off and a map without room.
 */
#include "HudTest.h"
#include "client/app/PerformanceManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/map/MinimapManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerNews.h"
#include "engine/draw/Screen.h"

namespace zandrel {
namespace {

struct MatchTextsTest : HudTest {
    void Enter(NetworkGameMode mode, float end) {
        hub->sharedGameManager->ChangeGameModeAndGameState(mode, NetworkGameState::PLAYING, 0, end);
    }
    /// Tells how late it is.
    void SetTimeLeft(float seconds) { hub->SyncTimeEvent.Raise(hub->sharedGameManager->GameEndTime() - seconds, 0); }
};

TEST_F(MatchTextsTest, TheEndIsCountedDownWhereThereIsOne) {
    Enter(NetworkGameMode::HOLD_THE_GOLD, 300);
    // The match ends at 300, so this tells the clock 175; 125 s are 2 minutes and 5 seconds.
    SetTimeLeft(125);
    EXPECT_TRUE(Sees("02:05"));
    SetTimeLeft(10.75F);
    EXPECT_FALSE(Sees("11")) << "Only the last ten seconds stand in large figures";
    // The figures fit rounding to the nearest number, with halves going to the even one: 9.5 gives
    // 10 and 8.5 gives 08.
    SetTimeLeft(9.5F);
    EXPECT_TRUE(Sees("10"));
    SetTimeLeft(8.5F);
    EXPECT_TRUE(Sees("08"));

    Enter(NetworkGameMode::ROYALE_MODE, 300);
    SetTimeLeft(8.5F);
    EXPECT_FALSE(Sees("00:08")) << "The last one alive ends this match, not the clock";
    EXPECT_FALSE(Sees("08"));
}

TEST_F(MatchTextsTest, ACountdownThatWasBrokenOffLeavesNothing) {
    Enter(NetworkGameMode::HOLD_THE_GOLD, 300);
    // A countdown until 112 at the time 100 shows 12. A target of 0 below means that none is
    // running.
    hub->SyncTimeEvent.Raise(100, 112);
    EXPECT_TRUE(Sees("12"));
    hub->SyncTimeEvent.Raise(101, 0);
    EXPECT_FALSE(Sees("12"));
}

TEST_F(MatchTextsTest, WhoComesLateIsNotToldOfChestsThatHaveLongFallen) {
    CreateObjectEvent chest{.serverObjectID = 10001, .objectType = ObjectType::INGAME_CHEST_AIRDROP};
    // The old chest comes first; otherwise the countdown of the fresh one would still be on the
    // screen. For that one 3.1 s have passed, and 11.9 of 15 are shown as 12.
    for (const bool isOld : {true, false}) {
        chest.startSimulationTime = hub->GetServerTime() - (isOld ? 40.0F : 3.0F);
        hub->objectManager->CreateObjectFromEvent(chest);
        Run(0.1);
        EXPECT_EQ(Sees(":12"), !isOld);
        // A new id makes the next chest another object.
        ++chest.serverObjectID;
    }
}

TEST_F(MatchTextsTest, TheLargeMapDoesNotHideWhySomebodyDied) {
    MinimapManager& map = *hub->minimapManager;
    // Three sizes are passed in turn, so three presses reach the large one from wherever it
    // starts.
    for (int press = 0; press < 3 && !map.IsMinimapExpanded(); ++press)
        map.CycleMinimapMode();
    ASSERT_TRUE(map.IsMinimapExpanded());
    hub->uiManager->ChangeUIState(UIState::DEATH);
    EXPECT_FALSE(map.IsMinimapExpanded());
}

TEST_F(MatchTextsTest, TheSmallMapComesBackWithTheRoomForIt) {
    MinimapManager& map = *hub->minimapManager;
    const auto makeLow = [this](bool isLow) {
        scene.screen.Resize(1280, isLow ? 350 : 720);
        Run(0.1);
    };
    hub->performanceManager->SetInGameFeatureEnabled(InGameFeature::MINIMAP, true);
    map.ShowMiniMap();
    ASSERT_EQ(map.GetSize(), MinimapManager::Size::SMALL);
    // A map driven out by the low screen comes back when there is height again, but one the player
    // has hidden stays hidden.
    for (const MinimapManager::Size size : {MinimapManager::Size::SMALL, MinimapManager::Size::HIDDEN}) {
        if (size == MinimapManager::Size::HIDDEN) map.HideMinimap();
        makeLow(true);
        EXPECT_EQ(map.GetSize(), MinimapManager::Size::HIDDEN);
        makeLow(false);
        EXPECT_EQ(map.GetSize(), size) << "as the player left it";
    }
    map.ShowMiniMap();
    for (const bool staysLarge : {false, true}) {
        makeLow(true);
        // A press on the low screen leads from the hidden map straight to the large one, for which
        // there is room.
        map.CycleMinimapMode();
        ASSERT_TRUE(map.IsMinimapExpanded());
        // Closes the large map again. What returns with the height is then the small one.
        if (!staysLarge) map.CycleMinimapMode();
        makeLow(false);
        EXPECT_EQ(map.GetSize(), staysLarge ? MinimapManager::Size::LARGE : MinimapManager::Size::SMALL);
    }
    // The last round left the map large, and one press more hides it. A change of width alone must
    // not bring it back.
    map.CycleMinimapMode();
    scene.screen.Resize(1300, 720);
    Run(0.1);
    EXPECT_EQ(map.GetSize(), MinimapManager::Size::HIDDEN) << "there was room, and the player wanted none";
}

TEST_F(MatchTextsTest, WhoTakesThePlaceOfABotIsCountedWhileEverybodyWaits) {
    hub->uiManager->ChangeUIState(UIState::WAITING_AREA);
    MetagameManager& roster = *hub->metagameManager;
    int bot = 1;
    // Searches for an id that the rules count as a bot's, instead of relying on a fixed one.
    while (!hub->sharedGameManager->IsAIPlayerId(bot, true))
        ++bot;
    roster.SetSharedPlayerData(2, {});
    roster.SetSharedPlayerData(bot, {});
    Run(0.1);
    EXPECT_TRUE(Sees("1 player (+1 bot)"));
    roster.RemoveSharedPlayerDataByServerObjectID(bot);
    // The roster holds two entries before and after, so a count that only watched its size would
    // miss the change.
    roster.SetSharedPlayerData(3, {});
    Run(0.1);
    EXPECT_TRUE(Sees("2 players (+0 bots)"));
}

// With others the waiting area is there before the server has told its rules.
TEST_F(MatchTextsTest, WhoCanDieWhileWaitingIsToldSo) {
    hub->uiManager->ChangeUIState(UIState::WAITING_AREA);
    hub->sharedGameManager->currentGameMode = NetworkGameMode::WAITING_KILLS;
    // The screen is already open when the rules arrive, so this event has to bring the text up to
    // date.
    hub->NetworkGameStateChangedEvent.Raise(NetworkGameState::WAITING_FOR_PLAYERS, 1);
    EXPECT_TRUE(Sees("Warm up! If you are beaten, you come back."));
}

TEST_F(MatchTextsTest, AnAnnouncementEndsWithItsMatch) {
    hub->playerNews->AnnouncementShown.Raise("Mira has won", "");
    Run(0.1);
    EXPECT_TRUE(Sees("Mira has won"));
    const auto playAgain = [this] {
        hub->uiManager->ChangeUIState(UIState::WAITING_AREA);
        Run(0.1);
    };
    // Passing through the lobby ends the announcement of the match before.
    hub->uiManager->ChangeUIState(UIState::LOBBY);
    playAgain();
    EXPECT_FALSE(Sees("Mira has won"));
    hub->uiManager->ChangeUIState(UIState::LOBBY);
    // This one arrives when the lobby is already open, and must not wait there for the next match.
    hub->playerNews->AnnouncementShown.Raise("Too late", "");
    playAgain();
    EXPECT_FALSE(Sees("Too late"));
}

TEST_F(MatchTextsTest, WhoIsAboutToWinIsNamedAlsoWhenItIsABot) {
    hub->offlineMode = true;
    SharedPlayerDataEvent bot;
    // Only the chosen name is set here, not the user name.
    bot.chosenName = "Mira";
    hub->metagameManager->SetSharedPlayerData(3, bot);
    hub->networkManager->WinConditionTimerUpdatedEvent.Raise(3);
    EXPECT_TRUE(SeesPart("Mira"));
    // An id of 0 says that nobody is about to win any longer.
    hub->networkManager->WinConditionTimerUpdatedEvent.Raise(0);
    EXPECT_FALSE(SeesPart("Mira"));
}

TEST_F(MatchTextsTest, WordsOfThePeopleBehindTheGameGoByThemselves) {
    hub->networkManager->ShowAdminTextEvent.Raise("Back in <b>ten</b> minutes");
    // The tags are shown as they were written, not turned into bold type.
    EXPECT_TRUE(Sees("Back in <b>ten</b> minutes"));
    Run(5.1);
    EXPECT_FALSE(Sees("Back in <b>ten</b> minutes"));
}

TEST_F(MatchTextsTest, ARefusalStaysUntilASecondAfterTheLastOne) {
    const auto refuse = [this](PlayerMessageType message) { hub->playerNews->MessageShown.Raise(message); };
    refuse(PlayerMessageType::NOT_ENOUGH_MANA);
    Run(0.8);
    refuse(PlayerMessageType::NOT_ENOUGH_MANA);
    Run(0.8);
    // 1.6 s after the first refusal but only 0.8 s after the second, which has started the second
    // anew.
    EXPECT_TRUE(Sees("Not enough mana"));
    refuse(PlayerMessageType::CANT_DIG_HERE);
    // Another refusal takes the place of the old one at once.
    EXPECT_FALSE(Sees("Not enough mana"));
    EXPECT_TRUE(Sees("You cannot dig here"));
    Run(1.1);
    EXPECT_FALSE(Sees("You cannot dig here"));
}

TEST_F(MatchTextsTest, AFilmShowsTheFightWithoutItsSurroundings) {
    Enter(NetworkGameMode::HOLD_THE_GOLD, 300);
    SetTimeLeft(125);
    InGameUIControllerNEW& hud = *hub->uiManager->inGameUIController;
    hud.SetHiddenForRecording(true);
    EXPECT_FALSE(Sees("02:05"));
    hud.SetHiddenForRecording(false);
    // The time comes back without a new event, so it was only hidden and not cleared.
    EXPECT_TRUE(Sees("02:05"));
}

}  // namespace
}  // namespace zandrel
