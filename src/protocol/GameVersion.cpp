/*
 * Takes the number from a build macro, which other files need not see.
 */
#include "protocol/GameVersion.h"

namespace zandrel {

const int GAME_VERSION = PROJECT_GAME_VERSION;

}  // namespace zandrel
