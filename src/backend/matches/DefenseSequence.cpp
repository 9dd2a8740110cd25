#include "backend/matches/DefenseSequence.h"

namespace zandrel {

// The trial is a wave of two rats, for whoever tests the game.
std::vector<DefenseStage> DefenseStagesInPlayOrder() {
    std::vector<DefenseStage> stages = BuiltInDefenseStages();
    std::erase_if(stages, [](const DefenseStage& stage) { return stage.id == "trivial"; });
    return stages;
}

}  // namespace zandrel
