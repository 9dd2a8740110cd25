// What opens the dialogs of an alliance.

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/people/AllianceManager.h"
#include "client/people/AllianceRequestsContent.h"
#include "client/people/AllianceRewardsContent.h"
#include "client/ui/DialogManager.h"

namespace zandrel {

// Fills two dialogs of a group from what is known at that moment. The rewards dialog needs the
// group's document and stays closed without one, whereas the requests dialog gets only the type.
void AllianceManager::ShowAllianceCollectReward(AllianceType type) {
    const Group& group = Of(type);
    if (!group.doc) return;
    // The document can be there without the data, and the last collection time is then passed as
    // 0.
    gameManager.dialogManager
        ->ShowFramed<AllianceRewardsContent>(Translate(gameManager.object, "Social/AllianceRewardsTitle"))
        .Initialize(*group.doc, group.data ? group.data->lastCollectionTime : 0);
}

void AllianceManager::AllianceRequests(AllianceType type) {
    gameManager.dialogManager
        ->ShowFramed<AllianceRequestsContent>(Translate(gameManager.object, "Settings/Account/AllianceRequests"))
        .SetupDialogForRequests(type);
}

}  // namespace zandrel
