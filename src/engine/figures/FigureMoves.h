#pragma once

#include <memory>

#include "engine/animation/AnimationSet.h"

namespace zandrel {

/// How somebody attacks.
enum class Fighting { SLASH, SHOOT, CAST };

/// What every figure can do: "Idle", "Walk", "ReverseWalk", "Attack", "Collect", "Build", "Win", "Death", "Summon",
/// "Vanish", "Appear", "Gone" and "Throw". All figures that fight alike share one set.
std::shared_ptr<const AnimationSet> FigureMoves(Fighting fighting);

}  // namespace zandrel
