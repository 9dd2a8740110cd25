#pragma once

#include <array>
#include <cstdint>

#include "client/app/ClientManager.h"
#include "client/ui/UIState.h"
#include "core/Signal.h"

namespace zandrel {

class InGameUIControllerNEW;

/// What lies on the screen, from back to front.
enum class ScreenLayer {
    BACKDROP,  // reaches under the screen's round corners; all others keep clear of them
    HUD,
    PANELS,
    DIALOGS,
};

/// The screen's one canvas, and which part of the interface is to be seen there. Screens subscribe and show or hide
/// themselves.
class UIManager final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

    /// Elements below it are laid out for 1280 × 720 units, on small screens for 985 × 554 (`IsScreenSmall`); there is
    /// more room on one side when the screen has another shape.
    SceneObject& Layer(ScreenLayer layer) const { return *layers[static_cast<std::size_t>(layer)]; }

    /// Entering the current state again tells everybody again.
    void ChangeUIState(UIState newState);
    void ChangeOverlayState(OverlayState newState);
    /// Before something else fills the screen: what is there fades away over it, as quickly as dialogs come in.
    void KeepPicture();

    /// The old and the new state; `uiState` is the new one already.
    Signal<UIState, UIState> UIStateChangedEvent;
    Signal<OverlayState> OverlayStateChangedEvent;

    UIState uiState = UIState::LOBBY;
    OverlayState overlayState = OverlayState::UNDEFINED;

    InGameUIControllerNEW* inGameUIController = nullptr;

private:
    std::array<SceneObject*, 4> layers{};
    bool hasShownLobby = false;
    std::uint64_t lastPicture = 0;  // the frame that it was taken in
};

}  // namespace zandrel
