#pragma once

#include <array>
#include <vector>

#include "client/ui/UIController.h"
#include "core/Signal.h"

namespace zandrel {

class ChoiceButtons;
class LumoLocalizedText;
class Text;

/// Friends, and on another page the alliance.
class SocialUIViewNEW final : public UIController {
public:
    static const Template LOOK;

    SocialUIViewNEW();

    void Show() override;
    void Hide() override;

    void ShowFriends();
    void ShowAlliances();
    void OnBackButtonClicked() { Close(); }

private:
    void Build();
    void BuildTabs(SceneObject& bar);
    void UpdateBadges();

    ChoiceButtons* tabs = nullptr;
    std::array<Text*, 2> badges{};
    LumoLocalizedText* title = nullptr;
    SceneObject* addFriendButton = nullptr;
    SceneObject* friendsList = nullptr;
    SceneObject* allianceView = nullptr;
    SceneObject* allianceJoinView = nullptr;
    std::vector<Subscription> news;
};

/// For the lobby, with its button at home and how many wait there for an answer.
void AddSocialView(GameManager& hub);

}  // namespace zandrel
