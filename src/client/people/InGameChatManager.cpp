/*
 * Brings what players say in a match to the panels over their heads. Events of the game
 * connection, heard from construction on, carry phrases, emotes and free text; typed messages go
 * through a ChatIO that Open makes anew for each room. Either way, something appears over a head
 * only if the speaker has a panel and is visible to the local player. Typed messages are also
 * stored and raised to listeners, seen or not. A room has to be joined before SendChatMessage does
 * more than warn.
 */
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
#include "client/people/ChatIO.h"
#include "client/people/ChatManager.h"
#include "client/people/People.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/ChatEvent.h"
#include "protocol/events/EmoteEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Serves both Phrases() and the lookup in OnChatEventReceived, so a type without an entry here is
// shown without phrase or picture.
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

// The span looks at a constant array that lives as long as the program, so it may be kept.
std::span<const InGameChatManager::Phrase> InGameChatManager::Phrases() {
    return PHRASES;
}

InGameChatManager::InGameChatManager(GameManager& hub)
    : ClientManager(hub), events(hub.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
          // As gives null for an event of another kind, so everything that is neither chat nor
          // emote passes by.
          if (const auto* chat = event.As<ChatEvent>()) OnChatEventReceived(*chat);
          if (const auto* emote = event.As<EmoteEvent>()) OnEmoteEventReceived(*emote);
      })) {}

// Defined here, where ChatIO is a complete type; the header only declares it, and unique_ptr needs
// the whole type to delete it.
InGameChatManager::~InGameChatManager() = default;

// Does nothing while there is no local player. It shows nothing itself either: a phrase appears
// over a head when a ChatEvent comes in.
void InGameChatManager::SendPhrase(ChatType phrase) const {
    const PlayerHandler* own = gameManager.localPlayer;
    if (!own) return;
    own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        ChatEvent{.serverObjectID = static_cast<std::uint16_t>(own->ServerObjectID()), .fixedChatMessage = phrase});
}

// --- The channel -----------------------------------------------------------------------------------------------------

void InGameChatManager::Open(const std::string& identifier, bool isOffline) {
    // Draft and history belong to one match, so they are emptied before the new channel can
    // deliver anything.
    unsentMessage.clear();
    ChatMessagesThisGame.clear();
    // Muted players stay in the list, or nothing would be left of them when they are forgiven.
    _chatIo = gameManager.people->chatManager->CreateChatIO(ChatCategory::Game, identifier, false,
                                                            ChatManager::MESSAGE_LIMIT, isOffline);
    _chatIo->SubscribeToMessages(!isOffline,
                                 [this](const ChatMessage& message, const std::string&) { OnMessage(message); });
}

void InGameChatManager::OnOfflineRoomJoined() {
    Open("mock-room-id", true);
}

void InGameChatManager::OnRoomJoined(const std::string& roomId, std::int64_t creationTime) {
    const bool hasNewId =
        Shared().configurationManager->IsFlagEnabled(ConfigurationManager::Flag::USE_NEW_GAME_ID_FOR_CHAT);
    // With the flag, room "abc" made at 1700 becomes "abc-1700", so a room id used a second time
    // still gets a channel of its own. Without it the channel is plain "abc".
    Open(hasNewId ? roomId + "-" + std::to_string(creationTime) : roomId, false);
}

void InGameChatManager::OnRoomLeft() {
    // The object itself is kept, because an answer to a message sent earlier may still come in and
    // compare its Path.
    if (_chatIo) _chatIo->UnsubscribeToMessages();
}

void InGameChatManager::SendChatMessage(const std::string& message) {
    if (!_chatIo) {
        Log().Warn("Attempted to send chat message when _chatIo object is null, not connected to a room?");
        return;
    }
    // The path is remembered with the message, since by the time of the answer another room may be
    // open. A failure from the old channel must not put its text into the draft of the new match.
    _chatIo->SendMessage(message, [this, message, channel = _chatIo->Path](bool isSent) {
        if (isSent || _chatIo->Path != channel) return;
        unsentMessage = message;
        gameManager.playerNews->AnnouncementShown.Raise(Translate(gameManager.object, "Chat/NotSent"), "");
    });
}

void InGameChatManager::OnMessage(const ChatMessage& message) {
    // Stored before it is raised, so listeners already find the message in the list.
    ChatMessagesThisGame.push_back(message);
    MessageReceived.Raise(message);
    const auto sender = gameManager.allPlayersUserIds.find(message.senderId);
    if (sender == gameManager.allPlayersUserIds.end()) return;
    // Checked only after the message was raised: muting takes away the words over the head, not
    // the entry in the history.
    if (gameManager.backendService->userAccountData.IsPlayerMuted(message.senderId)) return;
    const int id = sender->second->ServerObjectID();
    if (IsServerObjectVisible(id)) TryDisplayMessageOverHead(id, message.censoredMessage);
}

bool InGameChatManager::IsOnTeam(const std::string& userId) const {
    // Comes first so that it holds even when the player has no figure or no team yet.
    if (userId == gameManager.backendService->GetPlayerID()) return true;
    const MetagameManager& players = *gameManager.metagameManager;
    const PlayerHandler* own = gameManager.localPlayer;
    const std::uint16_t ownTeam = own ? players.GetTeamIDForPlayer(own->ServerObjectID()) : 0;
    // Without this, two players who both have no team would share NO_TEAM_ID and pass for
    // teammates. The 0 stands for a missing local player.
    if (userId.empty() || ownTeam == 0 || ownTeam == SharedGameManager::NO_TEAM_ID) return false;
    // Friends are friends out of sight, too, where they have no figure here.
    for (const auto& [id, name] : players.namesOfPlayersInMatch) {
        // The first player with this id decides, whether the teams match or not.
        if (players.GetUserIdForPlayer(id) == userId) return players.GetTeamIDForPlayer(id) == ownTeam;
    }
    return false;
}

// --- Over their heads ------------------------------------------------------------------------------------------------

bool InGameChatManager::IsServerObjectVisible(int serverObjectID) const {
    const PlayerHandler* player = gameManager.GetPlayer(serverObjectID);
    const auto* graphics = player ? player->object.Find<GraphicsHandler>() : nullptr;
    return graphics && graphics->IsCurrentlyVisibleForLocalPlayer();
}

// Used for typed words only, so it respects a disabled chat, which phrases and emotes do not ask
// about.
void InGameChatManager::TryDisplayMessageOverHead(int serverObjectID, const std::string& message) const {
    MovingObjectUI* panel = gameManager.overheadPanels->FindPanel(serverObjectID);
    const bool mayRead = !gameManager.people->chatManager->IsChatDisabled();
    if (panel && mayRead && !message.empty()) panel->SetChatText(message);
}

// A phrase cannot hurt, so it is read from everybody.
void InGameChatManager::OnChatEventReceived(const ChatEvent& event) const {
    MovingObjectUI* panel = gameManager.overheadPanels->FindPanel(event.serverObjectID);
    if (!panel || !IsServerObjectVisible(event.serverObjectID)) return;
    const auto phrase = std::ranges::find(PHRASES, event.fixedChatMessage, &Phrase::type);
    if (phrase != PHRASES.end()) {
        panel->SetChatText(Translate(gameManager.object, phrase->text), phrase->picture);
    }
    const std::string sender = gameManager.metagameManager->GetUserIdForPlayer(event.serverObjectID);
    const bool isMuted = gameManager.backendService->userAccountData.IsPlayerMuted(sender);
    const bool isCommand = event.freeChatMessage.starts_with('/');  // the player's own, or the server's
    // An event with a phrase and no words ends here with an empty text, which
    // TryDisplayMessageOverHead ignores, so the phrase stays.
    if (!isMuted && !isCommand) TryDisplayMessageOverHead(event.serverObjectID, event.freeChatMessage);
}

void InGameChatManager::OnEmoteEventReceived(const EmoteEvent& event) const {
    MovingObjectUI* panel = gameManager.overheadPanels->FindPanel(event.serverObjectID);
    // Like phrases, emotes are shown without asking whether the sender is muted.
    if (panel && IsServerObjectVisible(event.serverObjectID)) {
        panel->SetEmoteImage(static_cast<MetaID>(event.emoteMetaId));
    }
}

}  // namespace zandrel
