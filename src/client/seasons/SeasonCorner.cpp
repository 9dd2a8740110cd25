/*
 * Stacks two buttons, one showing progress in the season and one that on the medal road, each
 * opening its own overlay. The constructor builds both with their sliders and remembers only the
 * picture behind the upper one. OnCreated fills that picture and has it chosen anew when the day
 * changes, since another event may be active by then.
 */
#include "client/seasons/SeasonCorner.h"

#include "EventData.pb.h"

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/TimeManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/seasons/MedalSlider.h"
#include "client/ui/AddressableImage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"

namespace zandrel {

SeasonCorner::SeasonCorner() {
    constexpr Vector2 KEYS{256, 56};
    constexpr Vector2 MEDALS{170, 28};
    SceneObject& season = AddWayIn("Season", true);
    season.Add<BattlePassKeySlider>(KEYS).countsLastSeason = true;
    ground = &AddressableImage::AddTo(season);
    // The picture is added after the slider and would cover it if it stayed last.
    ground->object.MakeFirstSibling();
    ground->object.Get<Image>().keepsAspect = false;
    SceneObject& road = AddWayIn("MedalRoad", false);
    road.Add<Image>("interface/panel");
    SceneObject& medals = AddRectangle(road, "Medals", MEDALS);
    medals.Rect().SetAnchoredPosition({18, 1});
    medals.Add<MedalSlider>(MEDALS);
}

void SeasonCorner::OnCreated() {
    days = gameManager.timeManager->DayChanged.Subscribe([this] { ShowGround(); });
    ShowGround();
}

void SeasonCorner::ShowGround() const {
    const auto* season = gameManager.metagameManager->GetActiveBattlePassEvent();
    // Without an active event the picture stays as it was.
    if (season) ground->ShowIfThere(season->battlepassdisplay().buttonbackgroundaddress());
}

SceneObject& SeasonCorner::AddWayIn(const char* name, bool isUpper) {
    SceneObject& place = AddAt(object, name, {0.5F, isUpper ? 1.0F : 0.0F}, {0, 0}, {256, 56});
    place.Add<Button>().Clicked.Add([this, isUpper] {
        gameManager.lobbyUIManager->Open(isUpper ? OverlayState::BATTLE_PASS : OverlayState::MEDAL_ROAD);
    });
    place.Add<ButtonSound>(*gameManager.audioManager);
    return place;
}

}  // namespace zandrel
