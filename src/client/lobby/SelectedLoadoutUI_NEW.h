#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class Image;
class MetaIDItem;
class ProgressBar;
class QuestsButton;
class Text;

/// The guardian and the ability that the player takes into the next match, with the arrows to another guardian.
class SelectedLoadoutUI_NEW final : public ClientManagerBehaviour {
public:
    SelectedLoadoutUI_NEW();

    void OnCreated() override;
    void OnEnabled() override { UpdateValues(); }
    /// Without the ability, which has a list of its own.
    void SetNarrow(bool narrow);

private:
    void AddStep(int step);
    void BuildGuardian(SceneObject& card);
    void BuildAbility(SceneObject& card);

    /// What says in the upper right corner that something is new there, or else asked for by a quest.
    struct Signs {
        SceneObject* newCountBadge = nullptr;
        Text* newCount = nullptr;
        QuestsButton* questButton = nullptr;
    };
    static Signs AddSigns(SceneObject& owner, Vector2 place);

    void UpdateValues();
    void ShowAbility();
    void UpdateSigns();
    static void ShowSigns(const Signs& signs, int newCount, MetaID item);
    void ShowMedals(int medals);

    bool isNarrow = false;
    SceneObject* card = nullptr;
    MetaIDItem* character = nullptr;
    Signs characterSigns;
    Text* characterNameText = nullptr;
    Text* medalsText = nullptr;
    ProgressBar* medalsBar = nullptr;  // to the next rank
    Text* characterLevelText = nullptr;
    SceneObject* characterCanUpgrade = nullptr;
    MetaIDItem* ability = nullptr;
    Signs abilitySigns;
    Image* abilityImage = nullptr;
    Text* abilityLevelText = nullptr;
    SceneObject* abilityCanUpgrade = nullptr;
    std::vector<Subscription> changes;
};

}  // namespace zandrel
