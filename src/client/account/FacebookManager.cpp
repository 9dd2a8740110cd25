/*
 * Starts the social service if there is one that is not running yet, and reports each opening of
 * the game to it.
 */
#include "client/account/FacebookManager.h"

#include "core/LoggerBase.h"

namespace zandrel {

void FacebookManager::Initialize() {
    if (!service || service->IsInitialized()) return;
    service->Initialize([this] {
        // Completion also comes after a failure, so the state is asked again.
        if (service->IsInitialized()) {
            service->ActivateApp();
        } else {
            logger.Error("FacebookManager Error initializing Facebook.");
        }
    });
}

void FacebookManager::ActivateFacebookApp() {
    if (service && service->IsInitialized()) service->ActivateApp();
}

}  // namespace zandrel
