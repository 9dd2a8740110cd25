#pragma once

#include <limits>

#include "core/Signal.h"
#include "schema/Types.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// Ends a phase of the match a while after the creator of the room has asked for it.
class PlayerSetEndCondition : public IOComponent {
public:
    void UseComponentData(const ::ComponentData::ComponentData& data) override;
    void OnAddedToScene() override;
    void OnRemovedFromScene() override;

private:
    void OnStateWished(NetworkGameState state);
    void CheckTime();

    float seconds = 0;
    NetworkGameState nextGameState = NetworkGameState::UNINITIALIZED;
    float endServerTime = std::numeric_limits<float>::infinity();
    Subscription stateWished;
    Subscription secondPassed;
};

}  // namespace zandrel
