#include "client/hud/AbilityButtonNEW.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "client/app/GameManager.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/controls/InputManager.h"
#include "client/hud/ResourceUI.h"
#include "client/player/PlayerHandler.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "protocol/events/AbilityInformation.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

constexpr float SECONDS_TO_DROP = 1;

}  // namespace

void AbilityButtonNEW::Number::Show(int value) {
    if (std::exchange(shown, value) == value) return;
    badge->SetActive(value > 0);
    if (value > 0) text->SetText(std::to_string(value));
}

// --- What it holds --------------------------------------------------------------------------------------------------

void AbilityButtonNEW::SetShape(Shape newShape) {
    shape = newShape;
    Build();
    Initialize(abilityType);
}

bool AbilityButtonNEW::ShowInformation(const AbilityInformation& held) {
    const int before = level.shown;
    level.Show(gameManager.abilityButtonUIManager->IsStaticAbility(abilityType) ? 0 : held.metaLevel);
    uses.Show(Shared().gameData->GetNumUsesForAbility(abilityType) > 0 ? held.usesRemaining : 0);
    const bool hasRisen = before > 0 && before < level.shown;
    if (hasRisen) ApplyNewButtonJuice();
    return hasRisen;
}

void AbilityButtonNEW::ShowState(const PlayerHandler& player) {
    using Answer = SharedAbilityHandler::UseAbilityReturnType;
    const SharedAbilityHandler& abilities = player.Abilities();
    ShowCooldown(player);
    const bool isUsable = player.sharedPlayerComponent->playerState == PlayerState::ALIVE &&
                          !shade->object.IsActive() && abilities.CanUseAbility(abilityType) == Answer::SUCCESS;
    icon->tint = isUsable ? WHITE : Color{0.55F, 0.55F, 0.55F, 1};
    silenced->object.SetActive(!isUsable && abilities.GetMaxStatusEffectTicksLeftFor(StatusEffectType::SILENCE) > 0);
    chosen->object.SetActive(gameManager.abilityButtonUIManager->IsChosen(abilityType));
    ShowOwned();
}

void AbilityButtonNEW::ShowCooldown(const PlayerHandler& player) {
    const SharedAbilityHandler& abilities = player.Abilities();
    const GameData& data = *Shared().gameData;
    const float wait = abilities.GetCurrentCooldownForAbility(abilityType);
    const float whole = data.GetAbilityCooldown(abilityType, player.Type());
    const bool isCast = abilities.GetCastingAbility() == abilityType;
    const float casting = isCast ? abilities.GetStatisticValueIfExists(StatisticType::CASTING_TIME_REMAINING, 0) : 0;
    const float share = whole > 0 ? std::clamp(wait / whole, 0.0F, 1.0F) : 0;
    shade->filled = share;
    shade->object.SetActive(share > 0);
    seconds.Show(static_cast<int>(std::ceil(casting > 0 ? casting : wait)));
}

void AbilityButtonNEW::ShowOwned() {
    const int limit = Shared().gameData->GetOwnedLimitForType(objectType);
    const int count = limit > 0 ? gameManager.abilityButtonUIManager->GetOwnedObjectCount(objectType) : 0;
    for (int place = 0; place < static_cast<int>(owned.size()); ++place) {
        Image& mark = *owned[static_cast<std::size_t>(place)];
        mark.object.SetActive(place < limit);
        mark.color = place >= limit - count ? Color::Hex(0xFFCC33) : Color::Hex(0x3D6B7C);
    }
}

// --- What catches the eye -------------------------------------------------------------------------------------------

void AbilityButtonNEW::Pulse(float startScale, float duration, Ease ease) {
    if (juice.IsPlaying()) return;
    face->transform.SetLocalScale(startScale);
    juice = ScaleTo(*face, 1, duration).SetEase(ease);
}

void AbilityButtonNEW::ApplyNewButtonJuice() {
    Pulse(0.05F, 1.4F, Ease::OUT_ELASTIC);
}

void AbilityButtonNEW::ApplyHighlightButtonJuice() {
    Pulse(0.91F, 0.5F, Ease::IN_QUAD);
}

// --- The hand on it -------------------------------------------------------------------------------------------------

void AbilityButtonNEW::Hold() {
    if (std::exchange(buttonDown, true)) return;
    pointerDownTime = 0;
    if (Shared().gameData->IsDashVariantAbilityType(abilityType)) gameManager.inputManager->SetDashInputState(true);
    if (!juice.IsPlaying()) face->transform.SetLocalScale(0.94F);
}

void AbilityButtonNEW::LetGo() {
    if (!std::exchange(buttonDown, false)) return;
    gameManager.inputManager->SetDashInputState(false);
    if (!juice.IsPlaying()) juice = ScaleTo(*face, 1, 0.12F).SetEase(Ease::OUT_BACK);
    SetOffset({});
}

void AbilityButtonNEW::OnDisabled() {
    isPointerOver = false;
    LetGo();
}

void AbilityButtonNEW::OnFrame() {
    constexpr float SECONDS_TO_EXPLAIN = 0.35F;
    if (IsEmpty() || shape == Shape::ROUND) return;
    if (isPointerOver) {
        const float before = std::exchange(pointerOverTime, pointerOverTime + scene.time.delta);
        if (before < SECONDS_TO_EXPLAIN && pointerOverTime >= SECONDS_TO_EXPLAIN) {
            gameManager.abilityButtonUIManager->ShowAbilityDescriptionUIEvent.Raise(abilityType, level.shown);
        }
    }
    if (!buttonDown || !isPointerOver) return;
    pointerDownTime += scene.time.delta;
    if (pointerDownTime > SECONDS_TO_DROP && gameManager.abilityButtonUIManager->TryDropAbility(abilityType)) LetGo();
}

void AbilityButtonNEW::OnPointerDown(PointerEvent& event) {
    if (event.button == MouseButton::LEFT && !IsEmpty()) Hold();
}

void AbilityButtonNEW::OnPointerUp(PointerEvent& event) {
    if (event.button == MouseButton::LEFT) LetGo();
}

// What was held until it fell is no longer clicked.
void AbilityButtonNEW::OnPointerClick(PointerEvent& event) {
    if (IsEmpty()) return;
    AbilityButtonUIManager& manager = *gameManager.abilityButtonUIManager;
    // The server may still have to say that it is gone.
    const bool hasFallen = pointerDownTime > SECONDS_TO_DROP && manager.IsAbilityDroppable(abilityType);
    if (event.button == MouseButton::RIGHT) {
        manager.TryDropAbility(abilityType);
    } else if (event.button == MouseButton::LEFT && !hasFallen) {
        manager.OnAbilityButtonClicked(abilityType);
    }
}

void AbilityButtonNEW::OnPointerEnter(PointerEvent& /*event*/) {
    isPointerOver = true;
    pointerOverTime = 0;
}

void AbilityButtonNEW::OnPointerExit(PointerEvent& /*event*/) {
    if (std::exchange(isPointerOver, false)) gameManager.abilityButtonUIManager->HideAbilityDescriptionUIEvent.Raise();
}

void AbilityButtonNEW::SetOffset(Vector2 offset) {
    face->Rect().SetAnchoredPosition(offset);
}

float AbilityButtonNEW::DistanceTo(Vector2 world) const {
    if (IsEmpty() || !object.IsActiveInHierarchy()) return std::numeric_limits<float>::infinity();
    const auto corners = object.FindRect()->WorldCorners();
    return std::max(
        {corners[0].x - world.x, world.x - corners[2].x, corners[0].y - world.y, world.y - corners[2].y, 0.0F});
}

}  // namespace zandrel
