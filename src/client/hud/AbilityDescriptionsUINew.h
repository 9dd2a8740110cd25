#pragma once

#include <vector>

#include "client/hud/HudPanel.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

class ResourceUI;
class Text;

/// Explains the ability under the mouse: what it does or costs, how many may stand at once, and how to get rid of it.
class AbilityDescriptionsUINew final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    void Show(AbilityType ability, int metaLevelToDisplay);
    void Hide();

    void OnCreated() override;

private:
    void Build();
    void ShowCosts(AbilityType ability);
    void ShowLimit(AbilityType ability);

    AbilityType shownAbility = AbilityType::UNINITIALIZED;
    Text* titleText = nullptr;
    Text* abilityLevelText = nullptr;
    Text* descriptionText = nullptr;
    Text* limitText = nullptr;
    Text* rightClickText = nullptr;
    SceneObject* costs = nullptr;
    std::vector<ResourceUI*> costObjects;
    Subscription shows;
    Subscription hides;
};

}  // namespace zandrel
