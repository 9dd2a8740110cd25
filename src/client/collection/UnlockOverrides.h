#pragma once

#include "schema/Types.h"

namespace zandrel {

class GameManager;

/// What a developer has unlocked in the collection. It is only shown so: the backend knows what the player owns.
struct UnlockOverrides {
    /// The lists show it at once. There is no way back but a restart.
    static void UnlockAllGuardians(GameManager& hub);  // with their looks
    static void UnlockAllAbilities(GameManager& hub);

    bool guardians = false;
    bool abilities = false;
};

/// Owned, or unlocked by a developer.
bool IsSkinUnlocked(GameManager& hub, MetaID character, int skin);

}  // namespace zandrel
