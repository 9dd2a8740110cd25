#include "client/app/Compose.h"
#include "client/app/GameManager.h"

namespace zandrel {

void ComposePlayer(GameManager& /*hub*/) {}

}  // namespace zandrel
