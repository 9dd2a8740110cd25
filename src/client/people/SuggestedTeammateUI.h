#pragma once

#include <optional>

#include "client/app/ClientManager.h"
#include "client/people/AllianceDoc.h"

namespace zandrel {

class BasicButton;
class Text;

/// A friend who has just come online, and a button that invites them.
class SuggestedTeammateUI final : public ClientManagerBehaviour {
public:
    SuggestedTeammateUI();

    void Show(const AllianceMember& suggestedPlayer);
    void OnInviteClicked();
    void OnDisabled() override;

private:
    std::optional<AllianceMember> shownMember;
    Text* teammateNameText = nullptr;
    BasicButton* inviteButton = nullptr;
    SceneObject* cantInviteTip = nullptr;
};

}  // namespace zandrel
