#include "client/hud/EmoteUI.h"

#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/SceneObject.h"
#include "protocol/events/EmoteEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void EmoteUI::OnCreated() {
    Build();
    HideButtonPanel();
}

bool EmoteUI::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && !IsSpectator();
}

void EmoteUI::OnEnabled() {
    SetCharacter(Shared().configurationManager->GetMetaID(gameManager.desiredPlayerType));
}

void EmoteUI::SetCharacter(MetaID character) {
    emoteButtonPanel->DestroyChildren();
    const EquippedEmotes equipped = gameManager.metagameManager->GetEquippedEmotes(character);
    for (const auto* emotes : {&equipped.GuardianEmotes, &equipped.PlayerEmotes}) {
        for (const MetaID emote : *emotes) {
            if (emote != MetaID::UNINITIALIZED) AddEmote(emote);
        }
    }
}

void EmoteUI::OnDisabled() {
    HideButtonPanel();
}

void EmoteUI::ToggleButtonPanelVisibility() {
    emoteButtonPanel->SetActive(!emoteButtonPanel->IsActive());
}

void EmoteUI::HideButtonPanel() {
    emoteButtonPanel->SetActive(false);
}

void EmoteUI::SendEmote(MetaID emote) {
    const PlayerHandler* own = gameManager.localPlayer;
    if (!own) return;
    own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        EmoteEvent{static_cast<std::uint16_t>(own->ServerObjectID()), static_cast<std::uint16_t>(emote)});
    HideButtonPanel();
}

}  // namespace zandrel
