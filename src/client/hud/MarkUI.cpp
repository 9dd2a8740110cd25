/*
 * Offers the equipped marks in a sheet that opens from a button, and places the chosen one through
 * the local player. OnCreated sets up the sheet and a tip; OnEnabled fills the sheet from Choices,
 * whose entries carry a picture, an action and the mark. With nothing to offer, a click closes the
 * sheet and shows the tip instead.
 */
#include "client/hud/MarkUI.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/PictureName.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/Tip.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void MarkUI::OnCreated() {
    object.Add<RowLayout>();
    markSelectionPanel = &CornerSheet::AddForPictures(object, "icons/mark");
    SceneObject& toggle = markSelectionPanel->object;
    noMarksTip = &AddTip(toggle, {390, 62});
    SceneObject& sheet = *noMarksTip->object.Parent();
    sheet.Add<Canvas>();  // in front of what stands below the button
    RectTransform& place = sheet.Rect();
    // The top left corner of the tip hangs from the bottom left corner of the button, one gap
    // lower.
    place.SetAnchors({0, 0});
    place.SetPivot({0, 1});
    place.SetAnchoredPosition({0, -style::GAP});
    toggle.Get<Button>().Clicked.Add([this] {
        if (!markSelectionPanel->content->Children().empty()) return;
        markSelectionPanel->Close();
        ShowTip(*noMarksTip, Translate(object, "Generic/NoMarks"));
    });
}

bool MarkUI::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && !IsSpectator() &&
           !gameManager.screenManager->IsScreenSmall();
}

void MarkUI::OnEnabled() {
    // Filled anew each time the panel is enabled, so a change of guardian or marks shows up then,
    // not while it stays open.
    markSelectionPanel->ShowPictures(Choices(gameManager));
}

std::vector<PictureChoice> MarkUI::Choices(GameManager& hub) {
    const MetaID guardian = hub.sharedGameManager->configurationManager->GetMetaID(hub.desiredPlayerType);
    const EquippedMarks equipped = hub.metagameManager->GetEquippedMarks(guardian);
    std::vector<PictureChoice> choices;
    for (const auto* marks : {&equipped.CharacterMarks, &equipped.PlayerMarks}) {
        for (const MetaID mark : *marks) {
            // An empty slot gives no entry, so the list can end up empty, which is what the click
            // handler checks for.
            if (mark == MetaID::UNINITIALIZED) continue;
            const auto place = [&hub, mark] {
                // Looked up at the click, not when the list is made, since the player may be gone
                // by then. The hub is held by reference and must outlive the choices.
                if (hub.localPlayer) hub.localPlayer->PlaceMark(mark);
            };
            choices.push_back({"items/" + PictureName(mark), place, mark});
        }
    }
    return choices;
}

}  // namespace zandrel
