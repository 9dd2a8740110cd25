#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Who plays here, and how to keep what they earn.
class AccountPanelUI final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

private:
    void Build();
    void BuildGuest(SceneObject& column);
    void BuildMember(SceneObject& column);
    void AskBeforeDeleting();

    SceneObject* content = nullptr;
    Subscription authChanges;
    Subscription nameChanges;
};

}  // namespace zandrel
