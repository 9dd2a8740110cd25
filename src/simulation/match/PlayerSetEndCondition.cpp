/*
 * Waits until the creator's wish names the configured next state, then sets an end time and tests
 * it once a second until the change of state is requested. The configured values must be read
 * before a wish arrives, as both the match and the delay come from them.
 */
#include "simulation/match/PlayerSetEndCondition.h"

#include "ComponentData.pb.h"

#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void PlayerSetEndCondition::UseComponentData(const ::ComponentData::ComponentData& data) {
    seconds = data.playersetendconditioncomponent().seconds();
    nextGameState = data.playersetendconditioncomponent().nextgamestate();
}

void PlayerSetEndCondition::OnAddedToScene() {
    endServerTime = std::numeric_limits<float>::infinity();
    stateWished = Zandrel().PlayerSetGameState.Subscribe([this](NetworkGameState state) { OnStateWished(state); });
}

void PlayerSetEndCondition::OnRemovedFromScene() {
    stateWished.End();
    secondPassed.End();
}

void PlayerSetEndCondition::OnStateWished(NetworkGameState state) {
    if (state != nextGameState) return;
    endServerTime = Zandrel().serverTime + seconds;
    Zandrel().SetModeEndTime(endServerTime);  // for the countdown that players see
    // Polling begins with the wish, so time costs nothing before it.
    secondPassed = Zandrel().SecondPassed.Subscribe([this] { CheckTime(); });
}

void PlayerSetEndCondition::CheckTime() {
    if (endServerTime > Zandrel().serverTime) return;
    Zandrel().ChangeModeAndStateLater(NetworkGameMode::UNINITIALIZED, nextGameState,
                                      static_cast<int>(Zandrel().playerComponents.Size()));
}

}  // namespace zandrel
