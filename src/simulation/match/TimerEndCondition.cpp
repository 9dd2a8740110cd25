/*
 * Asks for the next game state once server time reaches an end that is fixed on entering the
 * scene, checking at each SecondPassed signal.
 */
#include "simulation/match/TimerEndCondition.h"

#include <algorithm>

#include "ComponentData.pb.h"

#include "rules/match/SharedGameManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void TimerEndCondition::UseComponentData(const ::ComponentData::ComponentData& data) {
    const auto& configured = data.timerendconditioncomponent();
    seconds = configured.seconds();
    nextGameState = configured.nextgamestate();
    disableOnPrivateGame = configured.disableonprivategame();
}

void TimerEndCondition::OnAddedToScene() {
    const bool isWaiting = nextGameState == NetworkGameState::PLAYING;
    // Only a phase that leads to PLAYING is capped by the longest wait: with 60 seconds configured
    // and a cap of 20 it ends after 20, while other phases run the full 60.
    endServerTime = Zandrel().serverTime + (isWaiting ? std::min(seconds, Zandrel().longestWait) : seconds);
    secondPassed = Zandrel().SecondPassed.Subscribe([this] { CheckTime(); });
}

// Takes effect only after OnAddedToScene, which overwrites the end time.
void TimerEndCondition::EndNotAfter(float newEndServerTime) {
    endServerTime = std::min(endServerTime, newEndServerTime);
}

void TimerEndCondition::CheckTime() {
    if (endServerTime > Zandrel().serverTime || (disableOnPrivateGame && Shared().isPrivateRoom)) return;
    Zandrel().ChangeModeAndStateLater(NetworkGameMode::UNINITIALIZED, nextGameState,
                                      static_cast<int>(Zandrel().playerComponents.Size()));
}

}  // namespace zandrel
