#pragma once

namespace zandrel {

/// From where a server can be reached.
enum class Reach { THIS_MACHINE, NETWORK };

}  // namespace zandrel
