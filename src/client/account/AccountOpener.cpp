#include "client/account/AccountOpener.h"

#include "accounts/FirebaseManager.h"
#include "accounts/ServiceAddresses.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/connection/GameServerManager.h"

namespace zandrel {

void AccountOpener::OnFrame() {
    if (gameManager.services.addresses.functions.empty()) return;
    gameManager.firebaseManager->InitializeFirebase();
    gameManager.gameServerManager->GetAndPingGameServers();
    SetEnabled(false);
}

}  // namespace zandrel
