/*
 * Hangs two mirrored cards, one for each camp, from the upper edge of a panel that fills its
 * parent.
 */
#include "client/hud/ClientTeamLeaderboardManager.h"
#include "client/hud/TeamScoreUI.h"
#include "engine/ui/Looks.h"

namespace zandrel {

void ClientTeamLeaderboardManager::Build() {
    constexpr float FROM_MIDDLE = 70;  // where the time stands
    object.Rect().Stretch();
    const auto addCamp = [this](bool isRight) {
        SceneObject& card = AddRectangle(object, "Camp", TeamScoreUI::SIZE);
        card.Rect().SetAnchors({0.5F, 1});
        // The pivot is the card's inner edge, so the cards stand 140 apart whatever their width.
        card.Rect().SetPivot({isRight ? 0.0F : 1.0F, 1});
        card.Rect().SetAnchoredPosition({isRight ? FROM_MIDDLE : -FROM_MIDDLE, -style::GAP});
        return &TeamScoreUI::Add(card, towers, isRight);
    };
    blueTeamDisplay = addCamp(false);
    redTeamDisplay = addCamp(true);
}

}  // namespace zandrel
