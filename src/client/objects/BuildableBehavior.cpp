/*
 * Runs a standing object through its recycled life: creation keeps the sprite it came with, a
 * spawn resets it and dresses it for its land, and a despawn stops its timers. Health comes in
 * through StatisticsChanged, which compares it with lastHealth for the red flash and divides it by
 * maxHealth to choose a damaged picture. Pictures are shown by ShowLook, which starts from
 * usualLook and tries an ending on it, so usualLook has to be set first. Kinds that derive from it
 * build on the same helpers for sound, picture and solidity.
 */
#include "client/objects/BuildableBehavior.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/arena/TerrainPictures.h"
#include "client/arena/TileBits.h"
#include "client/arena/TileMapManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "core/LoggerBase.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr Color GREEN{0, 1, 0, 1};
constexpr Color GREY{0.5F, 0.5F, 0.5F, 1};
constexpr Color HIT_RED{1, 0, 0, 1};
constexpr float FLASH_SPEED = 0.2F;

/// The ending of its picture for the share that is left: "hurt", "hurt-2" and so on, as many as there are.
std::string HurtLook(const SpriteIndex& sprites, const std::string& usual, float share) {
    // The first picture has no number: 1 gives "hurt", 2 gives "hurt-2".
    const auto ending = [](int number) { return number == 1 ? std::string("hurt") : "hurt-" + std::to_string(number); };
    int looks = 1;
    // The count stops at the first gap, so a "hurt-4" without a "hurt-3" is not found. It begins
    // at 1 without asking whether "hurt" itself exists; ShowLook falls back to the usual picture
    // if it does not.
    while (sprites.Has(usual + "-" + ending(looks + 1)))
        ++looks;
    // The loss is cut into one part more than there are pictures. With three pictures and half the
    // health left, 0.5 * 4 = 2 gives "hurt-2"; with a tenth left, 3.6 is rounded up to 4 and
    // clamped to "hurt-3".
    const int worst = static_cast<int>(std::ceil((1 - share) * static_cast<float>(looks + 1)));
    return ending(std::clamp(worst, 1, looks));
}

/// A map can build a wall of another land's stones.
std::optional<TerrainSkin> StonesOfWall(const std::optional<CreateObjectEvent>& event) {
    // Extra bits of 0 mean that no land was chosen; the wall then takes the look of the ground it
    // stands on.
    const bool isChosen = event && event->objectType == ObjectType::WALL && event->extraBits != 0;
    return isChosen ? std::optional(TileBits(event->extraBits).land) : std::nullopt;
}

}  // namespace

// --- A life ---------------------------------------------------------------------------------------------------------

void BuildableBehavior::OnCreated() {
    ObjectPart::OnCreated();
    spriteRenderer = object.Find<SpriteRenderer>();
    if (spriteRenderer && spriteRenderer->sprite) {
        usualLook = spriteRenderer->sprite;
        // The name is kept apart from usualLook, because SetUsualLook replaces that with a land's
        // version. Each spawn starts again from this name, not from what the last life wore.
        pictureOfKind = usualLook->name;
        const std::string hurt = usualLook->name + "-hurt";
        // Serves as a sign that this kind can show damage by its picture: ShowDamage and
        // ShowsHealthBar ask whether it is set, while the picture shown is looked up by name.
        if (scene.sprites.Has(hurt)) hurtLook = scene.sprites.Find(hurt);
    }
    if (auto* uses = object.Find<ScavenoRecyclableObject>()) {
        uses->Bind(*this, object_order::BEHAVIOUR, &BuildableBehavior::OnSpawned, &BuildableBehavior::OnAddedToScene,
                   &BuildableBehavior::OnDespawned);
    }
}

void BuildableBehavior::OnSpawned() {
    // Has to come first: it puts maxHealth back to 1 and clears the ending, and both are set anew
    // below.
    ResetState();
    if (usualLook) SetUsualLook(pictureOfKind, identity ? StonesOfWall(identity->creationEvent) : std::nullopt);
    gameManager.objectManager->AddNonPlayerObject(object);
    // Without a creation event there is no owner and no start health to read, so the object keeps
    // a maxHealth of 1.
    if (!identity || !identity->creationEvent) return;

    const CreateObjectEvent& event = *identity->creationEvent;
    const GameData& data = *Shared().gameData;
    // The divisor for the share in ShowDamage; it depends on the kind and on the meta level, not
    // on the first health that is reported.
    if (HasHealth()) maxHealth = data.GetStartHealthForObjectType(Type(), clientObjectNetworkHandler->GetMetaLevel());
    if (graphicsHandler) {
        const bool isSpawner = data.IsGeneratorType(Type()) || Type() == ObjectType::DEFENSE_SPAWNER;
        graphicsHandler->SetBubbleVisibility(isSpawner && event.ownerID == 0, true);
    }
    // What was already standing when it came into view raises no dust, nor does what has no player
    // as its owner.
    if (identity->IsNew() && gameManager.GetPlayer(event.ownerID)) Start(RaiseDust());
    if (Type() == ObjectType::POISON_CLOUD) {
        const float lifetime = data.GetStartStatisticForObjectType(Type(), StatisticType::LIFETIME, true);
        if (lifetime > 0) Start(DespawnAfterDelay(lifetime));
    }
}

/// By the next frame it is known whether the player sees it. Others build in the dark as well.
Routine BuildableBehavior::RaiseDust() {
    co_await NextUpdate();
    const bool isSeen = !graphicsHandler || graphicsHandler->IsCurrentlyVisibleForLocalPlayer();
    if (isSeen) gameManager.polishManager->SpawnBuildingDust(Position());
}

/// In case that the server's word of its end never comes.
Routine BuildableBehavior::DespawnAfterDelay(float lifetime) {
    // One second of grace beyond the lifetime: a cloud of 5 seconds is taken away after 6. If the
    // server's deletion comes in time, StopRoutines in OnDespawned ends this wait.
    co_await Seconds(lifetime + 1);
    if (IsMatch(gameManager.gameState)) {  // after its end the server says no more
        Log().Warn("BuildableBehavior ({0}/{1} was not despawned after 1s timeout, despawning now", object.name,
                   identity->serverObjectID);
    }
    // Removal happens in any game state; the state decides only about the warning.
    gameManager.objectManager->RemoveNonPlayerObject(identity->serverObjectID);
}

void BuildableBehavior::OnDespawned() {
    if (Type() == ObjectType::WALL && !gameManager.changingState) {
        gameManager.polishManager->SpawnBuildingDust(Position());
    }
    // The object is used again, and a timer left running from this life would take away whatever
    // it has become by then.
    StopRoutines();
    maxHealth = 1;
}

void BuildableBehavior::ResetState() {
    if (graphicsHandler) graphicsHandler->ResetState();
    if (spriteRenderer) spriteRenderer->SetOrder(0);
    transform.SetLocalScale(1);
    // Drops a damaged or otherwise changed picture of the life before. It does nothing for an
    // object without a sprite.
    ShowLook("");
    currentlyHidden = false;
    lastHealth = maxHealth = 1;
}

// --- Health ---------------------------------------------------------------------------------------------------------

bool BuildableBehavior::HasHealth() const {
    const SharedAbilityHandler* numbers =
        clientObjectNetworkHandler ? clientObjectNetworkHandler->sharedAbilityHandler.get() : nullptr;
    // Having the statistic is needed but not enough: the kinds below are without health here even
    // if they carry it.
    if (!numbers || !numbers->HasStatistic(StatisticType::HEALTH)) return false;
    switch (Type()) {
        case ObjectType::UNINITIALIZED:
        case ObjectType::LOOT:
        case ObjectType::PICKUP_TRIDENT:
        case ObjectType::STRONG_WALL:
        case ObjectType::POISON_CLOUD:
            return false;
        default:
            return !Shared().gameData->IsDroppedItem(Type());
    }
}

bool BuildableBehavior::ShowsHealthBar() const {
    switch (Type()) {
        case ObjectType::MAIN_TOWER:
        case ObjectType::DEFENSE_CRYSTAL:
            return true;
        case ObjectType::DECORATION_TILE_BLOCKER_2X1:
        case ObjectType::DECORATION_TILE_BLOCKER_2X2:
        case ObjectType::DECORATION_NON_BLOCKER:
            return false;
        default:
            // The kinds above are decided before this test, so a tower or crystal keeps its bar
            // even when it has a hurt picture.
            return HasHealth() && !hurtLook;
    }
}

void BuildableBehavior::StatisticsChanged() {
    if (!HasHealth()) return;
    const float health = Statistic(StatisticType::HEALTH);
    const bool heals = Shared().gameData->IsGeneratorType(Type()) || Type() == ObjectType::HEALING_TOTEM;
    // Only a loss flashes. As lastHealth starts at 1, a first report of 500 is no loss; a later
    // 450 is. Generators and healing totems are left out, and at 0 there is no flash either.
    if (graphicsHandler && !heals && health > 0 && health < lastHealth) {
        graphicsHandler->Tint(HIT_RED, FLASH_SPEED, true);
    }
    // Stored after the comparison above, which needs the previous value.
    lastHealth = health;
    ShowDamage(health);
    gameManager.objectManager->BuildingChanged.Raise(*this);
}

void BuildableBehavior::ShowDamage(float health) {
    constexpr float SHARE_OF_UNHURT = 0.98F;
    // Small losses do not count as damage: of 200, 197 is a share of 0.985 and still unhurt, 195
    // is 0.975 and hurt.
    const bool isHurt = health / maxHealth < SHARE_OF_UNHURT;
    // Healing above the threshold passes an empty ending, which brings the usual picture back.
    if (hurtLook) ShowLook(isHurt ? HurtLook(scene.sprites, usualLook->name, health / maxHealth) : "");
    if (isHurt && Type() == ObjectType::WALL && gameManager.gameState != GameState::LOBBY) {
        PlaySound(SoundType::WALL_DAMAGE);
    }
}

void BuildableBehavior::PlayRepairedAnimation() {
    if (!Shared().gameData->IsRepairableObjectType(Type())) return;
    const bool isMagical = Type() == ObjectType::SPIDER_WEB || Type() == ObjectType::HEALING_TOTEM;
    PlaySound(isMagical ? SoundType::REPAIR_MAGICAL : SoundType::REPAIR);
    if (graphicsHandler) graphicsHandler->Tint(GREEN, FLASH_SPEED, false);
}

void BuildableBehavior::OnInteractionComplete(int /*byServerID*/, bool /*byLocalPlayer*/) {
    PlayRepairedAnimation();
}

// --- For those that derive from it ----------------------------------------------------------------------------------

ObjectType BuildableBehavior::Type() const {
    return identity ? identity->objectType : ObjectType::UNINITIALIZED;
}

Vector2 BuildableBehavior::Position() const {
    return transform.Position().Flat();
}

bool BuildableBehavior::IsFriendly() const {
    return identity && identity->IsFriendly();
}

float BuildableBehavior::Statistic(StatisticType type) const {
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->GetStatistic(type) : 0;
}

void BuildableBehavior::PlaySound(SoundType sound) const {
    gameManager.audioManager->PlaySound(sound, Position());
}

void BuildableBehavior::FlashGrey() const {
    if (graphicsHandler) graphicsHandler->FlashColor(GREY, 1, FLASH_SPEED);
}

void BuildableBehavior::SetUsualLook(const std::string& picture, std::optional<TerrainSkin> land) {
    usualPicture = picture;
    ownLand = land;
    // A given land goes before the ground. Without one the ground is looked up at the current
    // position, so the object has to be in its place already.
    usualLook =
        FindInLand(scene.sprites, picture, land ? *land : gameManager.tileMapManager->FindTerrainSkinAt(Position()));
    ShowLook("");
}

void BuildableBehavior::AdoptLand() {
    if (!usualLook) return;
    // A copy is needed, since SetUsualLook clears shownEnding on its way. With it a half-ruined or
    // opened object stays so in the new land's colours.
    const std::string ending = shownEnding;
    SetUsualLook(usualPicture, ownLand);
    ShowLook(ending);
}

void BuildableBehavior::ShowLook(std::string_view ending) {
    if (!usualLook) return;
    spriteRenderer->sprite = usualLook;
    // Remembered even when this land has no such picture, so that AdoptLand can try it again in
    // another.
    shownEnding = ending;
    if (ending.empty()) return;
    const std::string name = usualLook->name + "-" + std::string(ending);
    if (scene.sprites.Has(name)) spriteRenderer->sprite = scene.sprites.Find(name);
}

void BuildableBehavior::SetSolid(bool isSolid) const {
    if (!clientPhysicsComponent || !identity) return;
    if (isSolid) {
        clientPhysicsComponent->SetSquareBody(Position(), 0, identity->serverObjectID, Type());
    } else {
        clientPhysicsComponent->SetDynamicSquareTriggerBody(Position(), 0, identity->serverObjectID, Type());
    }
    // The two flags are kept opposite: a solid object stops bullets, one that is not lets them
    // through.
    clientPhysicsComponent->SetFlag(PhysicsMaskBits::BULLET_OBSTACLE, isSolid);
    clientPhysicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, !isSolid);
}

}  // namespace zandrel
