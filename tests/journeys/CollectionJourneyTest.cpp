#include "Journey.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"

namespace zandrel {
namespace {

/// Somebody new, at a backend of their own.
struct CollectionJourney : Journey {
    CollectionJourney() { friends.Add(client); }

    void TakePictures(const std::string& name) {
        TakePicture(name);
        SetScreen(844, 390);
        friends.Run(0.3);
        TakePicture(name);
        SetScreen(1280, 720);
        friends.Run(0.3);
    }

    Friends friends;
};

TEST_F(CollectionJourney, GuardiansAreUpgradedAndChosen) {
    client.hub->lobbyUIManager->PushUI(OverlayState::CHARACTERS);
    friends.Run(1);
    TakePictures("guardians");
    Click("Archer");
    friends.Run(0.5);
    TakePictures("guardian");
}

TEST_F(CollectionJourney, AbilitiesAreChosen) {
    client.hub->lobbyUIManager->PushUI(OverlayState::ABILITIES);
    friends.Run(1);
    TakePictures("abilities");
}

}  // namespace
}  // namespace zandrel
