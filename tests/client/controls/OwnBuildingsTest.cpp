/*
 * Plays offline matches in which the player attacks beside buildings of their own, and checks
 * whether the press shows the price, tells a message or fires a shot. A test puts objects near the
 * player, points, presses and lets time run, since input takes effect only in the frames that
 * follow. The price is read from the building's overhead bar, messages are gathered from the
 * player news, and a shot is recognised by a later nextAttackTime. Each case starts a client of
 * its own, so nothing carries over.
 */
#include <gtest/gtest.h>

#include "client/arena/ClientCameraManager.h"
#include "client/hud/HealthBar.h"
#include "client/hud/OverheadPanels.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/NewObject.h"
#include "client/player/PlayerNews.h"
#include "client/player/PlayingClient.h"
#include "engine/draw/Camera.h"

namespace zandrel {
namespace {

using Kind = InputEvent::Kind;

/// Somebody in a match, with buildings of their own beside them.
struct Defender : TestClient {
    explicit Defender(NetworkRoomMode mode = NetworkRoomMode::DEFENSE) : TestClient(Art::LOADED) {
        hub->desiredStageId = "valley";
        hub->playerNews->MessageShown.Add([this](PlayerMessageType message) { told.push_back(message); });
        // The player is tested for null before its state is read, because it may not exist while
        // the match is still starting.
        const auto isReady = [this] {
            const PlayerHandler* own = hub->localPlayer;
            return hub->gameState == GameState::OFFLINE_PLAYING && own &&
                   own->sharedPlayerComponent->playerState == PlayerState::ALIVE;
        };
        // Fatal gtest assertions cannot be used in a constructor, so a match that does not start
        // is reported by an exception that carries the log.
        if (!Play(mode) || !RunUntil(isReady, 120)) throw std::runtime_error("No match: " + logger.Text());
        Run(0.5);
    }
    Vector2 Own() const { return hub->localPlayer->Position(); }

    // Adds the building to the client's hub with the player's own team and ID as owner, which is
    // what makes it theirs. The place is relative to where the player stands now.
    SceneObject& Put(ObjectType type, Vector2 way) {
        const PlayerHandler& own = *hub->localPlayer;
        return AddObject(*hub, Own() + way,
                         {.serverObjectID = ++lastID,
                          .objectType = type,
                          .teamID = static_cast<std::uint16_t>(own.NetworkHandler().teamID),
                          .ownerID = static_cast<std::uint16_t>(own.ServerObjectID())});
    }
    bool IsPriceShown(SceneObject& building) const {
        return hub->overheadPanels->GetBar(*building.Find<BuildableBehavior>())->IsActionVisible();
    }

    /// By a rat that only stands there.
    void Challenge(Vector2 way) {
        EXPECT_TRUE(hub->localServerManager->Match().PlaceEnemy(
            {.type = ObjectType::RAT, .place = ToKess(Own() + way), .canAttack = false, .canChase = false}));
        // The rat was placed in the server's match and not at the client, so time has to pass
        // before the client can show it.
        Run(1);
    }

    void PointAt(Vector2 way) {
        // The screen position is worked out once, from the player and camera as they are now, and
        // later mouse presses use it again. So this comes before a mouse attack.
        pointer = hub->cameraManager->mainCamera->WorldToScreen(Own() + way);
        scene.input.Add({.kind = Kind::MOUSE_MOVE, .position = pointer});
    }
    void Attack(bool withKey, bool isPressed) {
        if (withKey) {
            scene.input.Add({.kind = isPressed ? Kind::KEY_DOWN : Kind::KEY_UP, .key = Key::SPACE});
        } else {
            scene.input.Add({.kind = isPressed ? Kind::MOUSE_DOWN : Kind::MOUSE_UP,
                             .position = pointer,
                             .button = MouseButton::LEFT});
        }
    }

    std::vector<PlayerMessageType> told;
    Vector2 pointer;
    // Counted up before use, so the first building gets 60001 and no two buildings of one client
    // share an ID.
    std::uint16_t lastID = 60000;
};

/// Whoever would pay is told so, or that the gold is not enough.
TEST(OwnBuildingsTest, AreNotImprovedByAnAttackThatIsHeld) {
    constexpr Vector2 BESIDE{1, 0};
    // Four cases: key or mouse, each with the turret there before the press or set down while the
    // attack is already held.
    for (const bool withKey : {true, false}) {
        for (const bool isThereBefore : {true, false}) {
            SCOPED_TRACE(testing::Message() << (withKey ? "key" : "mouse") << (isThereBefore ? ", pressed" : ", held")
                                            << " beside a turret");
            Defender client;
            SceneObject* turret = isThereBefore ? &client.Put(ObjectType::TURRET, BESIDE) : nullptr;
            client.PointAt(BESIDE);
            client.Attack(withKey, true);
            client.Run(0.1);
            // In the held cases the turret appears 0.1 seconds after the press, so the attack
            // began with nothing there to improve.
            if (!turret) turret = &client.Put(ObjectType::TURRET, BESIDE);
            // Only what is told from here on counts, not the messages from the start of the match.
            client.told.clear();
            client.Run(0.1);
            EXPECT_EQ(client.IsPriceShown(*turret), isThereBefore);
            // Taken while the attack is held. If it has grown three seconds later, at least one
            // more shot was fired in between.
            const float lastShot = client.hub->localPlayer->nextAttackTime;
            client.Run(3);
            EXPECT_EQ(client.IsPriceShown(*turret), isThereBefore);
            EXPECT_TRUE(client.told.empty());
            EXPECT_EQ(client.hub->localPlayer->nextAttackTime > lastShot, !isThereBefore)
                << "who was attacking goes on, and who has asked for the price strikes nobody";
            // Only a new press counts, so the button is let go for a moment first. Where the price
            // was already shown, this press pays and the price goes; where the turret came later,
            // it is the first press to meet it and shows the price.
            client.Attack(withKey, false);
            client.Run(0.1);
            client.Attack(withKey, true);
            client.Run(0.1);
            EXPECT_EQ(client.IsPriceShown(*turret), !isThereBefore) << "the next press pays, or asks";
        }
    }
}

/// A turret stands behind a place for a wall, to the right of the player.
TEST(OwnBuildingsTest, AreMeantByWhoeverClicksOnTheirPictures) {
    constexpr Vector2 TURRET{1, 1};
    // This is 0.9 above the base, so it hits the turret only if its picture counts and not just
    // the place it stands on.
    constexpr Vector2 TOP_OF_TURRET{1, 1.9F};
    enum class Meant { TURRET, WALL, SHOT };
    const struct {
        const char* name;
        Vector2 pointer;
        Meant meant;
        ObjectType other = ObjectType::UNINITIALIZED;
        Vector2 turret = TURRET;
        NetworkRoomMode mode = NetworkRoomMode::DEFENSE;
    } cases[] = {
        {"its base", TURRET, Meant::TURRET},
        {"its upper part", TOP_OF_TURRET, Meant::TURRET},
        {"the wall that hides its base", {1, 0.8F}, Meant::WALL, ObjectType::WALL},
        {"an opponent who looks out behind it", TOP_OF_TURRET, Meant::SHOT, ObjectType::RAT},
        {"one that is far away", {3, 1.9F}, Meant::SHOT, ObjectType::UNINITIALIZED, {3, 1}},
        {"one that cannot be improved", TOP_OF_TURRET, Meant::SHOT, ObjectType::UNINITIALIZED, TURRET,
         NetworkRoomMode::RVB},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Defender client(expected.mode);
        SceneObject& turret = client.Put(ObjectType::TURRET, expected.turret);
        // The click at 0.8 is 0.2 from the turret's base and 0.8 from the wall's, so the nearest
        // base would give the turret. Only the picture in front makes it the wall.
        if (expected.other == ObjectType::WALL) client.Put(ObjectType::WALL, {1, 0});
        // At 1.6 the rat stands behind the turret at 1, and the click at 1.9 falls where both can
        // be seen.
        if (expected.other == ObjectType::RAT) client.Challenge({1, 1.6F});
        client.told.clear();
        const float lastShot = client.hub->localPlayer->nextAttackTime;
        client.PointAt(expected.pointer);
        client.Attack(false, true);
        client.Run(0.1);
        // All three outcomes are checked in every case, so the two that are not meant have to stay
        // away.
        EXPECT_EQ(client.IsPriceShown(turret), expected.meant == Meant::TURRET);
        // The list must hold exactly this one message; an empty or a longer one compares as
        // different.
        EXPECT_EQ(client.told == std::vector{PlayerMessageType::CANT_BE_UPGRADED}, expected.meant == Meant::WALL);
        EXPECT_EQ(client.hub->localPlayer->nextAttackTime > lastShot, expected.meant == Meant::SHOT);
    }
}

}  // namespace
}  // namespace zandrel
