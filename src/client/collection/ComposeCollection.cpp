/*
 * Joins the collection to the rest of the client: it creates the unlock overrides, registers the
 * guardian and ability panels with the lobby, and adds a badge that counts what is new. The badge
 * listens for changed tags and inventory and passes both counts to the lobby.
 */
#include <string>
#include <vector>

#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/collection/AbilityListUI.h"
#include "client/collection/GuardianListUI.h"
#include "client/collection/UnlockOverrides.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/ui/GuardianRenderTextureHelper.h"

namespace zandrel {

namespace {

/// At home: how many guardians and abilities the player has not looked at.
class NewCountBadge final : public ClientManager {
public:
    explicit NewCountBadge(GameManager& hub) : ClientManager(hub) {
        const auto update = [this] { UpdateCount(); };
        // Nothing is counted on construction, so the first numbers come with the first of these
        // events.
        news.push_back(hub.newTagsManager->NewTagsChanged.Subscribe(update));
        news.push_back(hub.metagameManager->InventoryChangedEvent.Subscribe(update));
        news.push_back(
            hub.metagameManager->InventoryItemUpdated.Subscribe([this](const InventoryItem&) { UpdateCount(); }));
    }

private:
    void UpdateCount() const {
        // Before the inventory is there the badges are left as they are.
        if (!gameManager.metagameManager->IsInventoryLoaded()) return;
        const auto show = [this](OverlayState panel, int count) {
            // A count of zero is passed on as empty text and not as "0".
            gameManager.lobbyUIManager->SetBadge(panel, count > 0 ? std::to_string(count) : "");
        };
        show(OverlayState::CHARACTERS, gameManager.newTagsManager->CountNewGuardians());
        show(OverlayState::ABILITIES, gameManager.newTagsManager->CountNewAbilities());
    }

    std::vector<Subscription> news;
};

}  // namespace

void ComposeCollection(GameManager& hub) {
    // AbilityListUI reads these overrides whenever it asks who owns an item, so they are made
    // before its panel is registered.
    hub.unlockOverrides = hub.Make<UnlockOverrides>();
    ProvideMovingGuardians(hub);
    hub.lobbyUIManager->AddPanel({OverlayState::CHARACTERS, GuardianListUI::LOOK});
    hub.lobbyUIManager->AddPanel({OverlayState::ABILITIES, AbilityListUI::LOOK});
    hub.Make<NewCountBadge>(hub);
}

}  // namespace zandrel
