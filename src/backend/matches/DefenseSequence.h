#pragma once

#include <vector>

#include "rules/configuration/DefenseStage.h"

namespace zandrel {

/// All stages from the easiest to the hardest. Each is open to whoever has won the one before.
std::vector<DefenseStage> DefenseStagesInPlayOrder();

}  // namespace zandrel
