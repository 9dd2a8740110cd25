#include "client/arena/ClientMapPoisonManager.h"

namespace zandrel {

void ClientMapPoisonManager::Initialize(int /*width*/, int /*height*/) {}

void ClientMapPoisonManager::UpdateFogExtents() {}

void ClientMapPoisonManager::Cleanup() {}

}  // namespace zandrel
