#include "client/app/Compose.h"
#include "client/app/GameManager.h"

namespace zandrel {

void ComposeApp(GameManager& /*hub*/) {}

}  // namespace zandrel
