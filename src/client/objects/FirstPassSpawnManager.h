#pragma once

#include "client/app/ClientManager.h"
#include "core/Routine.h"
#include "core/Signal.h"

namespace zandrel {

/// While the player is at home for the first time, one of each thing that a match may show is made, so that the first
/// match does not stutter where it meets them.
class FirstPassSpawnManager final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnStarted() override;

    bool IsRunning() const { return running.Running(); }
    void RunFirstPassObjectSpawnsIfNecessary();
    void StopFirstPassObjectSpawns();

private:
    Routine FirstPassObjectSpawns();

    bool shouldRun = true;
    RoutineHandle running;
    Subscription gameStates;
};

}  // namespace zandrel
