#include "Journey.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"

namespace zandrel {
namespace {

constexpr auto FRIENDS = AllianceType::FRIENDS_LIST;

/// Two friends with names, old enough to chat: Mira at the screen, and Sven elsewhere.
struct ChatJourney : Journey {
    ChatJourney() {
        friends.Add(client);
        Introduce(client, "Mira");
        Introduce(sven, "Sven");
        BecomeFriends();
    }
    void Introduce(TestClient& player, const char* name) {
        player.hub->playerPrefsManager->prefs.SetInt(AgeSliderUI::AGE_KEY, 20);
        bool isOldEnough = false;
        player.hub->firebaseManager->SetUserAge(20, [&](const auto&...) { isOldEnough = true; });
        bool hasName = false;
        player.hub->backendService->SetUserName(name, [&](const DataWrapper&) { hasName = true; });
        friends.Until([&] { return isOldEnough && hasName && player.hub->backendService->GetUserName() == name; });
    }
    void BecomeFriends() {
        Alliances(sven).AllianceInvite(FRIENDS, "Mira", {});
        friends.Until([&] { return !Alliances(client).GetInvites(FRIENDS).empty(); });
        Alliances(client).AcceptFriendRequest(sven.hub->backendService->GetPlayerID(), {});
        friends.Until([&] { return NumFriends(client) == 1 && NumFriends(sven) == 1; });
    }
    static AllianceManager& Alliances(const TestClient& player) { return *People::Of(*player.hub).allianceManager; }
    static std::size_t NumFriends(const TestClient& player) {
        return Alliances(player).GetAllFriendsAndMemberIds().size();
    }
    void TakeBothPictures(const std::string& name) {
        TakePicture(name);
        SetScreen(844, 390);
        friends.Run(0.3);
        TakePicture(name);
        SetScreen(1280, 720);
        friends.Run(0.3);
    }

    Friends friends;
    Friends::Friend sven{friends};
};

TEST_F(ChatJourney, ShowsWhomOneCanTalkTo) {
    Click("Chat");
    friends.Run(0.5);
    TakeBothPictures("chat-first-time");
    Click("Accept");
    friends.Run(0.5);
    TakeBothPictures("chat-no-team");
    Click("Alliance");
    friends.Run(0.2);
    TakeBothPictures("chat-no-alliance");
}

}  // namespace
}  // namespace zandrel
