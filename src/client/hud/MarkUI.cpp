#include "client/hud/MarkUI.h"

#include "client/app/GameManager.h"
#include "client/hud/CornerSheet.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/PictureName.h"
#include "client/player/PlayerHandler.h"
#include "engine/ui/LineLayout.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void MarkUI::OnCreated() {
    object.Add<RowLayout>();
    markSelectionPanel = &CornerSheet::AddForPictures(object, "icons/mark");
}

bool MarkUI::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && !IsSpectator();
}

void MarkUI::OnEnabled() {
    const MetaID guardian = Shared().configurationManager->GetMetaID(gameManager.desiredPlayerType);
    const EquippedMarks equipped = gameManager.metagameManager->GetEquippedMarks(guardian);
    markSelectionPanel->content->DestroyChildren();
    bool hasAny = false;
    for (const auto* marks : {&equipped.CharacterMarks, &equipped.PlayerMarks}) {
        for (const MetaID mark : *marks) {
            if (mark == MetaID::UNINITIALIZED) continue;
            hasAny = true;
            markSelectionPanel->AddPicture("items/" + PictureName(mark), [this, mark] {
                if (gameManager.localPlayer) gameManager.localPlayer->PlaceMark(mark);
            });
        }
    }
    markSelectionPanel->object.SetActive(hasAny);
}

}  // namespace zandrel
