// Shots and abilities. The player sees at once what they cost and do; the server repeats every test.

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/controls/InputManager.h"
#include "client/effects/PolishManager.h"
#include "client/effects/VisualEffectManager.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "engine/scene/Scene.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/SharedMathExtensions.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

/// Who lets go too early strikes instead.
AbilityType AfterCharge(const GameData& data, AbilityType ability, float charge) {
    // The comparison is strict: a ram let go exactly at minimumRamChargeTime still rams, anything
    // below becomes ramChargeFallbackAbility.
    if (ability == AbilityType::RAM_CHARGE && charge < data.minimumRamChargeTime) return data.ramChargeFallbackAbility;
    const bool isHook = ability == AbilityType::BULLET_HOOK && data.hookIsAChargedShot;
    // Without hookIsAChargedShot the hook passes through unchanged, although its charge is 0
    // because it was never drawn.
    return isHook && charge < data.minimumHookChargeTime ? AbilityType::HOOKSHOT_MELEE : ability;
}

}  // namespace

/// One shot on its way from the wish to the server.
struct PlayerHandler::Shot {
    AbilityType ability;
    // The queue stores this point and not target, so that the range is measured again from where
    // the player stands when the shot finally comes.
    Vector2 wish;    // where the player pointed
    Vector2 target;  // the same within range
    bool isAutoAim;
    bool isBasicAttack;
    // Cleared when a charge or an unbroken block is released, since it was paid for when it began.
    bool costs = true;
    // Cleared at the beginning of a charge or block, so that nextAttackTime moves with the release
    // and not with the press.
    bool delaysNext = true;
    bool isAnimated = true;
    /// A charge or a block begins; the shot follows when the player lets go.
    bool begins = false;
    // What CHARGING read just before the release reset it. It stays 0 for shots that are not
    // charged.
    float charge = 0;
};

// --- Questions ------------------------------------------------------------------------------------------------------

AbilityType PlayerHandler::GetBasicAttack() const {
    return Shared().gameData->GetAttackAbilityForOwner(Type());
}

// UNINITIALIZED stands for no choice. A choice comes from StartNextShotMode or from the queue and
// goes before the basic attack.
AbilityType PlayerHandler::GetCurrentAbility() const {
    return nextShotAbility != AbilityType::UNINITIALIZED ? nextShotAbility : GetBasicAttack();
}

float PlayerHandler::GetRangeOfCurrentAbility() const {
    return Shared().gameData->GetRangeLimitForAbility(GetCurrentAbility());
}

Vector2 PlayerHandler::LimitRangeOfTargetPosition(Vector2 target, AbilityType reference) const {
    if (reference == AbilityType::UNINITIALIZED) reference = GetBasicAttack();
    const float range = Shared().gameData->GetRangeLimitForAbility(reference);
    // With a range of 5 and the player at (0, 0), a target at (6, 8) is 10 away and is pulled back
    // to (3, 4), while one at (3, 0) stays as it is.
    const Vector2 way = target - Position();
    return way.Length() > range ? Position() + way.Normalized() * range : target;
}

bool PlayerHandler::CanUseCurrentAbility() const {
    // The wait between attacks counts here only for the basic attack. A chosen ability is judged
    // by CanUseAbility alone.
    const bool waits = scene.time.now <= nextAttackTime && !Shared().gameData->basicAttacksAreFree;
    if (nextShotAbility == AbilityType::UNINITIALIZED && waits) return false;
    return Abilities().CanUseAbility(GetCurrentAbility()) == Answer::SUCCESS;
}

bool PlayerHandler::HasEnoughStaminaForAbility(AbilityType ability) const {
    // An ability without an entry in abilityCosts passes. Of the costs only ATTACK_CHARGE is
    // compared, so a true answer says nothing about other resources.
    const std::vector<StatisticValue>* costs = Shared().gameData->abilityCosts.Find(ability);
    return !costs || Statistic(StatisticType::ATTACK_CHARGE) >=
                         StatisticValueTools::GetStatisticValueByType(*costs, StatisticType::ATTACK_CHARGE);
}

// --- Shooting -------------------------------------------------------------------------------------------------------

void PlayerHandler::ShootOrUseAbilityTowardsLocation(Vector2 worldPosition, bool isAutoAim) {
    // The steps below pass one Shot along and read what earlier ones wrote into it: BeginShot may
    // hold it back or mark it as a beginning, SpendCost takes the price, AfterCharge may swap the
    // ability, and SendShot tells the server what is left.
    const AbilityType chosen = ChooseShot();
    Shot shot{.ability = chosen,
              .wish = worldPosition,
              .target = LimitRangeOfTargetPosition(worldPosition, chosen),
              .isAutoAim = isAutoAim,
              .isBasicAttack = chosen == GetBasicAttack()};
    // The hook replaces only a basic attack. From here on it counts as an ability, so the test for
    // being alive applies to it as well.
    if (shot.isBasicAttack && ThrowsHook(shot.target)) {
        shot.ability = AbilityType::BULLET_HOOK;
        shot.isBasicAttack = false;
    }
    if (!shot.isBasicAttack && !IsAlive()) return CancelNextShotMode();
    // A dummy is tested before anything else happens, so its refused shots are neither queued nor
    // answered with a text or a sound.
    if (isOfflineDummyPlayer && Abilities().CanUseAbility(shot.ability) != Answer::SUCCESS) return;
    if (!BeginShot(shot)) return;
    // A shot that BeginShot held back keeps its choice, because it returned above. Standing before
    // the payment, this also ends the choice when the cost is refused.
    if (nextShotAbility != AbilityType::UNINITIALIZED) CancelNextShotMode();
    if (shot.costs && !SpendCost(shot)) return;
    HandleStatisticsChanged();

    // A charge that only begins has a charge of 0 and would be taken for one let go too early, so
    // it keeps its ability until the release.
    if (!shot.begins) shot.ability = AfterCharge(*Shared().gameData, shot.ability, shot.charge);
    if (shot.delaysNext) DelayNextAttack();
    AnimateShot(shot);
    SendShot(shot);
}

AbilityType PlayerHandler::ChooseShot() const {
    // A choice of the player's goes before the trident, even when the special charge is full. Any
    // remaining tick of silence leaves a DURGA with the basic attack.
    if (nextShotAbility != AbilityType::UNINITIALIZED) return nextShotAbility;
    const bool throwsTrident = Type() == ObjectType::DURGA && IsAlive() &&
                               Abilities().IsStatisticAtMax(StatisticType::SPECIAL_ATTACK_CHARGE) &&
                               Abilities().GetMaxStatusEffectTicksLeftFor(StatusEffectType::SILENCE) == 0;
    return throwsTrident ? AbilityType::BULLET_TRIDENT : GetBasicAttack();
}

// Whoever stands right in front of it gets its blade instead.
bool PlayerHandler::ThrowsHook(Vector2 target) const {
    if (Type() != ObjectType::HOOKSHOT || !IsAlive()) return false;
    if (Shared().gameData->hookIsAChargedShot || gameManager.hookReplacesWall) return false;
    if (!Abilities().IsStatisticAtMax(StatisticType::SPECIAL_ATTACK_CHARGE)) return false;
    if (Abilities().GetCurrentCooldownForAbility(AbilityType::BULLET_HOOK) > 0) return false;
    constexpr float ARM_LENGTH = 1;
    // The search reaches ARM_LENGTH around a point ARM_LENGTH ahead. Aiming along x from (0, 0),
    // it centres on (1, 0) and so covers about 0 to 2. One opponent in there is enough for false,
    // and the basic attack stays.
    const Vector2 inFront = Position() + (target - Position()).Normalized() * ARM_LENGTH;
    return !Shared().FindNearestOpponentToPositionInRange(*clientPhysicsComponent, ARM_LENGTH,
                                                          &KessamarManager::OpponentBodyFilterDual, ToKess(inFront));
}

/// False when nothing is shot now, be it that the player still holds the attack or has to wait.
bool PlayerHandler::BeginShot(Shot& shot) {
    // The two helpers for charges and blocks need the shot by reference: they write into it
    // whether this call begins or releases, and with that whether it costs, delays and is
    // animated.
    const GameData& data = *Shared().gameData;
    if (data.IsChargeAbility(shot.ability)) return BeginOrReleaseCharge(shot);
    if (data.IsBlockAbility(shot.ability)) return BeginOrReleaseBlock(shot);
    return IsAttackReady(shot);
}

bool PlayerHandler::IsAttackReady(const Shot& shot) {
    // This is more than a question: a shot that comes too early is handed to Queue, so asking
    // twice for one shot could queue it twice. At exactly nextAttackTime it still has to wait,
    // which agrees with CanUseCurrentAbility.
    if (scene.time.now > nextAttackTime) return true;
    Queue(shot);
    return false;
}

bool PlayerHandler::IsAttackHeld() const {
    // A dummy counts as having let go, whatever the button on this device does. Otherwise the
    // player's own finger would hold the dummy's charge.
    return !isOfflineDummyPlayer && gameManager.inputManager->IsPrimaryButtonDown(true);
}

bool PlayerHandler::BeginOrReleaseCharge(Shot& shot) {
    shot.charge = Statistic(StatisticType::CHARGING);
    // CHARGING tells the two halves apart: at 0 this call begins a charge, otherwise it may
    // release the running one. SendShot sets it to 1 at the beginning, which leads the next call
    // into the second half.
    if (shot.charge == 0) {
        if (!IsAttackReady(shot)) return false;
        shot.begins = true;
        // The flag for the cost stays true, so the charge is paid for now, while delay and
        // animation wait for the release.
        shot.delaysNext = shot.isAnimated = releasedChargedAttack = false;
        return true;
    }
    // While the button is down the charge goes on. False stops the caller before it pays or sends
    // anything.
    if (IsAttackHeld()) return false;
    // The value was copied into shot.charge above. Reset before that, each release would look too
    // early to AfterCharge.
    Abilities().SetStatisticValue(StatisticType::CHARGING, 0);
    releasedChargedAttack = true;
    shot.costs = false;
    return true;
}

bool PlayerHandler::BeginOrReleaseBlock(Shot& shot) {
    const float blocking = Statistic(StatisticType::BLOCKING);
    // justStartedBlock covers the time in which a block has begun but BLOCKING reads 0. Without it
    // a second call would begin and pay for the block again.
    if (blocking == 0 && !justStartedBlock) {
        if (!IsAttackReady(shot)) return false;
        shot.begins = justStartedBlock = true;
        shot.delaysNext = shot.isAnimated = releasedShieldMaidenAttack = false;
        return true;
    }
    // After a release, one further call that still finds BLOCKING set is swallowed here, so the
    // same block does not strike twice. While the button is held the exchange is not reached and
    // the flag survives.
    if (IsAttackHeld() || std::exchange(releasedShieldMaidenAttack, false)) return false;
    Abilities().SetStatisticValue(StatisticType::BLOCKING, 0);
    releasedShieldMaidenAttack = true;
    justStartedBlock = false;
    // Below 0 the block was broken, and the blow is a new one.
    const bool wasBroken = blocking < 0;
    shot.costs = wasBroken;
    shot.delaysNext = shot.isAnimated = !wasBroken;
    return true;
}

bool PlayerHandler::SpendCost(const Shot& shot) {
    const GameData& data = *Shared().gameData;
    const Answer answer = Abilities().UseAbilityIfPossible(shot.ability, true, false);
    if (answer == Answer::SUCCESS) return true;
    // With free basic attacks a refusal is neither explained nor queued. A cooldown passes
    // silently, any other answer gives the error sound.
    if (data.basicAttacksAreFree) {
        if (answer != Answer::COOLDOWN) PlayErrorSound();
        return false;
    }
    if (data.IsBlockAbility(shot.ability)) {
        // A cooldown does not hold a block back: true lets it go on to SendShot.
        if (answer == Answer::COOLDOWN) return true;
        // BeginOrReleaseBlock set this before the payment. Left standing, it would make the next
        // press look like the release of a block that never began.
        justStartedBlock = false;
    } else if ((shot.isBasicAttack && Shared().UseStopToShoot()) || gameManager.inputManager->IsAutoAttacking()) {
        // It attacks by itself, as often as it can. That is no mistake of the player's.
    } else if (!data.useNewAbilityQueue) {
        ShowErrorText(PlayerMessageType::NOT_ENOUGH_ATTACK_CHARGE);
        PlayErrorSound();
    } else {
        // Under the new queue a refusal is not final: the ability waits until CheckAbilityQueue
        // finds it usable. Queue drops basic and special attacks, so those fail here without text
        // or sound.
        Queue(shot);
    }
    return false;
}

void PlayerHandler::DelayNextAttack() {
    const GameData& data = *Shared().gameData;
    const float delay = Shared().UseStopToShoot() ? data.simpleAttackDelay : data.attackDelay;
    // The delay runs from this shot and not from the old nextAttackTime, so time lost in between
    // is not made up. At 1000 with a delay of 300, the next attack is ready only after 1300.
    nextAttackTime = static_cast<float>(scene.time.now) + delay;
}

void PlayerHandler::AnimateShot(const Shot& shot) {
    if (!animationHandler || isOfflineDummyPlayer) return;
    const Vector2 direction = (shot.target - Position()).Normalized();
    // The direction is handed over even when the shot is not animated, so it is already right when
    // a charge or block begins.
    if (animationHandler->usesAttackDirection) animationHandler->attackDirection = direction;
    if (!shot.isAnimated) return;
    if (Shared().gameData->isSpecialAttack(shot.ability)) {
        animationHandler->ChangeAnimationState(AnimationState::SPECIAL_ATTACK, true, false);
    } else if (shot.isBasicAttack) {
        animationHandler->ChangeAnimationState(AnimationState::ATTACK, ShowsBlow(shot.ability), false);
    } else if (animationHandler->useAttackAnimationForAbilities) {
        // An ability that is neither special nor basic borrows the attack animation only if the
        // handler asks for it. Otherwise the state stays as it is.
        animationHandler->ChangeAnimationState(AnimationState::ATTACK, false, false);
    }
}

void PlayerHandler::SendShot(Shot& shot) {
    const GameData& data = *Shared().gameData;
    const Vector2 direction = (shot.target - Position()).Normalized();
    // Only the release of a ram carries the player along. Its beginning is told to the server like
    // any other charge.
    const bool isRam = shot.ability == AbilityType::RAM_CHARGE && !shot.begins;
    float range = data.GetRangeLimitForAbility(shot.ability);
    // The reach of an attack that carries the player follows his speed: a range of 6 with a
    // multiplier of 0.5 leaves 3.
    if (data.IsDashAttackAbility(shot.ability)) range *= Abilities().GetStatusSpeedMultiplier();
    const bool isMelee = data.IsMeleeAbility(shot.ability);
    const Vector2 start = isMelee ? Position() : Position() + direction * data.startBulletOffset;
    // The ball of a catapult flies on, like every shot that needs no precise aim.
    const bool endsAtTarget =
        data.DoesAbilityRequirePreciseAim(shot.ability) && shot.ability != AbilityType::BULLET_CATAPULT_BALL;
    // The range counts from the player and not from the start of the bullet. With an offset of 1
    // and a range of 8, the shot itself covers 7. Without precise aim the target gives only the
    // direction.
    const Vector2 end = endsAtTarget ? shot.target : Position() + direction * range;
    UseAbilityEvent event = CreateUseAbilityEvent(shot.ability, start, end);
    if (shot.begins) {
        // This also keeps the sound of the ability silent for now, as it is played below only for
        // USE.
        event.action = AbilityAction::CHARGE;
        const bool isBlock = data.IsBlockAbility(shot.ability);
        if (isBlock || Type() != ObjectType::SPINNER) {
            // Set at once, so that the next call finds the charge or block running and can release
            // it. The charge of a SPINNER is left out and does not change here.
            Abilities().SetStatisticValue(isBlock ? StatisticType::BLOCKING : StatisticType::CHARGING, 1);
        }
    }
    if (isRam || shot.ability == AbilityType::ROGUE_DASH_ATTACK) {
        // This call tells the server and plays the sound by itself, so neither may be repeated
        // here. While an earlier dash attack still has commands left, it does neither.
        StartRogueDashAttackIfPossible(event, direction);
    } else {
        Tell(event);
        if (event.action == AbilityAction::USE) PlayAbilitySound(event.abilityType);
    }
    if (isMelee) gameManager.polishManager->SpawnMeleeHitEffects(*this, event);
    if (isLocalPlayer && !shot.begins) gameManager.cameraManager->KickbackCamera(direction, isMelee);
}

void PlayerHandler::ReleaseShotIfChargingTowardsPosition(Vector2 worldPosition) {
    if (!sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) return;
    // Without a running charge or block the call below would fire a new shot instead of releasing
    // one. A button that is still held keeps the charge going even then.
    if (Statistic(StatisticType::CHARGING) <= 0 && Statistic(StatisticType::BLOCKING) <= 0) return;
    ShootOrUseAbilityTowardsLocation(worldPosition, false);
}

UseAbilityEvent PlayerHandler::CreateUseAbilityEvent(AbilityType ability, Vector2 from, Vector2 to) const {
    // action and variant keep their defaults. SendShot and PlaceMark set them afterwards where
    // they need others.
    return {.serverObjectID = static_cast<std::uint16_t>(ServerObjectID()),
            .abilityType = ability,
            .xStartPosition = from.x,
            .yStartPosition = from.y,
            .xDestination = to.x,
            .yDestination = to.y};
}

// --- What has to wait -----------------------------------------------------------------------------------------------

void PlayerHandler::Queue(const Shot& shot) {
    const GameData& data = *Shared().gameData;
    if (shot.isBasicAttack || data.isSpecialAttack(shot.ability)) return;
    // When the queue is full the newest wish is lost and the older ones keep their places. With a
    // length of 2, a third ability is dropped.
    if (static_cast<int>(abilityQueue.size()) >= data.abilityQueueLength) return;
    abilityQueue.push_back({shot.ability, shot.wish, shot.isAutoAim});
}

void PlayerHandler::CheckAbilityQueue() {
    if (abilityQueue.empty()) return;
    // This has to be a copy, because pop_front destroys the entry while its type, aim and target
    // are still needed.
    const QueuedAbility next = abilityQueue.front();
    const bool isReady = Shared().gameData->useNewAbilityQueue
                             ? Abilities().CanUseAbility(next.abilityType) == Answer::SUCCESS
                             : scene.time.now > nextAttackTime;
    if (!isReady) return;
    // Taken out before the shot, since the shot may be queued again. Still in place, the entry
    // would take up room and then stand there twice.
    abilityQueue.pop_front();
    // ChooseShot reads the ability from here, just as if the player had chosen it now.
    nextShotAbility = next.abilityType;
    if (next.autoAim) {
        AutoAimAction(true);
    } else {
        ShootOrUseAbilityTowardsLocation(next.target, Shared().AutoAimShotsOnly());
    }
}

// --- Abilities that are chosen --------------------------------------------------------------------------------------

void PlayerHandler::UseAbility(AbilityType ability) {
    if (Shared().gameData->IsDashVariantAbilityType(ability)) {
        if (ability == AbilityType::QUICK_DASH || ability == AbilityType::LONG_DASH) StartQuickOrLongDashIfPossible();
        return;  // all others last as long as they are held
    }
    // Asked before anything is paid, so a phase that leads nowhere costs nothing. CanPhase shows
    // its own error texts.
    if (ability == AbilityType::PHASE && !CanPhase(ability)) return;
    if (!IsAlive()) return ShowErrorText(PlayerMessageType::COOLDOWN);
    const Answer answer = Abilities().UseAbilityIfPossible(ability, true, false);
    if (answer != Answer::SUCCESS) return ShowRefusal(ability, answer);
    if (!Shared().gameData->IsSingleClickAbility(ability)) UpdateSelectedAbility(ability);
    // The destination carries the direction of movement here and not a place on the map.
    const UseAbilityEvent event = CreateUseAbilityEvent(ability, Position(), commandVelocity);
    Tell(event);
    if (VisualEffectManager::HasSpawnEffect(ability)) gameManager.visualEffectManager->SpawnEffectForAbility(event);
    PlayAbilitySound(ability);
}

bool PlayerHandler::IsStickDrawn(Vector2 direction) const {
    constexpr float DEAD_ZONE = 0.25F;
    return direction.Length() >= DEAD_ZONE || Shared().AutoAimShotsOnly();
}

void PlayerHandler::UseAbilityTowardsDirection(Vector2 direction) {
    // Letting the stick slide back to the middle is how an aimed ability is given up.
    if (!IsStickDrawn(direction)) return CancelNextShotMode();
    const float length = direction.Length();
    float range = GetRangeOfCurrentAbility();
    const bool isWhole = SharedMathExtensions::IsApproximatelyEqual(length, 1);
    if (!isWhole && Shared().gameData->DoesAbilityRequirePreciseAim(GetCurrentAbility())) {
        // How far the stick is drawn sets the distance: a range of 8, a length of 0.5 and a full
        // length of 1 give 4. Abilities without precise aim fly their whole range.
        range *= length / gameManager.inputManager->FullStickLength();
    }
    ShootOrUseAbilityTowardsLocation(Position() + direction.Normalized() * range, false);
}

bool PlayerHandler::UseAbilityAtPlace(AbilityType ability, Vector2 place, bool showErrorText) {
    // The price is taken before the server is told. Callers that try an ability only in passing,
    // as UseObject does, switch the error text off.
    const Answer answer = Abilities().UseAbilityIfPossible(ability, true, false);
    if (answer == Answer::SUCCESS) {
        Tell(CreateUseAbilityEvent(ability, Position(), place));
    } else if (showErrorText) {
        ShowRefusal(ability, answer);
    }
    return answer == Answer::SUCCESS;
}

bool PlayerHandler::StartNextShotMode(AbilityType ability) {
    // This only asks. The price is taken by SpendCost when the shot is really made.
    const Answer answer = Abilities().CanUseAbility(ability);
    if (answer == Answer::COOLDOWN) ShowErrorText(PlayerMessageType::COOLDOWN);
    if (answer == Answer::NOTENOUGH) ShowErrorText(PlayerMessageType::NOT_ENOUGH_MANA);
    // A finger that is on the ability already may aim until it is ready.
    if (answer != Answer::SUCCESS && !gameManager.inputManager->PlaysByTouch()) return false;
    if (playerMode == PlayerMode::BUILDING) EndBuildMode(true);
    UpdateSelectedAbility(ability);
    nextShotAbility = ability;
    gameManager.SetNextShotModeActive(true);
    return true;
}

void PlayerHandler::CancelNextShotMode() {
    nextShotAbility = AbilityType::UNINITIALIZED;
    // For players who are not local, clearing the field is enough: no selection is reported and
    // this screen's mode is left alone.
    if (!isLocalPlayer) return;
    UpdateSelectedAbility(AbilityType::UNINITIALIZED);
    gameManager.SetNextShotModeActive(false);
}

void PlayerHandler::CancelShotAndBuild() {
    if (nextShotAbility != AbilityType::UNINITIALIZED) CancelNextShotMode();
    if (playerMode == PlayerMode::BUILDING) EndBuildMode(true);
}

void PlayerHandler::CancelWhatIsGone() {
    const auto isGone = [this](AbilityType ability) {
        // UNINITIALIZED has to be left out, or having chosen nothing would count as having lost
        // it.
        return ability != AbilityType::UNINITIALIZED && !Abilities().DoesHaveAbility(ability, 0);
    };
    if (isGone(nextShotAbility) || isGone(buildAbility)) CancelShotAndBuild();
}

void PlayerHandler::ForgetChoice() {
    // Unlike CancelShotAndBuild this sends no selection to the server and does not go through
    // EndBuildMode. It only resets the state on this side.
    playerMode = PlayerMode::NORMAL;
    buildAbility = nextShotAbility = AbilityType::UNINITIALIZED;
    if (!isLocalPlayer) return;
    gameManager.SetNextShotModeActive(false);
    gameManager.SetBuildModeActive(false);
}

// The server wants to know, for others see what somebody holds.
void PlayerHandler::UpdateSelectedAbility(AbilityType ability) {
    // Statistics travel as floats, so the enum is converted. UNINITIALIZED is sent as well, to
    // report that nothing is selected any more.
    const StatisticValue selected{StatisticType::SELECTED_ABILITY, static_cast<float>(ability)};
    Tell(StatisticsEvent{static_cast<std::uint16_t>(ServerObjectID()), {selected}});
}

void PlayerHandler::PlaceMark(MetaID mark) {
    const Answer answer = Abilities().UseAbilityIfPossible(AbilityType::MARK, true, false);
    if (answer != Answer::SUCCESS) return ShowRefusal(AbilityType::MARK, answer);
    // Start and destination are the same snapped point, so the mark sits on the grid and not
    // exactly under the player.
    const Vector2 place = ToEngine(Shared().gridManager->SnapPointToGrid(ToKess(Position())));
    UseAbilityEvent event = CreateUseAbilityEvent(AbilityType::MARK, place, place);
    event.variant = static_cast<std::uint16_t>(mark);
    Tell(event);
    PlayAbilitySound(AbilityType::MARK);
}

// --- Refusals -------------------------------------------------------------------------------------------------------

void PlayerHandler::ShowErrorText(PlayerMessageType message) const {
    // Other players and dummies run through the same code, and their refusals must not appear on
    // this screen.
    if (isLocalPlayer) gameManager.playerNews->MessageShown.Raise(message);
}

void PlayerHandler::ShowRefusal(AbilityType ability, Answer answer) const {
    // Only these two answers have a text. Any other refusal stays silent.
    if (answer == Answer::COOLDOWN) ShowErrorText(PlayerMessageType::COOLDOWN);
    if (answer == Answer::NOTENOUGH) ShowErrorTextForResourcesLacking(ability);
}

void PlayerHandler::ShowErrorTextForResourcesLacking(AbilityType ability) const {
    using Missing = SharedAbilityHandler::ResourcesMissingType;
    switch (Abilities().ResourcesNeededForAbility(ability)) {
        case Missing::MANA:
            return ShowErrorText(PlayerMessageType::NOT_ENOUGH_MANA);
        case Missing::WOOD:
            return ShowErrorText(PlayerMessageType::NOT_ENOUGH_WOOD);
        case Missing::STONE:
            return ShowErrorText(PlayerMessageType::NOT_ENOUGH_STONE);
        case Missing::GOLD:
            return ShowErrorText(PlayerMessageType::NOT_ENOUGH_GOLD);
        default:
            return ShowErrorText(PlayerMessageType::NOT_ENOUGH_RESOURCES);
    }
}

}  // namespace zandrel
