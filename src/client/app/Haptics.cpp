/*
 * Passes a vibration on to the device only while the stored VIBRATION preference is exactly 1.
 */
#include "client/app/Haptics.h"

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"

namespace zandrel {

void Vibrate(GameManager& hub, Haptic strength) {
    if (hub.playerPrefsManager->GetPrefInt(PlayerPrefKey::VIBRATION) == 1) hub.services.device.Vibrate(strength);
}

}  // namespace zandrel
