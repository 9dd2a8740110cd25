/*
 * Plays whole matches with fingers, mouse and keys and checks that input begins and ends when it
 * should: across deaths, delays, dialogs, slow frames and changes of device. The player below
 * waits until it is alive; its helpers add one event and run a frame. Fingers are placed by shares
 * of the screen, with walking on the left side and aiming on the right. Most tests then read the
 * input direction, the next attack time or the statistics of a held attack. An unchanged
 * nextAttackTime means that no attack was made.
 */
#include <gtest/gtest.h>

#include "accounts/ABConfigManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/controls/TactraManager.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerNews.h"
#include "client/player/PlayingClient.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Control.h"
#include "engine/ui/Interface.h"
#include "hosting/HostedMatch.h"
#include "rules/abilities/SharedAbilityHandler.h"

namespace zandrel {
namespace {

using Kind = InputEvent::Kind;

// A client whose guardian is already alive, so that input counts from the first event. The delay
// is that of the connection; without one given it is 0.
struct Player : PlayingClient {
    explicit Player(ObjectType guardian, double delay = 0) : PlayingClient(guardian, {.delay = delay}) {
        RunUntil([this] { return IsAlive(); });
    }
    void Touch(Kind kind, Vector2 place) {
        scene.input.Add({.kind = kind, .position = place * scene.screen.Size(), .finger = 1});
        Frame();
    }
    // Sends one half of a click. Whoever sends MOUSE_DOWN must send MOUSE_UP as well, or the
    // button stays held, which some tests want.
    void Click(Kind kind, MouseButton button) {
        scene.input.Add({.kind = kind, .position = scene.screen.Size() * 0.4F, .button = button});
        Frame();
    }
    // A shield that is held up counts as blocking and a stone being readied as charging. A
    // statistic that doesn't exist adds 0, so one sum serves for every guardian here.
    float Held() const {
        return player->Abilities().GetStatisticValueIfExists(StatisticType::BLOCKING, 0) +
               player->Abilities().GetStatisticValueIfExists(StatisticType::CHARGING, 0);
    }
};

TEST(HandsTest, WhatAFingerHoldsEndsWhenItLeavesWhereverThatIs) {
    constexpr Vector2 MIDDLE{0.75F, 0.7F};
    for (const ObjectType guardian : {ObjectType::SHIELD_MAIDEN, ObjectType::ROCK_THROWER}) {
        // The finger is lifted once where it was drawn to and once back where it came down. In the
        // second case the stick points nowhere at the end, and what was held must end all the
        // same.
        for (const Vector2 end : {Vector2{0.8F, 0.7F}, MIDDLE}) {
            SCOPED_TRACE(testing::Message() << static_cast<int>(guardian) << " at " << end.x);
            Player client(guardian);
            client.Touch(Kind::FINGER_DOWN, MIDDLE);
            client.Touch(Kind::FINGER_MOVE, {0.8F, 0.7F});
            client.Run(0.6);
            EXPECT_GT(client.Held(), 0);
            client.Touch(Kind::FINGER_MOVE, end);
            client.Touch(Kind::FINGER_UP, end);
            client.Run(0.5);
            EXPECT_EQ(client.Held(), 0);
        }
    }
}

TEST(HandsTest, AClickIsOverBeforeAFarServerTellsOfTheSpin) {
    Player client(ObjectType::SPINNER, 0.12);
    client.Press(Key::SPACE);
    // Shorter than the delay of 0.12, so the key is up again before the server's word of the spin
    // can arrive. That late word must not leave the player spinning.
    client.Run(0.05);
    client.LetGo(Key::SPACE);
    client.Run(1.5);
    EXPECT_EQ(client.Held(), 0);
}

TEST(HandsTest, AClickRightAfterAChargedAttackBeginsNoOther) {
    Player client(ObjectType::ROCK_THROWER, 0.08);
    client.Press(Key::SPACE);
    client.Run(0.8);
    client.LetGo(Key::SPACE);
    client.Run(0.05);
    // Makes sure that the second press falls into the time the test is about: 0.05 after letting
    // go, while the delay is 0.08.
    ASSERT_TRUE(client.player->releasedChargedAttack);
    const double next = client.player->nextAttackTime;
    client.Press(Key::SPACE);
    client.Run(0.05);
    client.LetGo(Key::SPACE);
    client.Run(0.2);
    EXPECT_EQ(client.player->nextAttackTime, next);
}

TEST(HandsTest, ATapTellsOnWhichSideItWas) {
    for (const bool isToAim : {false, true}) {
        Player client(ObjectType::WIZARD);
        std::vector<bool> taps;
        client.hub->inputManager->Touches().TapRecognizedEvent.Add([&taps](bool aims) { taps.push_back(aims); });
        client.Touch(Kind::FINGER_DOWN, {isToAim ? 0.75F : 0.25F, 0.6F});
        client.Touch(Kind::FINGER_UP, {isToAim ? 0.75F : 0.25F, 0.6F});
        // Comparing the whole list also demands that there was exactly one tap, with false for the
        // left side and true for the right.
        EXPECT_EQ(taps, std::vector{isToAim});
    }
}

TEST(HandsTest, AMouseThatRestsTakesNoThumbsAway) {
    Player client(ObjectType::WIZARD);
    const auto tellMouse = [&client](Vector2 place) {
        client.scene.input.Add({.kind = Kind::MOUSE_MOVE, .position = place});
        client.Frame();
        return client.hub->inputManager->PlaysByTouch();
    };
    // This first message also fixes where the mouse is. The same place told again after the touch
    // is no movement, while a single pixel to the right is one and ends the play by touch.
    EXPECT_FALSE(tellMouse({300, 200}));
    client.Touch(Kind::FINGER_DOWN, {0.25F, 0.6F});
    client.Touch(Kind::FINGER_UP, {0.25F, 0.6F});
    EXPECT_TRUE(tellMouse({300, 200})) << "the window has only come back to the front";
    EXPECT_FALSE(tellMouse({301, 200}));
}

TEST(HandsTest, AFingerThatStaysWalksOnAfterTheDeath) {
    Player client(ObjectType::WIZARD);
    client.Touch(Kind::FINGER_DOWN, {0.2F, 0.4F});
    client.Touch(Kind::FINGER_MOVE, {0.3F, 0.4F});
    // No finger event is sent in this loop. The direction stops with the death and must come back
    // from the finger that is still down, though it doesn't move again.
    for (const UIState state : {UIState::PLAYING, UIState::DEATH, UIState::PLAYING}) {
        client.hub->uiManager->ChangeUIState(state);
        client.Frame();
        EXPECT_EQ(client.hub->inputManager->GetCurrentInputDirection().x > 0, state == UIState::PLAYING);
    }
    client.Touch(Kind::FINGER_UP, {0.3F, 0.4F});
    EXPECT_EQ(client.hub->inputManager->GetCurrentInputDirection(), Vector2{});
}

TEST(HandsTest, AThumbRestsWalksAndTurnsRoundAtOnce) {
    Player client(ObjectType::WIZARD);
    // The course is in pixels of this size. Touch expects shares, so each x is divided by the
    // width and multiplied back there.
    client.scene.screen.Resize(844, 390);
    client.Run(0.2);
    const float width = client.scene.screen.Size().x;
    const struct {
        float x;  // pixels of a phone
        int way;
    } course[] = {{200, 0}, {206, 0}, {195, 0}, {212, 1}, {400, 1}, {395, 1}, {320, -1}, {206, -1}, {268, 0}, {285, 1}};
    Kind kind = Kind::FINGER_DOWN;
    // A thumb 6 pixels from its start rests, one 12 away walks. At 395 it still walks right, since
    // 5 pixels back are too few to turn. At 320 it walks left although it is far to the right of
    // where it came down, so the middle must have followed it to the right. The same happens on
    // the way back: 268 is rest and 285 is right again.
    for (const auto& [x, way] : course) {
        // The first event puts the finger down, each later one moves it.
        client.Touch(std::exchange(kind, Kind::FINGER_MOVE), {x / width, 0.4F});
        const float walks = client.hub->inputManager->GetCurrentInputDirection().x;
        // Gives the sign of the direction as 1, 0 or -1, to be compared with way.
        EXPECT_EQ((walks > 0) - (walks < 0), way) << "at " << x;
    }
}

TEST(HandsTest, AThumbThatWaitsForTheMatchWalksFromItsFirstMoment) {
    TestClient client;
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_TRAINING));
    GameManager& hub = *client.hub;
    // Takes pixels, unlike the helper of the player above, which isn't used here because the test
    // begins before anyone is alive.
    const auto touch = [&client](Kind kind, Vector2 place) {
        client.scene.input.Add({.kind = kind, .position = place, .finger = 1});
        client.Run(0.05);
    };
    const auto isIn = [&hub](UIState state) { return hub.uiManager->uiState == state; };
    ASSERT_TRUE(client.RunUntil([&] { return isIn(UIState::CHOOSING_SPAWN); }));
    touch(Kind::FINGER_DOWN, {200, 200});
    touch(Kind::FINGER_MOVE, {240, 200});
    // While the place is still being chosen the finger moves nobody. It isn't touched again, so
    // the walk seen after PLAYING begins must come from this early draw.
    EXPECT_EQ(hub.inputManager->GetCurrentInputDirection(), Vector2{});
    ASSERT_TRUE(client.RunUntil([&] { return isIn(UIState::PLAYING); }));
    client.Run(0.05);
    EXPECT_GT(hub.inputManager->GetCurrentInputDirection().x, 0);
}

TEST(HandsTest, TheSecondButtonCancelsOrDashesButNotBoth) {
    Player client(ObjectType::WIZARD);
    // Held through both rounds, so that a dash has a direction.
    client.Press(Key::D);
    for (const bool builds : {true, false}) {
        if (builds) client.Press(Key::R);
        client.Frame();
        client.LetGo(Key::R);
        EXPECT_EQ(client.hub->isBuildModeActive, builds);
        // In the first round this click finds build mode open and must only close it. In the
        // second nothing is open, and the same click dashes.
        client.Click(Kind::MOUSE_DOWN, MouseButton::RIGHT);
        client.Frame();
        EXPECT_FALSE(client.hub->isBuildModeActive);
        EXPECT_EQ(client.player->usingDashAbility, !builds);
        client.Click(Kind::MOUSE_UP, MouseButton::RIGHT);
    }
}

TEST(HandsTest, WithSimpleControlsItIsEnoughToStandStill) {
    TestClient client;
    GameManager& hub = *client.hub;
    hub.abConfigManager->SetOverrideString("simplified_controls", "SIMPLIFIED");
    // The override alone is a stored value; raising the event tells those who listen that the
    // configuration is there. Both come before the match begins.
    hub.abConfigManager->Loaded.Raise();
    int refusals = 0;
    hub.playerNews->MessageShown.Add([&refusals](PlayerMessageType) { ++refusals; });
    ASSERT_TRUE(client.Play(NetworkRoomMode::RVB));
    // Nothing is pressed or touched, so an attack time above 0 means that the attack came by
    // itself. The attacks that follow must not bring up a message either.
    EXPECT_TRUE(client.RunUntil([&hub] { return hub.localPlayer->nextAttackTime > 0; }, 10));
    client.Run(3);
    EXPECT_EQ(refusals, 0);
}

TEST(HandsTest, TheAttackKeyMeansWhoeverIsNearestAndTheMouseItsPointer) {
    for (const bool usesKey : {true, false}) {
        Player client(ObjectType::ARCHER);
        const Vector2 place = client.player->Position() + Vector2{-2, 0};
        // The rat is 2 to the left, neither fights nor moves, and the pointer is on the right. It
        // can therefore only vanish if the attack goes for the nearest enemy rather than for the
        // pointer.
        ASSERT_TRUE(client.hub->localServerManager->Match().PlaceEnemy(
            {.type = ObjectType::RAT, .place = ToKess(place), .canAttack = false, .canChase = false}));
        // Searches by type, because the test isn't told the number under which the client knows
        // the rat.
        const auto isThere = [&client] {
            for (const auto& [id, type] : client.hub->allGameObjectTypes) {
                if (type == ObjectType::RAT) return true;
            }
            return false;
        };
        ASSERT_TRUE(client.RunUntil(isThere, 2));
        const Vector2 right = client.scene.screen.Size() * Vector2{0.9F, 0.5F};
        client.scene.input.Add({.kind = Kind::MOUSE_MOVE, .position = right});
        client.Frame();
        if (usesKey) {
            client.Press(Key::SPACE);
        } else {
            client.scene.input.Add({.kind = Kind::MOUSE_DOWN, .position = right, .button = MouseButton::LEFT});
        }
        // RunUntil gives false when the time runs out. The key must fell the rat within 1.5, and
        // the mouse must miss it for as long.
        EXPECT_EQ(client.RunUntil([&] { return !isThere(); }, 1.5), usesKey);
    }
}

TEST(HandsTest, ASlowMachineLosesNoAttack) {
    for (const ObjectType guardian : {ObjectType::ARCHER, ObjectType::ROCK_THROWER}) {
        Player client(guardian);
        const double before = client.player->nextAttackTime;
        // Press and release come before the same frame, as on a machine that draws too seldom to
        // tell them apart. The attack must still happen, and no charge may stay behind.
        client.Press(Key::SPACE);
        client.LetGo(Key::SPACE);
        client.Frame();
        client.Frame();
        EXPECT_NE(client.player->nextAttackTime, before);
        EXPECT_EQ(client.Held(), 0);
    }
}

TEST(HandsTest, WhoeverHoldsTheAttackIsNotBlamedForReloading) {
    for (const bool usesKey : {true, false}) {
        Player client(ObjectType::ARCHER);
        int refusals = 0;
        client.hub->playerNews->MessageShown.Add([&refusals](PlayerMessageType) { ++refusals; });
        // Presses or releases the attack, by key or by mouse, and runs a frame, so that both
        // rounds share the steps below.
        const auto attack = [&](bool begins) {
            if (!usesKey) return client.Click(begins ? Kind::MOUSE_DOWN : Kind::MOUSE_UP, MouseButton::LEFT);
            begins ? client.Press(Key::SPACE) : client.LetGo(Key::SPACE);
            client.Frame();
        };
        attack(true);
        // Long enough for the strength to run out while the attack is held. Waiting for it then is
        // no mistake of the player and brings no message.
        client.Run(8);
        EXPECT_EQ(refusals, 0);
        for (int press = 0; press < 6; ++press) {
            // The attack is still held from above, so it must be let go before a press can count
            // as a new one. At least one of the six presses must be refused with a message.
            attack(false);
            client.Run(0.65);  // when one could strike again, and hasn't the strength
            attack(true);
        }
        EXPECT_GT(refusals, 0) << "a press that does nothing says why";
    }
}

TEST(HandsTest, WhoShootsGoesOnAfterPlacingAWall) {
    Player client(ObjectType::ARCHER);
    // Never released in this test. The held button also places the wall once R has opened build
    // mode, and must go back to shooting afterwards.
    client.Click(Kind::MOUSE_DOWN, MouseButton::LEFT);
    client.Run(1);
    client.Press(Key::R);
    client.Run(1);
    EXPECT_EQ(client.player->numItemsBuilt, 1);
    // Taken only after the wall is built; a later time can't come from the shots before it.
    const double afterWall = client.player->nextAttackTime;
    client.Run(1.5);
    EXPECT_GT(client.player->nextAttackTime, afterWall);
}

TEST(HandsTest, WhoeverPressesBeforeTheComebackAttacksAfterIt) {
    Player client(ObjectType::ARCHER);
    // The wall comes first so that the click below is spent on building. The test then looks at
    // whether the next press attacks again.
    client.Press(Key::R);
    client.Run(0.1);
    client.Click(Kind::MOUSE_DOWN, MouseButton::LEFT);
    client.Click(Kind::MOUSE_UP, MouseButton::LEFT);
    client.Run(0.5);
    ASSERT_EQ(client.player->numItemsBuilt, 1);
    client.player->sharedPlayerComponent->playerState = PlayerState::WAITING_RESPAWN;
    // Pressed while waiting and not released, so the button is still down when the player is alive
    // again. No further press is sent, yet an attack must follow.
    client.Click(Kind::MOUSE_DOWN, MouseButton::LEFT);
    client.player->sharedPlayerComponent->playerState = PlayerState::ALIVE;
    const double before = client.player->nextAttackTime;
    client.Run(1);
    EXPECT_GT(client.player->nextAttackTime, before);
}

TEST(HandsTest, AFingerThatIsLiftedAfterTheDeathShootsNothing) {
    Player client(ObjectType::ARCHER);
    client.Touch(Kind::FINGER_DOWN, {0.75F, 0.7F});
    client.Touch(Kind::FINGER_MOVE, {0.85F, 0.7F});
    // Death comes between drawing and lifting the finger. Lifting it would otherwise release the
    // aimed shot.
    client.player->sharedPlayerComponent->playerState = PlayerState::WAITING_RESPAWN;
    const double before = client.player->nextAttackTime;
    client.Touch(Kind::FINGER_UP, {0.85F, 0.7F});
    EXPECT_EQ(client.player->nextAttackTime, before);
}

TEST(HandsTest, AKeyThatIsBoundInAMatchMovesNobodyUntilItIsLetGo) {
    Player client(ObjectType::WIZARD);
    InputManager& input = *client.hub->inputManager;
    // From here on the next key pressed is taken as the new key for the wall. That is D, which
    // normally walks to the right.
    input.Bindings().WaitForKey(PlayerPrefKey::INPUT_WALL);
    client.Press(Key::D);
    for (int frame = 0; frame < 3; ++frame) {
        client.Frame();
        EXPECT_EQ(input.GetCurrentInputDirection(), Vector2{}) << frame;
    }
    // Only after this release does D count as walking again. Without waiting for it, the player
    // would set off while the key is merely being chosen.
    client.LetGo(Key::D);
    client.Frame();
    client.Frame();
    client.Press(Key::D);
    client.Frame();
    EXPECT_GT(input.GetCurrentInputDirection().x, 0);
}

TEST(HandsTest, AKeyThatIsToBeBoundDoesNothingElse) {
    TestClient client;
    KeyBindings& bindings = client.hub->inputManager->Bindings();
    DialogManager& dialogs = *client.hub->dialogManager;
    // Something that escape would close. It must survive the first stroke, which is bound, and go
    // with the second, when no binding is waited for any more.
    dialogs.ShowOneButton("Settings", "", "OK");
    client.Run(0.5);
    const auto escape = [&client] {
        client.scene.input.Add({.kind = Kind::KEY_DOWN, .key = Key::ESCAPE});
        client.Run(0.1);
        client.scene.input.Add({.kind = Kind::KEY_UP, .key = Key::ESCAPE});
        client.Run(1);
    };
    bindings.WaitForKey(PlayerPrefKey::INPUT_WALL);
    escape();
    EXPECT_EQ(bindings.PendingKeyFor(PlayerPrefKey::INPUT_WALL), Key::ESCAPE);
    EXPECT_EQ(dialogs.CloseablesCount(), 1);
    escape();
    EXPECT_EQ(dialogs.CloseablesCount(), 0);
}

TEST(HandsTest, KeysBelongToADialogWhileOneIsOpen) {
    Player client(ObjectType::WIZARD);
    // Stays down until the end. The dialog must stop the walk, and closing it must let the walk go
    // on without a new press.
    client.Press(Key::D);
    client.Frame();
    ASSERT_GT(client.hub->inputManager->GetCurrentInputDirection().x, 0);
    std::string answer;
    client.hub->dialogManager->ShowTwoButton(
        "Leave?", "", "Stay", [&] { answer += "stay "; }, "Leave", [&] { answer += "leave "; }, {});
    client.Run(0.5);
    EXPECT_EQ(client.hub->inputManager->GetCurrentInputDirection(), Vector2{});
    const auto stroke = [&client](Key key) {
        client.Press(key);
        client.Frame();
        client.LetGo(key);
        client.Frame();
    };
    // The cross in the corner is one of the three.
    for (int tabs = 0; tabs < 3 && answer.empty(); ++tabs) {
        stroke(Key::TAB);
        const Control* chosen = client.scene.System<Interface>().Focus();
        ASSERT_TRUE(chosen);
        // Return is pressed on whatever has the focus unless that is the cross, which would close
        // the dialog without an answer. With three controls, three tabs are enough to come upon
        // one of the two buttons.
        if (chosen->object.name.find("Close") == std::string::npos) stroke(Key::RETURN);
    }
    EXPECT_FALSE(answer.empty());
    client.Run(0.5);
    // The return key that answers the dialog must not open anything else in the same stroke, hence
    // no closeable may be left.
    EXPECT_EQ(client.hub->dialogManager->CloseablesCount(), 0) << "the chat stays closed";
    EXPECT_GT(client.hub->inputManager->GetCurrentInputDirection().x, 0);
}

}  // namespace
}  // namespace zandrel
