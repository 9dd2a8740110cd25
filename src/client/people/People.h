/*
 * Holds plain pointers to managers that are only declared here, so whoever calls one must include
 * its own header. Each pointer is null until it is set from outside.
 */
#pragma once

namespace zandrel {

class AllianceManager;
class AllianceNews;
class ChatManager;
class InGameChatManager;
class MutedPlayers;
class TeamManager;
class TeamStart;
class WordFilter;

/// Whom this room's managers are found by: `hub.people->allianceManager`.
struct People {
    AllianceManager* allianceManager = nullptr;
    AllianceNews* allianceNews = nullptr;
    ChatManager* chatManager = nullptr;
    InGameChatManager* inGameChatManager = nullptr;
    MutedPlayers* mutedPlayers = nullptr;
    TeamManager* teamManager = nullptr;
    TeamStart* teamStart = nullptr;
    WordFilter* wordFilter = nullptr;
};

}  // namespace zandrel
