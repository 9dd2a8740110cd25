/*
 * Decides whether an item can rise a level, words how to get one that is missing, and draws the
 * badge with its progress. Points come from the metagame manager and the limits from the game
 * data, so both the check and the badge read them afresh at each call. The badge looks at points
 * alone, whereas the check also wants ownership and coins, so a full bar does not mean that the
 * upgrade can be paid.
 */
#include "client/collection/Upgrades.h"

#include <algorithm>

#include "EventData.pb.h"
#include "ProgressionEvents.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/metagame/MetagameManager.h"
#include "client/seasons/MedalRoadController.h"
#include "core/Format.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool CanUpgrade(GameManager& hub, MetaID item) {
    const MetagameManager& metagame = *hub.metagameManager;
    if (!metagame.IsOwned(item)) return false;
    const auto points = metagame.GetMetaUpgradePointInformationForMetaID(item);
    const GameData& rules = *hub.sharedGameManager->gameData;
    // The level is tested first, so the price of a level above the highest is not looked up.
    return points.currentLevel < rules.maxUpgradeLevel && points.unspentPoints >= points.pointsForNextLevel &&
           metagame.GetCurrencyBalance(MetaID::COINS) >=
               rules.GetNumberRequiredUpgradeCoinsForLevel(points.currentLevel + 1);
}

SceneObject& AddUpgradeSign(SceneObject& place, float size) {
    SceneObject& sign = AddRectangle(place, "CanUpgrade", {size, size});
    Image& ground = sign.Add<Image>("interface/diamond");
    ground.color = style::CLOSE;
    ground.catchesPointer = false;
    AddTitle(sign, "!", size * 0.4F).rect.SetAnchoredPosition({0, size * 0.04F});
    return sign;
}

std::string HowToUnlock(GameManager& hub, MetaID item, int skinID) {
    // A look has an id of its own for the medal road, while the seasons are searched by item and
    // look number.
    const MetaID wanted =
        skinID > 0 ? hub.sharedGameManager->configurationManager->GetMetaIDForSkin(item, skinID) : item;
    if (RequiresMedalsToUnlock(hub, wanted)) return Translate(hub.object, "Generic/EarnMedalsToUnlock");
    if (const auto* season = hub.metagameManager->FindRequiredBattlePassDataToUnlock(item, skinID)) {
        const auto& display = season->battlepassdisplay();
        return Translate(hub.object, "Generic/GetBattlePassToUnlock") + "\n" +
               Translate(hub.object, display.titleprefixlocid()) + " " + Translate(hub.object, display.titlelocid());
    }
    return skinID > 0 ? std::string() : Translate(hub.object, "Generic/OpenChestsToUnlock");
}

std::string HowToUnlockInBrief(GameManager& hub, MetaID item) {
    // Medals go before a season here as in HowToUnlock, so the fallback below can only give the
    // medal or the chest text.
    const auto* season =
        RequiresMedalsToUnlock(hub, item) ? nullptr : hub.metagameManager->FindRequiredBattlePassDataToUnlock(item, 0);
    return season ? Translate(hub.object, season->battlepassdisplay().titleprefixlocid()) : HowToUnlock(hub, item);
}

// The label hangs on the bar's object, so the bar has to be declared before it in the class.
LevelBadgeUI::LevelBadgeUI(Vector2 size)
    : upgradeBar(AddProgressBar(object, size, style::MARK)),
      upgradePoints(AddLabel(upgradeBar.object, "", size.y * 0.62F)) {
    upgradePoints.outline = style::OUTLINE;
    upgradePoints.style.smallestSize = 9;
    upgradePoints.rect.Stretch(6, -4, 6, -4);
}

void LevelBadgeUI::Show(MetaID item, bool animates) {
    const auto points = gameManager.metagameManager->GetMetaUpgradePointInformationForMetaID(item);
    const int highest = Shared().gameData->maxUpgradeLevel;
    const bool isAtTop = points.currentLevel >= highest;
    const bool isFull = isAtTop || points.unspentPoints >= points.pointsForNextLevel;
    // With 30 of 50 points the share is 0.6; the divisor is at least 1, so it can't be zero.
    const float share =
        isFull ? 1
               : static_cast<float>(points.unspentPoints) / static_cast<float>(std::max(1, points.pointsForNextLevel));
    if (animates) {
        upgradeBar.SetFilled(0);
        upgradeBar.GrowTo(share);
    } else {
        upgradeBar.SetFilled(share);
    }
    upgradeBar.fill.color = isFull && !isAtTop ? Hsv(style::GREEN, 0.8, 0.9) : style::MARK;
    // With the word turned off, a full bar below the highest level shows its numbers, such as
    // 60/50.
    const bool isWord = showUpgrade && isFull && !isAtTop;
    upgradePoints.display = isWord;  // in capitals
    upgradePoints.SetText(isWord    ? Translate(object, "Generic/Upgrade")
                          : isAtTop ? Translate(object, "Generic/MaxLevel", {{"level", std::to_string(highest)}})
                                    : Format("{0}/{1}", points.unspentPoints, points.pointsForNextLevel));
}

}  // namespace zandrel
