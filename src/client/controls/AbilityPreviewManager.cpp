/*
 * Draws, anew in each frame, where a shot or blow of the local player would go. OnFrame first
 * hides what the last frame showed, then turns the aim into a stick vector, picks the ability,
 * derives its shape and gathers this in an Aim. Sweep shortens that to what is met,
 * FindUsefulThing may then replace the shot by something to repair or gather, and Show draws the
 * result. The order matters, since each step reads what the one before wrote into the Aim or into
 * usefulThing.
 */
#include "client/controls/AbilityPreviewManager.h"

#include <algorithm>
#include <cmath>

#include "AbilityData.pb.h"
#include "AbilityEffectData.pb.h"

#include "client/app/GameManager.h"
#include "client/app/Haptics.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/controls/HitAreaImage.h"
#include "client/controls/InputManager.h"
#include "client/controls/TactraManager.h"
#include "client/effects/BulletBehavior.h"
#include "client/hud/AbilityButtonNEW.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/Line.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/AbilityEffects.h"

namespace zandrel {

namespace {

// Compared with the vector from FindAim, which for a mouse is scaled to the stick, so the same
// limit serves both ways of playing.
constexpr float AIM_DEAD_ZONE = 0.25F;  // of the stick, in world units
// Floor for the radius of a shot, so that a type without a RADIUS statistic still gives a band
// that can be seen and a circle that can be cast. Also half the width of the band to a useful
// thing.
constexpr float THINNEST = 0.1F;
constexpr Color READY = WHITE.WithAlpha(0.75F);
constexpr Color NOT_NOW = Color::Hex(0xFF3232, 0.75F);

// Null tells that the ability has no such effect, and ParametersOf relies on this to choose the
// shape. With several such effects the first one counts.
const ::AbilityEffectData::ChainLightningData* FindChainLightning(const SharedGameManager& rules, AbilityType ability) {
    for (const auto& effect : rules.configurationManager->GetAbilityData(ability).useeffects()) {
        if (effect.has_chainlightning()) return &effect.chainlightning();
    }
    return nullptr;
}

// A thing without a graphics handler counts as seen, so it stops the sweep like a visible one.
bool IsSeen(const ClientPhysicsComponent& thing) {
    return !thing.graphicsHandler || thing.graphicsHandler->IsCurrentlyVisibleForLocalPlayer();
}

}  // namespace

/// One moment of aiming.
struct AbilityPreviewManager::Aim {
    // A reference, so an Aim must not outlive the call of OnFrame that made it.
    const PlayerHandler& player;
    AbilityType ability;
    PreviewParameters shot;
    bool isBasicAttack;
    Vector2 direction;  // of length 1
    Vector2 start;
    float reach;  // from the player
    float length = 0;
    ClientPhysicsComponent* target = nullptr;

    // Distances count from the player and not from start. A length measured from the muzzle must
    // have the offset of start added before it is passed here.
    Vector2 At(float distance) const { return player.Position() + direction * distance; }
};

void AbilityPreviewManager::OnCreated() {
    area = &object.Child("Area").Add<HitAreaImage>();
    circle = &object.Child("Circle").Add<HitAreaImage>();
    arc = &object.Child("Arc").Add<Line>();
    // The points of the arc are places in the world, not offsets from this object.
    arc->inWorld = true;
    arc->SetLayer("Projectiles");
    reticleSprite = scene.sprites.Find("previews/mark");
    repairSprite = scene.sprites.Find("previews/repair");
}

// The arc needs no check of its own, because Show sets a mark at its end whenever it draws one.
bool AbilityPreviewManager::IsShown() const {
    return numMarks > 0 || area->IsShown() || circle->IsShown();
}

// Also forgets the useful thing, so each early return of OnFrame leaves UsefulThing() at none
// instead of at the thing of an earlier frame. Marks are only switched off and stay in the list
// for reuse.
void AbilityPreviewManager::Hide() {
    area->Hide();
    circle->Hide();
    arc->points.clear();
    usefulThing = nullptr;
    while (numMarks > 0)
        marks[--numMarks]->object.SetActive(false);
}

// --- What is aimed --------------------------------------------------------------------------------------------------

void AbilityPreviewManager::OnFrame() {
    // Must be read before Hide. It limits the vibration below to the one frame in which the
    // preview vanishes, where it would otherwise repeat as long as the finger rests in the middle.
    const bool wasShown = IsShown();
    Hide();
    PlayerHandler* player = gameManager.localPlayer;
    if (!player || !player->PhysicsComponent() || !player->PhysicsComponent()->body) return;
    // While building, ClientPreviewBuildBehavior shows the preview instead.
    if (player->playerMode == PlayerHandler::PlayerMode::BUILDING) return;
    if (!player->sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) return;
    const Vector2 stick = FindAim(*player);
    if (stick.Length() < AIM_DEAD_ZONE) {
        // The finger feels that letting go would now do nothing.
        if (wasShown && gameManager.inputManager->Touches().isRightDPadDown) Vibrate(gameManager, Haptic::LIGHT);
        return;
    }

    const AbilityType ability = GetAbilityBeingUsed(*player);
    if (ability == AbilityType::UNINITIALIZED) return;
    const PreviewParameters shot = ParametersOf(*player, ability);
    // For these two the length of the stick sets the distance; the other shapes reach their full
    // range however far the stick is drawn.
    const bool endsAtAim = shot.previewType == PreviewType::LINE_AIM_LIMITED || shot.previewType == PreviewType::CIRCLE;
    // Capped at 1, so an aim beyond the range lands at its limit. A stick drawn to half with a
    // range of 8 gives a reach of 4.
    const float drawn = std::min(stick.Length() / gameManager.inputManager->FullStickLength(), 1.0F);
    // Normalizing is sound here because the dead zone has already turned away a stick of length
    // zero. The start is left empty, as At() needs the player and the direction to be set first.
    Aim aim{.player = *player,
            .ability = ability,
            .shot = shot,
            .isBasicAttack = player->nextShotAbility == AbilityType::UNINITIALIZED &&
                             !gameManager.abilityButtonUIManager->currentAbilityButton,
            .direction = stick.Normalized(),
            .start = {},
            .reach = endsAtAim ? shot.range * drawn : shot.range};
    const GameData& data = *Shared().gameData;
    // A shot begins a little in front of the player, a melee ability at the player's own position.
    aim.start = aim.At(data.IsMeleeAbility(ability) ? 0 : data.startBulletOffset);
    Sweep(aim);
    if (aim.isBasicAttack) FindUsefulThing(aim);
    Show(aim);
}

/// As a stick on the screen: its length says how far. With the mouse, only a shot that waits is shown. Where all shots
/// aim by themselves, it points to whom they have chosen, as long as a finger asks for one.
Vector2 AbilityPreviewManager::FindAim(PlayerHandler& player) const {
    const InputManager& input = *gameManager.inputManager;
    const Vector2 own = player.Position();
    const bool aimsByItself = Shared().AutoAimShotsOnly();
    // Without a chosen target this becomes the zero vector, which falls into the dead zone and
    // shows nothing.
    const Vector2 aim = aimsByItself ? player.GetTargetPosition().value_or(own) - own : input.GetAimDirection(own);
    // A touch stick already has the wanted scale. What follows are places in the world, which
    // still have to be converted.
    if (input.PlaysByTouch() && !aimsByItself) return aim;
    const SharedAbilityHandler& abilities = player.Abilities();
    const bool isHeld = input.Touches().isRightDPadDown ||
                        abilities.GetStatisticValueIfExists(StatisticType::CHARGING, 0) > 0 ||
                        abilities.GetStatisticValueIfExists(StatisticType::BLOCKING, 0) > 0;
    if (!gameManager.isNextShotModeActive && !isHeld) return {};
    // An attack that is held is aimed at the place the input manager keeps for it, not at the
    // current aim direction.
    const bool isCharged = !aimsByItself && !gameManager.isNextShotModeActive;
    const Vector2 way = isCharged ? input.PlaceOfHeldAttack(player) - own : aim;
    // Scales a way in the world so that the full range equals a full stick. With a range of 8 and
    // a full stick of 2, a place 4 away gives a length of 1, which OnFrame turns back into a reach
    // of 4. A range of 0 would divide by zero, so the way then stays as it is.
    const float range = player.GetRangeOfCurrentAbility();
    return range > 0 ? way * (input.FullStickLength() / range) : way;
}

AbilityType AbilityPreviewManager::GetAbilityBeingUsed(const PlayerHandler& player) const {
    const AbilityButtonUIManager& buttons = *gameManager.abilityButtonUIManager;
    // A button under the finger goes before the chosen shot. If its ability is not for the next
    // shot, nothing is previewed, not even the basic attack.
    if (buttons.currentAbilityButton) {
        const AbilityType held = buttons.currentAbilityButton->abilityType;
        return buttons.UseNextShotMode(held) ? held : AbilityType::UNINITIALIZED;
    }
    const GameData& data = *Shared().gameData;
    const AbilityType ability = player.ChooseShot();
    const float charge = player.Abilities().GetStatisticValueIfExists(StatisticType::CHARGING, 0);
    // Charged too briefly, another ability is used in its place, so the preview changes its shape
    // at the moment the charge suffices. The hook below follows the same rule.
    if (ability == AbilityType::RAM_CHARGE && charge < data.minimumRamChargeTime) return data.ramChargeFallbackAbility;
    const bool isShortHook =
        ability == AbilityType::BULLET_HOOK && data.hookIsAChargedShot && charge < data.minimumHookChargeTime;
    return isShortHook ? AbilityType::HOOKSHOT_MELEE : ability;
}

// --- What it does ---------------------------------------------------------------------------------------------------

AbilityPreviewManager::PreviewParameters AbilityPreviewManager::ParametersOf(const PlayerHandler& player,
                                                                             AbilityType ability) const {
    // The order of the checks decides: dash, chain lightning, blow, fan, thrown, and a plain line
    // for the rest. An ability that fits several gets the first shape.
    const GameData& data = *Shared().gameData;
    const auto statisticOf = [&data](ObjectType type, StatisticType statistic) {
        const GameData::Statistics* known = data.FindStartStatistics(type);
        const float* value = known ? known->Find(statistic) : nullptr;
        return value ? *value : 0;
    };
    if (data.IsDashAttackAbility(ability)) {
        return {.previewType = PreviewType::LINE_RANGE_LIMITED,
                .range = CalcDashDistanceForDashAttack(player, ability),
                .radius = std::max(statisticOf(player.Type(), StatisticType::RADIUS), THINNEST)};
    }
    // The circle drawn is the area in which the first target is sought, not the reach of the later
    // jumps.
    if (const auto* chain = FindChainLightning(Shared(), ability)) {
        return {.previewType = PreviewType::CIRCLE,
                .range = chain->range(),
                .radius = chain->maxdistancetoclosesttarget(),
                .aoeRadius = chain->maxdistancetoclosesttarget()};
    }
    // The angle of a blow is in degrees and already counts to each side, so it is converted but
    // not halved: 45 becomes about 0.79.
    if (const auto* blow = FindBlow(Shared().configurationManager->GetAbilityData(ability))) {
        return {PreviewType::CONE, blow->range(), blow->angle() * KessMath::DEG_TO_RAD};
    }
    const float range = data.GetRangeLimitForAbility(ability);
    // That of several shots is the whole fan.
    const float angle = data.GetAngleForAbility(ability);
    // Halved because coneAngle counts to each side: a fan of 1.0 gives 0.5.
    if (angle > 0) return {PreviewType::CONE, range, angle / 2};
    const ObjectType projectile = data.GetSpawnedObjectTypeFromAbility(ability);
    const float radius = std::max(statisticOf(projectile, StatisticType::RADIUS), THINNEST);
    if (data.DoesAbilityRequirePreciseAim(ability)) {
        return {PreviewType::LINE_AIM_LIMITED, range, 0, radius, statisticOf(projectile, StatisticType::AOE_RADIUS)};
    }
    const bool isFixed = ability == AbilityType::BULLET_SHAMAN;
    return {isFixed ? PreviewType::LINE_RANGE_FIXED : PreviewType::LINE_RANGE_LIMITED, range, 0, radius};
}

// Distance is steps times speed times the length of a fixed step. With 11 commands, a speed of 20
// and a step of 0.02 it is 10 * 20 * 0.02 = 4. A single command would give 0, which is raised to
// the shortest distance.
float AbilityPreviewManager::CalcDashDistanceForDashAttack(const PlayerHandler& player, AbilityType ability) const {
    constexpr float SHORTEST = 1.5F;
    const float charge = player.Abilities().GetStatisticValueIfExists(StatisticType::CHARGING, 0);
    const int steps = player.sharedPlayerComponent->GetNumDashAttackPlayerCommands(ability, charge) - 1;
    return std::max(static_cast<float>(steps) * Shared().gameData->rogueAttackSpeed * Scene::FIXED_STEP, SHORTEST);
}

/// What it meets first, and how far it comes. What the player does not see must not be betrayed by it.
void AbilityPreviewManager::Sweep(Aim& aim) const {
    aim.length = aim.reach;
    KessamarManager& physics = *Shared().kessamarManager;
    const KessBody* own = aim.player.PhysicsComponent()->body;
    // Unseen things are passed over as if they were not there; otherwise a shortened line would
    // give away their place. A body without a component still stops the sweep.
    const auto stops = [&](const KessBody& body) {
        const auto* thing = static_cast<const ClientPhysicsComponent*>(body.userData);
        return physics.OwnerAndTeamBodyFilterDual(own, body) && (!thing || IsSeen(*thing));
    };
    KessRayResult hit;
    const KessRayCast way(ToKess(aim.start), ToKess(aim.At(aim.reach)));
    if (!physics.world->CircleCast(way, std::max(aim.shot.radius, THINNEST), hit, stops)) return;
    // Set for each shape, even where the length stays, because FindUsefulThing needs it to tell
    // whether something stands in between. It stays null for a body without a component.
    aim.target = static_cast<ClientPhysicsComponent*>(hit.Body()->userData);
    // What is thrown flies over it, and a blow is as wide as ever.
    const bool isLimited = aim.shot.previewType == PreviewType::LINE_RANGE_LIMITED;
    if (!isLimited && aim.shot.previewType != PreviewType::LINE_RANGE_FIXED) return;
    constexpr float INTO_TARGET = 0.5F;
    const float distance = Distance(aim.start, aim.player.Position()) + hit.distance;
    // The cast began at start, so that offset is added to count from the player. With a start at
    // 0.5 and a hit after 3, a basic attack of limited range gets 3.5 + 0.5 = 4, never more than
    // its reach.
    aim.length = std::min(isLimited && aim.isBasicAttack ? distance + INTO_TARGET : distance, aim.reach);
}

// Needs the target from Sweep. A thing counts when the aim, taken at the thing's own distance,
// passes within half a square of its centre. With squares of 1, a thing 2 away allows about 14
// degrees to either side.
void AbilityPreviewManager::FindUsefulThing(const Aim& aim) {
    const Vector2 player = aim.player.Position();
    auto* near = static_cast<ClientPhysicsComponent*>(
        Shared().kessamarManager->GetPhysicsComponentofRepairableOrResourceNearPoint(
            ToKess(player), PlayerHandler::maxCollectionDistance));
    if (!near || !aim.player.IsUseful(*near)) return;
    const Vector2 place = ToEngine(near->GetPosition());
    const float distance = Distance(place, player);
    const bool isCovered =
        aim.target && aim.target != near && Distance(ToEngine(aim.target->GetPosition()), player) < distance;
    // What is thrown flies over it, unless it is meant.
    const bool isThrown = aim.shot.previewType == PreviewType::LINE_AIM_LIMITED;
    const Vector2 aimed = aim.At(isThrown ? aim.reach : distance);
    if (!isCovered && Distance(place, aimed) < KessamarManager::squareWidth / 2) usefulThing = near;
}

// --- What is seen ---------------------------------------------------------------------------------------------------

void AbilityPreviewManager::Show(const Aim& aim) {
    // ShowArc takes its colour from the area too, so this must come first even where no area is
    // drawn.
    area->color = circle->color = aim.player.CanUseCurrentAbility() ? READY : NOT_NOW;
    if (usefulThing) {
        const bool isBlow = aim.shot.previewType == PreviewType::CONE;
        const float length = isBlow ? aim.shot.range : PlayerHandler::maxCollectionDistance;
        area->ShowBand(aim.start, aim.At(length), 2 * THINNEST);
        return Mark(ToEngine(usefulThing->GetPosition()), repairSprite);
    }
    const Vector2 end = aim.At(aim.length);
    // Comes before the switch because the chain lightning returns from there and needs its circle
    // as well.
    if (aim.shot.aoeRadius > 0) circle->ShowCircle(end, aim.shot.aoeRadius);
    switch (aim.shot.previewType) {
        case PreviewType::CONE:
            return area->ShowSector(aim.player.Position(), aim.direction, aim.shot.range, aim.shot.coneAngle);
        case PreviewType::CIRCLE:
            return ShowChainTargets(aim);
        case PreviewType::LINE_AIM_LIMITED:
            ShowArc(aim);
            break;
        default:
            area->ShowBand(aim.start, end, 2 * aim.shot.radius);
    }
    Mark(end, reticleSprite);
}

/// Drawn as high as the projectile will fly.
void AbilityPreviewManager::ShowArc(const Aim& aim) {
    const Vector2 end = aim.At(aim.length);
    const float distance = Distance(aim.start, end);
    const BulletBehavior::Arc curve(distance);
    // Three points per unit begun, at least 8: a distance of 4.2 gives 15. The minimum also keeps
    // the division by numPoints - 1 away from zero when the throw has no length.
    const int numPoints = std::max(8, 3 * static_cast<int>(std::ceil(distance)));
    for (int point = 0; point < numPoints; ++point) {
        const float share = static_cast<float>(point) / static_cast<float>(numPoints - 1);
        const float height = curve.HeightAt(share * distance) / BulletBehavior::Arc::MAX_HEIGHT;
        // Appends only, and relies on Hide having emptied the line in this frame.
        arc->points.push_back(aim.start + (end - aim.start) * share + Vector2{0, height});
    }
    arc->startWidth = 0.35F;
    arc->endWidth = 0.05F;
    arc->colors = area->color.WithAlpha(0.6F);
}

void AbilityPreviewManager::ShowChainTargets(const Aim& aim) {
    // Not null here, since ParametersOf gives CIRCLE only to abilities for which the same search
    // succeeded.
    const auto* chain = FindChainLightning(Shared(), aim.ability);
    const KessBody* own = aim.player.PhysicsComponent()->body;
    const std::vector<KessBody*> targets = Shared().GetChainLightningTargets(
        ToKess(aim.At(aim.reach)), own, static_cast<std::uint16_t>(aim.player.ServerObjectID()),
        static_cast<std::uint16_t>(aim.player.PhysicsComponent()->GetTeamID()), chain->maxtargets(),
        chain->maxdistancetoclosesttarget(), chain->maxdistancetoanytarget());
    for (const KessBody* target : targets) {
        // The rules choose among all bodies, so hidden targets are left out here to keep their
        // places secret.
        if (IsSeen(*static_cast<const ClientPhysicsComponent*>(target->userData))) {
            Mark(ToEngine(target->Position()), reticleSprite);
        }
    }
}

// The first numMarks entries are those shown. A new one is made only when all are in use, so the
// list grows to the largest number needed in one frame and is then reused.
void AbilityPreviewManager::Mark(Vector2 place, const SpritePtr& picture) {
    if (numMarks == marks.size()) {
        marks.push_back(&object.Child("Mark").Add<SpriteRenderer>());
        marks.back()->SetLayer("Projectiles");
    }
    SpriteRenderer& mark = *marks[numMarks++];
    mark.sprite = picture;
    mark.transform.SetPosition({place.x, place.y, 0});
    mark.object.SetActive(true);
}

}  // namespace zandrel
