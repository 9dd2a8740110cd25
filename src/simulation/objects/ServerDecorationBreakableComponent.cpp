/*
 * Lowers health on each hit, and on the hit that uses it up swaps the body for a passable one and
 * draws for loot, while the object itself stays in the scene.
 */
#include "simulation/objects/ServerDecorationBreakableComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

float ServerDecorationBreakableComponent::HitForDamage(int /*attackerID*/, float damage) {
    // Read before the loss, so that hits on a broken object, already at 0, do not draw for loot
    // again.
    const bool wasWhole = Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0) > 0;
    const float health = LoseHealth(damage);
    if (wasWhole && health == 0) {
        MakePassable();
        DropSomething();
    }
    return health;
}

void ServerDecorationBreakableComponent::DropSomething() {
    constexpr double CHANCE = 0.1;
    constexpr double CHANCE_IN_DEFENSE = 0.5;
    const SharedGameManager& shared = Shared();
    const double drawn = Shared().simpleRNG.GetUniform();
    // A draw of 0.3 drops something in defense mode, where the limit is 0.5, but nothing
    // elsewhere, where it is 0.1.
    if (drawn > (shared.IsDefenseMode() ? CHANCE_IN_DEFENSE : CHANCE) || shared.UsePowerOrbs()) return;
    ServerObjectManager& objects = *Zandrel().objectManager;
    // Gold goes before items; a mode with neither drops nothing, even after a lucky draw.
    if (shared.GoldIsAvailable()) {
        objects.CreateLoot({{StatisticType::GOLD, 1}}, Position());
    } else if (shared.CanPickUpAndDropAbilities()) {
        const MetaID item = Data().GetRandomPossibleItemForDroppedItem(ObjectType::DROPPED_ITEM);
        objects.CreateDroppedItem(item, Position(), {}, 1,
                                  Data().GetNumUsesForAbility(shared.configurationManager->GetAbilityType(item)));
    }
}

}  // namespace zandrel
