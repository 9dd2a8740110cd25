#include "client/hud/EmoteUI.h"

#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/SceneObject.h"
#include "protocol/events/EmoteEvent.h"

namespace zandrel {

namespace {

/// What everybody can say before having chosen anything else.
const std::vector<MetaID> EQUIPPED_EMOTES{
    MetaID::EMOTE_DEFAULT_LAUGH,    MetaID::EMOTE_DEFAULT_ANGRY, MetaID::EMOTE_DEFAULT_COOL,
    MetaID::EMOTE_DEFAULT_THUMB_UP, MetaID::EMOTE_DEFAULT_GG,    MetaID::EMOTE_DEFAULT_VERY_SAD,
    MetaID::EMOTE_DEFAULT_THINKING, MetaID::EMOTE_DEFAULT_HEART,
};

}  // namespace

void EmoteUI::OnCreated() {
    Build(EQUIPPED_EMOTES);
    HideButtonPanel();
}

bool EmoteUI::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && !IsSpectator();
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
