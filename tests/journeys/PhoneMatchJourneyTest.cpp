/*
 * Plays matches of several modes by touch and takes pictures of what the player meets, from the
 * wait for others to the results. Begin starts a match and runs it until the player is in it; the
 * tests then step on through words on the screen or through the managers behind client.hub. One
 * client serves a whole test, so a test that goes through several modes leaves each match before
 * it begins the next.
 */
#include <string>
#include <utility>

#include "Journey.h"
#include "client/hud/ClientDefenseModeManager.h"
#include "client/hud/DeathUIManager.h"
#include "client/hud/InstructionPanelManager.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/OverheadPanels.h"
#include "client/hud/QuickChatUI.h"
#include "client/hud/TopLeftPanelUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/map/MinimapManager.h"
#include "client/map/SmallMap.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

/// Somebody who plays whole matches by touch: on the narrowest phone, on one with a camera in its glass, on a tablet.
struct PhoneMatchJourney : Journey {
    using Journey::Run;

    PhoneMatchJourney() {
        // The size comes before the touch, so that NOWHERE, near the middle of 667 in width, is a
        // place on this screen.
        SetScreen(667, 375);
        Touch(NOWHERE);
    }

    void TakePictures(const std::string& name) { TakePicturesByTouch(name, *this); }
    void ShowSheets(const std::string& when) {
        OnEachGlass(*this, [&] {
            TakePictureByTouch(when);
            TouchSheet<TopLeftPanelUI>();
            TakePictureByTouch(when + "-menu");
            TouchSheet<QuickChatUI>();
            TakePictureByTouch(when + "-talk");
            // No picture follows this second touch of the same sheet. It is there for what comes
            // next: the following glass, or the caller, goes on without the talk in front.
            TouchSheet<QuickChatUI>();
        });
    }
    // Waits in two steps, since the match can run before its UI has come to PLAYING: first for the
    // state of the game, then for that of the UI. A failed ASSERT here fails the test but returns
    // from Begin alone.
    void Begin(NetworkRoomMode mode) {
        ASSERT_TRUE(client.Play(mode));
        ASSERT_TRUE(client.RunUntil([this] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
        Run(1);
        ASSERT_TRUE(client.RunUntil([this] { return client.hub->uiManager->uiState == UIState::PLAYING; }, 30));
        Run(3);
    }

    static constexpr Vector2 NOWHERE{330, 20};
};

// Does without Begin, which would run past both moments that are wanted here: the wait for other
// players and the choice of a place to start.
TEST_F(PhoneMatchJourney, WhileOneWaits) {
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    Run(3);
    ShowSheets("phone-waiting");
    ASSERT_TRUE(client.RunUntil([this] { return client.hub->uiManager->uiState == UIState::CHOOSING_SPAWN; }, 120));
    Run(1);
    TakePictures("phone-start");
}

TEST_F(PhoneMatchJourney, EachModeIsPlayed) {
    const struct {
        NetworkRoomMode mode;
        const char* name;
    } modes[] = {{NetworkRoomMode::ROYALE_MODE, "phone-royale"},
                 {NetworkRoomMode::HOLD_THE_GOLD, "phone-gold"},
                 {NetworkRoomMode::DEFENSE, "phone-defense"},
                 {NetworkRoomMode::RVB, "phone-rvb"}};
    for (const auto& [mode, name] : modes) {
        Begin(mode);
        ShowSheets(name);
        client.hub->LeaveGame();
        // Gives the lobby time to come back before the next round calls Play on the same client.
        Run(1);
    }
}

TEST_F(PhoneMatchJourney, AWonWaveIsToldAboveTheFight) {
    Begin(NetworkRoomMode::DEFENSE);
    Run(8);  // until nothing else is announced
    auto& waves = *client.hub->object.FindBelow<ClientDefenseModeManager>(SceneObject::Finding::ALL);
    // A copy of the running phase, of which two fields are changed. The rest stays as the match
    // has it, and no wave has to be won for the picture.
    SetDefenseModeStateEvent won = waves.Phase();
    won.defenseModeState = DefenseModeState::RESULTS;
    won.score = 12'345;
    waves.ConsumeSetDefenseModeStateEvent(won);
    TakePictures("phone-wave-won");
}

TEST_F(PhoneMatchJourney, WhatAWaveAnnouncesEndsAboveOnesName) {
    Begin(NetworkRoomMode::DEFENSE);
    auto& waves = *client.hub->object.FindBelow<ClientDefenseModeManager>(SceneObject::Finding::ALL);
    // Taken once before the glasses, so that each round announces the same phase again, however
    // far the match has moved on by then.
    const SetDefenseModeStateEvent phase = waves.Phase();
    OnEachGlass(*this, [&] {
        waves.ConsumeSetDefenseModeStateEvent(phase);
        Run(1);
        TakePictureByTouch("phone-wave-comes");
        const auto* announcement = FindPart<InstructionPanelManager>();
        const MovingObjectUI* own = client.hub->overheadPanels->FindPanel(client.hub->localPlayer->ServerObjectID());
        // Both are looked up anew on each glass and may be null. The ASSERT returns from the
        // lambda before either is used.
        ASSERT_TRUE(announcement && own);
        // Both heights are compared in pixels of the screen: the corner lies in the world and goes
        // through the canvas of the announcement first.
        const Vector2 corner = announcement->object.FindRect()->WorldCorners()[0];
        EXPECT_GT(announcement->object.FindInParents<Canvas>()->WorldToScreen(corner).y,
                  PlaceOf(own->playerNameText->object).y);
    });
}

TEST_F(PhoneMatchJourney, TheMapFillsTheGlassUntilItIsTouched) {
    Begin(NetworkRoomMode::ROYALE_MODE);
    OnEachGlass(*this, [this] {
        MinimapManager& map = *client.hub->minimapManager;
        // Touches the button of the small map for as long as the size is another one. The number
        // of touches is left open, because a round begins with whatever size the map has by then.
        while (map.GetSize() != MinimapManager::Size::LARGE)
            Touch(PlaceOf(FindPart<SmallMap>()->object.FindBelow<Button>(SceneObject::Finding::ACTIVE)->object));
        TakePictureByTouch("phone-map");
        // The middle of the current glass, such as 333.5 and 187.5 on one of 667 by 375. A fixed
        // place would miss it on the others.
        Touch({client.scene.screen.Size().x / 2, client.scene.screen.Size().y / 2});
        EXPECT_FALSE(map.IsMinimapExpanded());
    });
}

TEST_F(PhoneMatchJourney, LeavingIsAsked) {
    // The first element spells out std::pair, which gives the whole list its type; the second can
    // then do with braces.
    for (const auto& [mode, name] :
         {std::pair{NetworkRoomMode::RVB, "phone-leaving-rvb"}, {NetworkRoomMode::DEFENSE, "phone-leaving-defense"}}) {
        Begin(mode);
        TouchSheet<TopLeftPanelUI>();
        Tap("Leave");
        Run(0.5);
        TakePictures(name);
        Tap("Lobby");
        Run(1);
        EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
        // Goes back to the size of the constructor, so that the next mode begins there whatever
        // screen the pictures ended on.
        SetScreen(667, 375);
    }
}

TEST_F(PhoneMatchJourney, EachModeEndsWithItsResults) {
    const struct {
        NetworkRoomMode mode;
        int teamSize;
        const char* name;
    } modes[] = {{NetworkRoomMode::HOLD_THE_GOLD, 1, "phone-gold"},
                 {NetworkRoomMode::DEFENSE, 1, "phone-defense"},
                 {NetworkRoomMode::RVB, 1, "phone-rvb"},
                 {NetworkRoomMode::ROYALE_MODE, 3, "phone-trio"}};
    for (const auto& [mode, teamSize, name] : modes) {
        SCOPED_TRACE(name);
        // The size of the team has to be set beforehand, as Begin hands on nothing but the mode.
        client.hub->lobbyUIManager->SetDesiredMode({mode, teamSize, ""});
        Begin(mode);
        // The result is left unchecked on purpose of the flow: a player who is not out within 200
        // is pictured as they are, and the match still has to reach its ending screen below.
        client.RunUntil([this] { return client.hub->uiManager->uiState == UIState::DEATH; }, 200);
        Run(2);
        TakePictures(std::string(name) + "-out");
        EXPECT_TRUE(client.RunUntil([this] { return client.hub->gameState == GameState::ENDING_SCREEN; }, 900));
        Run(3);
        TakePictures(std::string(name) + "-over");
        client.hub->LeaveGame();
        Run(1);
        SetScreen(667, 375);
    }
}

TEST_F(PhoneMatchJourney, ToTheEnd) {
    Begin(NetworkRoomMode::ROYALE_MODE);
    Await("Watch", 300);
    Run(2);
    TakePictures("phone-out");
    // Touches the part named Size on the card that tells of the defeat; the picture after it shows
    // the card in its other size, before watching begins.
    Touch(PlaceOf(*FindPart<DeathUIManager>()->object.FindChild("Card")->FindChild("Size")));
    Run(0.5);
    TakePictures("phone-out-small");
    Click("Watch");
    Run(3);
    TakePictures("phone-watching");
    Await("The match is over", 300);
    Run(2);
    TakePictures("phone-over");
    Click("Continue");
    Run(2);
    TakePictures("phone-rewards");
}

}  // namespace
}  // namespace zandrel
