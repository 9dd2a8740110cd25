#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

struct UseAbilityEvent;

/// Abilities that are seen where they are used: the short jump, the thunderclap, and the smiter's prayer.
class VisualEffectManager final : public ClientManagerBehaviour {
public:
    static bool HasSpawnEffect(AbilityType ability);
    /// Who uses it sees it only when the server agrees; all others are seen at once.
    static bool ShowSpawnEffectForSelf(AbilityType ability);

    void SpawnEffectForAbility(const UseAbilityEvent& event);
    void SpawnPhaseShiftEffect(Vector2 position) const;

private:
    void SpawnThunderclap(const UseAbilityEvent& event) const;
    void SpawnHeal(Vector2 position) const;
    Routine LandPhaseShift(Vector2 position) const;
    bool IsOfOwnTeam(int casterID) const;
};

}  // namespace zandrel
