#pragma once

#include "engine/platform/Device.h"

namespace zandrel {

class GameManager;

/// Lets the device be felt, unless the player has switched that off.
void Vibrate(GameManager& hub, Haptic strength);

}  // namespace zandrel
