#pragma once

namespace zandrel {

class AllianceManager;
class ChatManager;
class GameManager;
class InGameChatManager;
class MutedPlayers;
class Scene;
class TeamManager;
class TeamStart;
class WordFilter;

/// Whom this room's managers are found by: `People::Of(hub).allianceManager`.
struct People {
    explicit People(Scene&) {}
    static People& Of(GameManager& hub);

    AllianceManager* allianceManager = nullptr;
    ChatManager* chatManager = nullptr;
    InGameChatManager* inGameChatManager = nullptr;
    MutedPlayers* mutedPlayers = nullptr;
    TeamManager* teamManager = nullptr;
    TeamStart* teamStart = nullptr;
    WordFilter* wordFilter = nullptr;
};

}  // namespace zandrel
