#include "client/hud/EmoteUI.h"

#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/hud/CornerSheet.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/PictureName.h"
#include "client/player/PlayerHandler.h"
#include "engine/ui/LineLayout.h"
#include "protocol/events/EmoteEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void EmoteUI::OnCreated() {
    object.Add<RowLayout>();
    emoteButtonPanel = &CornerSheet::AddForPictures(object, "icons/emote");
}

bool EmoteUI::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && !IsSpectator();
}

void EmoteUI::OnEnabled() {
    const MetaID guardian = Shared().configurationManager->GetMetaID(gameManager.desiredPlayerType);
    const EquippedEmotes equipped = gameManager.metagameManager->GetEquippedEmotes(guardian);
    emoteButtonPanel->content->DestroyChildren();
    for (const auto* emotes : {&equipped.GuardianEmotes, &equipped.PlayerEmotes}) {
        for (const MetaID emote : *emotes) {
            if (emote == MetaID::UNINITIALIZED) continue;
            emoteButtonPanel->AddPicture(EmotePicture(emote), [this, emote] { SendEmote(emote); });
        }
    }
}

void EmoteUI::SendEmote(MetaID emote) const {
    const PlayerHandler* own = gameManager.localPlayer;
    if (!own) return;
    own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        EmoteEvent{static_cast<std::uint16_t>(own->ServerObjectID()), static_cast<std::uint16_t>(emote)});
}

}  // namespace zandrel
