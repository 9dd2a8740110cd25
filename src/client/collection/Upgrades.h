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
/// The same in one line, for cards.
std::string HowToUnlockInBrief(GameManager& hub, MetaID item);

/// How many upgrade points an item has for its next level; with enough of them, the word for it.
class LevelBadgeUI final : public ClientManagerBehaviour {
public:
    explicit LevelBadgeUI(Vector2 size);

    /// With `animates` the bar fills before the player's eyes.
    void Show(MetaID item, bool animates = false);
    /// Otherwise the numbers stay to be seen, where a button says that word.
    void SetShowUpgrade(bool shows) { showUpgrade = shows; }

private:
    ProgressBar& upgradeBar;
    Text& upgradePoints;
    bool showUpgrade = true;
};

}  // namespace zandrel
