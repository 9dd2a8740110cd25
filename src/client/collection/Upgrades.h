#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "engine/scene/SceneObject.h"
#include "schema/Types.h"

namespace zandrel {

class ProgressBar;
class Text;

/// Whether the player has the points and the coins for the next level of an item.
bool CanUpgrade(GameManager& hub, MetaID item);

/// The sign on whatever can rise a level now.
SceneObject& AddUpgradeSign(SceneObject& place, float size);

/// In the player's language, how somebody or something joins the collection: by medals, a season or chests. `skinID` is
/// 0 for the item itself; for looks, an empty text means that nothing leads to them now.
std::string HowToUnlock(GameManager& hub, MetaID item, int skinID = 0);

/// How many upgrade points an item has for its next level.
class LevelBadgeUI final : public ClientManagerBehaviour {
public:
    explicit LevelBadgeUI(Vector2 size);

    /// With `animates` the bar fills before the player's eyes.
    void Show(MetaID item, bool animates = false);

private:
    ProgressBar& upgradeBar;
    Text& upgradePoints;
};

}  // namespace zandrel
