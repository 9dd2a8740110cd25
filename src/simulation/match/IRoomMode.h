#pragma once

#include "schema/Types.h"

namespace zandrel {

/// A room whose course is configured: it enters the states of its mode one after the other.
class IRoomMode {
public:
    virtual ~IRoomMode() = default;

    virtual zandrel::NetworkGameMode NetworkGameMode() const = 0;
    virtual void SetGameModeState(NetworkGameState state, int numPlayersForStateChange) = 0;
    /// The object that drives the current state; none between two states.
    virtual class ZandrelObject* GetStateObject() const = 0;
};

}  // namespace zandrel
