#include <string>
#include <utility>

#include "Journey.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/collection/GuardianListUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/ui/UIController.h"

namespace zandrel {
namespace {

/// Somebody who holds the narrowest phone, then one with a camera in its glass.
struct PhoneJourney : Journey {
    PhoneJourney() {
        friends.Add(client);
        client.hub->backendService->CallFunction("AdminUnlockAllCharacters", DataWrapper::Json::object());
        client.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 12'450}, {"gems", 380}});
        friends.Run(1);
    }

    void TakePictures(const std::string& name) {
        constexpr int NOTCH = 47;
        SetScreen(667, 375);
        friends.Run(0.5);
        TakePicture(name);
        SetScreen(844, 390, NOTCH);
        friends.Run(0.5);
        TakePicture(name + "-notch");
    }

    Friends friends;
};

TEST_F(PhoneJourney, HomeAndItsPanelsFitBetweenTheThumbs) {
    TakePictures("phone-home");
    LobbyUIManager& lobby = *client.hub->lobbyUIManager;
    lobby.PushUI(OverlayState::CHARACTERS);
    friends.Run(1);
    TakePictures("phone-guardians");
    lobby.GetUIController<GuardianListUI>()->ShowDetail(MetaID::OBJECT_WARRIOR);
    friends.Run(0.5);
    TakePictures("phone-guardian");
    lobby.PopAllUI();
    for (const auto& [state, name] :
         {std::pair{OverlayState::SHOP, "phone-shop"}, {OverlayState::QUESTS, "phone-quests"}}) {
        lobby.PushUI(state);
        friends.Run(1);
        TakePictures(name);
        lobby.PopAllUI();
        friends.Run(0.5);
    }
}

TEST_F(PhoneJourney, ThumbsWalkBesideTheNotch) {
    ASSERT_TRUE(client.Play());
    SetScreen(667, 375);
    Run(1);
    TouchAndDraw({120, 110}, {150, 110}, 1);
    TakePictures("phone-match");
}

}  // namespace
}  // namespace zandrel
