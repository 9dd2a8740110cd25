/*
 * Places a marker beside the local player that points where the input leads. OnCreated prepares
 * one hidden renderer and two sprites, and OnFrame chooses sprite, colour, place and rotation anew
 * from the input manager and the player's abilities. It reads the input and changes none of it.
 */
#include "client/controls/JoystickInputIndicator.h"

#include <algorithm>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/TactraManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

void JoystickInputIndicator::OnCreated() {
    defaultSprite = scene.sprites.Find("previews/direction");
    dashSprite = scene.sprites.Find("previews/direction-dash");
    indicatorSpriteRenderer = &object.Add<SpriteRenderer>(defaultSprite);
    indicatorSpriteRenderer->SetLayer("Decorations");
    indicatorSpriteRenderer->SetOrder(-1);
    indicatorSpriteRenderer->SetEnabled(false);
}

void JoystickInputIndicator::OnFrame() {
    constexpr float AROUND_FEET = 0.6F;
    constexpr float DRAWN = 0.25F;
    constexpr float FLATNESS = 0.6F;  // as the ring around the player
    const InputManager& input = *gameManager.inputManager;
    const PlayerHandler* player = gameManager.localPlayer;
    const Vector2 way = input.GetCurrentInputDirection().Normalized();
    // The player is tested first, as the later conditions go through that pointer. Everything
    // below the return relies on these tests.
    const bool isShown = player && player->NetworkHandler().sharedAbilityHandler && way != Vector2{} &&
                         player->sharedPlayerComponent->IsAliveOrSpawnOrRespawn();
    indicatorSpriteRenderer->SetEnabled(isShown);
    if (!isShown) return;

    const bool dashes = input.IsDashInputActive();
    // Asks the same ability check that tells whether the dash could start now; the marker turns
    // red only if the player also tries to dash.
    const bool canDash = player->Abilities().CanUseAbility(player->dashVariantAbilityType) ==
                         SharedAbilityHandler::UseAbilityReturnType::SUCCESS;
    const PolishManager& colors = *gameManager.polishManager;
    indicatorSpriteRenderer->sprite = dashes ? dashSprite : defaultSprite;
    indicatorSpriteRenderer->color = dashes && !canDash ? colors.redColor : colors.friendlyColor;
    // Keys leave the stick at zero, so the marker stays 0.6 from the feet. Half a stick gives 0.6
    // + 0.25 * 0.5 = 0.725, and a full one 0.85, which the limit makes the farthest.
    const float drawn = std::min(input.Touches().joystickDirection.Length() / input.FullStickLength(), 1.0F);
    const Vector2 place = way * (AROUND_FEET + DRAWN * drawn) * Vector2{1, FLATNESS};
    transform.SetPosition(player->Position() + place);
    // Uses the way before flattening: a diagonal turns the marker by 45 degrees, although its
    // place lies lower on the flattened ring.
    transform.SetRotation(std::atan2(way.y, way.x) * DEGREES_PER_RADIAN);
}

}  // namespace zandrel
