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
    if (!scene.System<ProgramNews>().isProgressKept) ShowThatNothingIsKept();
    SetEnabled(false);
}

void AccountOpener::ShowThatNothingIsKept() {
    auto& localization = scene.System<LumoLocalization>();
    gameManager.dialogManager->ShowOneButton(localization.GetTranslationText("Backend/NothingIsKeptTitle"),
                                             localization.GetTranslationText("Backend/NothingIsKept"),
                                             localization.GetTranslationText("Generic/OK"));
}

}  // namespace zandrel
