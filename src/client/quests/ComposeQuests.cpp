/*
 * Adds the quests panel to the lobby and keeps the number on its badge. `QuestNews` holds no count
 * of its own: a change of tags, quests or overlay makes it count afresh from the metagame and tag
 * managers, so a missed signal is made good by the next one.
 */
#include <memory>
#include <string>

#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/quests/QuestsController.h"
#include "client/ui/UIManager.h"

namespace zandrel {

namespace {

/// Its number at home: quests that are new, or that a match has moved.
class QuestNews final : public ClientManager {
public:
    explicit QuestNews(GameManager& hub) : ClientManager(hub) {
        tags = hub.newTagsManager->NewTagsChanged.Subscribe([this] { Refresh(); });
        quests = hub.metagameManager->QuestsChanged.Subscribe([this] { Refresh(); });
        // Screens that have shown what was moved forget it.
        screens = hub.uiManager->OverlayStateChangedEvent.Subscribe([this](OverlayState) { Refresh(); });
    }

private:
    void Refresh() const {
        MetagameManager& metagame = *gameManager.metagameManager;
        const auto& moved = metagame.QuestProgressDeltas;
        std::size_t count = moved.Size();
        for (const auto& [groupID, group] : metagame.UserQuestGroupDatas()) {
            if (metagame.IsQuestGroupLocked(groupID)) continue;
            for (const auto& [questID, state] : group.Quests) {
                // Moved quests are already in the sum, and completed ones do not count as new.
                // With 2 moved quests and new tags on one of them, on a completed one and on an
                // open one, the badge shows 2 + 1 = 3.
                const bool isCounted = state.isCompleted || moved.Contains(questID);
                count += !isCounted && gameManager.newTagsManager->HasNewTag(questID) ? 1 : 0;
            }
        }
        // An empty text stands for no news, so that no "0" is written.
        gameManager.lobbyUIManager->SetBadge(OverlayState::QUESTS, count > 0 ? std::to_string(count) : "");
    }

    Subscription tags;
    Subscription quests;
    Subscription screens;
};

}  // namespace

// The metagame, lobby UI, new tags and UI managers must exist by now, since this function or the
// constructor of `QuestNews` goes through their pointers.
void ComposeQuests(GameManager& hub) {
    if (!hub.metagameManager->IsBattlePassEnabled()) return;  // they pay with its keys
    hub.lobbyUIManager->AddPanel({OverlayState::QUESTS, QuestsController::LOOK});
    hub.Make<QuestNews>(hub);
}

}  // namespace zandrel
