/*
 * Offers the equipped emotes as pictures and sends the chosen one to the server. OnCreated makes
 * the sheet, and OnEnabled fills it anew when the panel comes into view, so a change of guardian
 * or equipment counts from then on. Choices uses only the hub and not the panel, so it can serve
 * other places too.
 */
#include "client/hud/EmoteUI.h"

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/PictureName.h"
#include "client/player/PlayerHandler.h"
#include "engine/ui/LineLayout.h"
#include "protocol/events/EmoteEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// All who see the player see it, when the server has said so.
void SendEmote(const GameManager& hub, MetaID emote) {
    const PlayerHandler* own = hub.localPlayer;
    // The handler that sends belongs to the local player, so without one the emote is dropped.
    if (!own) return;
    own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        EmoteEvent{static_cast<std::uint16_t>(own->ServerObjectID()), static_cast<std::uint16_t>(emote)});
}

}  // namespace

void EmoteUI::OnCreated() {
    object.Add<RowLayout>();
    emoteButtonPanel = &CornerSheet::AddForPictures(object, "icons/emote");
}

bool EmoteUI::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && !IsSpectator() &&
           !gameManager.screenManager->IsScreenSmall();
}

void EmoteUI::OnEnabled() {
    emoteButtonPanel->ShowPictures(Choices(gameManager));
}

std::vector<PictureChoice> EmoteUI::Choices(GameManager& hub) {
    const MetaID guardian = hub.sharedGameManager->configurationManager->GetMetaID(hub.desiredPlayerType);
    const EquippedEmotes equipped = hub.metagameManager->GetEquippedEmotes(guardian);
    std::vector<PictureChoice> choices;
    // The guardian's emotes come before the player's. Three slots of which one is empty give two
    // choices.
    for (const auto* emotes : {&equipped.GuardianEmotes, &equipped.PlayerEmotes}) {
        for (const MetaID emote : *emotes) {
            if (emote == MetaID::UNINITIALIZED) continue;
            // The hub is held by reference and must outlive the choices; the emote is copied, as
            // the loop variable is gone by the time of the press.
            choices.push_back({EmotePicture(emote), [&hub, emote] { SendEmote(hub, emote); }, emote});
        }
    }
    return choices;
}

}  // namespace zandrel
