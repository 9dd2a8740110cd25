/*
 * Turns a number of medals into a rank and shows on a progress bar how far it is from that rank's
 * threshold to the next. While the number is moving, it celebrates each time a higher threshold
 * comes into reach.
 */
#include "client/rewards/RankBadgeUI_NEW.h"

#include "client/rewards/LevelProgressController.h"
#include "engine/ui/Style.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

RankBadgeUI_NEW::RankBadgeUI_NEW(Vector2 size)
    : progress(object.Add<LevelProgressController>(size, Hsv(style::BLUE, 0.8, 0.95))) {
    progress.SetSign("interface/rank");
}

void RankBadgeUI_NEW::Show(float medals, bool isAnimating) {
    const int rank = GameData::GetRankForMedals(static_cast<int>(medals));
    // With 10 entries the top rank is 8, so that `rank + 1` is still the last index. The bar then
    // gets 0 as its next threshold.
    const bool isTop = rank == static_cast<int>(GameData::numMedalsToRank.size()) - 2;
    const int begin = Shared().gameData->GetMedalsRequiredForRank(rank);
    const int end = Shared().gameData->GetMedalsRequiredForRank(rank + 1);
    progress.SetLevelAndNextXP(rank, isTop ? 0 : end, begin);
    progress.SetAmount(medals);
    // Within one rank `end` stays the same, so a moving number celebrates a rank only once. A
    // still call stores the threshold without celebrating; make one with the starting number
    // first, or the first moving call celebrates the rank the player already has.
    if (isAnimating && end <= lastMedalsNeededForNextRank) return;
    lastMedalsNeededForNextRank = end;
    if (isAnimating) progress.CelebrateLevel();
}

}  // namespace zandrel
