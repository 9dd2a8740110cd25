#pragma once

#include "core/Signal.h"
#include "schema/Types.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// Ends a phase of the match after a time.
class TimerEndCondition : public IOComponent {
public:
    void UseComponentData(const ::ComponentData::ComponentData& data) override;
    void OnAddedToScene() override;
    void OnRemovedFromScene() override { secondPassed.End(); }

    /// Moves the end forward, never back.
    void EndNotAfter(float newEndServerTime);

private:
    void CheckTime();

    float seconds = 0;
    NetworkGameState nextGameState = NetworkGameState::UNINITIALIZED;
    bool disableOnPrivateGame = false;
    float endServerTime = 0;
    Subscription secondPassed;
};

}  // namespace zandrel
