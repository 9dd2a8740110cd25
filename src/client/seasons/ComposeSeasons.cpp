#include "client/app/Compose.h"

namespace zandrel {

void ComposeSeasons(GameManager& /*hub*/) {}

}  // namespace zandrel
