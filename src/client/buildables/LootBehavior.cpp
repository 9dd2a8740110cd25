/*
 * Shows what a heap of loot holds and what the local player gets from it. On spawning, the
 * creation event gives the contents, which choose the look and are stored as statistics. When
 * somebody picks it up, the same table of contents is walked again to show a floating text for
 * each amount. CONTENTS ties a statistic to its look and icon in both passes.
 */
#include "client/buildables/LootBehavior.h"

#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/arena/TerrainManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "core/Format.h"
#include "engine/animation/Tweens.h"
#include "rules/abilities/SharedAbilityHandler.h"

namespace zandrel {

namespace {

struct LootLook {
    StatisticType statistic;
    const char* look;
    FloatingTextIcon icon;
};
// A statistic without a row here gets neither look nor text, though OnSpawned still stores its
// value.
constexpr LootLook CONTENTS[] = {
    {StatisticType::WOOD, "wood", FloatingTextIcon::WOOD},
    {StatisticType::STONE, "stone", FloatingTextIcon::STONE},
    {StatisticType::GOLD, "", FloatingTextIcon::GOLD},
    {StatisticType::POWER_ORBS, "power-orb", FloatingTextIcon::POWER_ORB},
};

/// The more gold, the larger the heap.
const char* LookOf(const LootLook& content, float amount) {
    // Gold changes its look by amount: 4 keeps the one from the table, 5 up to just under 10 gives
    // gold-5, and 10 or more gives gold-10. Other contents look the same at any amount.
    if (content.statistic != StatisticType::GOLD || amount < 5) return content.look;
    return amount < 10 ? "gold-5" : "gold-10";
}

}  // namespace

void LootBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    PunchPosition(object, {0, 0.3F, 0}, 0.5F, 10, 0);
    // The hop above comes first, so loot without a creation event still makes it.
    if (!identity->creationEvent) return;
    for (const StatisticValue& held : identity->creationEvent->statistics) {
        for (const LootLook& content : CONTENTS) {
            // The look is chosen anew for each content found, so with mixed loot the last one in
            // the event has the final word.
            if (content.statistic == held.statisticType && held.value > 0) ShowLook(LookOf(content, held.value));
        }
        clientObjectNetworkHandler->sharedAbilityHandler->SetStatisticValue(held.statisticType, held.value);
    }
}

void LootBehavior::OnInteractionComplete(int /*byServerID*/, bool byLocalPlayer) {
    FlashGrey();
    // Others see the grey flash, but the amounts and the sound are for whoever picked it up.
    if (!byLocalPlayer) return;
    PolishManager& polish = *gameManager.polishManager;
    for (const LootLook& content : CONTENTS) {
        const float amount = Statistic(content.statistic);
        if (amount <= 0) continue;
        const bool isGold = content.statistic == StatisticType::GOLD;
        // On lava terrain gold merely wears the candy icon; its amount and sound stay those of
        // gold.
        const bool isCandy = isGold && gameManager.terrainManager->currentTerrainSkin == TerrainSkin::LAVA;
        polish.SpawnFloatingText(Format("+{0}", amount), PlaceOfWords(), polish.defaultFloatingTextColor,
                                 isCandy ? FloatingTextIcon::CANDY : content.icon);
        if (isGold) PlaySound(SoundType::COLLECT_GOLD);
    }
}

}  // namespace zandrel
