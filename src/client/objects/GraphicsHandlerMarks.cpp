// What an object bears beside its own look: the colours of its team, a bubble, and the effects of what happens to it.

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/effects/BulletInfo.h"
#include "client/effects/PolishManager.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/Disguise.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Puts the end so far ahead that in practice only Hide ends the effect.
constexpr float ENDLESS = 1e9F;
constexpr float SECONDS_OF_HEALING = 1;
constexpr const char* SPECIAL = "Special";

/// For the few buildings that nobody can hurt.
SpriteRenderer& CoverWithBubble(GraphicsHandler& building) {
    constexpr float LARGER = 1.2F;
    SceneObject& object = building.object;
    if (!object.Find<SortingGroup>()) object.Add<SortingGroup>();
    auto& bubble = object.Child("Bubble").Add<SpriteRenderer>("effects/bubble");
    const Rectangle covered = object.Get<SpriteRenderer>().Area();
    bubble.size = covered.Size() * LARGER;
    // Subtracting the bubble's own centre makes the two centres meet, even where a picture's area
    // does not lie evenly around its origin. A building of 2 by 3 gets a bubble of 2.4 by 3.6.
    bubble.transform.SetLocalPosition(covered.Centre() - bubble.Area().Centre());
    bubble.SetLayer("Decorations");
    bubble.SetOrder(1);
    building.AddSpriteRenderer(bubble);
    return bubble;
}

}  // namespace

void GraphicsHandler::SetTeamIndicatorColor(bool friendly) {
    // Kept for later: RefreshMarks, SetDisguised and IsCurrentlyVisibleForLocalPlayer decide by it
    // what may be shown.
    isFriendly = friendly;
    const PolishManager& polish = *gameManager.polishManager;
    const Color& effects = friendly ? polish.friendlyColor : polish.enemyColor;
    if (AnimationHandler* animation = GetAnimationHandler()) animation->SetTeamColor(effects);
    if (bubbleSpriteRenderer) bubbleSpriteRenderer->color = effects.WithAlpha(currentAlpha);
    if (auraSpriteRenderer) auraSpriteRenderer->color = effects.WithAlpha(0.5F);
    if (teamIndicatorSpriteRenderer) {
        const bool isOwn = identity && identity->IsLocalPlayer();
        const Color& mark = isOwn ? polish.myOwnColor : effects;
        teamIndicatorSpriteRenderer->color = mark.WithAlpha(currentAlpha);
    }
}

void GraphicsHandler::SetBubbleVisibility(bool visible, bool isBuilding) {
    // Only a building gets a bubble made for it, and only at its first use. Anything else without
    // a bubble of its own just keeps the flag.
    if (visible && isBuilding && !bubbleSpriteRenderer) bubbleSpriteRenderer = &CoverWithBubble(*this);
    bubbleVisible = visible;
    RefreshMarks();
}

void GraphicsHandler::SetAuraVisibility(bool visible) {
    if (std::exchange(auraVisible, visible) != visible) RefreshMarks();
}

void GraphicsHandler::RefreshMarks() {
    // The one condition for all marks. Whoever changes the alpha, graphicsEnabled, isFriendly or
    // the disguise has to call RefreshMarks before the marks follow. A disguise hides them from
    // those who are not friends, and only where there is a figure.
    const bool isSeen = graphicsEnabled && currentAlpha > 0 && (isFriendly || !figure || !Disguise::IsWorn(object));
    if (bubbleSpriteRenderer) bubbleSpriteRenderer->SetEnabled(isSeen && bubbleVisible);
    if (auraSpriteRenderer) auraSpriteRenderer->SetEnabled(isSeen && auraVisible);
    if (teamIndicatorSpriteRenderer) teamIndicatorSpriteRenderer->SetEnabled(isSeen);
    // Nothing betrays who is hidden.
    for (const TimedEffect* effect : {&healing, &levelUp, &poison, &berserk}) {
        // Activity follows the ending routine, which keeps counting while the object is unseen, so
        // an effect that ran out meanwhile does not come back.
        if (effect->particles) effect->particles->object.SetActive(isSeen && effect->ending.Running());
    }
    if (chargingIndicator) chargingIndicator->SetEnabled(isSeen);
    if (const SceneObject* special = figure ? figure->object.FindChild(SPECIAL) : nullptr) {
        auto& picture = special->Get<SpriteRenderer>();
        // Two switches work side by side: SetSpecialAttackVisible activates the object when there
        // is something to throw, and this one enables its picture only while the bearer is seen.
        picture.SetEnabled(isSeen);
        picture.color.a = currentAlpha;
    }
}

// Friends see somebody in disguise faintly, others only the disguise.
void GraphicsHandler::SetDisguised(bool disguised) {
    constexpr float ALPHA_FOR_FRIENDS = 0.3F;
    // Taking off what is not worn ends here, so that the calls from ResetState and DisableGraphics
    // do not add a Disguise to objects that never had one.
    if (!figure || (!disguised && !Disguise::IsWorn(object))) return;
    disguised ? Disguise::Of(object).Wear() : Disguise::Of(object).TakeOff();
    if (disguised && isFriendly) SetBaseAlpha(ALPHA_FOR_FRIENDS);
    figure->SetEnabled(graphicsEnabled && (!disguised || isFriendly));
    RefreshMarks();
}

/// In its usual look where nobody has drawn the skin.
void GraphicsHandler::SetSkin(int skinID) {
    if (!figure) return;
    const std::string inSkin = drawing + "-" + std::to_string(skinID);
    // With the drawing "hero", skin 3 becomes "hero-3" if there is a sprite "hero-3/body"; skin 0
    // or a missing sprite gives "hero".
    figure->SetDrawing(skinID > 0 && scene.sprites.Has(inSkin + "/body") ? inSkin : drawing);
}

void GraphicsHandler::SetTargeted(bool targeted) {
    constexpr float ABOVE_CHESTS = 0.1F;
    constexpr float ABOVE_OTHERS = 0.4F;
    const bool isShown = targeted && Shared().ShowAutoTargetReticle();
    SceneObject* reticle = object.FindChild("Reticle");
    // Most calls with false meet an object that was never targeted; no reticle is made for those.
    if (!reticle && !isShown) return;
    if (!reticle) {
        reticle = &object.Child("Reticle");
        reticle->Add<SpriteRenderer>("effects/target").SetLayer("Projectiles");
        const bool isChest = identity && Shared().gameData->IsInGameChest(identity->objectType);
        reticle->transform.SetLocalPosition({0, isChest ? ABOVE_CHESTS : ABOVE_OTHERS});
    }
    reticle->SetActive(isShown);
}

// What can be thrown now is seen on the back.
void GraphicsHandler::SetSpecialAttackVisible(bool visible) {
    constexpr Vector2 BACK{-0.1F, 0.55F};
    constexpr float SLANT = 60;
    SceneObject* special = figure ? figure->object.FindChild(SPECIAL) : nullptr;
    if (!figure || !identity || (!special && !visible)) return;
    if (!special) {
        special = &figure->object.Child(SPECIAL);
        const bool isHook = identity->objectType == ObjectType::HOOKSHOT;
        auto& picture = special->Add<SpriteRenderer>(isHook ? "projectiles/bullet-hook" : "projectiles/bullet-trident");
        picture.SetLayer("Decorations");
        picture.SetOrder(-1);
        special->transform.SetLocalPosition(BACK);
        special->transform.SetLocalRotation(SLANT);
        // A new picture starts inactive, so that the comparison below sees a change and goes on to
        // RefreshMarks.
        special->SetActive(false);
    }
    if (special->IsActive() == visible) return;
    special->SetActive(visible);
    RefreshMarks();
}

// What is going to be thrown grows over the head; when it cannot grow any more, it flickers.
void GraphicsHandler::SetCharging(float charging) {
    constexpr Vector2 OVER_THE_HEAD{0, 1.5F};
    constexpr Color HOT{1, 0.4F, 0.4F, 1};
    // Below 1 nothing is shown. From 1 on, the rest is measured against maxTimeForCharge: if that
    // is 2, a charge of 2 gives a share of 0.5, and 3 or more gives 1.
    if (chargingIndicator) chargingIndicator->object.SetActive(charging >= 1);
    if (charging < 1 || !identity) return;
    const GameData& data = *Shared().gameData;
    const ObjectType bullet = data.GetSpawnedObjectTypeFromAbility(data.GetAttackAbilityForOwner(identity->objectType));
    const float share = std::clamp((charging - 1) / data.maxTimeForCharge, 0.0F, 1.0F);
    const SpritePtr frame = FindChargeFrame(scene.sprites, bullet, share);
    if (!frame) return;
    if (!chargingIndicator) {
        chargingIndicator = &object.Child("Charge").Add<SpriteRenderer>();
        chargingIndicator->transform.SetLocalPosition(OVER_THE_HEAD);
        chargingIndicator->SetLayer("Projectiles");
    }
    chargingIndicator->sprite = frame;
    // The green part of the last colour serves as memory: after white comes HOT, after HOT comes
    // white again, so at a full charge the colour changes with each call.
    const bool isHot = share >= 1 && chargingIndicator->color.g == 1;
    chargingIndicator->color = (isHot ? HOT : WHITE).WithAlpha(currentAlpha);
}

void GraphicsHandler::SetFootPuffsDirection(Vector2 velocity) {
    constexpr float BEHIND = 0.3F;
    constexpr double SECONDS_BETWEEN = 0.22;
    if (!footPuffsEnabled || velocity == Vector2{} || scene.time.now < nextFootPuffTime) return;
    nextFootPuffTime = scene.time.now + SECONDS_BETWEEN;
    // The puff appears on the side the object comes from: -0.3 when it moves right, 0.3 when it
    // moves left, 0 when it moves straight up or down. The offset is kept, so a direct call of
    // EmitFootpuff uses the last one.
    footPuffOffsetX = velocity.x > 0 ? -BEHIND : velocity.x < 0 ? BEHIND : 0;
    EmitFootpuff();
}

void GraphicsHandler::EmitFootpuff() {
    if (!graphicsEnabled || currentAlpha <= 0) return;
    gameManager.polishManager->SpawnFootPuff(transform.Position().Flat() + Vector2{footPuffOffsetX, 0});
}

// --- Effects that last -----------------------------------------------------------------------------------------------

// It also runs for who is hidden, and shows as soon as they are seen.
void GraphicsHandler::ShowFor(TimedEffect& effect, const char* sprite, const Color& color, float seconds) {
    if (!object.IsActiveInHierarchy()) return;
    // The sprite is chosen only when the particles are made, so each TimedEffect has to be used
    // with one and the same sprite. The colour is set anew with each call.
    if (!effect.particles) {
        effect.particles = &object.Child("Effect").Add<Particles>();
        effect.particles->sprite = scene.sprites.Find(sprite);
        effect.particles->shape = Particles::Shape::CIRCLE;
        effect.particles->shapeSize = {0.8F, 0.8F};
        effect.particles->speed = 0.2F;
        effect.particles->acceleration = {0, 1};
        effect.particles->lifetime = 0.7F;
        effect.particles->SetLayer("Projectiles");
    }
    effect.particles->color = color;
    // A new call can lengthen the effect but not shorten it: if it ends at 12, a call at 10 for
    // one second leaves it at 12. A routine that is already running reads the new end by itself.
    effect.endTime = std::max(effect.endTime, static_cast<float>(scene.time.now) + seconds);
    if (effect.ending.Running()) return;
    Start(EndLater(&effect), effect.ending);
    RefreshMarks();
}

Routine GraphicsHandler::EndLater(TimedEffect* effect) {
    for (;;) {
        // Looked at again after each wait, because ShowFor may have moved the end meanwhile; the
        // routine then waits for the rest.
        const float left = effect->endTime - static_cast<float>(scene.time.now);
        if (left <= 0) break;
        co_await Seconds(left);
    }
    // Has to be the last step, since Hide stops the handle of this very routine.
    Hide(*effect);
}

void GraphicsHandler::Hide(TimedEffect& effect) {
    effect.ending.Stop();
    // Without this the next ShowFor would take the old end as the later one, and after ENDLESS it
    // would never stop by itself.
    effect.endTime = 0;
    if (effect.particles) effect.particles->object.SetActive(false);
}

void GraphicsHandler::EnableHealingEffectIfDesired() {
    ShowFor(healing, "effects/star", Color::Hex(0x76FF32), SECONDS_OF_HEALING);
}

void GraphicsHandler::EnableLevelUpEffectIfDesired() {
    ShowFor(levelUp, "effects/star", Color::Hex(0xFFCC32), ENDLESS);
}

void GraphicsHandler::DisableLevelUpEffect() {
    Hide(levelUp);
}

void GraphicsHandler::EnablePoisonEffect(float secondsLeft) {
    if (secondsLeft > 0) {
        ShowFor(poison, "effects/puff", gameManager.polishManager->poisonColor, secondsLeft);
    } else {
        Hide(poison);
    }
}

void GraphicsHandler::EnableBerserkEffect(float secondsLeft) {
    // While it runs, further calls change nothing, so the first end stands; the other effects take
    // over a later one.
    if (berserk.ending.Running()) return;
    ShowFor(berserk, "effects/spark", Color::Hex(0xFF3232), secondsLeft);
}

void GraphicsHandler::DisableBerserkEffect() {
    Hide(berserk);
}

}  // namespace zandrel
