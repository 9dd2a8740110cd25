/*
 * Plays a wizard's ability bar by mouse, finger and keys, and checks what the buttons show,
 * choose, build, drink and drop. The owner below starts a match with a bomb and a potion; its
 * helpers feed events into the scene's input and run a frame after each step, so that press, move
 * and release are seen one after the other. In its bar the dash is at index 0, the wall at 1, the
 * bomb at 3, the potion at 4, and 5 is free. Results are read from the player, the hub and the
 * buttons, mostly by comparing nextAttackTime before and after.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "SmallConfiguration.h"
#include "client/ChangedContent.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/controls/InputManager.h"
#include "client/hud/AbilityButtonNEW.h"
#include "client/hud/AbilityButtonPanelNEW.h"
#include "client/player/PlayingClient.h"
#include "client/tutorial/TutorialManager.h"
#include "engine/draw/Screen.h"
#include "engine/input/InputScript.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Canvas.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

using enum AbilityType;

/// A wizard who has brought a bomb and found a potion.
struct Owner : PlayingClient {
    Owner() : PlayingClient(ObjectType::WIZARD, {}) {
        // The base class has already begun a match, without the bomb. The wish must be set before
        // the next one starts, and player must then be pointed at the local player of the new
        // match.
        hub->LeaveGame();
        hub->desiredAbilityType = THROWABLE_BOMB;
        // The qualification is needed: the Play below, which takes a script, hides the inherited
        // one.
        TestClient::Play(NetworkRoomMode::RVB);
        player = hub->localPlayer;
        RunUntil([this] { return IsAlive() && player->Abilities().DoesHaveAbility(THROWABLE_BOMB, 0); });
        player->Abilities().AddAbilityToCurrentAbilities(HEALTH_POTION, 1, 3);
        Run(0.5);
    }
    AbilityButtonNEW& Button(int index) const {
        return *hub->abilityButtonUIManager->abilityButtonPanel->FindButton(index);
    }
    std::vector<AbilityType> Shown() const {
        std::vector<AbilityType> all;
        for (const int index : {0, 1, 3, 4, 5})
            all.push_back(Button(index).abilityType);
        return all;
    }
    // Goes from the middle of the button's own rectangle to the world and from there through the
    // canvas to screen pixels. The result holds for the present layout only; after a change
    // between mouse and touch it must be asked for again.
    Vector2 PlaceOf(int index) const {
        const SceneObject& button = Button(index).object;
        return button.FindInParents<Canvas>()->WorldToScreen(
            button.transform.ToWorld(button.FindRect()->Area().Centre()));
    }
    // Each step gets its own frame, and one more frame follows the last step.
    void Play(InputScript& script) {
        while (!script.IsDone()) {
            script.Step();
            Frame();
        }
        Frame();
    }
    void Click(int index, MouseButton button = MouseButton::LEFT) {
        InputScript script(scene.input);
        Play(script.Click(PlaceOf(index), button));
    }
    void Mouse(InputEvent::Kind kind, Vector2 place) {
        scene.input.Add({.kind = kind, .position = place, .button = MouseButton::LEFT});
        Frame();
    }
    void Draw(int index, Vector2 way, Vector2 from) {
        InputScript script(scene.input);
        // The tap must come before the places are worked out, since the buttons move when touch
        // takes over. The finger then goes from the middle plus from to the middle plus from plus
        // way.
        Play(script.Tap({1, 1}));  // from now on it is played by touch
        Play(script.Drag(PlaceOf(index) + from, PlaceOf(index) + from + way, 40));
    }
};

TEST(AbilityBarTest, EachAbilityKeepsItsPlaceAndAFreeOneIsTakenFirst) {
    Owner client;
    EXPECT_EQ(client.Shown(), (std::vector{DASH, WALL, THROWABLE_BOMB, HEALTH_POTION, UNINITIALIZED}));
    client.player->Abilities().RemoveAbilityFromCurrentAbilities(THROWABLE_BOMB);
    client.Frame();
    // The potion doesn't move up into the gap. The turret added next goes to index 3, the first
    // free place, and not to 5, which is free as well.
    EXPECT_EQ(client.Shown(), (std::vector{DASH, WALL, UNINITIALIZED, HEALTH_POTION, UNINITIALIZED}));
    client.player->Abilities().AddAbilityToCurrentAbilities(TURRET, 1, 0);
    client.Frame();
    EXPECT_EQ(client.Shown(), (std::vector{DASH, WALL, TURRET, HEALTH_POTION, UNINITIALIZED}));
    client.hub->tutorialManager->SetAbilitiesWhitelist({TURRET});
    client.Frame();
    // The list names the turret alone, yet dash and wall stay; it is the potion that vanishes from
    // the bar.
    EXPECT_EQ(client.Shown(), (std::vector{DASH, WALL, TURRET, UNINITIALIZED, UNINITIALIZED}))
        << "as a lesson wants it";
}

TEST(AbilityBarTest, ItIsAsBeforeForWhoTouchesTheScreenOnceAndGoesOnWithKeys) {
    Owner client;
    const auto places = [&] {
        // Whole pixels, so that the layouts can be compared exactly without stumbling over tiny
        // differences of floats.
        std::vector<long> pixels;
        for (const int index : {0, 1, 3, 4, 5}) {
            pixels.push_back(std::lround(client.PlaceOf(index).x));
            pixels.push_back(std::lround(client.PlaceOf(index).y));
        }
        return pixels;
    };
    const std::vector<long> before = places();
    InputScript script(client.scene.input);
    client.Play(script.Tap({1, 1}).Wait(10));
    EXPECT_NE(places(), before);
    // A key press is enough to bring the old layout back; no mouse is moved here.
    client.Play(script.Press(Key::W).Wait(10));
    EXPECT_EQ(places(), before);
}

TEST(AbilityBarTest, AClickDoesWhatTheKeyDoes) {
    for (const bool clicks : {true, false}) {
        Owner client;
        // Both rounds go through the same expectations: index 3 belongs to key 1, index 1 to R and
        // index 4 to key 2.
        const auto use = [&](int index, Key key) {
            if (clicks) return client.Click(index);
            client.Press(key);
            client.Frame();
            client.LetGo(key);
            client.Frame();
        };
        use(3, Key{'1'});
        EXPECT_EQ(client.player->nextShotAbility, THROWABLE_BOMB);
        use(1, Key::R);
        EXPECT_TRUE(client.player->IsBuilding(WALL));
        // Choosing the wall gives up the bomb chosen just before, so that two things are never
        // aimed at once here.
        EXPECT_EQ(client.player->nextShotAbility, UNINITIALIZED) << "one thing at a time";
        use(4, Key{'2'});
        EXPECT_EQ(client.player->Abilities().GetCastingAbility(), HEALTH_POTION) << "drunk at once";
    }
}

TEST(AbilityBarTest, TheAttackKeyThatIsHeldGoesOnAfterClicks) {
    Owner client;
    client.Press(Key::SPACE);
    client.Run(0.5);
    client.Click(1);
    client.Click(1);  // builds nothing after all
    client.Run(0.5);
    // Taken after the clicks. The space key has been down since the start and isn't pressed again,
    // so a later attack time can only come from the key still being held.
    const float before = client.player->nextAttackTime;
    client.Run(1.5);
    EXPECT_GT(client.player->nextAttackTime, before);
}

TEST(AbilityBarTest, NoClickAtTheBarIsLost) {
    enum Outcome { NOTHING, CHOSEN, SHOT };
    const struct {
        const char* name;
        Outcome outcome;
        int button;
        Vector2 from;  // from the middle of the button
        Vector2 to;
        int clicks = 1;
    } cases[] = {
        {"its middle", CHOSEN, 3, {}, {}},
        {"a hand that trembles at its rim", CHOSEN, 3, {36, 0}, {39, 0}},
        {"a hand that changes its mind", NOTHING, 3, {}, {100, 300}},
        {"twice", CHOSEN, 3, {}, {}, 2},
        {"its key, which hangs out above", SHOT, 3, {-34, 42}, {-34, 42}},
        {"the gap beside it", SHOT, 3, {-48, 0}, {-48, 0}},
        {"an empty place", SHOT, 5, {}, {}},
    };
    // The offsets are pixels from the button's middle. A press at 36 that is released at 39 still
    // chooses, one released at 100, 300 does nothing, and one at 48 to the left misses the button
    // and is a shot. Two clicks leave the bomb chosen: the second neither shoots nor takes the
    // choice back.
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Owner client;
        const double before = client.player->nextAttackTime;
        const Vector2 place = client.PlaceOf(expected.button);
        for (int click = 0; click < expected.clicks; ++click) {
            client.Mouse(InputEvent::Kind::MOUSE_DOWN, place + expected.from);
            client.Run(0.1);
            client.Mouse(InputEvent::Kind::MOUSE_MOVE, place + expected.to);
            client.Mouse(InputEvent::Kind::MOUSE_UP, place + expected.to);
        }
        const bool hasShot = client.player->nextAttackTime != before;
        // The shot is asked about first, so a click that shoots counts as SHOT whatever is chosen
        // afterwards.
        EXPECT_EQ(hasShot                                            ? SHOT
                  : client.player->nextShotAbility == THROWABLE_BOMB ? CHOSEN
                                                                     : NOTHING,
                  expected.outcome);
    }
}

TEST(AbilityBarTest, AWallIsBuiltByASecondClickButNotByAMouseThatLeaves) {
    Owner client;
    const Vector2 place = client.PlaceOf(1);
    client.Mouse(InputEvent::Kind::MOUSE_DOWN, place);
    // Released 200 pixels away, the press is no click and opens nothing. Of the two real clicks
    // after it, the first begins building and the second places exactly one wall.
    client.Mouse(InputEvent::Kind::MOUSE_MOVE, place + Vector2{0, 200});
    client.Mouse(InputEvent::Kind::MOUSE_UP, place + Vector2{0, 200});
    EXPECT_FALSE(client.player->IsBuilding(WALL));
    client.Click(1);
    EXPECT_TRUE(client.player->IsBuilding(WALL));
    client.Click(1);
    client.Run(0.5);
    EXPECT_EQ(client.player->numItemsBuilt, 1);
}

TEST(AbilityBarTest, AFingerThatTapsTheWallTooEarlyDoesNotShoot) {
    Owner client;
    InputScript script(client.scene.input);
    client.Play(script.Tap({1, 1}));
    // Set by hand, so that the tap reaches the wall while the player can't build yet. It must not
    // fall through to an attack, nor leave build mode waiting for later.
    client.player->sharedPlayerComponent->playerState = PlayerState::SPAWNING;
    const double before = client.player->nextAttackTime;
    client.Play(script.Tap(client.PlaceOf(1)));
    EXPECT_EQ(client.player->nextAttackTime, before);
    EXPECT_FALSE(client.hub->isBuildModeActive) << "the next attack is none";
}

TEST(AbilityBarTest, WhatWasDrunkIsGoneFromTheBottle) {
    Owner client;
    // The potion must be the brought ability here, which puts it at index 3 instead of 4. The
    // match is begun anew as in the constructor, and abilities is bound only after player points
    // to the new one.
    client.hub->LeaveGame();
    client.hub->desiredAbilityType = HEALTH_POTION;
    client.TestClient::Play(NetworkRoomMode::RVB);
    client.player = client.hub->localPlayer;
    const SharedAbilityHandler& abilities = client.player->Abilities();
    client.RunUntil([&] { return client.IsAlive() && abilities.DoesHaveAbility(HEALTH_POTION, 0); });
    client.Run(0.5);
    client.Click(3);
    EXPECT_EQ(abilities.GetUsesRemainingForAbility(HEALTH_POTION), 3) << "not yet at the mouth";
    // The use is counted when the drink takes effect, not at the click: 3 right after it, 2 once
    // this time has passed, and by then the cooldown runs.
    client.Run(1.5);
    EXPECT_EQ(abilities.GetUsesRemainingForAbility(HEALTH_POTION), 2);
    EXPECT_GT(abilities.GetCurrentCooldownForAbility(HEALTH_POTION), 0);
}

TEST(AbilityBarTest, OnlyWhatWasFoundCanBeDropped) {
    Owner client;
    client.Click(1, MouseButton::RIGHT);
    client.Click(3, MouseButton::RIGHT);
    // The drop takes a while to show, hence the wait. The wall got the same right click and must
    // still be at index 1 afterwards.
    EXPECT_TRUE(client.RunUntil([&] { return !client.player->Abilities().DoesHaveAbility(THROWABLE_BOMB, 0); }, 1));
    client.Run(0.2);
    EXPECT_EQ(client.Button(1).abilityType, WALL);
    EXPECT_TRUE(client.Button(3).IsEmpty());
}

TEST(AbilityBarTest, WhatIsGoneIsNoLongerChosen) {
    Owner client;
    client.Click(3);
    ASSERT_EQ(client.player->nextShotAbility, THROWABLE_BOMB);
    client.Click(3, MouseButton::RIGHT);
    client.Run(0.5);
    EXPECT_EQ(client.player->nextShotAbility, UNINITIALIZED) << "it was dropped";
}

TEST(AbilityBarTest, WhatIsAimedEndsWithTheMatch) {
    // Index 1 switches on build mode and index 3 the mode for the next shot. Leaving must end both
    // at once, without a frame in between.
    for (const int index : {1, 3}) {
        Owner client;
        const auto isAiming = [&] { return client.hub->isBuildModeActive || client.hub->isNextShotModeActive; };
        client.Click(index);
        EXPECT_TRUE(isAiming());
        client.hub->LeaveGame();
        EXPECT_FALSE(isAiming());
    }
}

TEST(AbilityBarTest, ABombUnderAnotherNameIsAimed) {
    // Declared before the machine, and so destroyed after it: the folder the machine was given
    // belongs to this object.
    const ChangedContent content;
    ::Configuration::Configuration rules = content.original;
    DefinitionOf(rules, THROWABLE_BOMB).set_abilitytype(TURRET_STRONG);  // which has no entry
    content.Write(rules);
    TestMachine machine(content.folder.Path());
    GameManager& hub = StartClient(machine.scene, machine.services);
    EXPECT_TRUE(hub.abilityButtonUIManager->UseNextShotMode(TURRET_STRONG)) << "its button asks where to";
    EXPECT_TRUE(hub.sharedGameManager->gameData->DoesAbilityRequirePreciseAim(TURRET_STRONG)) << "it lands there";
    // The hub goes first, while the scene and the services it was started with still exist.
    hub.object.DestroyNow();
}

TEST(AbilityBarTest, AFingerThatIsTakenAwayAimsNoMore) {
    Owner client;
    InputScript script(client.scene.input);
    client.Play(script.Tap({1, 1}));
    const Vector2 place = client.PlaceOf(1);
    const auto add = [&](InputEvent::Kind kind, Vector2 where) {
        client.scene.input.Add({.kind = kind, .position = where, .finger = 3});
        client.Frame();
    };
    add(InputEvent::Kind::FINGER_DOWN, place);
    add(InputEvent::Kind::FINGER_MOVE, place + Vector2{-60, 0});
    client.Run(0.1);
    ASSERT_TRUE(client.hub->isBuildModeActive);
    // The finger is taken away over the middle of the button, after a draw of 60 pixels had opened
    // build mode. Unlike a finger that is lifted, it must place nothing.
    add(InputEvent::Kind::FINGER_CANCEL, place);
    EXPECT_FALSE(client.hub->isBuildModeActive);
    EXPECT_EQ(client.player->numItemsBuilt, 0);
}

TEST(AbilityBarTest, AFingerDrawsAnAbilityToAimIt) {
    const struct {
        const char* name;
        Vector2 way;
        int built;
        Vector2 from;  // from the middle of the button
    } cases[] = {
        {"far enough", {-60, 0}, 1}, {"back to its middle", {0, 2}, 0}, {"from beside it", {-60, 0}, 1, {-56, 0}}};
    // The third case starts 56 pixels left of the middle and ends 116 left of it, and builds like
    // the first. The second ends 2 pixels from the middle, which counts as thinking better of it.
    // In each case build mode and the current button must be given up at the end.
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Owner client;
        client.Draw(1, expected.way, expected.from);
        client.Run(0.5);
        EXPECT_EQ(client.player->numItemsBuilt, expected.built);
        EXPECT_FALSE(client.hub->isBuildModeActive);
        EXPECT_FALSE(client.hub->abilityButtonUIManager->currentAbilityButton);
    }
}

}  // namespace
}  // namespace zandrel
