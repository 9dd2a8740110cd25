#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class FigureImage;
class Image;
class Text;

/// Home: the chosen guardian on its stage, and the way into a match.
class LobbyUIController_NEW final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

private:
    void Build();
    void BuildScenery();
    void BuildPlayerCard();
    void BuildGuardianCard();
    void BuildPlay();
    void BuildFriends();

    void ShowWhenHome();
    void ShowChoice();
    void OnFriendsButtonHit();

    // Laid out by `Build`.
    SceneObject* scenery = nullptr;
    FigureImage* guardian = nullptr;
    Text* playerName = nullptr;
    Text* guardianName = nullptr;
    Text* guardianRole = nullptr;
    Image* modeIcon = nullptr;
    Text* modeText = nullptr;
    Text* friendsText = nullptr;

    Subscription interfaceStates;
    Subscription panels;
    Subscription choices;
    Subscription languages;
};

}  // namespace zandrel
