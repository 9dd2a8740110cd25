#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class AddressableCharacterAnimation;
class Image;
class Text;

/// Home: the chosen guardian on its stage, and the way into a match.
class LobbyUIController_NEW final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnStarted() override;

private:
    void Build();
    void BuildScenery();
    void BuildMenus();
    void BuildOwned();
    void BuildKeys();
    void BuildPlay();

    void ShowWhenHome();
    void ShowChoice();
    void OnPrivateGameButtonClicked();

    // Laid out by `Build`.
    SceneObject* scenery = nullptr;
    AddressableCharacterAnimation* guardian = nullptr;
    Image* modeIcon = nullptr;
    Text* modeText = nullptr;

    Subscription interfaceStates;
    Subscription panels;
    Subscription choices;
    Subscription languages;
};

}  // namespace zandrel
