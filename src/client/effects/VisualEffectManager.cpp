#include "client/effects/VisualEffectManager.h"

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteRenderer.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

bool VisualEffectManager::HasSpawnEffect(AbilityType ability) {
    return ability == AbilityType::THUNDERCLAP || ability == AbilityType::PHASE || ability == AbilityType::SMITER_HEAL;
}

bool VisualEffectManager::ShowSpawnEffectForSelf(AbilityType ability) {
    return ability == AbilityType::SMITER_HEAL;
}

void VisualEffectManager::SpawnEffectForAbility(const UseAbilityEvent& event) {
    const Vector2 position{event.xStartPosition, event.yStartPosition};
    if (event.abilityType == AbilityType::THUNDERCLAP) return SpawnThunderclap(event);
    if (event.abilityType == AbilityType::SMITER_HEAL) return SpawnHeal(position);
    if (event.abilityType != AbilityType::PHASE) return;
    SpawnPhaseShiftEffect(position);
    const PlayerHandler* caster = gameManager.GetPlayer(event.serverObjectID);
    KessVec2 landing;
    if (caster && caster->sharedPlayerComponent->FindPhaseTarget(landing, ToKess(position),
                                                                 {event.xDestination, event.yDestination}, true)) {
        Start(LandPhaseShift(ToEngine(landing)));
    }
}

Routine VisualEffectManager::LandPhaseShift(Vector2 position) const {
    co_await Seconds(0.2F);
    SpawnPhaseShiftEffect(position);
}

void VisualEffectManager::SpawnPhaseShiftEffect(Vector2 position) const {
    constexpr float SECONDS = 0.4F;
    constexpr Color VIOLET = Color::Hex(0xC9A6FF);
    PolishManager& polish = *gameManager.polishManager;
    SpriteRenderer& swirl = polish.ShowPicture("effects/swirl", position + Vector2{0, 0.5F}, SECONDS);
    swirl.color = VIOLET;
    swirl.transform.SetLocalScale(0.4F);
    ScaleTo(swirl.object, 1.2F, SECONDS);
    RotateTo(swirl.object, 200, SECONDS);
    FadeTo(swirl, 0, SECONDS).SetEase(Ease::IN_QUINT);
    polish.SpawnSpawningEffect(position);
}

void VisualEffectManager::SpawnThunderclap(const UseAbilityEvent& event) const {
    constexpr float SECONDS = 0.5F;
    PolishManager& polish = *gameManager.polishManager;
    const Vector2 position{event.xStartPosition, event.yStartPosition};
    const float range = Shared().gameData->GetRangeLimitForAbility(event.abilityType);
    SpriteRenderer& area = polish.ShowPicture("effects/area", position, SECONDS, "Decorations");
    area.color = IsOfOwnTeam(event.serverObjectID) ? polish.friendlyColor : polish.enemyColor;
    SpriteRenderer& wave = polish.ShowPicture("effects/thunder-wave", position, SECONDS, "Decorations");
    wave.color = WHITE.WithAlpha(0.7F);
    for (SpriteRenderer* spread : {&area, &wave}) {
        spread->SetOrder(-1);
        spread->size = Vector2{2 * range, 2 * range};
        spread->transform.SetLocalScale(0.3F);
        ScaleTo(spread->object, 1, SECONDS / 3).SetEase(Ease::OUT_QUAD);
        FadeTo(*spread, 0, SECONDS).SetEase(Ease::IN_QUINT);
    }

    SpriteRenderer& bolt = polish.ShowPicture("effects/thunder", position, SECONDS);
    FadeTo(bolt, 0, SECONDS).SetEase(Ease::IN_QUINT);
    polish.SpawnHit(position);
}

void VisualEffectManager::SpawnHeal(Vector2 position) const {
    constexpr float SECONDS = 0.8F;
    constexpr Color WARM = Color::Hex(0xFFE98A);
    SpriteRenderer& light = gameManager.polishManager->ShowPicture("effects/light-column", position, SECONDS);
    light.color = WARM;
    light.transform.SetLocalScale({0.2F, 1});
    ScaleTo(light.object, 1, SECONDS / 4).SetEase(Ease::OUT_BACK);
    FadeTo(light, 0, SECONDS).SetEase(Ease::IN_QUINT);
}

bool VisualEffectManager::IsOfOwnTeam(int casterID) const {
    const PlayerHandler* own = gameManager.localPlayer;
    const PlayerHandler* caster = gameManager.GetPlayer(casterID);
    if (!own || !caster) return false;
    const int team = caster->sharedPlayerComponent->teamID;
    return caster == own || (team != SharedGameManager::NO_TEAM_ID && team == own->sharedPlayerComponent->teamID);
}

}  // namespace zandrel
