#pragma once

namespace zandrel {

/// A bot's character. From `SCAREDY_CAT` on a bot is smart: it flees, repairs, builds and adapts.
enum class ServerAIType : int {
    UNINITIALIZED = 0,
    DUMB_BOT = 1,
    SCAREDY_CAT = 2,
    MEDIUM_RUK = 3,
    KAMIKAZE = 4,
    CHANGING_TOVVEL = 5,  // switches among the three before it
};

}  // namespace zandrel
