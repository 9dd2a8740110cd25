#pragma once

#include <string_view>

#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {

/// A match result as the match reports it, in the form of `Json.h`: also with what the player did there, which no
/// answer repeats.
PlayerMatchResult ReadMatchReport(std::string_view json);

}  // namespace zandrel
