/*
 * Plays by feeding key and mouse events into the scene's input, with random choices drawn from a
 * shared generator. Fight thinks several times a second and, in a match, walks, aims and acts in
 * that order. Wander presses random buttons for a given time. The held keys and the shooting flag
 * record what is pressed down, so that events are sent only on a change and Rest can undo them
 * after a routine was stopped halfway.
 */
#include "client/developer/RestlessPlayer.h"

#include <algorithm>
#include <array>
#include <utility>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"

namespace zandrel {

namespace {

using Kind = InputEvent::Kind;

constexpr double BETWEEN_THOUGHTS = 0.15;  // seconds

}  // namespace

RestlessPlayer::RestlessPlayer(Scene& shown, Random& chanceToUse) : scene(shown), chance(chanceToUse) {}

// --- Hands -----------------------------------------------------------------------------------------------------------

void RestlessPlayer::Hold(Key key, bool isHeld) {
    const auto place = std::ranges::find(held, key);
    // Nothing is sent when the key is already in the wanted state, so callers may repeat their
    // wish at each thought. NONE stands for an action without a key and does not enter the list.
    if ((place != held.end()) == isHeld || key == Key::NONE) return;
    isHeld ? held.push_back(key) : void(held.erase(place));
    scene.input.Add({.kind = isHeld ? Kind::KEY_DOWN : Kind::KEY_UP, .key = key});
}

void RestlessPlayer::Tap(Key key) {
    if (key == Key::NONE) return;
    // Both events go in at once and the key is not put in the held list, so Rest has nothing to
    // undo.
    scene.input.Add({.kind = Kind::KEY_DOWN, .key = key});
    scene.input.Add({.kind = Kind::KEY_UP, .key = key});
}

void RestlessPlayer::Click(Vector2 place) {
    scene.input.Add({.kind = Kind::MOUSE_DOWN, .position = place});
    scene.input.Add({.kind = Kind::MOUSE_UP, .position = place});
}

void RestlessPlayer::Rest() {
    // Each Hold removes the last key from the list, which is what ends this loop.
    while (!held.empty())
        Hold(held.back(), false);
    if (std::exchange(isShooting, false)) scene.input.Add({.kind = Kind::MOUSE_UP, .position = aim});
}

// --- In a match ------------------------------------------------------------------------------------------------------

Routine RestlessPlayer::Fight() {
    while (true) {
        // The wait comes first so that the branches that continue also pass through it. Otherwise
        // they would spin without giving the frame back.
        co_await Seconds(BETWEEN_THOUGHTS);
        const GameManager* hub = GameManager::Find(scene);
        if (!hub || !hub->localPlayer || !IsMatch(hub->gameState)) {
            Rest();
            continue;
        }
        // A spawn is chosen by clicking anywhere on the screen, again at each thought until the
        // state changes.
        if (hub->uiManager->uiState == UIState::CHOOSING_SPAWN) {
            Rest();
            const Screen& screen = scene.screen;
            Click({chance.Float() * static_cast<float>(screen.width),
                   chance.Float() * static_cast<float>(screen.height)});
            continue;
        }
        Walk(*hub);
        // Aim comes before Act, whose mouse events use the place it has found.
        Aim(*hub);
        Act(*hub);
    }
}

/// To one thing after the other. Who comes no further goes elsewhere soon.
void RestlessPlayer::Walk(const GameManager& hub) {
    // A goal is kept for 1 to 6 seconds, reached or not, which also frees a player who is stuck.
    // With no bodies around, the old goal stays.
    if (scene.time.now >= goalUntil) {
        goalUntil = scene.time.now + chance.Float(1, 6);
        std::vector<Vector2> places;
        for (const auto& [id, body] : hub.clientPhysicsComponents)
            places.push_back(body->object.transform.Position().Flat());
        if (!places.empty()) goal = chance.Pick(places);
    }
    const KeyBindings& keys = hub.inputManager->Bindings();
    const Vector2 way = goal - hub.localPlayer->Position();
    // Within this distance on an axis neither of its keys is held, which avoids trembling around
    // the goal. A way of (2, -0.1) holds right alone and releases the other three.
    constexpr float NEAR = 0.3F;
    Hold(keys.KeyFor(PlayerPrefKey::INPUT_LEFT), way.x < -NEAR);
    Hold(keys.KeyFor(PlayerPrefKey::INPUT_RIGHT), way.x > NEAR);
    Hold(keys.KeyFor(PlayerPrefKey::INPUT_DOWN), way.y < -NEAR);
    Hold(keys.KeyFor(PlayerPrefKey::INPUT_UP), way.y > NEAR);
}

/// At whoever is nearest, or else anywhere.
void RestlessPlayer::Aim(const GameManager& hub) {
    constexpr float SIGHT = 9;
    const Vector2 own = hub.localPlayer->Position();
    // Used when nobody is in sight: a random point up to 4 units away on each axis.
    Vector2 target = own + Vector2{chance.Float(-4, 4), chance.Float(-4, 4)};
    float nearest = SIGHT;
    for (const auto& [id, other] : hub.allPlayersObjectIds) {
        const float distance = (other->Position() - own).Length();
        // The limit shrinks with each closer player, starting from SIGHT, so the last one accepted
        // is the nearest. At exactly 9 units nobody is seen.
        if (other == hub.localPlayer || distance >= nearest) continue;
        nearest = distance;
        target = other->Position();
    }
    aim = hub.cameraManager->mainCamera->WorldToScreen(target);
    scene.input.Add({.kind = Kind::MOUSE_MOVE, .position = aim});
}

void RestlessPlayer::Act(const GameManager& hub) {
    const bool shoots = chance.Chance(0.7F);
    // The wish is drawn anew at each thought, but only a change sends an event, so a burst lasts
    // as long as the draws agree.
    if (shoots != isShooting) {
        scene.input.Add({.kind = shoots ? Kind::MOUSE_DOWN : Kind::MOUSE_UP, .position = aim});
        isShooting = shoots;
    }
    static constexpr std::array OTHERS{PlayerPrefKey::INPUT_DASH,      PlayerPrefKey::INPUT_WALL,
                                       PlayerPrefKey::INPUT_ABILITY_1, PlayerPrefKey::INPUT_ABILITY_2,
                                       PlayerPrefKey::INPUT_ABILITY_3, PlayerPrefKey::INPUT_MAP_TOGGLE};
    // A chance of 0.15 at every 0.15 seconds makes about one tap per second.
    if (chance.Chance(0.15F)) Tap(hub.inputManager->Bindings().KeyFor(chance.Pick(OTHERS)));
}

// --- Elsewhere -------------------------------------------------------------------------------------------------------

std::vector<Button*> RestlessPlayer::ReachableButtons() const {
    std::vector<Button*> buttons;
    for (const auto& root : scene.Roots()) {
        root->ForEachBelow<Button>(SceneObject::Finding::ACTIVE, [&](Button& button) {
            // Wander looks up the canvas of its chosen button without checking, so buttons outside
            // one have to be left out here.
            if (button.IsUsable() && button.object.FindInParents<Canvas>()) buttons.push_back(&button);
        });
    }
    return buttons;
}

Routine RestlessPlayer::Wander(double seconds) {
    const double end = scene.time.now + seconds;
    while (scene.time.now < end) {
        // Gathered anew each round, because a click may have changed what is there.
        std::vector<Button*> buttons = ReachableButtons();
        // Escape is the way out when nothing can be pressed, and now and then otherwise, so that
        // the hands do not stay in one panel.
        if (buttons.empty() || chance.Chance(0.1F)) {
            Tap(Key::ESCAPE);
        } else {
            // A click meets whatever lies on top there, as the player's does.
            const SceneObject& object = chance.Pick(buttons)->object;
            const Canvas& canvas = *object.FindInParents<Canvas>();
            Click(canvas.WorldToScreen(object.transform.ToWorld(object.FindRect()->Area().Centre())));
        }
        // The end is checked only after this pause, so wandering may last up to about a second
        // longer than asked.
        co_await Seconds(chance.Float(0.1F, 1));
    }
}

}  // namespace zandrel
