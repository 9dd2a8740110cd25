#include "backend/matches/DefenseSequence.h"

#include <algorithm>

namespace zandrel {

// The trial, which the game names last, comes first.
std::vector<DefenseStage> DefenseStagesInPlayOrder() {
    std::vector<DefenseStage> stages = BuiltInDefenseStages();
    std::rotate(stages.begin(), stages.end() - 1, stages.end());
    return stages;
}

}  // namespace zandrel
