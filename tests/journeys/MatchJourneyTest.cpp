/*
 * Plays matches on one client through its screen, and checks both the words shown and the game
 * state kept in the hub. Most tests click their way from home into the waiting area and then let
 * time pass, so the length of each Run decides at which station a picture is taken or a click
 * lands. Two tests start a mode directly on the client instead. The fixture turns places beside
 * the player into pixels and looks up which kinds of objects the server has told of, because
 * neither can be found by words.
 */
#include "Journey.h"
#include "client/arena/ClientCameraManager.h"
#include "client/hud/DeathUIManager.h"
#include "client/hud/EmoteUI.h"
#include "client/hud/QuickChatUI.h"
#include "client/hud/TopLeftPanelUI.h"
#include "client/player/PlayerHandler.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/UIManager.h"
#include "engine/draw/Camera.h"

namespace zandrel {
namespace {

struct MatchJourney : Journey {
    /// Into the waiting area, with something to throw.
    void BeginWithABomb() {
        // Set before the click, so that the wish is already there when the match is entered.
        client.hub->desiredAbilityType = AbilityType::THROWABLE_BOMB;
        Click("Play");
        Run(6);
    }
    // Worked out from where the player and the camera are at the moment of the call, so ask again
    // after time has passed instead of keeping the result. {-1, 0} is one unit of the world from
    // the player, against the x axis.
    Vector2 Beside(Vector2 way) const {
        return client.hub->cameraManager->mainCamera->WorldToScreen(client.hub->localPlayer->Position() + way);
    }
    /// As the server has told.
    bool Exists(ObjectType type) const {
        for (const auto& [id, known] : client.hub->allGameObjectTypes) {
            if (known == type) return true;
        }
        return false;
    }
};

// Compares no state: it fails when Play is not found or when a picture shows letters that are too
// small.
TEST_F(MatchJourney, ANewPlayerWalksAmongBots) {
    TakePicture("start");
    Click("Play");
    Run(5);
    TakePicture("waiting");
    Hold(Key::RIGHT, 2);
    TakePicture("walked");
    Run(70);
    TakePictureInEachShape("playing");
}

TEST_F(MatchJourney, WhoIsOutWatchesTheEndAndPlaysAgain) {
    Click("Play");
    Await("Watch", 300);
    // At 1.3 seconds the button can already be found but must not work yet: 0.7 seconds after the
    // click, 2 seconds after Watch appeared, the state must still be that of the running match.
    Run(1.3);
    Click("Play again");  // by a thumb that still dashes away
    Run(0.7);
    EXPECT_EQ(client.hub->gameState, GameState::OFFLINE_PLAYING);
    TakePictureInEachShape("out");
    // The same object is clicked twice, first to make the card small and then to bring it back,
    // after which Defeated must be readable again.
    const SceneObject& size = *FindPart<DeathUIManager>()->object.FindChild("Card")->FindChild("Size");
    ClickAt(PlaceOf(size));
    Run(0.5);
    TakePictureInEachShape("out-small");
    ClickAt(PlaceOf(size));
    Run(0.5);
    EXPECT_TRUE(Sees("Defeated"));
    Click("Watch");
    Run(3);
    TakePicture("watching");
    Await("The match is over", 300);
    // Comes as soon as the words appear and must change nothing, because the next Continue fails
    // the test if its button has gone.
    Click("Continue");  // by a thumb that still attacks
    Run(2);
    TakePictureInEachShape("over");
    Click("Continue");
    // Has to be ignored as well, or the Play again below would find no words to click. That later
    // click is the one that leads into the next waiting area.
    Click("Play again");  // by somebody who only wanted to go on
    Run(2);
    TakePictureInEachShape("rewards");
    Click("Play again");
    Run(5);
    EXPECT_EQ(client.hub->gameState, GameState::OFFLINE_WAITING_FOR_PLAYERS);
    EXPECT_FALSE(Sees("Play again"));
}

TEST_F(MatchJourney, AbilitiesAreUsedByMouseAndKeys) {
    BeginWithABomb();
    Press(Key::R);
    PointAt(Beside({-1, 0}));
    Run(0.3);
    TakePicture("building");
    ClickAt(Beside({-1, 0}));
    Run(1);
    EXPECT_EQ(client.hub->localPlayer->numItemsBuilt, 1);
    Click("12");  // what a bomb costs
    // The pointer rests there before the picture, so that the aim is in it; the click then goes to
    // the same place in the world, worked out anew.
    PointAt(Beside({4, -1}));
    Run(0.3);
    TakePicture("aiming");
    ClickAt(Beside({4, -1}));
    EXPECT_TRUE(client.RunUntil([&] { return Exists(ObjectType::THROWABLE_BOMB); }, 1));
    Run(0.3);
    TakePicture("cooldown");
}

TEST_F(MatchJourney, AbilitiesAreUsedByTwoThumbs) {
    SetScreen(844, 390);
    BeginWithABomb();
    // Finger 1 stays down, 30 pixels left of where it began, until the test ends. Building and
    // throwing are therefore done by finger 2 while the other thumb is still walking.
    TouchAndDraw({120, 110}, {90, 110}, 1);
    TouchAndDraw({630, 126}, {590, 126}, 2);
    TakePicture("building-by-touch");
    // Lifting is what builds, so it has to name the place at which the finger came to rest.
    LiftFinger({590, 126}, 2);
    Run(1);
    EXPECT_EQ(client.hub->localPlayer->numItemsBuilt, 1);
    TouchAndDraw({665, 187}, {665, 150}, 2);
    TakePicture("aiming-by-touch");
    LiftFinger({665, 150}, 2);
    EXPECT_TRUE(client.RunUntil([&] { return Exists(ObjectType::THROWABLE_BOMB); }, 1));
}

TEST_F(MatchJourney, PlayersTalkInPicturesAndPhrases) {
    BeginWithABomb();
    OpenSheet<TopLeftPanelUI>();
    TakePictureInEachShape("menu");
    OpenSheet<EmoteUI>();
    TakePicture("emotes");
    OpenSheet<QuickChatUI>();
    TakePictureInEachShape("quick-chat");
    Click("Watch out!");
    Run(0.7);
    // The two checks belong together: an open sheet would show these words too, so they prove
    // speech only when the sheet's other phrase is gone.
    EXPECT_TRUE(Sees("Watch out!")) << "over the player's own head";
    EXPECT_FALSE(Sees("Good game!")) << "the sheet has closed";
    TakePicture("said");
}

TEST_F(MatchJourney, EscapeAsksBeforeItLeaves) {
    Click("Play");
    Run(5);
    // The first press asks and the second takes the question back, so half a second later it must
    // not be there. The third asks again.
    Press(Key::ESCAPE);
    Press(Key::ESCAPE);
    Run(0.5);
    EXPECT_FALSE(Sees("Leaving already?"));
    Press(Key::ESCAPE);
    Run(0.5);
    TakePicture("leaving");
    Click("Lobby");
    Run(0.5);
    EXPECT_TRUE(Sees("Play"));
    EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
}

TEST_F(MatchJourney, WhoLeavesIsToldWhatItCosts) {
    // Leaves the question open, so whoever calls this has to answer it with Cancel or Lobby before
    // going on.
    const auto expectQuestion = [this](const char* costs, const char* picture) {
        Press(Key::ESCAPE);
        Run(0.5);
        EXPECT_TRUE(Sees(costs));
        TakePictureInEachShape(picture);
    };
    expectQuestion("Nothing is lost. See you soon!", "leaving-home");
    Click("Cancel");
    const struct {
        NetworkRoomMode mode;
        const char* costs;
        const char* picture;
    } cases[] = {
        {NetworkRoomMode::RVB, "If you leave this match now, you get no reward and may lose medals.", "leaving-match"},
        {NetworkRoomMode::DEFENSE,
         "If you leave now, the waves to come bring you nothing. The keys you have won stay yours.", "leaving-defense"},
    };
    for (const auto& [mode, costs, picture] : cases) {
        // Each round needs a client that is in no match, which is why the loop ends by clicking
        // Lobby.
        ASSERT_TRUE(client.Play(mode));
        ASSERT_TRUE(client.RunUntil([this] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
        Run(5);
        expectQuestion(costs, picture);
        Click("Lobby");
        Run(1);
    }
}

TEST_F(MatchJourney, ADefenseBeginsAndEndsWithAllWhoTakePart) {
    ASSERT_TRUE(client.Play(NetworkRoomMode::DEFENSE));
    ASSERT_TRUE(client.RunUntil([this] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    Run(0.5);
    TakePicture("defense-begins");
    // The ending is called up directly instead of being played for.
    client.hub->uiManager->ChangeUIState(UIState::ENDING_SCREEN);
    Run(3);
    TakePictureInEachShape("defense-over");
}

TEST_F(MatchJourney, AnotherGuardianAndAnotherModeAreKept) {
    TakePicture("home");
    SetScreen(844, 390);
    Run(0.1);
    TakePicture("home");
    SetScreen(1280, 720);
    Run(0.1);
    // Set before the modes are opened, so that the defence has a stage to offer.
    client.hub->configManager->gameConfig.defenseStages = {"valley"};
    Click("Battle Royale");
    Run(0.5);
    TakePicture("modes");
    Click("All together");
    Run(0.5);
    EXPECT_TRUE(Sees("Crystal Defence"));
    Click("Play");
    Run(0.5);
    TakePicture("way-into-a-match");
    Run(4);
    TakePicture("waiting-for-defense");
    EXPECT_EQ(client.hub->gameState, GameState::OFFLINE_WAITING_FOR_PLAYERS);
}

}  // namespace
}  // namespace zandrel
