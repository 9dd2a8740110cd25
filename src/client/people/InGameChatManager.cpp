#include "client/people/InGameChatManager.h"

#include <algorithm>
#include <array>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/OverheadPanels.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/GraphicsHandler.h"
#include "client/people/ChatManager.h"
#include "client/people/People.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/Scene.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/ChatEvent.h"
#include "protocol/events/EmoteEvent.h"

namespace zandrel {

namespace {

constexpr std::array PHRASES{
    InGameChatManager::Phrase{ChatType::FOLLOW_ME, "icons/players", "Chat/Phrase/FollowMe"},
    InGameChatManager::Phrase{ChatType::OVER_HERE, "icons/map", "Chat/Phrase/OverHere"},
    InGameChatManager::Phrase{ChatType::WATCH_OUT, "icons/eye", "Chat/Phrase/WatchOut"},
    InGameChatManager::Phrase{ChatType::DEFEND, "icons/defense", "Chat/Phrase/Defend"},
    InGameChatManager::Phrase{ChatType::TEAM_UP, "icons/link", "Chat/Phrase/TeamUp"},
    InGameChatManager::Phrase{ChatType::NICELY_DONE, "icons/crown", "Chat/Phrase/NicelyDone"},
    InGameChatManager::Phrase{ChatType::THANK_YOU, "interface/icon-heart", "Chat/Phrase/ThankYou"},
    InGameChatManager::Phrase{ChatType::YOURE_WELCOME, "icons/emote", "Chat/Phrase/YoureWelcome"},
    InGameChatManager::Phrase{ChatType::SURE, "icons/yes", "Chat/Phrase/Sure"},
    InGameChatManager::Phrase{ChatType::NO_THANKS, "icons/no", "Chat/Phrase/NoThanks"},
    InGameChatManager::Phrase{ChatType::GOOD_GAME, "icons/rankings", "Chat/Phrase/GoodGame"},
};

}  // namespace

std::span<const InGameChatManager::Phrase> InGameChatManager::Phrases() {
    return PHRASES;
}

InGameChatManager::InGameChatManager(GameManager& hub)
    : ClientManager(hub), events(hub.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
          if (const auto* chat = event.As<ChatEvent>()) OnChatEventReceived(*chat);
          if (const auto* emote = event.As<EmoteEvent>()) OnEmoteEventReceived(*emote);
      })) {}

void InGameChatManager::Send(ChatEvent event) const {
    const PlayerHandler* own = gameManager.localPlayer;
    if (!own) return;
    event.serverObjectID = static_cast<std::uint16_t>(own->ServerObjectID());
    own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(std::move(event));
}

void InGameChatManager::SendPhrase(ChatType phrase) const {
    Send({.fixedChatMessage = phrase});
}

void InGameChatManager::SendChatMessage(const std::string& message) const {
    if (!message.empty()) Send({.freeChatMessage = message});
}

bool InGameChatManager::IsServerObjectVisible(int serverObjectID) const {
    const PlayerHandler* player = gameManager.GetPlayer(serverObjectID);
    const auto* graphics = player ? player->object.Find<GraphicsHandler>() : nullptr;
    return graphics && graphics->IsCurrentlyVisibleForLocalPlayer();
}

// A phrase cannot hurt, so it is read from everybody.
void InGameChatManager::OnChatEventReceived(const ChatEvent& event) const {
    MovingObjectUI* panel = gameManager.overheadPanels->FindPanel(event.serverObjectID);
    if (!panel || !IsServerObjectVisible(event.serverObjectID)) return;
    const auto phrase = std::ranges::find(PHRASES, event.fixedChatMessage, &Phrase::type);
    if (phrase != PHRASES.end()) {
        panel->SetChatText(gameManager.scene.System<LumoLocalization>().GetTranslationText(phrase->text),
                           phrase->picture);
    }
    const std::string sender = gameManager.metagameManager->GetUserIdForPlayer(event.serverObjectID);
    const bool isMuted = gameManager.backendService->userAccountData.IsPlayerMuted(sender);
    if (event.freeChatMessage.empty() || isMuted || People::Of(gameManager).chatManager->IsChatDisabled()) return;
    panel->SetChatText(event.freeChatMessage);
}

void InGameChatManager::OnEmoteEventReceived(const EmoteEvent& event) const {
    MovingObjectUI* panel = gameManager.overheadPanels->FindPanel(event.serverObjectID);
    if (panel && IsServerObjectVisible(event.serverObjectID)) {
        panel->SetEmoteImage(static_cast<MetaID>(event.emoteMetaId));
    }
}

}  // namespace zandrel
