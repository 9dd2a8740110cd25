#pragma once

#include <unordered_map>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/draw/Color.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class AbilityButtonNEW;
class AbilityButtonPanelNEW;
class PlayerHandler;

/// How the abilities of who plays here are used: by a click or a key, or by a finger that aims with their button.
class AbilityButtonUIManager final : public ClientManager {
public:
    explicit AbilityButtonUIManager(GameManager& hub);

    // --- Questions --------------------------------------------------------------------------------------------------

    static Color GetRarityColor(RarityType rarity);
    /// How many of a kind stand that belong to who plays here.
    int GetOwnedObjectCount(ObjectType type) const;
    /// It has a place of its own in the bar, as the dash and the wall have.
    bool IsStaticAbility(AbilityType ability) const;
    /// Whether it was found and may be laid down again.
    bool IsAbilityDroppable(AbilityType ability) const;
    /// It is for the next shot.
    bool UseNextShotMode(AbilityType ability) const;
    /// It puts something into a cell, or takes it away.
    bool UseBuildMode(AbilityType ability) const;
    /// For the next shot, or to be built.
    bool IsChosen(AbilityType ability) const;

    // --- Clicks and keys --------------------------------------------------------------------------------------------

    /// Selects it for the next shot, begins to build, or uses it. A second click builds.
    void OnAbilityButtonClicked(AbilityType ability);
    /// 0 to 2 for the fixed places of the bar, from 3 on for what was found.
    void TryToPressButtonIndex(int index);
    /// True when the server was asked to lay it on the ground.
    bool TryDropAbility(AbilityType ability);
    AbilityType droppedAbility = AbilityType::UNINITIALIZED;  // the last one

    // --- A finger on a button, which becomes the stick that aims ----------------------------------------------------

    /// None when the finger came down elsewhere.
    AbilityButtonNEW* GetAbilityButtonAtPoint(Vector2 screen) const;
    void OnAbilityButtonDown(AbilityButtonNEW& button);
    /// In each frame; the ability is selected once the finger has gone far enough.
    void UpdateAbilityButtonAsAimstick(float dragDistanceWorld);
    void OnAbilityButtonUp(bool isTap);
    /// It no longer holds what the finger aims with.
    void OnAbilityButtonRemoved(const AbilityButtonNEW& button);
    void ResetCurrentAbilityButton();

    AbilityButtonNEW* currentAbilityButton = nullptr;
    bool isAbilityButtonDragged = false;

    AbilityButtonPanelNEW* abilityButtonPanel = nullptr;

    /// With the level that it is shown with.
    Signal<AbilityType, int> ShowAbilityDescriptionUIEvent;
    Signal<> HideAbilityDescriptionUIEvent;

private:
    void Release(PlayerHandler& player, AbilityType ability, bool isTap);

    std::unordered_map<ObjectType, int> ownedObjectCounts;
    Subscription countChanges;
    Subscription mapChanges;
    Subscription stateChanges;
};

}  // namespace zandrel
