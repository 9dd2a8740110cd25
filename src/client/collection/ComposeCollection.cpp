#include <algorithm>
#include <string>
#include <vector>

#include "accounts/DrovanBackendService.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/collection/AbilityListUI.h"
#include "client/collection/GuardianListUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// How many guardians and abilities the player has not looked at. Before the first visit, that is all of them.
class NewCountBadge final : public ClientManager {
public:
    explicit NewCountBadge(GameManager& hub) : ClientManager(hub) {
        news.push_back(hub.newTagsManager->NewTagsChanged.Subscribe([this] { UpdateCounts(); }));
        news.push_back(hub.metagameManager->InventoryChangedEvent.Subscribe([this] { UpdateCounts(); }));
        news.push_back(
            hub.metagameManager->InventoryItemUpdated.Subscribe([this](const InventoryItem&) { UpdateCounts(); }));
    }

private:
    void UpdateCounts() const {
        const ConfigurationManager& configuration = *Shared().configurationManager;
        UpdateCount(OverlayState::CHARACTERS, "hasSeenGuardiansList",
                    [&](MetaID item) { return configuration.IsCharacter(item); });
        UpdateCount(OverlayState::ABILITIES, "hasSeenAbilitiesList",
                    [&](MetaID item) { return configuration.IsAbility(item); });
    }

    template <class Condition>
    void UpdateCount(OverlayState panel, const char* seenFlag, Condition belongs) const {
        if (!gameManager.metagameManager->IsInventoryLoaded()) return;
        const bool wasSeen = gameManager.backendService->userAccountData.IsFlagSet(seenFlag);
        const auto count =
            std::ranges::count_if(gameManager.metagameManager->GetMetagameInventory(), [&](const InventoryItem& item) {
                return belongs(item.metaID) && (!wasSeen || gameManager.newTagsManager->HasNewTag(NameOf(item.metaID)));
            });
        gameManager.lobbyUIManager->SetBadge(panel, count > 0 ? std::to_string(count) : "");
    }

    std::vector<Subscription> news;
};

}  // namespace

void ComposeCollection(GameManager& hub) {
    hub.lobbyUIManager->AddPanel({OverlayState::CHARACTERS, GuardianListUI::LOOK});
    hub.lobbyUIManager->AddPanel({OverlayState::ABILITIES, AbilityListUI::LOOK});
    hub.Make<NewCountBadge>(hub);
}

}  // namespace zandrel
