/*
 * Waits, frame by frame, until there is an address for the backend's functions, then starts
 * Firebase, asks for the game servers and tells the player what is wrong with kept progress, if
 * anything.
 */
#include "client/account/AccountOpener.h"

#include "accounts/FirebaseManager.h"
#include "accounts/ServiceAddresses.h"
#include "client/account/ProgramNews.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/connection/GameServerManager.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void AccountOpener::OnFrame() {
    if (gameManager.services.addresses.functions.empty()) return;
    gameManager.firebaseManager->InitializeFirebase();
    gameManager.gameServerManager->GetAndPingGameServers();
    const ProgramNews& news = gameManager.programNews;
    DialogManager& dialogs = *gameManager.dialogManager;
    if (!news.isProgressKept) dialogs.Tell("Backend/NothingIsKeptTitle", "Backend/NothingIsKept");
    if (news.wasProgressDamaged) dialogs.Tell("Backend/WasDamagedTitle", "Backend/WasDamaged");
    // Ends the waiting. Otherwise the next frame would start all of this again.
    SetEnabled(false);
}

}  // namespace zandrel
