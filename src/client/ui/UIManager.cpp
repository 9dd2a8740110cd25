#include "client/ui/UIManager.h"

#include <utility>

namespace zandrel {

void UIManager::ChangeUIState(UIState newState) {
    const UIState before = std::exchange(uiState, newState);
    UIStateChangedEvent.Raise(before, newState);
}

void UIManager::ChangeOverlayState(OverlayState newState) {
    if (newState == overlayState) return;
    overlayState = newState;
    OverlayStateChangedEvent.Raise(newState);
}

}  // namespace zandrel
