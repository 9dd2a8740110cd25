#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class Image;
class ProgressBar;
class Text;

/// The guardian and the ability that the player takes into the next match, with the arrows to another guardian.
class SelectedLoadoutUI_NEW final : public ClientManagerBehaviour {
public:
    SelectedLoadoutUI_NEW();

    void OnCreated() override;
    void OnEnabled() override { UpdateValues(); }

private:
    void AddStep(int step);
    void BuildGuardian(SceneObject& card);
    void BuildAbility(SceneObject& card);

    void UpdateValues();
    void ShowBadges();
    void ShowMedals(int medals);

    Text* characterNameText = nullptr;
    Text* medalsText = nullptr;
    ProgressBar* medalsBar = nullptr;  // to the next rank
    Text* characterLevelText = nullptr;
    SceneObject* ability = nullptr;
    Image* abilityImage = nullptr;
    Text* abilityLevelText = nullptr;
    Text* characterBadge = nullptr;
    Text* abilityBadge = nullptr;
    std::vector<Subscription> changes;
};

}  // namespace zandrel
