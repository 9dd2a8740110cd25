#pragma once

#include <optional>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class AddressableCharacterAnimation;
class BasicButton;
class BattlePassKeySlider;
class ChestButtonUI_NEW;
class Text;

/// Home: the chosen guardian on its stage, and the way into a match.
class LobbyUIController_NEW final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnStarted() override;
    void OnLateFrame() override;

private:
    void Build();
    void BuildScenery();
    void BuildMenus();
    void BuildOwned();
    void BuildKeys();
    void BuildPlay();
    void FitWidth(bool isNarrow);

    void ShowWhenHome();
    void ShowChoice();
    void OnModeSectionButtonClicked();
    void OnPrivateGameButtonClicked();
    void ShowBonusKeys();
    void OfferBonusKeys(bool areOffered);
    void OnBonusKeysButtonClicked();
    void ShowBonusKeysGained(int count);
    void ShowSeasonKeysGained();
    void ShowKeyDoublers();
    void OnKeyDoublerButtonClicked();

    // Laid out by `Build`.
    SceneObject* scenery = nullptr;
    SceneObject* team = nullptr;
    SceneObject* loadout = nullptr;
    SceneObject* codes = nullptr;
    SceneObject* earlierChests = nullptr;  // none while there are no seasons
    BasicButton* playButton = nullptr;
    AddressableCharacterAnimation* guardian = nullptr;
    ChestButtonUI_NEW* regularChestUI = nullptr;
    BattlePassKeySlider* battlePassKeySlider = nullptr;  // none while there are no seasons
    SceneObject* modeButton = nullptr;
    BasicButton* bonusKeysButton = nullptr;
    SceneObject* privateGameButton = nullptr;
    SceneObject* keyDoublerButton = nullptr;
    Text* tipText = nullptr;  // says why one of them does nothing just now

    std::optional<bool> wasNarrow;
    float lastBar = 0;  // what the lower edge of a phone's screen covers
    Subscription interfaceStates;
    Subscription panels;
    Subscription choices;
    Subscription medals;
    Subscription refusals;
    Subscription languages;
    Subscription keys;
    Subscription seasons;
    Subscription dialogs;
};

}  // namespace zandrel
