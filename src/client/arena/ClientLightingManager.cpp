#include "client/arena/ClientLightingManager.h"

#include "client/app/GameManager.h"
#include "rules/map/SharedColor.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void ClientLightingManager::SetFogEnabled(int /*x*/, int /*y*/, bool /*enabled*/) {}

void ClientLightingManager::SetFogColor(int /*x*/, int /*y*/, const SharedColor& /*color*/) {}

void ClientLightingManager::InitializeLightingGrid(int /*width*/, int /*height*/) {
    lightingEnabled = !Shared().IsDefenseMode();
}

void ClientLightingManager::ChangeLightingGrid(int width, int height) {
    InitializeLightingGrid(width, height);
}

void ClientLightingManager::ClearFog() {}

void ClientLightingManager::EnsureFogSpawned(Vector2 /*position*/) {}

float ClientLightingManager::GetFogColorAtWorldPosition(Vector2 /*position*/) const {
    return 1;
}

void ClientLightingManager::OnFrame() {}

}  // namespace zandrel
