#pragma once

#include <optional>

#include "client/app/ClientManager.h"
#include "client/people/AllianceDoc.h"
#include "core/Signal.h"
#include "engine/animation/Tween.h"

namespace zandrel {

class BasicButton;
class Text;

/// Comes down from the upper edge when somebody wants the player in their team.
class TeamInvitePanel_NEW final : public ClientManagerBehaviour {
public:
    TeamInvitePanel_NEW();
    void OnCreated() override;

    void Open(const AllianceDoc& team);

private:
    void Accept();
    void Reject();
    void Join(const AllianceDoc& wanted);
    void Close(float delay);
    void ShowMessage(const char* textId);
    void SetButtonsInteractable(bool interactable);

    std::optional<AllianceDoc> displayedTeam;
    SceneObject* panel = nullptr;
    Text* messageLabel = nullptr;
    BasicButton* acceptButton = nullptr;
    BasicButton* rejectButton = nullptr;
    Tween slide;
    Subscription invitations;
    Subscription teamChanges;  // while it is open
};

}  // namespace zandrel
