/*
 * Shows a coloured disc on a child of the object it belongs to. Show sets size, strength and side
 * and ends a running pulse, so Pulse has to be called after it. When the followed player changes,
 * ShowSide colours the disc again but leaves its alpha alone, so a pulse carries on.
 */
#include "client/buildables/EffectArea.h"

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr float FAINTEST = 0.4F;
constexpr float STRONGEST = 0.7F;
constexpr float SECONDS_PER_BREATH = 1;

}  // namespace

EffectArea& EffectArea::Below(SceneObject& parent) {
    return parent.Child("Area").Add<EffectArea>();
}

void EffectArea::OnCreated() {
    disc = &object.Add<SpriteRenderer>("effects/area");
    disc->SetLayer("Decorations");
    disc->SetOrder(-1);
    disc->SetEnabled(false);
    watching = GameManager::Of(scene).PlayerToFollowChangedEvent.Subscribe([this] { ShowSide(); });
}

void EffectArea::Show(float radius) {
    KillTweens(*disc);
    // The size is the full width: a radius of 1.5 gives a disc of 3 by 3.
    disc->size = Vector2{2 * radius, 2 * radius};
    // Set before ShowSide, which carries the present alpha over into the new colour.
    disc->color.a = FAINTEST;
    ShowSide();
    disc->SetEnabled(true);
}

/// For who watches now.
void EffectArea::ShowSide() {
    const PolishManager& polish = *GameManager::Of(scene).polishManager;
    const auto* identity = object.Parent()->Find<ZandrelObjectComponent>();
    // A parent without an identity is shown in the enemy's colour.
    const bool isFriendly = identity && identity->IsFriendly();
    disc->color = (isFriendly ? polish.friendlyColor : polish.enemyColor).WithAlpha(disc->color.a);
}

void EffectArea::Hide() {
    KillTweens(*disc);
    disc->SetEnabled(false);
}

void EffectArea::Pulse() {
    // Goes from 0.4 up to 0.7 in one second and back in the next, without end; here only Show and
    // Hide stop it.
    FadeTo(*disc, STRONGEST, SECONDS_PER_BREATH).SetEase(Ease::LINEAR).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

}  // namespace zandrel
