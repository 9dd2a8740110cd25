#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class FigureImage;
class Image;
class LumoLocalizedText;
class SuggestedTeammateUI;
class Text;
struct AllianceMember;
struct AllianceMemberInformation;

/// A place beside the player's guardian, for a teammate or for somebody who could become one.
class TeammateLobbyUI_NEW final : public ClientManagerBehaviour {
public:
    /// With its feet in the middle of its object.
    explicit TeammateLobbyUI_NEW(float height, bool facesLeft);
    void OnEnabled() override;

    void Hide();
    void ShowAddTeammateButton();
    /// The same, until a friend comes online or has come a short while ago. Each place puts forward one of them, for
    /// some minutes.
    void ShowSuggestedTeammate();
    /// Shows the teammate as soon as something is known about them.
    void UpdateWithMemberInformation(const std::string& playerId, const AllianceMemberInformation* information);

    const std::string& MemberPlayerId() const { return memberPlayerId; }
    /// A friend stands where the button to add somebody would be.
    bool IsSuggesting() const;
    Signal<> SuggestionChanged;

private:
    void BuildAddTeammateButton(float height, bool facesLeft);
    void BuildTeammate(float height, bool facesLeft);
    bool IsTeammate(const std::string& playerId) const;
    const AllianceMember* FindRecentlyOnline() const;
    void PutForward(const AllianceMember& member);
    Routine TakeBack();

    std::string memberPlayerId;
    std::string displayedRecentlyOnlineMember;
    double suggestionEnds = 0;
    Subscription cameOnline;
    Subscription dialogs;

    SceneObject* addTeammateButton = nullptr;
    SuggestedTeammateUI* suggestedTeammate = nullptr;
    SceneObject* teammate = nullptr;
    FigureImage* figure = nullptr;
    Image* sign = nullptr;
    SceneObject* crown = nullptr;
    SceneObject* check = nullptr;
    SceneObject* dismissButton = nullptr;  // for the owner, while the teammate is away
    Text* playerName = nullptr;
    LumoLocalizedText* activity = nullptr;
};

}  // namespace zandrel
