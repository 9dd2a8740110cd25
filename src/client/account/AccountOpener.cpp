#include "client/account/AccountOpener.h"

#include "accounts/FirebaseManager.h"
#include "accounts/ServiceAddresses.h"
#include "client/account/ProgramNews.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/GameServerManager.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void AccountOpener::OnFrame() {
    if (gameManager.services.addresses.functions.empty()) return;
    gameManager.firebaseManager->InitializeFirebase();
    gameManager.gameServerManager->GetAndPingGameServers();
    if (!gameManager.programNews.isProgressKept) ShowThatNothingIsKept();
    SetEnabled(false);
}

void AccountOpener::ShowThatNothingIsKept() {
    gameManager.dialogManager->ShowOneButton(Translate(object, "Backend/NothingIsKeptTitle"),
                                             Translate(object, "Backend/NothingIsKept"),
                                             Translate(object, "Generic/OK"));
}

}  // namespace zandrel
