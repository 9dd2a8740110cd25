#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/app/AllianceType.h"
#include "client/app/ClientManager.h"
#include "client/people/AllianceDoc.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class Image;
class PlayerDisc;
class Text;
struct Color;

/// Somebody in a list: a friend, one who could become one, or who belongs to the alliance or would like to. It is as
/// wide as the list, and shows what was known when it was set up:
///
///     list.Child("Friend").Add<AllianceMemberViewNEW>().SetupForFriend(member);
class AllianceMemberViewNEW final : public ClientManagerBehaviour {
public:
    AllianceMemberViewNEW();

    // Each begins anew.

    void SetupForFriend(const AllianceMember& member);
    void SetupForFriendSuggest(const AllianceMember& member);
    void SetupForGuildMember(const AllianceMember& member, const AllianceDoc& alliance,
                             const std::string& localPlayerId);
    void SetupForGuildRequests(const AllianceMember& member);
    void SetupForGuildRewards(const AllianceMember& member);

    /// The player has asked them into the team.
    Signal<const AllianceMember&> OnAllianceMemberInvited;

private:
    void Build();
    void BuildWin();
    void BuildButtons();

    void Begin(const AllianceMember& member);
    void ReadControls();
    void ShowMainAction(const char* textId, std::function<void()> action, bool isUsable = true);
    void ShowRemoveButton(std::function<void()> action);
    void ShowStatus(const char* textId, const Color& color);
    void ShowInviteToTeam();
    void ShowLastOnline();
    void ShowWin();
    Routine UpdateTimestamps();
    void InviteToPlay();
    void AskToRemove(AllianceType type, const char* titleId, const char* textId);

    std::optional<AllianceMember> displayedMember;
    bool hasMainAction = false;
    bool isSimplifiedControls = true;  // until it is known; such players play alone
    std::function<void()> mainAction;
    std::function<void()> removeAction;
    RoutineHandle updateTimestamps;
    std::vector<Subscription> subscriptions;

    SceneObject* crown = nullptr;  // of who leads the alliance
    PlayerDisc* disc = nullptr;
    Text* memberNameText = nullptr;
    Text* statusText = nullptr;  // what they do, when they were here last, or that they were invited
    SceneObject* winProgress = nullptr;
    Image* winSign = nullptr;
    SceneObject* winCheck = nullptr;
    Text* winProgressLabel = nullptr;
    Text* medalCountLabel = nullptr;
    SceneObject* reportPlace = nullptr;
    SceneObject* mainActionPlace = nullptr;
    BasicButton* inviteButton = nullptr;
    Text* cantInviteTip = nullptr;
    SceneObject* xButtonPlace = nullptr;
    BasicButton* xButton = nullptr;
};

}  // namespace zandrel
