/*
 * Shows a chest through its closed, struck, open and refilled states, all derived from its health.
 * StatisticsChanged compares health with chestIsEmpty and moves between the states, while SetEmpty
 * keeps the flag, the sparkle and the drawing order in step. A PlaceWatcher holds back sounds and
 * effects for what happened before the place came into view. Airdropped chests first wait out
 * their protection time behind a portal.
 */
#include "client/buildables/InGameChestBehavior.h"

#include "ObjectData.pb.h"

#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/buildables/PlaceWatcher.h"
#include "client/buildables/Sparkle.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

void InGameChestBehavior::OnCreated() {
    BuildableBehavior::OnCreated();
    object.Add<PlaceWatcher>();
}

void InGameChestBehavior::OnSpawned() {
    using Definition = ::ComponentData::ComponentData;
    BuildableBehavior::OnSpawned();
    SetEmpty(false);
    Start(Shine());
    if (Type() != ObjectType::INGAME_CHEST_AIRDROP || !identity->objectData) return;
    const Definition* chest =
        ConfigurationManager::GetComponentData(*identity->objectData, Definition::kInGameChestComponent);
    // With a protection of 5 seconds and an age of 2, the chest arrives in 3. At an age of 6 it
    // has landed already and just stands there, as does one without the component.
    const float left = (chest ? chest->ingamechestcomponent().protectiontime() : 0) - identity->Age();
    if (left > 0) Start(Arrive(left));
}

Routine InGameChestBehavior::Arrive(float seconds) {
    constexpr float FALL_HEIGHT = 1.5F;  // out of the portal
    constexpr float FALL_SECONDS = 0.3F;
    // Nothing is drawn while the portal is open; ShowLook brings the picture back after the wait.
    spriteRenderer->sprite = nullptr;
    gameManager.polishManager->SpawnPortalEffect(Position() + Vector2{0.5F, 0.5F}, seconds);
    co_await Seconds(seconds);
    ShowLook("");
    // Read before the chest is lifted, since this is where the fall must end.
    const Vector2 place = Position();
    transform.SetPosition(place + Vector2{0, FALL_HEIGHT});
    MoveTo(object, place, FALL_SECONDS).SetEase(Ease::IN_QUAD);
}

Routine InGameChestBehavior::Shine() {
    constexpr float SHINE_SPACING_IN_SECONDS = 4;
    constexpr float SWELLING = 0.12F;
    // A random first wait keeps chests that spawn together from swelling in step.
    co_await Seconds(SHINE_SPACING_IN_SECONDS * scene.random.Float());
    for (;;) {
        co_await Seconds(SHINE_SPACING_IN_SECONDS);
        if (!chestIsEmpty && spriteRenderer->IsVisible()) PunchScale(object, {SWELLING, SWELLING}, 0.5F, 3);
    }
}

void InGameChestBehavior::StatisticsChanged() {
    BuildableBehavior::StatisticsChanged();
    const float health = Statistic(StatisticType::HEALTH);
    // Leaves before the test for a blow, so that a chest refilled to less than full health makes
    // no sound of being struck.
    if (health > 0 && chestIsEmpty) return RegenerateChest();
    // With a maximum of 100, health 40 counts as a blow. Health 0 counts as one too and then opens
    // the chest; further news of 0 does nothing, as the chest is empty by then.
    const bool isStruck = health < maxHealth && !chestIsEmpty;
    if (isStruck && object.Get<PlaceWatcher>().HappensNow()) PlaySound(SoundType::INGAMECHEST_DAMAGE);
    if (health <= 0 && !chestIsEmpty) SetChestToEmpty();
}

void InGameChestBehavior::SetEmpty(bool isEmpty) {
    chestIsEmpty = isEmpty;
    object.Get<Sparkle>().shines = !isEmpty;
    spriteRenderer->SetOrder(isEmpty ? -1 : 0);
}

/// With light, a jolt and a sound, for whoever sees it happen.
void InGameChestBehavior::BurstOpen() {
    constexpr Vector2 JOLT{0.3F, -0.2F};
    constexpr float SECONDS = 0.4F;
    const bool isWooden = Type() == ObjectType::INGAME_CHEST_COMMON;
    PlaySound(isWooden ? SoundType::OPEN_CHEST_WOOD : SoundType::OPEN_CHEST_METAL);
    PunchScale(object, JOLT, SECONDS, 4);
    gameManager.polishManager->SpawnChestLight(Position());
}

void InGameChestBehavior::SetChestToEmpty() {
    // A chest that was opened earlier, and only now comes into view, goes straight to its open
    // look without light or sound.
    if (object.Get<PlaceWatcher>().HappensNow()) BurstOpen();
    SetEmpty(true);
    ShowLook("open");
    SetSolid(false);
    gameManager.objectManager->TrackingStopped.Raise(object);
}

// Undoes what SetChestToEmpty did to the flag, the look and the solidity, so the chest can be
// struck and opened again.
void InGameChestBehavior::RegenerateChest() {
    SetEmpty(false);
    ShowLook("");
    SetSolid(true);
}

}  // namespace zandrel
