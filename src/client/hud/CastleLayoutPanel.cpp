/*
 * Offers two buttons, one to keep the map as it is and one to play on the kept one. The work is
 * done by the functions they call; the panel holds no map itself.
 */
#include "client/hud/CastleLayoutPanel.h"

#include "client/app/GameManager.h"
#include "client/developer/KeptMap.h"
#include "client/ui/BasicButton.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Button.h"
#include "engine/ui/LineLayout.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool CastleLayoutPanel::IsShownIn(UIState state) const {
    const bool isThere = state == UIState::PLAYING || state == UIState::DEATH || state == UIState::WAITING_AREA;
    // Tied to the free building setting of the game data, so ordinary matches never show it.
    return isThere && Shared().gameData->freeBuildingForCastleLayout;
}

void CastleLayoutPanel::OnCreated() {
    auto& column = object.Add<ColumnLayout>(style::GAP);
    column.fitsWidth = column.fitsHeight = true;
    saveCastleButton = &AddBasicButton(object, "Save");
    saveCastleButton->SetClickCallback([this] { KeepMap(gameManager); });
    loadCastleButton = &AddBasicButton(object, "Load");
    loadCastleButton->SetClickCallback([this] { PlayKeptMap(gameManager); });
    // Both get the same size, whatever their words need.
    for (const BasicButton* each : {saveCastleButton, loadCastleButton})
        each->object.Rect().SetSize({186, 60});
}

}  // namespace zandrel
