/*
 * Keeps the colour and the visibility of one object and passes both on to its figure and sprites.
 * Colour goes through Paint, which mixes a flash into the base colour and darkens the result by
 * the fog multiplier; visibility goes through ApplyAlpha, at once or step by step from the Fade
 * routine. While flashing is set, the colour setters only store their values, and the flash picks
 * them up. The marks depend on alpha and on graphicsEnabled, so RefreshMarks has to follow a
 * change of either. ResetState gives a recycled object its starting look again.
 */
#include "client/objects/GraphicsHandler.h"

#include <algorithm>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr double SECONDS_PER_FADE_STEP = 0.05;
constexpr float SECONDS_BETRAYED = 1;

/// Bubbles of poison that rise from somebody in the dark.
void ShowScent(const Figure& figure, bool isShown) {
    SceneObject* scent = figure.object.FindChild("Scent");
    if (!scent && !isShown) return;
    if (!scent) {
        scent = &figure.object.Child("Scent");
        auto& bubbles = scent->Add<Particles>();
        bubbles.sprite = figure.scene.sprites.Find("effects/poison-bubble");
        bubbles.shape = Particles::Shape::CIRCLE;
        bubbles.shapeSize = {0.8F, 0.8F};
        bubbles.speed = 0.2F;
        bubbles.lifetime = 0.7F;
        bubbles.SetLayer("Fog");
    }
    scent->SetActive(isShown);
}

}  // namespace

void GraphicsHandler::OnCreated() {
    ObjectPart::OnCreated();
    spriteRenderer = object.Find<SpriteRenderer>();
    if (spriteRenderer) originalLayerName = spriteRenderer->Layer();
    // The marks are in the list too, so that they are switched on and off with the rest;
    // TakesColor keeps them out of the colouring.
    for (SpriteRenderer* sprite :
         {spriteRenderer, bubbleSpriteRenderer, auraSpriteRenderer, teamIndicatorSpriteRenderer}) {
        if (sprite) spriteRenderers.push_back(sprite);
    }
    if (auto* uses = object.Find<ScavenoRecyclableObject>()) {
        uses->Bind(*this, object_order::GRAPHICS, &GraphicsHandler::OnSpawned, &GraphicsHandler::OnAddedToScene,
                   &GraphicsHandler::OnDespawned);
    }
    ResetState();
}

void GraphicsHandler::OnSpawned() {
    if (parentTransformType == ParentTransformType::NONE) {
        Log().Error("Unhandled ParentTransformType: {0} on {1}", NameOf(parentTransformType), object.name);
    } else {
        object.SetParent(&gameManager.ParentOf(parentTransformType));
    }
    const bool isPlayer = identity && Shared().gameData->IsPlayerType(identity->objectType);
    grassAlpha = isPlayer ? GRASS_ALPHA_PLAYER : GRASS_ALPHA_OBJECT;
}

/// Creatures that somebody has just called rise out of a circle; a falcon flies up from the hand. By now the figure
/// stands ready.
void GraphicsHandler::OnAddedToScene() {
    const bool isCreature = identity && Shared().gameData->IsAIObjectType(identity->objectType);
    const bool rises = isCreature && identity->objectType != ObjectType::BIRD_FALCON;
    if (!rises || !identity->IsNew() || identity->ownerID == 0) return;
    const CreateObjectEvent& event = *identity->creationEvent;
    gameManager.polishManager->SpawnSummonCircle(Vector2{event.xStartPosition, event.yStartPosition},
                                                 identity->IsFriendly());
    if (AnimationHandler* animation = GetAnimationHandler()) animation->TryPlaySummonAnimation();
}

void GraphicsHandler::OnDespawned() {
    // ResetState does not touch the reticle or the skin, so both are undone here before the object
    // is used again.
    SetTargeted(false);
    SetSkin(0);
    ResetState();
}

void GraphicsHandler::ResetState() {
    StopFlashing();
    // Must come before SetBaseAlpha below, or a fade from the last use would still be running in
    // the next one.
    fade.Stop();
    flashing = false;
    // Lets the first SetBaseAlphaSmooth of the next use jump to a lower alpha instead of fading
    // there.
    wasJudged = false;
    isLocalPlayer = false;
    footPuffsEnabled = false;
    // Further back than SECONDS_BETRAYED for a server time from zero on, so a fresh object does
    // not count as betrayed.
    timeOfLastVisibilityCausingEvent = -10;
    fogColorMultiplier = 1;
    baseColor = WHITE;
    EnableGraphics();
    SetBubbleVisibility(false, false);
    SetBaseAlpha(1);
    Paint(baseColor, 0);
    SetFlipX(false);
    SetCharging(0);
    SetSpecialAttackVisible(false);
    SetDisguised(false);
    BringAboveFog(false, false);
    nextFootPuffTime = 0;
    for (TimedEffect* effect : {&healing, &levelUp, &poison, &berserk})
        Hide(*effect);
}

AnimationHandler* GraphicsHandler::GetAnimationHandler() const {
    return (figure ? figure->object : object).Find<AnimationHandler>();
}

// Only the enabled state is passed on at once; colour and alpha come with the next Paint and
// ApplyAlpha. The raw pointer stays in the list, so the sprite has to live as long as this handler
// is used.
void GraphicsHandler::AddSpriteRenderer(SpriteRenderer& sprite) {
    spriteRenderers.push_back(&sprite);
    sprite.SetEnabled(graphicsEnabled);
}

// --- Colour ----------------------------------------------------------------------------------------------------------

bool GraphicsHandler::TakesColor(const SpriteRenderer& sprite) const {
    return &sprite != auraSpriteRenderer && &sprite != bubbleSpriteRenderer && &sprite != teamIndicatorSpriteRenderer;
}

// The change is called with a Figure and with SpriteRenderers, so it has to be a generic lambda
// that touches only what both have.
template <class Change>
void GraphicsHandler::ForEachPicture(Change change) {
    if (figure) change(*figure);
    for (SpriteRenderer* sprite : spriteRenderers) {
        if (TakesColor(*sprite)) change(*sprite);
    }
}

/// With so much of another colour over its own, some of it as light: dark figures would turn black in a colour that is
/// only multiplied with theirs.
void GraphicsHandler::Paint(const Color& color, float share) {
    constexpr float LIGHT = 0.66F;
    // At a share of 0.6 the flash gets an alpha of 0.66 * 0.6, about 0.4. The fog multiplier
    // applies to the mixed colour but not to the flash's light, which therefore stays bright in
    // the dark.
    const Color mixed = Mix(baseColor, color, share);
    const Color shown{mixed.r * fogColorMultiplier, mixed.g * fogColorMultiplier, mixed.b * fogColorMultiplier,
                      currentAlpha};
    ForEachPicture([&](auto& picture) {
        picture.color = shown;
        picture.flash = share > 0 ? color.WithAlpha(LIGHT * share) : CLEAR;
    });
}

void GraphicsHandler::ShowEdge(float width) {
    ForEachPicture([&](auto& picture) { picture.edge = width; });
}

void GraphicsHandler::SetBaseColor(const Color& color) {
    if (color.WithAlpha(1) == baseColor) return;
    baseColor = color.WithAlpha(1);
    if (!flashing) Paint(baseColor, 0);
}

void GraphicsHandler::SetFogColorMultiplier(float multiplier) {
    if (std::exchange(fogColorMultiplier, multiplier) != multiplier && !flashing) Paint(baseColor, 0);
}

void GraphicsHandler::FlashColor(const Color& color, int numberOfFlashes, float flashSpeed) {
    StopFlashing();
    if (object.IsActiveInHierarchy()) Start(Flash(color, numberOfFlashes, flashSpeed), flash);
}

void GraphicsHandler::Tint(const Color& color, float seconds, bool isStruck) {
    StopFlashing();
    if (object.IsActiveInHierarchy()) Start(ShowTint(color, seconds, isStruck), flash);
}

void GraphicsHandler::StopFlashing() {
    flash.Stop();
    // A stopped routine never reaches its own EndFlash, so the colour and the edge are put back
    // here. The flag tells whether there was anything to put back.
    if (flashing) EndFlash();
}

void GraphicsHandler::EndFlash() {
    flashing = false;
    Paint(baseColor, 0);
    ShowEdge(0);
}

// The count covers the coloured and the plain steps alike: 3 gives colour, own colour, colour,
// each for the given seconds. The plain steps paint with the current baseColor, so a change made
// meanwhile shows.
Routine GraphicsHandler::Flash(Color color, int numberOfFlashes, float seconds) {
    constexpr float SHARE = 0.6F;
    flashing = true;
    for (int index = 0; index < numberOfFlashes; ++index) {
        Paint(color, index % 2 == 0 ? SHARE : 0);
        co_await Seconds(seconds);
    }
    EndFlash();
}

Routine GraphicsHandler::ShowTint(Color color, float seconds, bool isStruck) {
    constexpr float SHARE = 0.28F;
    constexpr float EDGE = 0.05F;
    constexpr float SECONDS_OF_EDGE = 0.07F;
    flashing = true;
    Paint(color, SHARE);
    if (isStruck) ShowEdge(EDGE);
    co_await Seconds(SECONDS_OF_EDGE);
    ShowEdge(0);
    // The given seconds include the time of the edge: of 0.2 s, 0.13 s are left after it.
    co_await Seconds(seconds - SECONDS_OF_EDGE);
    EndFlash();
}

// --- Sight -----------------------------------------------------------------------------------------------------------

void GraphicsHandler::ApplyAlpha(float alpha) {
    currentAlpha = alpha;
    if (figure) figure->color.a = alpha;
    for (SpriteRenderer* sprite : spriteRenderers) {
        // The aura keeps the alpha that SetTeamIndicatorColor gave it and is only switched on or
        // off.
        if (sprite != auraSpriteRenderer) sprite->color.a = alpha;
    }
    RefreshMarks();
}

// Sets target and current value together. A fade that is still running then finds no way left at
// its next step and ends by itself.
void GraphicsHandler::SetBaseAlpha(float alpha) {
    currentTargetAlpha = alpha;
    ApplyAlpha(alpha);
}

void GraphicsHandler::SetBaseAlphaSmooth(float alpha, float fadeRate) {
    const bool isFirst = !std::exchange(wasJudged, true);
    if (isFirst && alpha < currentAlpha) return SetBaseAlpha(alpha);
    // Compared with the target and not with the current alpha, so that repeated calls with the
    // same value do not restart a fade that is under way.
    if (currentTargetAlpha == alpha) return;
    currentTargetAlpha = alpha;
    fade.Stop();
    if (object.IsActiveInHierarchy()) {
        Start(Fade(fadeRate), fade);
    } else {
        ApplyAlpha(alpha);
    }
}

Routine GraphicsHandler::Fade(float fadeRate) {
    constexpr float NEAR_ENOUGH = 0.05F;
    for (;;) {
        const float way = currentTargetAlpha - currentAlpha;
        if (std::abs(way) < NEAR_ENOUGH) break;
        ApplyAlpha(currentAlpha + std::clamp(way, -fadeRate, fadeRate));
        co_await Seconds(SECONDS_PER_FADE_STEP);
    }
    ApplyAlpha(currentTargetAlpha);
}

bool GraphicsHandler::IsCurrentlyVisibleForLocalPlayer() const {
    const bool isDisguised = figure && !isFriendly && clientObjectNetworkHandler &&
                             clientObjectNetworkHandler->GetStatistic(StatisticType::DISGUISE_TIME_REMAINING) > 0;
    // The target decides, not the current alpha: an object that fades in counts as visible from
    // the first step, one that fades out to 0 as hidden.
    return currentTargetAlpha > 0 && !isDisguised;
}

void GraphicsHandler::HideObjectAtStart() {
    SetBaseAlpha(0);
    DisableGraphics();
}

void GraphicsHandler::EnableGraphics() {
    if (graphicsEnabled) return;
    graphicsEnabled = true;
    if (figure) figure->SetEnabled(true);
    for (SpriteRenderer* sprite : spriteRenderers)
        sprite->SetEnabled(true);
    RefreshMarks();
}

void GraphicsHandler::DisableGraphics() {
    if (!graphicsEnabled) return;
    graphicsEnabled = false;
    // Comes after graphicsEnabled is cleared, because SetDisguised enables the figure according to
    // that flag and would otherwise show it once more.
    SetDisguised(false);
    if (figure) figure->SetEnabled(false);
    for (SpriteRenderer* sprite : spriteRenderers)
        sprite->SetEnabled(false);
    RefreshMarks();
}

void GraphicsHandler::NotifyOfVisibilityCausingEvent() {
    timeOfLastVisibilityCausingEvent = gameManager.smoothLocalServerTime;
}

bool GraphicsHandler::CausedVisibilityEventRecently() const {
    return gameManager.smoothLocalServerTime - timeOfLastVisibilityCausingEvent < SECONDS_BETRAYED;
}

void GraphicsHandler::SetLastLightingUpdate(bool visible, bool causedVisibilityEventRecently,
                                            bool hiddenByGrassOrAbility) {
    lastLightingUpdate = {visible, causedVisibilityEventRecently,
                          gameManager.smoothLocalServerTime - timeOfLastVisibilityCausingEvent, hiddenByGrassOrAbility};
}

std::string GraphicsHandler::GetVisibilityDebugString() const {
    const bool isDrawn = figure ? figure->IsEnabled() : spriteRenderer && spriteRenderer->IsEnabled();
    return Format(
               "graphicsEnabled {0}, spriteRenderer.enabled {1}, CausedVisibilityEventRecently {2}, "
               "IsCurrentlyVisibleForLocalPlayer {3}, fadeAlphaCoroutine {4}, currentAlpha {5}, targetAlpha {6}\n",
               graphicsEnabled, isDrawn, CausedVisibilityEventRecently(), IsCurrentlyVisibleForLocalPlayer(),
               fade.Running(), currentAlpha, currentTargetAlpha) +
           Format(
               "lastLightingUpdate visible {0}, causedVisibilityEventRecently {1}, timeSinceLastVisibilityEvent {2}, "
               "hiddenByGrassOrAbility {3}",
               lastLightingUpdate.isVisible, lastLightingUpdate.causedEventRecently,
               lastLightingUpdate.secondsSinceEvent, lastLightingUpdate.isHidden);
}

// Whom a keen nose finds in the dark is marked as well, where the eyes alone would not have seen it.
void GraphicsHandler::BringAboveFog(bool seenThruFog, bool showInSight) {
    constexpr const char* FOG = "Fog";
    if (figure) {
        ShowScent(*figure, seenThruFog && showInSight);
        if ((figure->Layer() == FOG) != seenThruFog) figure->SetLayer(seenThruFog ? FOG : "Decorations");
    }
    // The layer of the main sprite stands for all the coloured ones, which are moved together;
    // without a main sprite none of them is moved.
    if (!spriteRenderer || (spriteRenderer->Layer() == FOG) == seenThruFog) return;
    for (SpriteRenderer* sprite : spriteRenderers) {
        if (TakesColor(*sprite)) sprite->SetLayer(seenThruFog ? FOG : originalLayerName);
    }
}

// --- Shape -----------------------------------------------------------------------------------------------------------

void GraphicsHandler::SetFlipX(bool flip) {
    if (spriteRenderer) spriteRenderer->flipX = flip;
}

void GraphicsHandler::SetHeight(float newHeight) {
    if (figure) figure->height = newHeight;
}

}  // namespace zandrel
