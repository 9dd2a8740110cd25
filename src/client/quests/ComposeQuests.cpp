#include "client/app/Compose.h"

namespace zandrel {

void ComposeQuests(GameManager& /*hub*/) {}

}  // namespace zandrel
