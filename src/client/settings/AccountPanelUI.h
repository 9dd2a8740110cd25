#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "core/Routine.h"
#include "core/Signal.h"

namespace zandrel {

/// Who plays here, and how to keep what they earn.
class AccountPanelUI final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void Build();
    void BuildGuest(SceneObject& column);
    void BuildMember(SceneObject& column);
    /// The guardian that was chosen last, and a word below it.
    void BuildPlayer(SceneObject& place, const std::string& words);
    void CloseSettings() const;
    void OnSignOutClicked();
    void OnRetryClicked();
    void WaitForSomebody(const char* spinner, double patience);
    Routine StopWaiting(const char* spinner, double patience);
    void AskBeforeDeleting();

    SceneObject* content = nullptr;
    Subscription authChanges;
    Subscription nameChanges;
    Subscription signOut;  // until the next player is there
    RoutineHandle waiting;
};

}  // namespace zandrel
