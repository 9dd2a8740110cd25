#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"

namespace zandrel {

void ComposeEffects(GameManager& hub) {
    hub.polishManager = hub.Make<PolishManager>(hub);
}

}  // namespace zandrel
