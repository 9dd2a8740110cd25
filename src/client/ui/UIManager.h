#pragma once

#include "client/app/ClientManager.h"
#include "client/ui/UIState.h"
#include "core/Signal.h"

namespace zandrel {

/// Which part of the interface is to be seen. Screens subscribe and show or hide themselves.
class UIManager final : public ClientManager {
public:
    using ClientManager::ClientManager;

    /// Entering the current state again tells everybody again.
    void ChangeUIState(UIState newState);
    void ChangeOverlayState(OverlayState newState);

    /// The old and the new state; `uiState` is the new one already.
    Signal<UIState, UIState> UIStateChangedEvent;
    Signal<OverlayState> OverlayStateChangedEvent;

    UIState uiState = UIState::LOBBY;
    OverlayState overlayState = OverlayState::UNDEFINED;
};

}  // namespace zandrel
