/*
 * Plays the tutorial from its first words to the return home, with keys and mouse or with two
 * thumbs on phones of several sizes. The steps of the fixture build on each other: PlayAll goes
 * through PlayUntilTheyFightBack, which goes through PlayUntilTheFence, which calls Begin.
 * Walking, shooting and building ask playsByTouch how to act, so HoldPhone has to come before
 * them. The helpers that walk and shoot give up silently, and it is the next awaited words that
 * show whether a lesson was passed.
 */
#include <algorithm>
#include <cmath>
#include <string>

#include "Journey.h"
#include "accounts/ABConfigManager.h"
#include "client/Friends.h"
#include "client/connection/LocalServerManager.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "engine/draw/Camera.h"

namespace zandrel {
namespace {

/// Somebody's first match. They do what the guardian says, and nothing else.
struct TutorialJourney : Journey {
    // Starts the tutorial through its manager rather than through the offer to newcomers, and
    // returns a moment after the first words are seen.
    void Begin() {
        client.hub->tutorialManager->PlayTutorial(client.hub->tutorialManager->GetFirstTutorialID());
        Await("The bubble protects you at the beginning of each match.");
        Run(1);
    }
    /// Walls in between stop the way.
    void WalkTo(Vector2 place) {
        // Sixty steps are the limit, so a player stuck at a wall doesn't hang the test. The player
        // is looked up again in each step, because there may be none for a while.
        for (int step = 0; step < 60 && client.hub->localPlayer; ++step) {
            const Vector2 way = place - client.hub->localPlayer->Position();
            // Steps have a certain length and seldom end exactly on the place, so half a unit away
            // counts as arrived.
            if (way.Length() < 0.5F) return;
            if (playsByTouch) {
                Draw(leftThumb, 1, way);
                continue;
            }
            // One key is held at a time, for the longer part of the way that is left. A way of {6,
            // -1} holds D, and one of {1, -3} holds S; when both parts are equal, W or S is taken.
            const bool isAside = std::abs(way.x) > std::abs(way.y);
            Hold(isAside ? (way.x > 0 ? Key::D : Key::A) : (way.y > 0 ? Key::W : Key::S), 0.1);
        }
    }
    /// A thumb on its stick, for a moment.
    void Draw(Vector2 thumb, int finger, Vector2 way) {
        // Only the direction of the way matters, since the stroke is 50 long however far the place
        // is: a way of {3, 4} ends {30, 40} from the thumb. The same finger is lifted where the
        // stroke ended, so that it is free for the next one.
        constexpr float FAR = 50;
        const Vector2 end = thumb + way.Normalized() * FAR;
        TouchAndDraw(thumb, end, finger);
        LiftFinger(end, finger);
    }
    // The place is one in the world. A thumb needs only the direction from the player, who must
    // exist then, while the mouse needs the point on the screen, which moves with the camera.
    void ShootAt(Vector2 place) {
        if (playsByTouch) return Draw(rightThumb, 2, place - client.hub->localPlayer->Position());
        ClickAt(client.scene.MainCamera()->WorldToScreen(place));
    }
    /// Until none is left.
    void ShootDown(ObjectType kind, int shots = 60) {
        // The target is sought anew before each shot, as the last one may have fallen or moved. Of
        // several, the one that comes last in the list is shot at. With none left it returns
        // early, and with all shots spent it returns although some may still stand.
        for (int shot = 0; shot < shots; ++shot) {
            const SceneObject* target = nullptr;
            for (const auto& [id, type] : client.hub->allGameObjectTypes) {
                // An id can have a type but no object, or an empty reference, and neither can be
                // aimed at.
                const Ref<SceneObject>* object = client.hub->allGameObjects.Find(id);
                if (type == kind && object && *object) target = &**object;
            }
            if (!target) return;
            ShootAt(target->transform.Position().Flat());
            Run(0.3);
        }
    }
    // By touch, the ability is dragged 40 to the right from a spot beside the right thumb, so it
    // follows the size of the phone. By keys, the click is at a fixed point that fits the screen
    // of 1280 by 720, 140 to the right of its middle.
    void BuildCatapult() {
        if (playsByTouch) {
            const Vector2 ability = rightThumb + Vector2{-59, 77};
            TouchAndDraw(ability, ability + Vector2{40, 0}, 2);
            LiftFinger(ability + Vector2{40, 0}, 2);
        } else {
            Press(ONE);
            ClickAt({780, 350});
        }
    }
    void PlayUntilTheFence();
    void PlayUntilTheyFightBack();
    void PlayAll();
    void TakeStation(const std::string& name) { playsByTouch ? TakePictureByTouch(name) : TakePicture(name); }
    // The thumbs move inwards only as far as the notch exceeds the margin. With a width of 844 and
    // a notch of 47 they rest 150 from the edges, at 150 and 694; with 667 and no notch they rest
    // at 120 and 547.
    void HoldPhone(int width, int height, int notch = 0) {
        constexpr int MARGIN = 17;  // which a notch covers first
        SetScreen(width, height, notch);
        const auto edge = static_cast<float>(std::max(0, notch - MARGIN) + 120);
        leftThumb = {edge, 110};
        rightThumb = {static_cast<float>(width) - edge, 110};
        playsByTouch = true;
        // The flag changes only what this fixture does. This stroke lets the client feel a finger
        // before the tutorial begins.
        Draw(leftThumb, 1, {1, 0});
    }

    // The key is made from the code of its character.
    static constexpr Key ONE = static_cast<Key>('1');
    Vector2 leftThumb;
    Vector2 rightThumb;
    bool playsByTouch = false;
};

// Each lesson is awaited before it is acted upon, and its picture is taken before the player
// solves it, while its words are still there.
void TutorialJourney::PlayUntilTheFence() {
    Begin();
    Await("Walk into the light!");
    Run(3);  // until a finger shows how
    TakeStation("tutorial-begin");
    WalkTo({-15, 0});
    Await("Now faster: run, then dash into the light!", 5);
    Run(1);
    TakeStation("tutorial-faster");
    WalkTo({-9, 0});
    Await("A pikeman! Shoot him.", 5);
    Run(1);
    TakeStation("tutorial-shoot");
    ShootDown(ObjectType::PIKEMAN);
    Await("A chest! Shoot it open and step on it.", 5);
    TakeStation("tutorial-chest");
    WalkTo({-3, 0});
    // Twelve shots are the limit here, and the step onto {0, 0} comes after them, in the order
    // that the lesson asks for.
    ShootDown(ObjectType::INGAME_CHEST_COMMON, 12);
    WalkTo({0, 0});
    Run(2);
    TakeStation("tutorial-find");
    Await("The fence stops your shots, but not a catapult's. Build one!", 5);
}

void TutorialJourney::PlayUntilTheyFightBack() {
    PlayUntilTheFence();
    TakeStation("tutorial-build");
    BuildCatapult();
    Run(3);
    TakeStation("tutorial-built");
    Await("Now they fight back. Win!", 30);
    TakeStation("tutorial-fight");
}

void TutorialJourney::PlayAll() {
    // The scene's clock is read before the tutorial starts and again after the victory, so the
    // limit covers all lessons but not the way back home.
    const double begun = client.scene.time.now;
    PlayUntilTheyFightBack();
    WalkTo({13, 0});
    ShootDown(ObjectType::RAT);
    ShootDown(ObjectType::PIKEMAN);
    Await("You won! The arena is waiting for you.", 5);
    TakeStation("tutorial-won");
    RecordProperty("seconds", static_cast<int>(client.scene.time.now - begun));
    EXPECT_LT(client.scene.time.now - begun, 90) << "somebody who reads slowly needs twice as long";
    Await("Play", 20);
    EXPECT_FALSE(client.hub->tutorialManager->TryPlayNextTutorial()) << "once is enough";
}

TEST_F(TutorialJourney, AllOfItCanBePlayed) {
    PlayAll();
}

TEST_F(TutorialJourney, WhoFallsGoesOnThereWithWhatTheyHad) {
    PlayUntilTheyFightBack();
    WalkTo({7, 0});
    // Noted before the fall, to be compared with where the player stands afterwards. The six
    // seconds that follow leave time to fall and to return.
    const Vector2 place = client.hub->localPlayer->Position();
    client.hub->localServerManager->KillSelf();
    Run(6);
    TakePicture("tutorial-fallen");
    EXPECT_LT((client.hub->localPlayer->Position() - place).Length(), 1.5F);
    EXPECT_TRUE(client.hub->localPlayer->Abilities().DoesHaveAbility(AbilityType::CATAPULT, 0));
    WalkTo({13, 0});
    ShootDown(ObjectType::RAT);
    ShootDown(ObjectType::PIKEMAN);
    Await("You won! The arena is waiting for you.", 5);
}

/// From wherever they have strolled before.
TEST_F(TutorialJourney, WhoHoldsOneKeyComesFromLightToLight) {
    // Looks for the words between holds of half a second and gives up after 40 of them, which is
    // 20 seconds.
    const auto holdUntil = [this](Key key, std::string_view words) {
        for (int step = 0; step < 40 && !Sees(words); ++step)
            Hold(key, 0.5);
        EXPECT_TRUE(Sees(words)) << words;
    };
    // Eight rounds on the same client: two directions, each with four lengths of strolling, where
    // 0.0 is the straight way. Skipping at the end of a round and awaiting the home screen lets
    // the next one begin afresh.
    for (const Key aside : {Key::W, Key::S}) {
        for (const double seconds : {0.0, 0.5, 1.0, 2.0}) {
            SCOPED_TRACE(seconds);
            Begin();
            Await("Walk into the light!");
            Hold(aside, seconds);
            holdUntil(Key::D, "Now faster: run, then dash into the light!");
            holdUntil(Key::D, "A pikeman! Shoot him.");
            Click("Skip");
            Await("Play", 5);
        }
    }
}

TEST_F(TutorialJourney, AllOfItCanBePlayedByTouch) {
    HoldPhone(844, 390, 47);
    PlayAll();
}

TEST_F(TutorialJourney, AllOfItCanBePlayedOnTheNarrowestPhone) {
    HoldPhone(667, 375);
    PlayAll();
}

TEST_F(TutorialJourney, WhoStrollsAwayOnAPhoneStaysInView) {
    HoldPhone(667, 375);
    PlayUntilTheFence();
    WalkTo({2, -3});
    Run(1);
    TakePicture("tutorial-astray");
    // The stroll went towards negative y, so the edge at y 0 is the one that the player could have
    // slipped past.
    EXPECT_GT(client.scene.MainCamera()->WorldToScreen(client.hub->localPlayer->Position()).y, 0);
}

/// They walk with one thumb, and the rest happens by itself.
TEST_F(TutorialJourney, SimplerControlsHaveLessonsOfTheirOwn) {
    HoldPhone(844, 390);
    // Set before the tutorial starts, with a moment for the home screen to follow.
    client.hub->abConfigManager->SetOverrideString("simplified_controls", "SIMPLIFIED");
    Run(0.3);
    TakePicture("home-simpler");
    EXPECT_FALSE(Sees("Battle Royale")) << "there is nothing to choose";
    Begin();
    Await("Walk into the light!");
    WalkTo({-15, 0});
    Await("Now faster: run, then dash into the light!", 5);
    WalkTo({-9, 0});
    Await("A pikeman! Stand still, and you shoot at him.", 5);
    Run(1);
    TakePicture("tutorial-stand-still");
    EXPECT_FALSE(Sees("Wait until you have reloaded")) << "nobody is in a hurry";
    // The fight comes right after the pikeman here, without the lessons of the chest and the
    // fence, which is why PlayAll doesn't fit. ShootDown isn't called at all: the test only walks,
    // stops and waits.
    Await("Now they fight back. Win!", 15);
    WalkTo({0, 0});
    WalkTo({7, 0});
    WalkTo({13, 0});
    Await("You won! The arena is waiting for you.", 40);
    Await("Play", 20);
}

TEST_F(TutorialJourney, TheFirstStepsAreTakenWithKeysAndMouse) {
    Begin();
    TakePicture("tutorial-land");
    Await("Walk into the light!");
    Run(1);
    TakePicture("tutorial-walk");
    // The size changes in the middle of a lesson and back again, and the lesson has to go on as if
    // nothing had happened.
    SetScreen(667, 375);
    Run(0.3);
    TakePicture("tutorial-walk-keys");
    SetScreen(1280, 720);
    Run(0.3);
    // Stops as soon as the words are gone, or after ten holds, five seconds in all.
    for (int step = 0; step < 10 && Sees("Walk into the light!"); ++step)
        Hold(Key::D, 0.5);
    Await("Now faster: run, then dash into the light!", 5);
    Run(1);
    TakePicture("tutorial-dash");
    Click("Skip");
    Await("Play", 5);
    EXPECT_FALSE(client.hub->tutorialManager->IsTutorialActive());
    EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
}

TEST_F(TutorialJourney, AFingerShowsWhatToDoOnAPhone) {
    SetScreen(844, 390);
    // A tap that goes nowhere is enough to show the client a finger before the tutorial starts.
    TouchAndDraw({400, 200}, {400, 200});
    LiftFinger({400, 200});
    client.hub->tutorialManager->PlayTutorial(client.hub->tutorialManager->GetFirstTutorialID());
    Await("Both thumbs on the glass");
    Run(2);  // until the way into the match has gone
    TakePicture("tutorial-hold");
    EXPECT_FALSE(Sees("The bubble protects you at the beginning of each match.")) << "one after the other";
    Await("The bubble protects you at the beginning of each match.", 2);
    Run(0.5);
    TakePicture("tutorial-land");
    EXPECT_FALSE(Sees("Both thumbs on the glass"));
    Await("Walk into the light!");
    Run(2.6);
    TakePicture("tutorial-walk");
    // Leaving in the middle, without the button to skip, has to end the tutorial as well.
    client.hub->LeaveGame();
    Run(0.5);
    EXPECT_FALSE(client.hub->tutorialManager->IsTutorialActive());
}

TEST_F(TutorialJourney, SomebodyNewIsLedThereByThemselves) {
    // The other tests start the tutorial themselves; here the offer is switched on and has to do
    // it. Time then passes through the friends instead of through the client alone.
    client.scene.System<TutorialOffer>().isOn = true;
    Friends friends;
    friends.Add(client);
    EXPECT_TRUE(friends.Until([this] { return Sees("The bubble protects you at the beginning of each match."); }, 30));
    friends.Run(2);  // until the way into the match has gone
    Click("Skip");
    EXPECT_TRUE(friends.Until([this] { return Sees("Play"); }, 10));
    friends.Run(3);
    TakePicture("home-after-tutorial");
    EXPECT_TRUE(Sees("Play")) << "it does not begin again";
}

}  // namespace
}  // namespace zandrel
