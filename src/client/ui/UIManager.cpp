#include "client/ui/UIManager.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/app/SafeArea.h"
#include "client/app/ScreenManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"

namespace zandrel {

void UIManager::OnCreated() {
    auto& canvas = object.Add<Canvas>();
    canvas.SetLayer("Interface");
    for (std::size_t index = 0; index < layers.size(); ++index) {
        SceneObject& layer = object.Child("Layer");
        layer.Rect().Stretch();
        if (index != static_cast<std::size_t>(ScreenLayer::BACKDROP)) layer.Add<SafeArea>(*gameManager.screenManager);
        layers[index] = &layer;
    }
    gameManager.screenManager->SetMainCanvas(canvas);
}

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
