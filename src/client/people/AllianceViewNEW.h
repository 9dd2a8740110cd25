#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class ScrollView;
class Template;
class Text;
struct AllianceDoc;

/// The player's alliance: what it is like, who belongs to it, and what yesterday's wins bring. It fills its parent.
class AllianceViewNEW final : public ClientManagerBehaviour {
public:
    static const Template LOOK;

    AllianceViewNEW();

    void OnEnabled() override;
    void OnDisabled() override;

    void UpdateData(const AllianceDoc* doc);

    // What the buttons do.

    void AllianceViewEdit();
    void AllianceViewInvite();
    void AllianceViewLeave();
    void AllianceViewCollectReward();
    void AllianceViewRequests();

private:
    void Build();
    void BuildAlliance(SceneObject& sheet);
    void BuildRewards(SceneObject& column);
    void BuildButtons(SceneObject& column);
    void BuildMembers(SceneObject& sheet);

    void ShowMembers(const AllianceDoc& doc);
    void ShowOwnersButtons(const AllianceDoc& doc);
    void ShowRewards(const AllianceDoc& doc);

    SceneObject* page = nullptr;  // hidden without an alliance
    Text* allianceName = nullptr;
    Text* allianceDescription = nullptr;
    Text* allianceDescriptionLength = nullptr;  // for the owner, who can change it
    SceneObject* editButtonContainer = nullptr;
    BasicButton* leaveAllianceButton = nullptr;
    BasicButton* inviteAllianceButton = nullptr;
    BasicButton* collectRewardAllianceButton = nullptr;
    Text* winsOfYesterday = nullptr;
    Text* worthOfWins = nullptr;
    BasicButton* allianceRequestButton = nullptr;
    SceneObject* requestsAvailableBadge = nullptr;
    Text* numRequests = nullptr;
    ScrollView* allianceMembersHolder = nullptr;
    Text* allianceMemberCountLabel = nullptr;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
