#pragma once

#include <optional>

#include "client/app/ClientManager.h"
#include "client/people/AllianceDoc.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class LumoLocalizedText;
class Text;

/// A friend who has just come online, and a button that invites them.
class SuggestedTeammateUI final : public ClientManagerBehaviour {
public:
    SuggestedTeammateUI();

    void Show(const AllianceMember& suggestedPlayer);
    void OnInviteClicked();
    void OnDisabled() override;

private:
    void ShowWhatTheyDo();

    Subscription presence;
    std::optional<AllianceMember> shownMember;
    Text* teammateNameText = nullptr;
    LumoLocalizedText* status = nullptr;
    BasicButton* inviteButton = nullptr;
    SceneObject* cantInviteTip = nullptr;
};

}  // namespace zandrel
