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
    const ProgramNews& news = gameManager.programNews;
    if (!news.isProgressKept) Tell("Backend/NothingIsKeptTitle", "Backend/NothingIsKept");
    if (news.wasProgressDamaged) Tell("Backend/WasDamagedTitle", "Backend/WasDamaged");
    SetEnabled(false);
}

void AccountOpener::Tell(const char* titleId, const char* textId) {
    gameManager.dialogManager->ShowOneButton(Translate(object, titleId), Translate(object, textId),
                                             Translate(object, "Generic/OK"));
}

}  // namespace zandrel
