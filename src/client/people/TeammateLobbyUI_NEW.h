#pragma once

#include <string>

#include "client/app/ClientManager.h"

namespace zandrel {

class FigureImage;
class Image;
class LumoLocalizedText;
class Text;
struct AllianceMemberInformation;

/// A place beside the player's guardian, for a teammate or for somebody who could become one.
class TeammateLobbyUI_NEW final : public ClientManagerBehaviour {
public:
    /// With its feet in the middle of its object.
    explicit TeammateLobbyUI_NEW(float height, bool facesLeft);

    void Hide();
    void ShowAddTeammateButton();
    /// Shows the teammate as soon as something is known about them.
    void UpdateWithMemberInformation(const std::string& playerId, const AllianceMemberInformation* information);

    const std::string& MemberPlayerId() const { return memberPlayerId; }

private:
    void BuildAddTeammateButton(float height, bool facesLeft);
    void BuildTeammate(float height, bool facesLeft);

    std::string memberPlayerId;

    SceneObject* addTeammateButton = nullptr;
    SceneObject* teammate = nullptr;
    FigureImage* figure = nullptr;
    Image* sign = nullptr;
    SceneObject* crown = nullptr;
    SceneObject* check = nullptr;
    Text* playerName = nullptr;
    LumoLocalizedText* activity = nullptr;
};

}  // namespace zandrel
