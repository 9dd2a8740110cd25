#pragma once

namespace zandrel {

class AllianceManager;
class ChatManager;
class GameManager;
class InGameChatManager;
class MutedPlayers;
class Scene;
class Template;
class TeamStart;
class WordFilter;

/// What the social view shows of an alliance, each filling the room below its bar. Without them it shows friends alone.
///
///     People::Of(hub).alliancePages = {&AllianceViewNEW::LOOK, &AllianceJoinDialogNEW::LOOK};
struct AlliancePages {
    const Template* view = nullptr;      // for who belongs to one
    const Template* joinView = nullptr;  // for everybody else
};

/// Whom this room's managers are found by: `People::Of(hub).allianceManager`.
struct People {
    explicit People(Scene&) {}
    static People& Of(GameManager& hub);

    AllianceManager* allianceManager = nullptr;
    AlliancePages alliancePages;
    ChatManager* chatManager = nullptr;
    InGameChatManager* inGameChatManager = nullptr;
    MutedPlayers* mutedPlayers = nullptr;
    TeamStart* teamStart = nullptr;
    WordFilter* wordFilter = nullptr;
};

}  // namespace zandrel
