/*
 * Draws a picture over the cell of an object in disguise and lets it slide from cell to cell. Wear
 * creates the child sprite once and moves it on by one frame's time with each call, so it has to
 * be called every frame while the disguise lasts. TakeOff only deactivates the sprite, which the
 * next Wear uses again.
 */
#include "client/objects/Disguise.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/arena/ClientLightingManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPrefabManager.h"
#include "core/Rounding.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace zandrel {

Disguise& Disguise::Of(SceneObject& owner) {
    auto* own = owner.Find<Disguise>();
    return own ? *own : owner.Add<Disguise>();
}

bool Disguise::IsWorn(const SceneObject& owner) {
    const auto* own = owner.Find<Disguise>();
    return own && own->IsWorn();
}

bool Disguise::IsWorn() const {
    return tree && tree->object.IsActive();
}

void Disguise::Wear() {
    constexpr float SECONDS_TO_NEXT_CELL = 0.1F;
    const Vector2 owner = transform.Position().Flat();
    const Vector2 cell{static_cast<float>(RoundHalfToEven(owner.x)), static_cast<float>(RoundHalfToEven(owner.y))};
    if (!tree) {
        tree = &object.Child("Disguise").Add<SpriteRenderer>();
        tree->SetLayer("Decorations");
        tree->object.SetActive(false);
    }
    if (!IsWorn()) {
        tree->sprite = gameManager.prefabManager->GetDisguisePicture(object.Get<ClientObjectNetworkHandler>());
        tree->object.SetActive(true);
        place = goal = cell;
    }
    if (std::exchange(goal, cell) != cell) secondsToGoal = SECONDS_TO_NEXT_CELL;
    const float step = scene.time.delta;
    // The frame takes its share of the time left, which gives an even pace: with 0.1 s left and
    // frames of 0.025 s the shares are 1/4, 1/3, 1/2 and 1. Once the time is used up the share is
    // 1, so nothing is divided by zero.
    place += (goal - place) * (secondsToGoal > step ? step / secondsToGoal : 1);
    secondsToGoal -= step;
    tree->transform.SetPosition(place);
    const float light = gameManager.clientLightingManager->GetFogColorAtWorldPosition(cell);
    tree->color = {light, light, light, 1};
}

void Disguise::TakeOff() {
    if (tree) tree->object.SetActive(false);
}

}  // namespace zandrel
