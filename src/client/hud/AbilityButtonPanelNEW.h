#pragma once

#include <vector>

#include "client/hud/HudPanel.h"
#include "core/Signal.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class AbilityButtonNEW;
class PlayerHandler;
class SceneObject;
class TactraInGameUI;
struct AbilityInformation;

/// What who plays here can do: first the dash and the wall, then what was found. For the mouse it is a row below the
/// middle, for a finger an arc around the stick that aims.
class AbilityButtonPanelNEW final : public HudPanel {
public:
    explicit AbilityButtonPanelNEW(TactraInGameUI& fingers) : sticks(fingers) {}

    bool IsShownIn(UIState state) const override;

    /// By the number of its key: 0 to 2 the first row, from 3 on what was found. None when there is no such place.
    AbilityButtonNEW* FindButton(int index) const;
    AbilityButtonNEW* FindButtonAt(Vector2 screen) const;
    AbilityButtonNEW* GetDashAbilityButton() const;
    /// The first thing that was found; none while there is nothing.
    AbilityButtonNEW* GetFirstNonStartingAbilityButton() const;
    /// The finger holds the ability over the place where it is laid down.
    bool IsOverDropArea() const;

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    static constexpr int NUM_STATIC = 2;

    void Build();
    void LayOut();
    void RefreshHotkeyNames();

    void TakeInventory(const PlayerHandler& player);
    bool IsAbilityButtonHidden(AbilityType ability) const;
    bool IsStartingAbility(AbilityType ability) const;
    bool HasButton(AbilityType ability) const;
    AbilityButtonNEW* FindButtonOf(AbilityType ability) const;
    void AddNewAbilityButton(const PlayerHandler& player, const AbilityInformation& held);
    void Announce(const PlayerHandler& player, const char* textID, AbilityType ability) const;
    bool IsLearnt(const AbilityButtonNEW& button, bool isStatic) const;
    void ShowSlots() const;
    void ShowDropArea() const;

    TactraInGameUI& sticks;
    std::vector<AbilityButtonNEW*> buttons;
    SceneObject* staticAbilitiesParent = nullptr;
    SceneObject* loadoutAbilitiesParent = nullptr;
    SceneObject* dropAbilityArea = nullptr;
    AbilityType abilityWithoutPlace = AbilityType::UNINITIALIZED;  // the last one that found none
    Subscription wayChanges;
    Subscription hotkeyChanges;
    Subscription highlights;
};

}  // namespace zandrel
