#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "accounts/Eventuals.h"
#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/scene/SceneObject.h"
#include "schema/Messages.h"

namespace zandrel {

class GameManager;

/// Bundles that a new level has opened, shown on arrival in the lobby: after certain matches, and once in each run to
/// who has been here before.
class LevelBundles final : public ClientManager {
public:
    explicit LevelBundles(GameManager& hub);

private:
    EventualPointer StartCheckForMetaLevelBundle();

    int lastMatchCount = -1;  // at the last arrival
    int lastShownMatchCount = -1;
};

/// At home: a bundle that can be had just now, and after each match the next one.
class BundleLobbyButton final : public ClientManagerBehaviour {
public:
    BundleLobbyButton();

    void OnStarted() override;
    /// It is shown from the next update on.
    void MoveToNextBundle();

private:
    const ::Shop::ShopItemData* GetShopItemData();
    void UpdateButton();
    void OnClick();

    SceneObject& place;
    std::size_t shopItemIndex = 0;
    std::string shownID;
    std::vector<Subscription> news;
};

}  // namespace zandrel
